/*
 * Plays a map run: fetches the board, moves the token cell by cell and leaves for a battle or for
 * home. OnStart starts MapBegin, which fills the field and ends in MovedEvent or Greet; the
 * field's preMove callback then brings a move into Step, which gets a reply, moves the token and
 * passes the reply to MovedEvent. The state in Map is shared between these routines: Route and
 * Index drive the automatic walk, and MoveRoutes gathers the steps played locally until SendMove
 * reports them. A failed move forgets that state and fetches the board again.
 */
#include "screens/map/map_manager.h"

#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "app/sound_helper.h"
#include "data/game_data.h"
#include "data/quest_util.h"
#include "kp/sound_manager.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/map/map_dialogs.h"
#include "ui/battle/battle_boxes.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/tutorial_dialog.h"

namespace Orsol::Map {
namespace {

/// The reply that the server would give for a step onto that cell; absent when its event is over.
Ref<OrsolResponse> LocalReply(const CellData& cell) {
    if (cell.isFinished) return nullptr;
    // Only the cell type and the drop counts are filled in. The teams are not, so this reply must
    // not go to TakeTeams, which reads them without a check.
    const auto reply = MakeRef<OrsolResponse>();
    (reply->mapMove = MakeRef<OrsolResponse::MapMove>())->type = cell.type;
    (reply->mapDropItems = MakeRef<OrsolResponse::MapDropItems>())->counts = Map::DropItems;
    return reply;
}

void ForgetProgress() {
    Map::ResetLocalMove();
    Map::Reset();
}

// ForgetProgress touches no member of MapManager, so the action can have an owner that lasts
// forever and does not depend on a component that the scene change may destroy.
RequestOptions ForgettingOnTheWayToTheTitle() {
    return {.preSceneChangeAction = {engine::Owner::Forever(), ForgetProgress}};
}

}  // namespace

ENGINE_COMPONENT(MapManager);

void MapManager::Bind(Fields& f) {
    f("background", background_);
    f("field", field_);
    f("fader", fader_);
    f("volumeButton", volumeButton_);
    f("dropItems", dropItems_);
    f.Handler("OnVolumeButtonClicked", this, &MapManager::OnVolumeButtonClicked);
    f.Handler("OnPauseButtonClicked", this, &MapManager::OnPauseButtonClicked);
    f.Handler("OnInfoButtonClicked", this, &MapManager::OnInfoButtonClicked);
    f.Handler("OnShowTeamButtonClicked", this, &MapManager::OnShowTeamButtonClicked);
}

void MapManager::OnStart() {
    // Has to be in place before MapBegin runs, since its end can reach WalkOn and with it the
    // first step.
    field_->preMove = {this, &MapManager::Step};
    field_->HideArrow();
    if (!GameData::mapArgument.Check()) {
        StartRoutine(LeaveBrokenHandOver());
        return;
    }
    OptionUtil::Load();
    saveData_ = LocalDataManager::Load<BattleSettingData>();
    // Comes after OptionUtil::Load, or the button would show the flag as it was before loading.
    volumeButton_->SetIsOn(OptionUtil::SoundFlag);
    StartRoutine(MapBegin(GameData::mapArgument));
}

// The argument is taken by value because the coroutine is suspended during the request, and Reload
// passes a temporary that would be gone by the time it resumes.
Routine MapManager::MapBegin(MapArgument entry) {
    RequestOptions options = ForgettingOnTheWayToTheTitle();
    const Reply reply = co_await Request(
        [&](auto done) {
            NetworkAPI::MapBegin(entry.Type, entry.QuestId, entry.StageId, entry.DeckId, entry.TeamIndex,
                                 entry.SupporterId, done);
        },
        options);
    // If a scene is already loading, going home as well would start a second change on top of it.
    if (!reply) {
        if (!SceneControlHelper::IsLoading()) orsol::GoHomeFromBattle();
        co_return;
    }
    const auto board = reply->mapBegin;
    // The open run may turn out to be a battle and not a map. It is then resumed by its id, and
    // nothing of the board is built.
    if (!QuestUtil::IsMapRun(board->battleId)) {
        const BattleArgument running{.Type = BattleBeginRequest::BattleType::Resume, .BattleId = board->battleId};
        EnterBattle(running);
        co_return;
    }

    infos_ = board->infos;
    background_->SetImage(board->bgName);
    Kp::SoundManager::Instance()->PlayBgm(board->bgmName);
    // The token's place comes from Reconcile and not straight from the reply, because steps played
    // locally may not have been reported yet. It is applied once the field has its cells.
    const Place token = Map::Reconcile(*reply);
    field_->SetCharacter(board->characterId);
    field_->Build(board->cells);
    field_->Active(token.row, token.col);
    Map::Build(board->cells);
    ApplyDropItems(reply->mapDropItems);
    TakeTeams(*reply);

    // Waits for the fader to open, so that neither the cell's event nor the greeting plays behind
    // it.
    const engine::Pending<> shown;
    fader_->Open(shown.Signal());
    co_await shown.Get();
    // A move in the reply to the begin request means that the event of the token's cell is still
    // to be played, so it takes the place of the greeting.
    if (reply->mapMove)
        co_await MovedEvent(reply.Response().Data);
    else
        Greet(entry.IsFromBattle);
}

void MapManager::Reload() {
    // The old board is replaced only after the fader has closed. The planned walk is dropped
    // first, and the request asks to resume, with no quest or deck given.
    fader_->Close({this, [this] {
                       Map::Reset();
                       StartRoutine(MapBegin({.Type = MapBeginRequest::RootType::Resume}));
                   }});
}

void MapManager::TakeTeams(const OrsolResponse& reply) {
    teams_ = reply.mapTeams->teams;
    teamCount_ = reply.mapTeams->teamCount;
}

// A planned walk goes on only after a battle and away from the start cell. In the other cases it
// is reset, so WalkOn finds no route and shows the arrow.
void MapManager::Greet(bool isFromBattle) {
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::Map);
    const bool atStart = field_->Current->Cell->type == CellData::Type::Start;
    if (atStart) orsol::SoundHelper::PlaySe(orsol::SoundHelper::SeID::PlayerRankUp);
    if (atStart || !isFromBattle) Map::Reset();
    WalkOn();
}

