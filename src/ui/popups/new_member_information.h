#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

namespace orsol::battle {

/// Announces a member who has joined. A scene includes it: "Battle/Result/NewMemberInformation".
class NewMemberInformation : public Component {
public:
    void Show(int iconId, std::string name, Action closed);
    void Hide();

    void Bind(Fields& f) override;

private:
    Handle<Image> icon_;
    Handle<Text> name_;
    Action closed_;
};

}  // namespace orsol::battle
