/*
 * Runs the extreme quest's screen, from the list of stages to the choice of a team. On start it
 * fetches the list and lays out a zigzag of panels, and unfinished stages also load a boss model
 * through a script. A tap on a reached stage comes back to CheckConditions, which leads through
 * the stage's popup, an unfinished battle and a trial or rules notice before the sortie. The
 * fetched quest is shared through ExtremeId and QuestArgments::selectQuestData, so SetData has to
 * run before the ranking or a sortie reads them.
 */
#include "screens/quest/extreme_select.h"

#include "app/asset_pack_resources.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "data/reward_item.h"
#include "data/screen_arguments.h"
#include "engine/render/renderer.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/quest/quest_rules.h"
#include "screens/quest/quest_widgets.h"
#include "screens/quest/sortie.h"
#include "screens/quest/sortie_windows.h"
#include "stage/controller/camera_controller.h"
#include "stage/dvn/dvn.h"
#include "ui/costume/icons.h"
#include "ui/costume/reward_icon.h"
#include "ui/flows/unfinished_battles.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/tutorial_dialog.h"

using Progress = OrsolResponse::Extreme::Progress;
using HoldingType = OrsolResponse::ExtremeTop::HoldingType;

ENGINE_COMPONENT(ExtremeStageInfoDialog);

void ExtremeStageInfoDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("enemyImage", enemyImage_);
    f("enemyName", enemyName_);
    f("hintText", hintText_);
    f("clearRewardRoots", clearRewardRoots_);
    f("clearRewardImages", clearRewardImages_);
}

Handle<ExtremeStageInfoDialog> ExtremeStageInfoDialog::CreateDialog(const OrsolResponse::QuestStage& stage) {
    const auto popup = LoadTemplate<ExtremeStageInfoDialog>("ExtremeStageInfoDialog");
    popup->Create(stage.stageName, {Orsol::UI::ButtonArgment::Ok()});
    popup->SetData(*stage.extreme);
    return popup;
}

void ExtremeStageInfoDialog::SetData(const OrsolResponse::Extreme& extreme) {
    AssetPackResources::GetRaidBossIcon(extreme.bossIconId, enemyImage_);
    enemyName_->text = extreme.bossName;
    hintText_->text = extreme.hint;
    // The stamps follow the stage, not the single reward: they are all on or all off.
    for (const auto& stamp : clearRewardImages_) stamp->SetActive(extreme.progress == Progress::Finished);
    for (int i = 0; i < std::ssize(clearRewardRoots_); ++i) {
        const auto& slot = clearRewardRoots_[i];
        // Spare slots are hidden, and rewards beyond the last slot are not shown. With 4 slots and
        // 2 rewards, slots 2 and 3 go off.
        slot->SetActive(i < extreme.rewardicons.size());
        if (i >= extreme.rewardicons.size()) continue;
        const auto& reward = extreme.rewardicons[i];
        const int iconId = RewardItemId(Const::RewardType(reward->type), reward->id);
        const auto icon = slot->GetInChildren<ItemIcon>();
        icon->SetData(iconId, iconId, reward->quantity);
        icon->ShowCountText(true);
    }
}

