/*
 * Runs the entry screen of a vote, which switches between a short ranking and the view for casting
 * votes. `GetVoteTop` loads the data for both, and `ShowContents` then shows the view named by
 * `contentsType_`, with the stage model to match. Picking a member leads to the voting view, and
 * going back from there loads the data again. `ShowContents` reads `voteTop_`, so it must not run
 * before the first successful reply.
 */
#include "screens/social/vote_top.h"

#include "app/asset_pack_resources.h"
#include "data/game_data.h"
#include "data/screen_arguments.h"
#include "net/request_chain.h"
#include "net/social_endpoints.h"
#include "screens/social/vote_history_window.h"
#include "screens/social/vote_rules.h"
#include "ui/flows/popup_flows.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/chara_select_window.h"
#include "ui/popups/tutorial_dialog.h"

using Kp::SceneID;

ENGINE_COMPONENT(VoteLiteRankingPlate);
ENGINE_COMPONENT(VoteTopContents);
ENGINE_COMPONENT(VoteTop);

void VoteLiteRankingPlate::Bind(Fields& f) {
    f("charaIcon", charaIcon_);
    f("rank", rank_);
    f("charaName", charaName_);
    f("rankPoint", rankPoint_);
}

void VoteLiteRankingPlate::SetData(const OrsolResponse::VoteSimpleRanking& line) {
    AssetPackResources::GetCharaIcon(line.charaId, false, charaIcon_);
    rank_->SetData(line.rank);
    charaName_->text = CharaUtil::GetUserChara(line.charaId)->name;
    rankPoint_->text = Format("{0}pt", line.point);
}

void VoteTopContents::Bind(Fields& f) {
    f("rankingPlateRoot", rankingPlateRoot_);
    f("rankingButton", rankingButton_);
    f("noRankingObjects", noRankingObjects_);
    f("rankingPlate", rankingPlate_);
    f("rankTitleSpriteSwap", rankTitleSpriteSwap_);
    f("rankTitleText", rankTitleText_);
}

void VoteTopContents::OnCreate() {
    // Stays hidden until `SetContents` knows whether there is a ranking to show.
    rankingPlateRoot_->SetActive(false);
    if (!VoteRules::IsFinal()) return;
    rankTitleSpriteSwap_->Swap();
    rankTitleText_->text = "最終結果";
}

void VoteTopContents::SetContents(const OrsolResponse::VoteTop& voteTop) {
    const auto& lines = voteTop.rankingList;
    // Tests whether the list is there, not whether it has lines. An absent list brings up the
    // notices and disables the ranking button, while an empty one still counts as public.
    const bool isPublic = bool(lines);
    rankingButton_->interactable = isPublic;
    rankingPlateRoot_->SetActive(isPublic);
    for (const auto& notice : noRankingObjects_) notice->SetActive(!isPublic);
    for (int i = 0; i < std::ssize(rankingPlate_); ++i) {
        // Plates beyond the last line are hidden: 2 lines on 3 plates leave the third one out.
        rankingPlate_[i]->SetActive(i < lines.size());
        if (i < lines.size()) rankingPlate_[i]->SetData(*lines[i]);
    }
}

void VoteTop::Bind(Fields& f) {
    f("header", header_);
    f("modelEvent", modelEvent_);
    f("topContens", topContens_);
    f("selectContens", selectContens_);
    f("title", title_);
    f("endDate", endDate_);
    f.Handler("OnClickVoteButton", this, &VoteTop::OnClickVoteButton);
    f.Handler("OnClickRankingButton", this, &VoteTop::OnClickRankingButton);
    f.Handler("OnClickChallengeButton", this, &VoteTop::OnClickChallengeButton);
    f.Handler("OnClickHistoryButton", this, &VoteTop::OnClickHistoryButton);
    f.Handler("OnClickHelpButton", this, &VoteTop::OnClickHelpButton);
}

