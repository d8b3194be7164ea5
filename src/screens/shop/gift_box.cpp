/*
 * Shows waiting gifts, the history of receipts and messages on three tabs, and receives gifts
 * singly or in batches. All of them draw on box_, which GetGiftBoxTop replaces as a whole; the
 * plates read it by index when they are filled. A receipt sends the ids, refreshes the player's
 * own data, starts the popups that Result builds, and then fetches the box again. Reading a new
 * message also ends with that fetch, so the lists follow the server's answer instead of being
 * edited here.
 */
#include "screens/shop/gift_box.h"

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "screens/shop/gift_windows.h"
#include "ui/flows/costume_story_notice.h"
#include "ui/flows/popup_flows.h"
#include "ui/popups/info_windows.h"
#include "ui/popups/member_windows.h"

using namespace Orsol::UI;
using R = OrsolResponse;

ENGINE_COMPONENT(GiftBox);

namespace {

struct TabTexts {
    const char *subTitle, *notice, *noContents;
};
/// By `GiftBox::TabType`.
constexpr std::array<TabTexts, 3> kTabTexts{{
    {"プレゼント", "受取期限に達したものは自動的に削除されます", "受け取れるプレゼントはありません"},
    {"受取履歴", "受取後30日経過したものは自動的に削除されます", "受信履歴はありません"},
    {"メッセージ", "表示期限に達したものは自動的に削除されます", "確認できるメッセージはありません"},
}};

}  // namespace

void GiftBox::Bind(Fields& f) {
    f("tabs", tabs_);
    f("goGiftList", giftList_);
    f("goMessageList", messageList_);
    f("subTitleText", subTitleText_);
    f("noticeText", noticeText_);
    f("noContentsText", noContentsText_);
    f("goReceiveButtonParent", goReceiveButtonParent_);
    f("multipleReceiveButton", multipleReceiveButton_);
    f("exclusionGemReceiveButton", exclusionGemReceiveButton_);
    f("exclusionCostumeReceiveButton", exclusionCostumeReceiveButton_);
    f.Handler("OnClickTab", this, &GiftBox::OnClickTab);
    f.Handler("OnClickMultipleReceiveButton", this, &GiftBox::OnClickMultipleReceiveButton);
    f.Handler("OnClickExclusionGemReceiveButton", this, &GiftBox::OnClickExclusionGemReceiveButton);
    f.Handler("OnClickExclusionCostumeReceiveButton", this, &GiftBox::OnClickExclusionCostumeReceiveButton);
}

void GiftBox::OnStart() {
    // One list serves both gifts and history, so the source is chosen from the current tab at each
    // filling. The callback goes through box_ instead of keeping a list, which lets it stay valid
    // when the box is replaced.
    giftList_->FillWith<GiftPlate>(this, [this](GiftPlate& plate, int index) {
        plate.onClickReceive = {this, &GiftBox::GetGiftConnections};
        currentTabType_ == TabType::Gift ? plate.SetData(*box_->gifts[index]) : plate.SetData(*box_->history[index]);
    });
    messageList_->FillWith<MessagePlate>(this, [this](MessagePlate& plate, int index) {
        plate.onClickConfirm = {this, &GiftBox::ReadMessage};
        plate.SetData(box_->messages[index]);
    });
    SetTabActive(TabType::Gift);
    // The box is still the empty one from the header, so this disables all three buttons until the
    // first reply.
    SetReceiveButtonInteractable();
    StartRoutine(GetGiftBoxTop());
}

Routine GiftBox::GetGiftBoxTop() {
    const Reply reply = co_await Request(NetworkAPI::GetGiftBox);
    // On failure the previous box and its display stay.
    if (!reply) co_return;
    box_ = reply->giftBox;
    SetReceiveButtonInteractable();
    SetListData(true);
}

void GiftBox::SetTabActive(TabType tab) {
    currentTabType_ = tab;
    tabs_->Select(int(tab));
    const TabTexts& texts = kTabTexts.at(int(tab));
    subTitleText_->text = texts.subTitle;
    noticeText_->text = texts.notice;
    noContentsText_->text = texts.noContents;
    goReceiveButtonParent_->SetActive(tab == TabType::Gift);
    giftList_->SetActive(tab != TabType::Message);
    messageList_->SetActive(tab == TabType::Message);
}

void GiftBox::SetListData(bool keepsPage) {
    const auto& list = currentTabType_ == TabType::Message ? messageList_ : giftList_;
    // The order of the sizes must match TabType, whose value is the index.
    const int count = std::array{box_->gifts.size(), box_->history.size(), box_->messages.size()}[int(currentTabType_)];
    const int firstShown = list->Page() * list->PageSize();
    // Goes back to the same page if it still has entries. On page 2 with 10 to a page the first
    // entry is 20: a count of 25 keeps that place, while a count of 20 returns to the start, as
    // after receiving the last gifts of a page.
    list->Show(count, keepsPage && firstShown < count ? firstShown : 0);
}

