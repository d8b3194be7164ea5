/*
 * Offers a member's next limit break and carries it out. ConfirmLimitbreakMember fetches a preview
 * into confirmResult_ and shows it; LimitbreakMember then uses that same preview for the result
 * dialog and the local records. After the dialog the next preview is fetched while the script
 * plays.
 */
#include "screens/member/member_limitbreak.h"

#include "data/game_data.h"
#include "data/item_util.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "screens/member/member_menu_buttons.h"
#include "screens/member/member_rules.h"
#include "stage/dvn/dvn.h"
#include "ui/staging/script_driver.h"

using MemberRules::ChosenMember;
using R = OrsolResponse;

ENGINE_COMPONENT(MemberLimitbreak);

namespace {

Handle<MemberLimitbreakDialog> ResultDialog(const R::UserChara& before, const R::UserChara& after, bool skillsRose) {
    constexpr auto kChange = "{0} → <color=green>{1}</color>";
    const auto dialog = MemberLimitbreakDialog::CraeteWindow();
    dialog->SetData(Format(kChange, before.limitbreakCount, after.limitbreakCount),
                    Format(kChange, before.maxLevel, after.maxLevel), skillsRose);
    return dialog;
}

// The new values and the costs both come from the preview, so it must be the one made for this
// very limit break.
void Apply(const R::LimitbreakCharaResult& preview, R::UserChara& chara) {
    chara.maxLevel = preview.userChara->maxLevel;
    chara.limitbreakCount = preview.userChara->limitbreakCount;
    chara.nextLevelExp = preview.userChara->nextLevelExp;
    GameData::userData->gold -= preview.requireGold;
    for (const auto& item : preview.useItemList) ItemUtil::DecreaseItem(item->itemId, item->useCount);
    GameData::memberDetails->limitbreakFlag = 0;
}

}  // namespace

void MemberLimitbreak::Bind(Fields& f) {
    f("infoWindow", infoWindow_);
    f("memberInfomation", memberInfomation_);
    f.Handler("OnClickLimitBreakButton", this, &MemberLimitbreak::LimitbreakMember);
}

Routine MemberLimitbreak::ConfirmLimitbreakMember() {
    const auto chara = ChosenMember();
    // Should the request be given up, the last preview must not stay on offer.
    confirmResult_ = nullptr;
    infoWindow_->Reset();
    memberInfomation_->SetData(*chara);
    // At the maximum no request is made, and the panel gets a null preview.
    if (chara->limitbreakCount != chara->maxLimitbreakCount) {
        const Reply reply =
            co_await Request([&](auto done) { NetworkAPI::ConfirmLimitbreakMember(chara->charaId, done); });
        if (!reply) co_return;
        confirmResult_ = reply->limitbreakCharaResult;
    }
    infoWindow_->SetData(*chara, GameData::userData->gold, confirmResult_);
}

Routine MemberLimitbreak::LimitbreakMember() {
    PlayOk();
    const auto chara = ChosenMember();
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::LimitbreakMember(chara->charaId, done); });
    if (!reply) co_return;
    // A reply without this result counts as no rise in skills.
    const bool skillsRose = reply->limitbreakMemberResult && reply->limitbreakMemberResult->levelupMemberSkill == 1;
    // The dialog is filled before Apply changes the record; afterwards a step from 1 to 2 would
    // read as 2 to 2.
    const auto dialog = ResultDialog(*chara, *confirmResult_->userChara, skillsRose);
    Apply(*confirmResult_, *chara);
    const std::vector<Handle<Node>> panels{infoWindow_->GetNode(), memberInfomation_->GetNode()};
    ShowMemberScreen(panels, false);
    co_await dialog->ShowAndWait();

    // Not awaited, so the request runs alongside the script. It clears confirmResult_, and so must
    // follow Apply.
    StartRoutine(ConfirmLimitbreakMember());
    const auto script = dvn::Scripts().AddStartScript(
        "Member/Details/limitbreak",
        dvn::Args(chara->charaId, chara->limitbreakCount, chara->maxLimitbreakCount, StagedMember::kChosenBank));
    co_await dvn::WaitEnd(script);
    ShowMemberScreen(panels, true);
    // Apply does not touch her skills, so the members are fetched again when these have risen.
    if (skillsRose) co_await RefreshCharas();
}