namespace QuestEndSelect {
namespace {

// The id is static and outlives the screen, so a reset has to clear it by hand.
const engine::OnReset resetExtremeId{[] { MissionSelect::ExtremeId = 0; }};

// Turns a model into a flat black shape by changing its materials in place. Inactive parts are
// included, so one that is switched on later is black as well. Blended materials keep their look.
void MakeSilhouette(const Node& model) {
    for (const auto& part : model.GetAllInChildren<engine::Renderer>(engine::Inactive::Include))
        for (auto& material : part->materials) {
            if (material.IsBlended()) continue;
            material.shading = engine::Shading::Flat;
            material.color = engine::Color::Black();
        }
}

}  // namespace

ENGINE_COMPONENT_AS(Stage, "ExtremeStage");
ENGINE_COMPONENT_AS(MissionSelect, "ExtremeMissionSelect");
ENGINE_COMPONENT(PanelScrollController);

void Stage::Bind(Fields& f) {
    f("groundImage", groundImage_);
    f("groundSprites", groundSprites_);
    f("roadIn", roadIn_);
    f("roadOut", roadOut_);
    f("modelPosTf", modelPosTf_);
    f("clearImage", clearImage_);
    f("cursorImage", cursorImage_);
    f("newImage", newImage_);
    f("stageName", stageName_);
    f.Handler("OnStageClick", this, &Stage::OnStageClick);
}

void Stage::SetData(int position, Ref<OrsolResponse::QuestStage> stage, StageCallback onStageClick) {
    constexpr float kFirstX = 150, kLowerY = -84;
    stage_ = stage;
    stageName_->text = stage->stageName;

    // The chain zigzags. A lower panel lies over its neighbours and carries the roads to both.
    const bool isLower = position % 2 == 0;
    // Position 0 lies at x 150, y -84 and position 3 at x 750, y 0.
    GetRect().SetAnchoredPosition({static_cast<float>(position) * STAGE_SIZE_W + kFirstX, isLower ? kLowerY : 0});
    isLower ? GetNode().SetAsLastSibling() : GetNode().SetAsFirstSibling();
    // Upper panels show no road of their own. The link from 1 to 2 is the roadIn of panel 2, and
    // the link from 2 to 3 is its roadOut. Panel 0 has nothing before it.
    roadIn_->SetActive(isLower && position > 0);
    roadOut_->SetActive(isLower);

    const Progress progress = stage->extreme->progress;
    const bool finished = progress == Progress::Finished, current = progress == Progress::Current;
    // The condition serves as the index: false takes sprite 0, true takes sprite 1. The list must
    // hold both, or at throws.
    groundImage_->sprite = groundSprites_.at(finished || current);
    onStageClick_ = finished || current ? onStageClick : nullptr;
    clearImage_->SetActive(finished);
    cursorImage_->SetActive(current);
    newImage_->SetActive(current && stage->extreme->isFirst == 1);
    // A finished stage has its stamp instead of a boss. LoadModel reads stage_, which is why that
    // is set at the top.
    if (!finished) StartRoutine(LoadModel());
}

Routine Stage::LoadModel() {
    const auto boss = stage_->extreme;
    // Each load takes a new number from the shared counter, so the lookup below finds this panel's
    // model and not one that another panel has loaded.
    const int bank = ++dvn::SharedData().Counter;
    const auto arguments =
        dvn::Args(bank, boss->bossModelType, boss->bossModelId, boss->bossTextureId, boss->progress, stage_->stageId);
    const bool staged = co_await dvn::Run("Quest/questEndSelect", arguments);
    // The model stays null then, and OnLateUpdate leaves the panel alone.
    if (!staged) co_return;
    model_ = dvn::Stage().GetTransform(bank, boss->bossModelType == 0 ? dvn::Type::Unique : dvn::Type::Chara, "Root");
    // The stage after the current one shows its boss as a silhouette; the current one shows it in
    // full.
    if (model_ && boss->progress == Progress::Next) MakeSilhouette(*model_);
}

// Takes the marker's place on the screen and puts the model at the same place, 13 units in front
// of the camera. Repeating this each frame makes the model follow the scrolling panel, and the
// scale is set back to 1 as well.
void Stage::OnLateUpdate() {
    constexpr float kModelDistance = 13;
    if (!model_) return;
    const auto camera = dvn::Stage().MainCamera()->Camera();
    const Vec3 anchor = camera->WorldToViewportPoint(modelPosTf_->Position());
    model_->SetPosition(camera->ViewportToWorldPoint({anchor.x, anchor.y, kModelDistance}));
    model_->SetLocalScale(Vec3(1));
}

void MissionSelect::Bind(Fields& f) {
    f("rankingText", rankingText_);
    f("pointText", pointText_);
    f("dateText", dateText_);
    f("stagePanel", stagePanel_);
    f("scrollRect", scrollRect_);
    f.Handler("OnClickRanking", this, &MissionSelect::OnClickRanking);
    f.Handler("OnClickExchange", this, &MissionSelect::OnClickExchange);
    f.Handler("OnClickHelp", this, &MissionSelect::OnClickHelp);
}

void MissionSelect::OnStart() {
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::ExtremeTop);
    StartRoutine(GetQuestList());
}

// Both the first listing and the check after midnight come through here, so the unfinished battle
// is renewed with each good reply. A failed one leaves the former battle.
Task<Reply> MissionSelect::FetchStages() {
    const Reply reply = co_await Request(NetworkAPI::GetExtremeTop);
    if (reply) unfinishedSoloBattle_ = reply->unfinishedBattle;
    co_return reply;
}

Routine MissionSelect::GetQuestList() {
    const Reply reply = co_await FetchStages();
    if (!reply) co_return;
    // Set only once a reply has come; CheckConditions compares it with the day of the tap.
    listedOn_ = LocalDateTime::Today();
    SetData(reply->extremeTop, reply->questStageList);
}

