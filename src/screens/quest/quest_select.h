#pragma once

#include "screens/quest/quest_rules.h"
#include "screens/quest/quest_widgets.h"

/// One category of the quest top.
class QuestPlate : public Component {
public:
    ENGINE_MEMBER_ENUM(Mode, Lock, Normal, Vote)

    void Init(int userRank, int maxQuestId);
    void SetData(const OrsolResponse::QuestTop& data);
    void OnQuestClicked();

    void Bind(Fields& f) override;

private:
    void ShowVotePicture(int voteId);
    void ArrangeForBeginner(int userRank, int maxQuestId);
    void ShowExtremeBadge(const OrsolResponse::QuestTop& data);
    void PickMember();
    void Enter(Kp::SceneID scene, int charaId = 0) const;

    Const::QuestType questType_{};
    Handle<Button> button_;
    /// By `Mode`.
    std::vector<Handle<Node>> coverObject_;
    Handle<Text> lockText_, badgeDate_;
    Handle<Node> badgeObject_;
    /// By `QuestTop::HoldingType`.
    std::vector<Ref<Sprite>> badgeSprites_;
    /// Where it stands while its neighbour is still hidden.
    Vec2 beginnerPosition_{0};

    std::optional<QuestRules::CategoryLock> lock_;
    OrsolResponse::QuestTop::HoldingType holdingType_{};
};

/// The current special mission. Transparent until its picture has arrived.
class QuestBanner : public Component {
public:
    void Init(const RefList<OrsolResponse::QuestBunner>& banners);
    void Bind(Fields& f) override;

private:
    void OnClicked();

    Handle<Image> bannerImage_;
    Handle<Button> button_;
    Handle<Text> endDate_;
};

/// The quest top.
class QuestSelect : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override { StartRoutine(QuestTopConnections()); }
    /// The player may leave before the reply, and other screens carry the raid button too.
    void OnDestroy() override { QuestMenuButtons::isActive = true; }

private:
    Routine QuestTopConnections();

    std::vector<Handle<QuestPlate>> mainQuestPlateList_;
    Handle<QuestBanner> banner_;
    Handle<QuestMenuButtons> menuButtons_;
};
