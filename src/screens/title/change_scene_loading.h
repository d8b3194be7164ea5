#pragma once

#include "app/now_loading.h"
#include "data/game_data.h"
#include "engine/engine.h"

/// The scene that fetches what `GameData::changeSceneLoadingArgment` lists, and then goes on to the scene it names.
class ChangeSceneLoading : public Component {
protected:
    void OnCreate() override;
    void OnStart() override { StartRoutine(Run()); }

private:
    Routine Run();
    void NextScene() const;

    ChangeSceneLoadingArgment argument_;
    /// Until the next scene is there, or this one's backdrop would flash up.
    std::optional<NowLoading::Guard> loading_;
};
