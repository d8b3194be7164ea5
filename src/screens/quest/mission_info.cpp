/*
 * Lists the costumes that a quest can give, with a second popup for the options of one costume.
 * Creating the list popup also starts its request, so it is returned before its rows exist, and
 * SetData adds them when the reply comes. Each row keeps its costume record, from which a tap
 * builds the text of the option popup without another request.
 */
#include "screens/quest/mission_info.h"

#include "data/costume_util.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "ui/costume/costume_icon.h"

using Orsol::UI::ButtonArgment;

namespace {

// The end is trimmed because callers put a line break or more text straight after the name.
std::string OptionName(int type) { return std::string(engine::TrimEnd(CostumeUtil::GetOptionTypeNames({type}))); }

// A costume without options yields an empty record, so callers can loop over it or test its size
// without a null check.
OrsolResponse::QuestCostumeOption OptionsOf(const OrsolResponse::QuestCostumeInfo& costume) {
    return costume.option ? *costume.option : OrsolResponse::QuestCostumeOption();
}

}  // namespace

ENGINE_COMPONENT(MissionInfoDialog);
ENGINE_COMPONENT(MissionInfoCostume);
ENGINE_COMPONENT(MissionInfoCostumeOptionDialog);

void MissionInfoDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("itemObject", itemObject_);
    f("itemRoot", itemRoot_);
}

Handle<MissionInfoDialog> MissionInfoDialog::CreateDialog(const OrsolResponse::Quest& quest) {
    const auto popup = LoadTemplate<MissionInfoDialog>("Prefabs/MissionInfoDialog");
    popup->Create(quest.questName, {ButtonArgment::Close()});
    // The routine runs on the popup itself, which is returned without waiting for the server.
    engine::RoutineRunner::StartNow(popup, popup->GetMissionInfo(quest.questType, quest.questId));
    return popup;
}

Routine MissionInfoDialog::GetMissionInfo(int questType, int missionID) {
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::GetQuestCostumeList(questType, missionID, done); });
    // On a failure, or a reply without quest info, the popup keeps its title and has no rows.
    if (reply && reply->questInfo) SetData(*reply->questInfo);
}

void MissionInfoDialog::SetData(const OrsolResponse::QuestInfo& info) {
    for (const auto& costume : info.costumes) {
        // Rows are added to those already there, so a second call would list the costumes twice.
        const auto row = itemObject_->Clone(itemRoot_);
        row->SetActive(true);
        row->Get<MissionInfoCostume>()->SetData(costume);
    }
}

void MissionInfoCostume::Bind(Fields& f) {
    f("iconRoot", iconRoot_);
    f("stageText", stageText_);
    f("costumeText", costumeText_);
    f("mainText", mainText_);
    f.Handler("OnClicked", this, &MissionInfoCostume::OnClicked);
}

void MissionInfoCostume::SetData(Ref<OrsolResponse::QuestCostumeInfo> costume) {
    costume_ = costume;
    CostumeIconALite::GetCostumeIcon(costume->costumeId, costume->rarity, costume->elementId, iconRoot_)
        ->SetScale(0.6f);
    stageText_->text = costume->stageName;
    costumeText_->text = costume->name;

    const auto main = OptionsOf(*costume).main;
    // Shows two names at most. One option gives one line and two give two; with three or more, など
    // follows the second name on its line.
    mainText_->text = main.empty() ? "" : OptionName(main[0]->type);
    if (main.size() > 1) mainText_->text += "\n" + OptionName(main[1]->type);
    if (main.size() > 2) mainText_->text += "など";
}

void MissionInfoCostume::OnClicked() {
    // A row that has not been filled ignores the tap.
    if (costume_) MissionInfoCostumeOptionDialog::CreateDialog(*costume_)->Show();
}

void MissionInfoCostumeOptionDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("OptionsText", optionsText_);
}

Handle<MissionInfoCostumeOptionDialog> MissionInfoCostumeOptionDialog::CreateDialog(
    const OrsolResponse::QuestCostumeInfo& costume) {
    // A copy, so the loop and the sub options below work on an empty record when the costume has
    // none.
    const auto options = OptionsOf(costume);
    std::string text = "<size=20><color=#00ffffff>     　　　メイン</color></size>\n";
    for (const auto& option : options.main)
        text += Format("{0}\n  {1}～{2}\n", OptionName(option->type),
                       CostumeUtil::GetOptionValue(option->type, option->min),
                       CostumeUtil::GetOptionValue(option->type, option->max));
    text += "\n<size=20><color=#00ffffff>        ボーナスオプション</color></size>\n";
    // Bonus options are listed by name alone, without the value ranges that the main ones get.
    text += CostumeUtil::GetOptionTypeNames(options.sub);

    const auto popup = LoadTemplate<MissionInfoCostumeOptionDialog>("Prefabs/MissionInfoCostumeOptionDialog");
    popup->Create("オプション", {ButtonArgment::Close()});
    popup->optionsText_->text = text;
    return popup;
}