void MapManager::WalkOn() {
    // A walk that has outlasted a battle no longer fits if the run went on elsewhere meanwhile.
    if (Map::IsRouteExists() && field_->Current->CanMove(Map::Route[Map::Index])) {
        field_->ShowWalk(true);
        field_->PreMove(Map::Route[Map::Index]);
    } else {
        Map::Reset();
        field_->ShowArrow();
    }
}

// The reply is fetched before the token moves, so a refused or failed step leaves it on its cell.
// The event is played only after the token has arrived.
Routine MapManager::Step(MoveType direction) {
    const auto cell = field_->Current;
    field_->HideArrow();
    if (cell->HasMessage(direction)) {
        const bool confirmed = co_await ShowMoveConfirmDialog();
        // Refusing ends the whole automatic walk and not just this step; otherwise the walk would
        // run into the same question again.
        if (!confirmed) {
            Map::Reset();
            field_->ShowArrow();
            co_return;
        }
    }

    Response reply;
    // A direct move needs no request and is only noted. After two direct steps, a third that has
    // to be sent makes SendMove report three directions in one request.
    if (cell->CanDirectMove(direction)) {
        Map::MoveRoutes.push_back(direction);
        reply = LocalReply(*cell->Neighbour(direction)->Cell);
    } else {
        reply = co_await SendMove(direction);
        if (!reply) co_return;
    }
    const engine::Pending<> arrived;
    field_->Move(direction, arrived.Signal());
    co_await arrived.Get();
    // Counted up after the arrival and before the event, so that a WalkOn that follows reads the
    // next direction of the route and not the one just taken.
    ++Map::Index;
    co_await MovedEvent(reply);
}

