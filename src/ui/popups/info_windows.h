#pragma once

#include "data/records/player.h"
#include "ui/popups/base_dialog.h"

namespace Orsol::UI {

/// The notice of something newly obtained or unlocked. The creators return it unopened.
class GetItemWindow : public BaseDialog {
public:
    using Notice = Handle<GetItemWindow>;

    static Notice CreateNewCostumeDialog(Ref<OrsolResponse::UserChara> chara, Ref<OrsolResponse::UserCostume> costume,
                                         Action okAction = nullptr);
    static Notice CreateNewModelCostumeDialog(const std::string& charaName, const std::string& costumeName, int iconId,
                                              Action okAction = nullptr);
    static Notice CreateNewBadgeBoxDialog(const std::string& charaName, Action okAction = nullptr);
    static Notice CreateNewCharaQuestDialog(const std::string& questName);
    static Notice CreateNewCharaScenarioDialog(const std::string& scenarioName);

    void Bind(Fields& f) override;

private:
    static Notice CreateNotice(const std::string& title, const std::string& message, const ButtonArgment& button);
    /// Moves the message aside, and gives the node for the icon.
    Handle<Node> MakeRoomForIcon();

    Handle<Node> iconPlace_;
    Handle<Text> messageText_;
};

}  // namespace Orsol::UI

/// A scrolling list of bonus options.
class OptionInfoDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<OptionInfoDialog> CreateDialog(const std::vector<std::string>& optionList);

    void Bind(Fields& f) override;

private:
    Handle<Text> optionText_;
};
