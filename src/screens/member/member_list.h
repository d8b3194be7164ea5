#pragma once

#include "data/records/member.h"
#include "data/records/player.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"

using MemberCampaigns = RefList<OrsolResponse::MemberPresentCampaign>;

/// One member of the list. A tap receives her present, or opens her details.
class MemberListPanel : public Component {
public:
    /// Her present was refused: its campaign may have ended meanwhile.
    Action onPresentRefused;

    void InitItem(const OrsolResponse::UserChara& member, int index);
    /// 0 for none.
    void UpdateItem(int presentCampaignId, int birthdayCampaignId);
    int CharaId() const { return charaId_; }

    void Bind(Fields& f) override;

private:
    void OnTap();
    Routine GetMemberDetails(int charaId);
    Routine GetMemberPresent(int charaId, int campaignId);

    Handle<Image> charaImage_, charaNameImage_;
    Handle<engine::RectTransform> nameGroupTransform_;
    Handle<Text> levelText_;
    Handle<Node> goRoomMatePlate_, presentIconImage_, birthdayIconImage_;
    int charaId_ = 0, presentCampaignId_ = 0, birthdayCampaignId_ = 0;
    bool isObtain_ = false;
};

/// A page of the list: members of one ordinal.
class MemberListGroup : public Component {
public:
    /// Fills the page the first time that it comes into view.
    void PanelActive(bool active, const RefList<OrsolResponse::UserChara>& members);
    void UpdateData(MemberCampaigns campaigns);
    int Size() const { return static_cast<int>(memberPanels_.size()); }
    bool IsInit() const { return isInit_; }
    int Ordinal() const { return ordinal_; }

    void Bind(Fields& f) override { f("memberPanels", memberPanels_); }

private:
    std::vector<Handle<MemberListPanel>> memberPanels_;
    MemberCampaigns campaiginList_;
    int ordinal_ = 0;
    bool isInit_ = false;
};
