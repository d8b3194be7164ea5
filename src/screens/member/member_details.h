#pragma once

#include "screens/member/affection_plates.h"
#include "screens/member/member_rules.h"
#include "ui/popups/base_dialog.h"

class CharaLevelRewardWindowListPlate : public Component {
public:
    /// The row grows by a line for each further reward.
    void SetData(int level, const std::vector<std::string>& rewards);
    void SetObtain(bool yn);

    void Bind(Fields& f) override;

private:
    Handle<Text> title_, raward_;
    Handle<Node> goIcon_;
};

/// What each affection level brings.
class MemberDetailsCharaLevelRewardWindow : public Orsol::UI::BaseDialog {
public:
    static Handle<MemberDetailsCharaLevelRewardWindow> CraeteWindow();
    void SetData(int level, const std::vector<MemberRules::LevelReward>& rewards);

    void Bind(Fields& f) override;

private:
    Handle<Node> rectTransformGroup_;
};

class MemberDetailsProfile : public Component {
public:
    /// An absent member leaves the panel as it is.
    void SetData(const Ref<OrsolResponse::UserChara>& chara);
    void SetBtnRoomMateActive(bool isRoomMate);

    void Bind(Fields& f) override;

private:
    Handle<Text> charaName_, level_, limitbreak_, hpSynchroRate_, atkSynchroRate_;
    Handle<Text> bitrhday_, constellation_, bloodtype_, height_, description_, voice_;
    Handle<AffectionGauge> gauge_;
    Handle<Node> goBtnRoomMate_, goRoommateMark_;
};

/// The scene MEMBERDETAILS.
class MemberDetails : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void ShowLevelupRewardWindow();
    Routine OnClickFavoriteButtton();
    Routine SetFavoriteMember(int charaId);

    Handle<MemberDetailsProfile> profile_;
};

/// Absent when the player gave the request up.
Task<Ref<OrsolResponse::MemberDetails>> FetchMemberDetails(int charaId);