void VoteTop::OnCreate() {
    header_->onClickBackButton = {this, &VoteTop::OnClickBackButton};
    // Both views stay hidden until the reply, as neither has any data yet.
    topContens_->SetActive(false);
    selectContens_->SetActive(false);
}

void VoteTop::OnStart() {
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::VoteTop);
    StartRoutine(GetVoteTop());
    AssetPackResources::GetVoteIcon(Format("title_{0}", GameData::voteArgment.GetGroupId()), title_);
}

Routine VoteTop::GetVoteTop() {
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::GetVoteTop(GameData::voteArgment.GetGroupId(), done); });
    // If the first load fails, both views remain hidden. `contentsType_` is still `Top` then, so
    // the back button leaves the scene.
    if (!reply) co_return;
    voteTop_ = reply->voteData;

    std::string lastDate;
    // The dates are compared as text, which finds the latest only if they share a fixed-width
    // format with the year first, as "2020-01-09" sorts before "2020-01-10". Without periods the
    // result is an empty string.
    for (const auto& period : voteTop_->groupList) lastDate = std::max(lastDate, period->publicityEndDate);
    // Has to come before `PeriodText`, which reads this date back from `GameData`.
    GameData::voteArgment.InitLastVoteDate(lastDate);
    endDate_->text = VoteRules::PeriodText();
    // `SetContents` gives the lines to the plates by index, so they must be in order of rank by
    // then. Equal ranks keep the order of the reply.
    std::ranges::stable_sort(voteTop_->rankingList, {}, [](const auto& line) { return line->rank; });
    ShowContents(contentsType_);
}

void VoteTop::ShowContents(ContentsType type) {
    contentsType_ = type;
    const bool voting = type == ContentsType::Vote;
    topContens_->SetActive(!voting);
    selectContens_->SetActive(voting);
    title_->GetRect().SetAnchoredPosition({voting ? -235 : -140, -90});
    title_->GetNode().SetLocalScale(Vec3(voting ? 0.75f : 1));
    if (voting) {
        modelEvent_->VoteSelect(voteCharaId_);
        selectContens_->SetContents(*voteTop_, voteCharaId_);
    } else {
        modelEvent_->VoteTop();
        topContens_->SetContents(*voteTop_);
    }
}

void VoteTop::OnClickVoteButton() {
    const auto picker = Orsol::UI::CharaSelectWindow::CreateWindow(GameData::userCharaList, "投票メンバー選択",
                                                                   "投票するメンバーを選択してください", "", true);
    ShowThen(picker, {this, [this, picker] {
                          // Set before `ShowContents`, which passes the id to both the model event
                          // and the voting view.
                          voteCharaId_ = picker->SelectCharaId();
                          ShowContents(ContentsType::Vote);
                      }});
}

void VoteTop::OnClickRankingButton() { SceneControlHelper::PushScene(SceneID::VOTERANKING); }

void VoteTop::OnClickChallengeButton() {
    PushWithOk(SceneID::CHALLENGE);
    ChallengeArgments::RequestScheduleId = 0;
    ChallengeArgments::RequestChallengeType = ChallengeArgments::ChallengeType::Event;
}

void VoteTop::OnClickHistoryButton() { VoteHistoryWindow::CreateWindow()->Show(); }

void VoteTop::OnClickHelpButton() { HelpPanel::Show(HelpPanel::HelpID::VoteTop); }

void VoteTop::OnClickBackButton() {
    orsol::SoundHelper::PlaySe(orsol::SoundHelper::SeID::Back);
    // Reads the old view and resets it to `Top` in one step. From the voting view this starts a
    // reload, and the reply then shows the top view with a ranking that can include votes just
    // cast. From the top view it leaves the scene.
    if (std::exchange(contentsType_, ContentsType::Top) == ContentsType::Vote)
        StartRoutine(GetVoteTop());
    else
        SceneControlHelper::PopScene();
}
