#pragma once

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/records.h"
#include "data/screen_arguments.h"
#include "engine/ui/ui.h"
#include "tests/support/game_test.h"

using R = OrsolResponse;

/// Starts on the home screen with a veteran's account.
class QuestTest : public GameTest {
protected:
    void SetUp() override { Play("include include/veteran.steps"); }

    void OpenStages(Const::QuestType type, int questId) {
        QuestArgments::questType = type;
        QuestArgments::selectQuestData = MakeRef<R::Quest>(R::Quest{.questId = questId});
        Play("goto QUESTSTAGESELECT\nwait-text stageName");
    }

    template <class T>
    static std::vector<Handle<T>> Shown() {
        return engine::Scene::FindComponents<T>();
    }
};