void MissionSelect::SetData(Ref<OrsolResponse::ExtremeTop> top, const RefList<OrsolResponse::QuestStage>& stages) {
    extremeTop_ = top;
    ExtremeId = top->extremeId;
    rankingText_->text = QuestRules::ExtremeRankText(top->point, top->rank, top->outrange);
    pointText_->text = engine::ToString(top->point);
    dateText_->text =
        top->holding == HoldingType::Result ? "イベントは終了しています" : Format("開催期間：{0}まで", top->endDate);
    *(QuestArgments::selectQuestData = MakeRef<OrsolResponse::Quest>()) = {
        .questId = top->questId, .questType = int(Const::QuestType::Extream), .questName = top->name};

    const auto& content = scrollRect_->content;
    Handle<Stage> panel;
    int count = 0;
    for (const auto& stage : stages) {
        // Skipped stages do not raise count, so the positions of the shown ones have no gaps and
        // the zigzag stays regular.
        if (stage->extreme->progress == Progress::After) continue;
        panel = stagePanel_->Instantiate(content->GetNode())->Get<Stage>();
        panel->SetData(count++, stage, {this, &MissionSelect::StageClick});
    }
    // Holds the panel made last, or null if no stage was shown.
    if (panel) panel->Last();
    // The extra half panel leaves room at the end: 6 stages give 1300. A short chain still fills
    // the canvas.
    content->SetWidth(std::max<float>(Const::CanvasWidth, (static_cast<float>(count) + 0.5f) * Stage::STAGE_SIZE_W));
    // Moves to the right end, where the furthest stages are. The width has to be set first, as the
    // position is relative to it.
    scrollRect_->SetHorizontalPosition(1);
}

// Leads a tap to the team choice. Any step may end the routine early, and nothing has been sent
// for a battle by then.
Routine MissionSelect::CheckConditions(Ref<OrsolResponse::QuestStage> stage) {
    if (listedOn_ != LocalDateTime::Today()) {
        // Midnight has brought back the day's plays. The panels do not learn of it, so each tap asks again.
        const Reply reply = co_await FetchStages();
        if (!reply) co_return;
        extremeTop_ = reply->extremeTop;
        // Matched by id, because the new reply brings new row objects.
        const auto now = reply->questStageList.Find([&](const auto& row) { return row->stageId == stage->stageId; });
        // A new week begins with other stages, or has closed these again.
        if (!now || now->extreme->progress != stage->extreme->progress)
            co_return SceneControlHelper::PushScene(Kp::SceneID::QUESTENDSELECT, true);
        // From here on the fresh row is used, with today's plays; the panel goes on holding the
        // old one.
        stage = now;
    }
    const auto info = ExtremeStageInfoDialog::CreateDialog(*stage);
    co_await info->ShowAndWait();
    // Outside the event's running time, the stage's popup is all that a tap gives.
    if (extremeTop_->holding != HoldingType::Holding) co_return;
    // Drops the stored battle when it is called, so that a later tap is not held up by it again.
    const Action retired{this, [this] { unfinishedSoloBattle_ = nullptr; }};
    if (QuestUtil::ShowBattleResumptionAlertDialog(unfinishedSoloBattle_, retired)) co_return;

    const auto rules = stage->conditions;
    // Either reason is enough: no plays left, or a stage already finished. The flag picks the
    // notice below and also goes into the battle request.
    const bool isTrial = QuestRules::IsPlayedOut(*rules) || stage->extreme->progress == Progress::Finished;
    if (isTrial) {
        const auto notice = Orsol::UI::ConfirmDialog::CreateOkDialog(
            "テストバトル",
            "ボスとテストバトルを行えます。\n\nテストバトルの場合、討伐ポイントは獲得できず、\n"
            "ボスを倒してもステージクリアにはなりません。");
        // The notice has just an OK button, so its answer is not read.
        co_await notice->SetSize(500, 300).ShowAndWait();
    } else if (QuestRules::HasRules(*rules)) {
        const auto popup = StageInfoWindow::CreateWindow(*rules);
        const auto answer = co_await popup->ShowAndWait();
        // Any answer but a positive one stops before the team choice.
        if (!answer.IsPositive()) co_return;
    }

    Sortie::Target target{.quest = QuestArgments::selectQuestData, .stage = stage};
    target.battle = {.Type = BattleBeginRequest::BattleType::Begin,
                     .QuestId = extremeTop_->questId,
                     .StageId = stage->stageId,
                     .ExtremeId = extremeTop_->extremeId,
                     .Trial = isTrial};
    Sortie::ChooseTeam(target, Sortie::TeamWindow::Closes);
}

void MissionSelect::OnClickRanking() { PushWithOk(Kp::SceneID::QUESTENDRANKING); }

void MissionSelect::OnClickExchange() {
    PushWithOk(Kp::SceneID::EXCHANGEITEM);
    ExchangeItemArgments::scheduleId = Const::ExtreamExchangeScheduleId;
}

void MissionSelect::OnClickHelp() { HelpPanel::Show(HelpPanel::HelpID::ExtremeTop); }

void PanelScrollController::OnPostSetupItems() {
    const auto list = GetComponent<InfiniteScroll>();
    // Without this subscription OnUpdateItem would not hide the items that lie before the first
    // stage or behind the last.
    list->onUpdateItem.Add({this, &PanelScrollController::OnUpdateItem});
    GetNode().GetInParents<ScrollRect>()->movement = engine::ScrollMovement::Elastic;
    // Gives room to the whole chain, however few panels exist: 6 stages at an item scale of 200
    // make 1200.
    GetRect().SetWidth(list->itemScale() * static_cast<float>(StageCount));
}

}  // namespace QuestEndSelect
