#pragma once

#include "data/records/member.h"
#include "screens/member/affection_plates.h"
#include "ui/popups/base_dialog.h"
#include "ui/widgets/paged_list.h"

/// What a member's next limit break brings and costs, and its button.
class MemberLimitbreakInfomationWindow : public Component {
public:
    /// Without a preview she has had all her limit breaks.
    void SetData(const OrsolResponse::UserChara& chara, int possessionGold,
                 const Ref<OrsolResponse::LimitbreakCharaResult>& result);
    /// Empties the panel and hides its button.
    void Reset();

    void Bind(Fields& f) override;

private:
    void ShowItems(const RefList<OrsolResponse::UseItem>& items);

    Handle<Text> limitBreakCount_, level_, requireGold_, gold_;
    Handle<PagedList> items_;
    Handle<Node> goAlertLevel_, goAlertGold_, goAlertItem_, goAlertMax_, button_;
};

class MemberLimitbreakMemberInfomation : public Component {
public:
    void SetData(const OrsolResponse::UserChara& chara);

    void Bind(Fields& f) override;

private:
    Handle<Text> memberName_, memberLevel_;
    Handle<AffectionGauge> gauge_;
};

class MemberLimitbreakDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<MemberLimitbreakDialog> CraeteWindow();
    void SetData(std::string count, std::string levelLimit, bool isLevelupSkills);

    void Bind(Fields& f) override;

private:
    void OnClickCloseButton();

    Handle<Text> limitbreakCount_, levelLimit_;
    Handle<Node> goMessageText_;
};
