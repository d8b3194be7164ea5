/*
 * Lets the player pick a gift and a number, and carries the giving through to the member's
 * reaction. GiveItem leads the whole path: confirmation, request, local changes, refreshed lists,
 * result popups and finally the reaction script. The plate for the number holds the selected item
 * id, which the other methods read back from it. Once the server has accepted the gift, the popups
 * and the reaction follow even if a later refresh is given up.
 */
#include "screens/member/member_give_item.h"

#include "app/now_loading.h"
#include "data/game_data.h"
#include "data/item_util.h"
#include "data/user_data_util.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "screens/member/member_details.h"
#include "screens/member/member_menu_buttons.h"
#include "stage/dvn/dvn.h"
#include "ui/flows/levelup_bonus.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/member_windows.h"
#include "ui/staging/script_driver.h"

using MemberRules::ChosenMember;
using namespace Orsol::UI;
using R = OrsolResponse;

ENGINE_COMPONENT(MemberGiveItem);

namespace {

/// Then a gift is enjoyed, but brings no experience.
bool IsAtTop(const R::UserChara& chara) { return chara.level >= chara.maxLevel; }

/// What the gift has changed, so that the screen is right even if the refreshes are given up.
void Apply(const R& reply, int itemId, int itemCount) {
    const auto& result = *reply.memberGiftResult;
    ItemUtil::DecreaseItem(itemId, itemCount);
    UserDataUtil::TakeCurrencies(reply.userData);
    if (result.levelupBonus) ItemUtil::GainItems(result.levelupBonus->items);
    const auto chara = ChosenMember(), after = result.userChara;
    // The chosen member is looked up after the reply; if she is no longer the one who got the
    // gift, her record must not take over these levels.
    if (after->charaId != chara->charaId) return;
    chara->level = after->level;
    chara->exp = after->exp;
    chara->nextLevelExp = after->nextLevelExp;
    chara->nickname = after->nickname;
}

}  // namespace

void MemberGiveItem::Bind(Fields& f) {
    f("giveItemList", giveItemList_);
    f("inputNumPlate", inputNumPlate_);
    f("reachedLevelPlate", reachedLevelPlate_);
    f("panels", panels_);
}

void MemberGiveItem::OnStart() {
    giveItemList_->iconClickedAction = {this, &MemberGiveItem::SetItem};
    inputNumPlate_->onValueChanged = {this, [this](int exp) { reachedLevelPlate_->AddExp(exp); }};
    inputNumPlate_->onClickOkButton = {this, &MemberGiveItem::GiveItem};
    ShowGifts();
}

void MemberGiveItem::ShowGifts() {
    const auto chara = ChosenMember();
    reachedLevelPlate_->Init(chara->level, chara->maxLevel, chara->exp, chara->nextLevelExp);
    const auto gifts = MemberRules::GiftItems();
    // The gift on the plate stays selected while it is in the list; otherwise the first one is
    // taken, or id 0 if there is none. With gifts 3, 7 and 9 and 7 selected, 7 stays, and once 7
    // has gone 3 follows.
    auto selected = gifts.Find([this](const auto& item) { return item->itemId == inputNumPlate_->ItemId(); });
    if (!selected && !gifts.empty()) selected = gifts.front();
    SetItem(selected ? selected->itemId : 0);
    // SetItem has to come first, because the list is told the id that the plate now holds.
    giveItemList_->SetData(gifts, inputNumPlate_->ItemId());
}

void MemberGiveItem::SetItem(int itemId) {
    const auto owned = ItemUtil::GetUserItem(itemId);
    // A copy, so that clearing the experience below leaves the player's own item untouched. An
    // item not owned becomes a default record.
    auto item = owned ? *owned : R::UserItem();
    if (IsAtTop(*ChosenMember())) item.exp = 0;
    inputNumPlate_->SetData(item, MemberRules::GiftRate(GameData::charaDetailsCharaId, itemId));
}

Routine MemberGiveItem::GiveItem(std::string itemName, int itemCount) {
    const int itemId = inputNumPlate_->ItemId();
    if (itemId == 0 || itemCount == 0) co_return;
    // A copy of the record, because Apply overwrites the live one and the popups need the level
    // and experience from before the gift.
    const auto before = MakeRef<R::UserChara>(*ChosenMember());
    const char* caution = IsAtTop(*before) ? "※親愛度が上限に達しているため、\n経験値は獲得できません"
                                           : "※上限レベルを超えた分の経験値は\n獲得できませんのでご注意ください";
    const auto box = ConfirmDialog::CreateCancelOkDialog(
        "確認", Format("「{0}」に\n「{1}」を{2}個贈ります\nよろしいですか？\n\n<color=red>{3}</color>", before->name,
                       itemName, itemCount, caution));
    box->SetSize(460, 310);
    const DialogResult answer = co_await box->ShowAndWait();
    if (!answer.IsPositive()) co_return;

    const auto result = co_await GiveItemConnections(itemId, itemCount);
    if (!result) co_return;
    // The plates already show the new state behind the popups. The reaction comes last, as it
    // hides the panels.
    ShowGifts();
    co_await ShowWindow(result, before);
    co_await GiveItemReaction(result->reaction);
}

Task<Ref<R::MemberGiftResult>> MemberGiveItem::GiveItemConnections(int itemId, int itemCount) {
    const NowLoading::Guard loading;
    const int charaId = ChosenMember()->charaId, level = ChosenMember()->level;
    const Reply reply =
        co_await Request([&](auto done) { NetworkAPI::GiveItem(charaId, level, itemId, itemCount, done); });
    if (!reply) co_return nullptr;
    // Comes before the refreshes, each of which can be given up.
    Apply(*reply, itemId, itemCount);

    const auto bonus = reply->memberGiftResult->levelupBonus;
    const bool hasCostumes = bonus && !bonus->costumes.empty();
    const bool refreshed = co_await RefreshItems();
    Ref<R::MemberDetails> details;
    // Each refresh runs only if the one before it succeeded.
    if (refreshed) details = co_await FetchMemberDetails(charaId);
    if (details) {
        // In place, for the screens below show the same record.
        *GameData::memberDetails = *details;
        co_await RefreshInTurn(RefreshCharas, hasCostumes ? RefreshCostumes : nullptr);
    }
    // Returned even after a failed refresh, since null would tell GiveItem that no gift was given.
    co_return reply->memberGiftResult;
}

Routine MemberGiveItem::ShowWindow(Ref<R::MemberGiftResult> result, Ref<R::UserChara> before) {
    const auto& after = *result->userChara;
    std::vector<Handle<BaseDialog>> popups;
    // Judged by the level before the gift: going from 9 to a maximum of 10 still shows the
    // experience window, starting at 10 does not.
    if (!IsAtTop(*before))
        popups.push_back(CharaGetExpWindow::CreateWindow(
            before->charaId, before->level, before->exp, before->nextLevelExp, after.level, after.exp,
            after.nextLevelExp, before->maxLevel, result->favoriteFlag == 1));
    if (result->levelupBonus) AddLevelupBonus(popups, *result->levelupBonus);
    return CharaUtil::ShowWindow(popups);
}

Routine MemberGiveItem::GiveItemReaction(int reaction) {
    ShowMemberScreen(panels_, false);
    const auto script = dvn::Scripts().AddStartScript(
        "Member/Details/giveitem", dvn::Args(GameData::charaDetailsCharaId, reaction, StagedMember::kChosenBank));
    // The panels stay hidden until the script has ended.
    co_await dvn::WaitEnd(script);
    ShowMemberScreen(panels_, true);
}
