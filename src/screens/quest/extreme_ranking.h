#pragma once

#include "data/records/event.h"
#include "ui/costume/icons.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/paged_list.h"

namespace QuestEndRanking {

class RankingPlate : public Component {
public:
    /// A cleared stage that `stageNames` lacks has an empty name.
    void SetData(const Ref<OrsolResponse::ExtremeRankingRecords>& row, const std::map<int, std::string>& stageNames);
    void Bind(Fields& f) override;

private:
    Handle<RankIcon> rank_;
    Handle<Node> costumeRoot_;
    Handle<Text> userRank_, userName_, pointText_, clearText_;
};

/// One band of places. Its layout lets it grow with its rewards.
class RankingRewardPlate : public Component {
public:
    void SetData(const OrsolResponse::ExtremeRankingRewards& band, int playerRank);
    void Bind(Fields& f) override;

protected:
    void OnLateUpdate() override { GetRect().SetHeight(rewardRectTransform_->Size().y); }

private:
    Handle<Text> rankText_;
    Handle<engine::RectTransform> rewardRectTransform_;
    Handle<Node> rewardItem_, now_;
};

class ExtremeRankingRewardDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<ExtremeRankingRewardDialog> CreateDialog(const RefList<OrsolResponse::ExtremeRankingRewards>& bands,
                                                           int playerRank);
    void Bind(Fields& f) override;

private:
    Handle<Node> rewardRoot_, rewardPlateBase_;
};

/// The ranking of the running extreme quest. Each page is a request of its own.
class QuestEndRanking : public Component {
public:
    static constexpr int MAX_PLATE = 10;

    void ShowContents(Ref<OrsolResponse::ExtremeRanking> ranking, int page = 0);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override { StartRoutine(GetRanking(0)); }

private:
    Routine GetRanking(int page);
    Routine OnClickMyRankingButton();
    void OnClickRankingRewardButton();

    Handle<PagedList> list_;
    Handle<Text> rankingText_, pointText_;
    Handle<Node> myRankingObject_;

    Ref<OrsolResponse::ExtremeRanking> extremeRanking_;
    std::map<int, std::string> stageNameDic_;
};

}  // namespace QuestEndRanking
