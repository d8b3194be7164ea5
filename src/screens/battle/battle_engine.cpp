/*
 * Sends the battle's requests to the server one after another and turns each reply into a battle
 * state or null. The request methods name the results they can handle and go through Send, which
 * waits for its place in queue_, sends, and checks the reply against that list. OnLateUpdate moves
 * the queue up at the end of a frame and shows or hides the loading indicator. A caller has to
 * keep the returned task alive, because the ticket in the queue lives as long as the routine does.
 * BattleBegin also settles openings that lead to no battle, and a local battle bypasses the
 * network there.
 */
#include "screens/battle/battle_engine.h"

#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "net/network_const.h"
#include "net/network_manager.h"
#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/battle/battle_data.h"
#include "screens/battle/hud.h"
#include "stage/dvn/dvn.h"
#include "ui/battle/battle_boxes.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/confirm_dialog.h"

namespace orsol::battle2 {

using Orsol::UI::ConfirmDialog;
using Result = Battle::Result;
using enum Battle::Result;
using namespace NetworkConst::ReturnCode;

ENGINE_COMPONENT(BattleEngine);

void BattleEngine::Bind(Fields& f) {
    f("isLocal", isLocal_);
    f.Optional("local", local);
    f("nowLoading", nowLoading_);
}

void BattleEngine::Init() { nowLoading_->Close(); }

void BattleEngine::OnLateUpdate() {
    // A ticket expires when its Send routine finishes or is stopped. The whole queue is searched,
    // so a request stopped while still waiting gives up its place too.
    std::erase_if(queue_, [](const auto& ticket) { return ticket.expired(); });
    // Between a refusal and its retry, the player is not waiting for the server.
    const bool waiting = !queue_.empty() && NetworkManager::IsConnecting();
    if (waiting == nowLoading_->GetNode().IsActiveSelf()) return;
    waiting ? nowLoading_->Open() : nowLoading_->Close();
}

BattleEngine::Answer BattleEngine::Send(std::function<void(ResponseCallback)> send, std::vector<Result> accepted,
                                        Refusal refusal) {
    // The value is unused; the pointer's identity marks the place. While this routine holds it the
    // entry cannot expire, so queue_ has a front to look at.
    const auto ticket = std::make_shared<bool>();
    queue_.push_back(ticket);
    // The queue moves up only at the end of a frame, so whoever got an answer has acted on it by then.
    while (queue_.front().lock() != ticket) co_await engine::NextFrame();
    if (SceneControlHelper::IsLoading()) co_return nullptr;

    const Reply reply = co_await Request([&](auto done) { send(done); }, refusal.code);
    if (!reply) co_return nullptr;

    Ref<Battle> battle = reply->battle;
    // A non-zero code counts as the refusal, and accepted is not consulted. Without a battle in
    // the reply, a new one carries just the result: an already cleared retire yields Win, with no
    // data or actions filled in.
    if (reply.ReturnCode() != 0) {
        if (!battle) (battle = MakeRef<Battle>())->result = refusal.result;
        co_return battle;
    }
    if (battle && std::ranges::count(accepted, battle->result)) co_return battle;
    co_await ShowUnexptectedErrorDialog();
    co_return nullptr;
}

BattleEngine::Answer BattleEngine::BattleBegin(Entry entry) {
    if (isLocal_) {
        co_await dvn::LoadCommonScripts();
        co_return LocalOpening();
    }
    // Entering again does not accept the two error results, so there they end in Send's error
    // dialog.
    std::vector<Result> accepted{NextTurn, Continue, Win, Lose};
    if (entry == Entry::First) accepted.insert(accepted.end(), {ErrorBattleFinished, ErrorOverCapacity});
    auto request = Send([](ResponseCallback done) { NetworkAPI::BattleBegin(done); }, accepted);
    const Ref<Battle> battle = co_await request;
    if (!battle || battle->result == NextTurn || battle->result == Continue) co_return battle;

    // Both branches return null, and BeginRoutine tells them apart by whether a scene is loading:
    // the result screen replaces the battle, while after the message it goes home or to the title.
    if (battle->result == Win || battle->result == Lose) {
        GoToBattleResult(battle->battleId);
    } else {
        const char* message = battle->result == ErrorOverCapacity ? "このレイドバトルは満員のため参加できません。"
                                                                  : "このバトルはすでに終了しています。";
        co_await ConfirmDialog::Tell("バトル", message);
    }
    co_return nullptr;
}

// bind_front stores its own copy of the id, so the request can wait in the queue after the
// caller's string is gone.
BattleEngine::Answer BattleEngine::BattleReload(const std::string& battleId) {
    return Send(std::bind_front(NetworkAPI::BattleReload, battleId), {None, Win, Lose});
}

BattleEngine::Answer BattleEngine::BattleCheer(const std::string& battleId) {
    return Send(std::bind_front(NetworkAPI::BattleCheer, battleId), {None, Win, Lose});
}

// An action can move the battle on, so the accepted results go beyond those of a reload.
BattleEngine::Answer BattleEngine::BattleMemberAction(const std::string& battleId, int index, int skillIndex,
                                                      int targetIndex) {
    return Send(std::bind_front(NetworkAPI::BattleMemberAction, battleId, index, skillIndex, targetIndex),
                {None, NextTurn, NextWave, Win, Lose, Continue});
}

BattleEngine::Answer BattleEngine::BattleEnemyAction(const std::string& battleId, int index) {
    return Send(std::bind_front(NetworkAPI::BattleEnemyAction, battleId, index),
                {None, NextTurn, NextWave, Win, Lose, Continue});
}

BattleEngine::Answer BattleEngine::BattleRescue(const std::string& battleId, bool isAll, bool isFriend) {
    return Send(std::bind_front(NetworkAPI::BattleRescue, battleId, isAll, isFriend),
                {None, NextTurn, NextWave, Win, Lose});
}

// The shortage arrives as a return code, which Send turns into Continue. With code 0 that result
// is not accepted here.
BattleEngine::Answer BattleEngine::BattleContinue(const std::string& battleId) {
    return Send(std::bind_front(NetworkAPI::BattleContinue, battleId), {None, NextTurn, Win, Lose},
                {CODE_BATTLE_CONTINUE_COST_SHORTAGE, Continue});
}

BattleEngine::Answer BattleEngine::BattleRetire(const std::string& battleId) {
    return Send(std::bind_front(NetworkAPI::BattleRetire, battleId, true), {Lose}, {CODE_BATTLE_ALREADY_CLEARED, Win});
}

BattleEngine::Answer BattleEngine::BattleEntrantList(const std::string& battleId) {
    return Send(std::bind_front(NetworkAPI::BattleEntrantList, battleId), {None, Win, Lose});
}

Routine BattleEngine::ShowUnexptectedErrorDialog() { return LeaveBrokenHandOver(); }

}  // namespace orsol::battle2
