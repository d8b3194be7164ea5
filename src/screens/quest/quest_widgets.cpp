/*
 * Gives quest screens their shared pieces: entry prompts, stage icons and small components that
 * show themselves by quest category. The raid shortcut keeps its state in two static flags, which
 * outlive the button that drew them, and the reset hook below puts both back to their defaults.
 * The shortcuts to other scenes push the scene first and then write the static arguments that it
 * reads.
 */
#include "screens/quest/quest_widgets.h"

#include "app/asset_pack_resources.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "ui/flows/costume_flows.h"
#include "ui/flows/popup_flows.h"
#include "ui/flows/unfinished_battles.h"
#include "ui/popups/tutorial_dialog.h"

using Const::QuestType;

namespace {

const engine::OnReset resetRaidButton{[] {
    QuestMenuButtons::isActiveRaidBoss = false;
    QuestMenuButtons::isActive = true;
}};

}  // namespace

ENGINE_COMPONENT(QuestMenuButtons);
ENGINE_COMPONENT(QuestCp);
ENGINE_COMPONENT(QuestHelp);
ENGINE_COMPONENT(QuestExchange);
ENGINE_COMPONENT(QuestModelEvent);

void ShowQuestPrompts(const Ref<OrsolResponse::QuestTop>& top) {
    // The costume check comes first, and the raid alert follows only if it returned false, so one
    // call does not stack both. A null `top` skips the raid alert.
    if (!CostumeUtil::CheckAndShowCostumeOverAlertDialog() && top)
        QuestUtil::ShowRaidBattleAlertDialog(top->raidBattleResultFlag);
}

void ShowStageIcon(const Handle<Image>& image, const std::vector<Ref<Sprite>>& elements, int stageIcon) {
    if (stageIcon > int(Const::Element::MaxCount))
        AssetPackResources::GetStageIcon(stageIcon, image);
    else if (stageIcon > 0)
        PictureSlot::Set(image, elements.at(stageIcon - 1));
}

void QuestMenuButtons::Bind(Fields& f) {
    f("raidBossButton", raidBossButton_);
    f.Handler("OnRaidBossButtonClicked", this, &QuestMenuButtons::OnRaidBossButtonClicked);
}

void QuestMenuButtons::SetActiveRaidBoss(bool active) {
    // Stored as well as drawn, because the next button to start takes its look from the flag.
    isActiveRaidBoss = active;
    raidBossButton_->SetSwapped(active);
}

void QuestMenuButtons::OnRaidBossButtonClicked() {
    if (!isActive) return;
    PushWithOk(Kp::SceneID::RAIDSELECT);
    RaidSelectArgments::selectedType = Orsol::RaidSelectType::Active;
}

void QuestCp::Bind(Fields& f) {
    f("cpText", cpText_);
    f("canvasGroupAlpha", canvasGroupAlpha_);
}

void QuestCp::Init(QuestType questType) {
    if (questType != QuestType::Arena || GameData::userData->rank < Const::UnlockQuestArena) return;
    cpText_->text = engine::ToString(GameData::userData->cp);
    canvasGroupAlpha_->Draw();
}

void QuestHelp::Bind(Fields& f) { f.Handler("OnHelpButtonClicked", this, &QuestHelp::OnHelpButtonClicked); }

bool QuestHelp::HasHelp(QuestType questType) {
    return questType == QuestType::Week || questType == QuestType::Corridor;
}

void QuestHelp::OnHelpButtonClicked() { HelpPanel::Show(HelpPanel::HelpID::Corridor); }

void QuestExchange::Bind(Fields& f) { f.Handler("OnClicked", this, &QuestExchange::OnClicked); }

void QuestExchange::OnClicked() {
    PushWithOk(Kp::SceneID::EXCHANGEITEM);
    ExchangeItemArgments::scheduleId = Const::ArenaExchangeScheduleId;
}

void QuestModelEvent::OnStart() {
    const int charaId = QuestArgments::questCharaId;
    // A character quest whose character is not found among the user's own falls back to the
    // partner.
    const bool isHers = QuestArgments::questType == QuestType::Chara && CharaUtil::GetUserChara(charaId);
    auto arguments = isHers ? StagedMember::Chosen(charaId) : StagedMember::Partner();
    arguments.push_back(engine::EnumName(QuestArgments::questType));
    StartScript("Quest/top", arguments);
}
