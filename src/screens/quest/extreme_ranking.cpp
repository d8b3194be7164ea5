/*
 * Shows the ranking of the extreme quest page by page and, on request, a popup of the reward
 * bands. GetRanking fetches a page and hands it to ShowContents, which stores the reply before it
 * tells the list to show it. The row filler, the jump to the player's own page and the reward
 * popup then read that stored reply. The quest's id comes from the static ExtremeId of the
 * selection screen, so that screen must have had its answer first.
 */
#include "screens/quest/extreme_ranking.h"

#include "net/quest_endpoints.h"
#include "net/request_chain.h"
#include "screens/quest/extreme_select.h"
#include "screens/quest/quest_rules.h"
#include "ui/costume/costume_icon.h"

namespace QuestEndRanking {

ENGINE_COMPONENT_AS(RankingPlate, "ExtremeRankingPlate");
ENGINE_COMPONENT(RankingRewardPlate);
ENGINE_COMPONENT(ExtremeRankingRewardDialog);
ENGINE_COMPONENT(QuestEndRanking);

void RankingPlate::Bind(Fields& f) {
    f("rank", rank_);
    f("costumeRoot", costumeRoot_);
    f("userRank", userRank_);
    f("userName", userName_);
    f("pointText", pointText_);
    f("clearText", clearText_);
}

void RankingPlate::SetData(const Ref<OrsolResponse::ExtremeRankingRecords>& row,
                           const std::map<int, std::string>& stageNames) {
    rank_->SetData(row->rank);
    userRank_->text = engine::ToString(row->userRank);
    userName_->text = row->userName;
    pointText_->text = engine::ToString(row->point);
    // A 0 stands for no cleared stage. The contains test has to come before at, which throws on an
    // id that the map lacks.
    clearText_->text = row->clear == 0 ? "無し" : stageNames.contains(row->clear) ? stageNames.at(row->clear) : "";
    // Without this, filling the same plate a second time would leave the former icon beside the
    // new one.
    costumeRoot_->DestroyChildren();
    CostumeIconALite::GetCostumeIcon(row->costumeId, row->costumeRarity, 0, costumeRoot_)->SetScale(0.5f);
}

void RankingRewardPlate::Bind(Fields& f) {
    f("rankText", rankText_);
    f("rewardRectTransform", rewardRectTransform_);
    f("rewardItem", rewardItem_);
    f("now", now_);
}

void RankingRewardPlate::SetData(const OrsolResponse::ExtremeRankingRewards& band, int playerRank) {
    // A band that only begins is for everybody behind the others.
    const bool isLast = band.beginRank > 0 && band.endRank == 0;
    // Both ends belong to the band: 11 to 20 marks ranks 11 and 20 too. A band of 101 to 0 marks
    // 101 and all behind it, and a band of 0 to 0 marks rank 0 alone.
    now_->SetActive(band.beginRank <= playerRank && (isLast || playerRank <= band.endRank));
    // A 0 at either end gives the out of range label, so the open last band does not show its
    // first rank. 1 to 1 gives 1位, 2 to 10 gives 2位～10位.
    rankText_->text = band.beginRank == 0 || band.endRank == 0 ? "圏外"
                      : band.beginRank == band.endRank         ? Format("{0}位", band.beginRank)
                                                       : Format("{0}位～{1}位", band.beginRank, band.endRank);
    for (const auto& reward : band.rewards) {
        // Lines are added beside the pattern and earlier ones are not removed, so a plate is to be
        // filled once. CreateDialog keeps to this by cloning a fresh plate for each band.
        const auto line = rewardItem_->Clone(rewardItem_->Parent());
        line->SetActive(true);
        line->Get<Text>()->text = Format("{0}×{1}", reward->name, reward->quantity);
    }
}

void ExtremeRankingRewardDialog::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("rewardRoot", rewardRoot_);
    f("rewardPlateBase", rewardPlateBase_);
}

// The popup comes back filled but not shown; the caller has to call Show.
Handle<ExtremeRankingRewardDialog> ExtremeRankingRewardDialog::CreateDialog(
    const RefList<OrsolResponse::ExtremeRankingRewards>& bands, int playerRank) {
    const auto popup = LoadTemplate<ExtremeRankingRewardDialog>("ExtremeRankingRewardDialog");
    popup->Create("ランキング報酬", {Orsol::UI::ButtonArgment::Ok()});
    for (const auto& band : bands) {
        const auto plate = popup->rewardPlateBase_->Clone(popup->rewardRoot_);
        plate->SetActive(true);
        plate->Get<RankingRewardPlate>()->SetData(*band, playerRank);
    }
    return popup;
}

void QuestEndRanking::Bind(Fields& f) {
    f("list", list_);
    f("myRankText", rankingText_);
    f("myPointText", pointText_);
    f("myRankingObject", myRankingObject_);
    f.Handler("OnClickMyRankingButton", this, &QuestEndRanking::OnClickMyRankingButton);
    f.Handler("OnClickRankingRewardButton", this, &QuestEndRanking::OnClickRankingRewardButton);
}

void QuestEndRanking::OnCreate() {
    list_->fetchPage = {this, &QuestEndRanking::GetRanking};
    // The row number indexes the records of the last reply, not the whole ranking.
    list_->FillWith<RankingPlate>(
        this, [this](auto& plate, int row) { plate.SetData(extremeRanking_->records[row], stageNameDic_); });
    // Stays hidden until a reply shows that the player has a rank within the limit.
    myRankingObject_->SetActive(false);
}

Routine QuestEndRanking::GetRanking(int page) {
    const Reply reply = co_await Request([&](auto done) {
        // Page 3 asks for 10 rows from offset 30.
        NetworkAPI::GetExtremeRanking(QuestEndSelect::MissionSelect::ExtremeId, page * MAX_PLATE, MAX_PLATE, done);
    });
    // A failed request leaves the former page and its records in place.
    if (reply) ShowContents(reply->extremeRanking, page);
}

void QuestEndRanking::ShowContents(Ref<OrsolResponse::ExtremeRanking> ranking, int page) {
    // Must precede ShowFetched below, because the row filler reads the records from here.
    extremeRanking_ = ranking;
    // Names gather over the pages; emplace keeps the name that an id already has.
    for (const auto& stage : ranking->stages) stageNameDic_.emplace(stage->id, stage->name);
    // Rank 0 hides the object, and a rank equal to outrange still shows it.
    myRankingObject_->SetActive(ranking->rank >= 1 && ranking->rank <= ranking->outrange);
    rankingText_->text =
        Format("現在のランキング {0,4}", QuestRules::ExtremeRankText(ranking->point, ranking->rank, ranking->outrange));
    pointText_->text = Format("現在の討伐pt {0,9}", ranking->point);
    list_->ShowFetched(page, ranking->records.size(), ranking->count);
}

// Integer division finds the page: index 23 lies on page 2.
Routine QuestEndRanking::OnClickMyRankingButton() { return GetRanking(extremeRanking_->index / MAX_PLATE); }

void QuestEndRanking::OnClickRankingRewardButton() {
    // Before the first reply there are no bands to show, so the tap does nothing.
    if (extremeRanking_)
        ExtremeRankingRewardDialog::CreateDialog(extremeRanking_->rewards, extremeRanking_->rank)->Show();
}

}  // namespace QuestEndRanking