Task<bool> MapManager::ShowMoveConfirmDialog() {
    const auto box = UI::ConfirmDialog::CreateNoYesDialog("一方通行確認",
                                                          "この先に進むと、ここへは戻れません。\nゴールをすればクリアと"
                                                          "なり、現在入手しているアイテムを確定取得できます。\n\n"
                                                          "次マップでの変化\n・敵が強化\n・さらなる報酬取得");
    box->SetSize(440, 300);
    const auto answer = co_await box->ShowAndWait();
    // Any answer but a positive one counts as a refusal.
    co_return answer.IsPositive();
}

Task<MapManager::Response> MapManager::SendMove(MoveType direction) {
    // The step stays out of `MoveRoutes`: a resume would replay it as one whose event is over.
    auto steps = Map::MoveRoutes;
    steps.push_back(direction);
    RequestOptions options = ForgettingOnTheWayToTheTitle();
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::MapMove(steps, Map::BeginRow, Map::BeginCol, done); }, options);
    // The unreported steps are dropped before the board is fetched again, so they are not applied
    // to it. Null tells Step to stop without moving the token; while a scene is loading, Reload is
    // left out.
    if (!reply) {
        ForgetProgress();
        if (!SceneControlHelper::IsLoading()) Reload();
        co_return nullptr;
    }
    TakeTeams(*reply);
    Map::MoveTiming = reply->mapMove->timing;
    Map::BeginRow = field_->Current->Cell->row;
    Map::BeginCol = field_->Current->Cell->col;
    // Cleared only on success, when the server has received these steps. Left in place, they would
    // be sent a second time with the next request.
    Map::MoveRoutes.clear();
    co_return reply.Response().Data;
}

// The arrow stays hidden while the request runs. If it fails, the player gets back what was there
// before: the choice of a team if a battle is pending, otherwise the arrow. While a scene is
// loading, nothing is put back.
Routine MapManager::RetireRoutine() {
    field_->HideArrow();
    const Reply reply = co_await Request(NetworkAPI::MapRetire);
    if (reply)
        BackHome();
    else if (SceneControlHelper::IsLoading())
        co_return;
    else if (encounter_)
        OfferEncounter();
    else
        field_->ShowArrow();
}

void MapManager::BackHome() {
    // The scene is left only once the fader has closed.
    fader_->Close({this, [] { orsol::GoHomeFromBattle(); }});
}

void MapManager::OnVolumeButtonClicked() {
    PlayOk();
    // The button shows the state that the toggle returns, so the two cannot drift apart.
    volumeButton_->SetIsOn(OptionUtil::ToggleSound());
}

void MapManager::OnPauseButtonClicked() {
    PlayOk();
    const auto menu = PauseDialog::Create();
    menu->onRetireButtonClicked = {this, &MapManager::Retire};
    menu->onBackHomeButtonClicked = {this, &MapManager::BackHome};
    menu->Show();
}

void MapManager::OnInfoButtonClicked() {
    PlayOk();
    MapInfoDialog::Create(infos_)->Show();
}

void MapManager::OnShowTeamButtonClicked() {
    PlayOk();
    // Uses the teams from the latest reply that passed through TakeTeams, so no request is needed
    // to open the window.
    ShowTeamWindow(orsol::battle::TeamSelect::Create(teams_, teamCount_));
}

// The flags and the three callbacks are set before Show, so the window cannot act without them.
// The battle button leads to StartEncounter with the index of the chosen team.
void MapManager::ShowTeamWindow(const Handle<orsol::battle::TeamSelect>& window) {
    window->IsInBattle = true;
    window->IsTutorial = false;
    window->onBattleBeginClicked = {this, &MapManager::StartEncounter};
    window->onRetireButtonClicked = {this, &MapManager::Retire};
    window->onBackHomeButtonClicked = {this, &MapManager::BackHome};
    window->Show();
}

}  // namespace Orsol::Map