// Keeps the order of the list and skips the excluded type without counting it: of 25 gifts with 3
// gems among them, excluding Gem leaves 22, and the first 20 of those are returned. None excludes
// no real type, so it stands for a plain batch.
std::vector<int> GiftBox::GetReceiveGiftIds(const RefList<R::Gift>& gifts, GiftType exclusionType) {
    constexpr std::size_t kMostAtOnce = 20;
    std::vector<int> ids;
    for (const auto& gift : gifts)
        if (GiftType(gift->type) != exclusionType && ids.size() < kMostAtOnce) ids.push_back(gift->id);
    return ids;
}

// Asks the same function that a press uses, so a button is enabled exactly when its batch would
// not be empty.
void GiftBox::SetReceiveButtonInteractable() {
    multipleReceiveButton_->interactable = !GetReceiveGiftIds(box_->gifts, GiftType::None).empty();
    exclusionGemReceiveButton_->interactable = !GetReceiveGiftIds(box_->gifts, GiftType::Gem).empty();
    exclusionCostumeReceiveButton_->interactable = !GetReceiveGiftIds(box_->gifts, GiftType::Costume).empty();
}

void GiftBox::OnClickTab(int index) {
    PlayOk();
    SetTabActive(TabType(index));
    // Starts at the first entry, because gifts and history share a list and its page belongs to
    // the tab just left.
    SetListData(false);
}

void GiftBox::ReceiveAllBut(GiftType exclusionType) {
    PlayOk();
    GetGiftConnections(GetReceiveGiftIds(box_->gifts, exclusionType));
}

Routine GiftBox::GetGiftRoutine(std::vector<int> giftIds) {
    static constexpr std::array kRefreshes{RefreshCostumes, RefreshItems, RefreshCharas, RefreshDioramaItems};
    // Lives until the routine ends, so it also covers the refreshes and the final fetch of the
    // box.
    const NowLoading::Guard loading;
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetGift(giftIds, done); });
    if (reply) {
        // The gifts are the player's now, so a list that cannot be fetched holds back neither the others nor the news.
        for (const auto refresh : kRefreshes) {
            // Awaited one after another and before Result, which looks up members in the player's
            // data and leaves out costumes whose member it cannot find. If a scene change begins
            // meanwhile, the routine ends without popups or another fetch.
            co_await refresh();
            if (SceneControlHelper::IsLoading()) co_return;
        }
        // Started but not awaited, so the box is fetched again while the popups are being shown.
        StartRoutine(CharaUtil::ShowWindow(Result(*reply->getGiftResult)));
        orsol::SoundHelper::PlaySe(orsol::SoundHelper::SeID::LoginBonusSP);
    }
    // Also after a refusal, which may be for a gift that has expired meanwhile.
    if (!SceneControlHelper::IsLoading()) co_await GetGiftBoxTop();
}

std::vector<Handle<BaseDialog>> GiftBox::Result(const R::GetGiftResult& result) {
    const auto list = ReceiveGiftWindow::CreateWindow();
    list->SetData(result.getGifts);
    std::vector<Handle<BaseDialog>> popups{list};

    std::vector<int> newcomers = result.getNewCharaIds;
    const auto welcome = [&](const R::UserChara& member) {
        // Erasing the id makes sure that a newcomer is announced once, directly after the first of
        // their costumes. With newcomer 7 and two costumes for 7 the order is costume, new member,
        // costume.
        if (std::erase(newcomers, member.charaId) > 0)
            popups.push_back(GetNewMemberWindow::CreateWindow(member.charaId, member.shortName));
    };
    for (const auto& costume : result.costumes) {
        const auto member = CharaUtil::GetUserChara(costume->charaId);
        if (!member) continue;
        popups.push_back(GetItemWindow::CreateNewCostumeDialog(member, costume));
        welcome(*member);
    }
    for (const auto& outfit : result.modelCostumes) {
        const auto member = CharaUtil::GetUserChara(outfit->charaId);
        if (!member) continue;
        popups.push_back(
            GetItemWindow::CreateNewModelCostumeDialog(member->shortName, outfit->name, outfit->costumeIconId));
        welcome(*member);
    }
    if (!result.newCostumeScenario.empty()) popups.push_back(CreateCostumeStoryNotice(result.newCostumeScenario));
    return popups;
}

Routine GiftBox::ReadMessage(Ref<R::Message> message) {
    const bool isUnread = message->read == 0;
    // An unread message is reported to the server first and is not opened if that fails; one
    // already read opens without a request.
    if (isUnread) {
        const Reply reply = co_await Request([&](auto done) { NetworkAPI::ReadMessage(message->id, done); });
        if (!reply) co_return;
    }
    const auto popup = MessageWindow::CreateWindow();
    popup->SetData(message->title, message->body);
    popup->Show();
    // The message is already on screen here; the fetch brings its new read state into the list.
    if (isUnread) co_await GetGiftBoxTop();
}
