/*
 * Presents the last play and offers it once more. `GetGachaTop` asks for the catalogue first,
 * because the replay button and the box texts depend on it, then shows the costumes one by one,
 * each waiting for the announcements of the one before, then the items and finally the notices. A
 * blocking node is active during all of this. `GachaResultArgments::isPresented` tells a first
 * showing from a return, on which icons appear but no popups. The ways out go through the gacha
 * top, whose arguments say what it should open with.
 */
#include "screens/gacha/gacha_result.h"

#include "data/records/item.h"
#include "data/screen_arguments.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "kp/local_save.h"
#include "net/collection_endpoints.h"
#include "net/request_chain.h"
#include "ui/costume/costume_specs_window.h"
#include "ui/flows/costume_flows.h"
#include "ui/flows/costume_story_notice.h"
#include "ui/flows/popup_flows.h"
#include "ui/flows/social_post.h"
#include "ui/navigation/scene_links.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/gacha_gift_window.h"
#include "ui/popups/member_windows.h"
#include "ui/popups/text_windows.h"

using namespace Orsol::UI;
using BoxEmptyType = GachaResult::BoxEmptyType;
using Kp::SceneID;

ENGINE_COMPONENT(GachaResult);

namespace {

// `whichBox` goes straight behind the message, so it brings its own line breaks, or is empty when
// the gacha is unknown.
Handle<BaseDialog> CreateBoxEmptiedNotice(BoxEmptyType type, const std::string& whichBox) {
    std::string title, message = "BOXの中身が０になりました。";
    switch (type) {
        case BoxEmptyType::NextBox:
            title = "BOX切り替え";
            message += "\n次のBOXへ切り替わりました。";
            break;
        case BoxEmptyType::Reset:
            title = "BOXリセット";
            message += "\nBOXをリセットしました。";
            break;
        case BoxEmptyType::Finish:
            title = "BOX終了";
            break;
    }
    return ConfirmDialog::CreateOkDialog(title, message + whichBox);
}

// Each line begins with a line break, so the result can be appended to a message as it is. One
// prize may give several lines: an item and 100 gems make two.
std::string PrizeLines(const OrsolResponse::BoxLotReward& prize) {
    std::string lines;
    const auto add = [&](const std::string& line) { lines += Format("\n<color=lime>{0}</color>", line); };
    if (prize.costume) {
        // The name in the player's own data comes first. The one sent with the prize serves for a
        // member who is not found there.
        const auto member = CharaUtil::GetUserChara(prize.costume->charaId);
        add(Format("【{0}】{1}", prize.costume->name, member ? member->name : prize.costume->charaName));
    }
    if (prize.item) add(Format("{0}×{1}", prize.item->name, prize.item->count));
    if (prize.gem > 0) add(Format("ジェム×{0}", prize.gem));
    if (prize.gold > 0) add(Format("ゴールド×{0}", prize.gold));
    return lines;
}

}  // namespace

void GachaResult::Bind(Fields& f) {
    f("costumeIconTemplate", costumeIconTemplate_);
    f("itemIconTemplate", itemIconTemplate_);
    f("listParent", listParent_);
    f("goNewMemberInfomation", newMemberInformation_);
    f("replayButton", replayButton_);
    f("block", block_);
    f("tweetCamera", tweetCamera_);
    f.Handler("OnClickReplayGacha", this, &GachaResult::OnClickReplayGacha);
    f.Handler("OnClickGachaTop", this, &GachaResult::OnClickGachaTop);
    f.Handler("OnClickTwitterButton", this, &GachaResult::TweetDiorama);
}

Routine GachaResult::GetGachaTop() {
    block_->SetActive(true);
    const Reply reply = co_await Request(NetworkAPI::GetGachaTop);
    // The block stays active here, as another scene is already on its way.
    if (!reply && SceneControlHelper::IsLoading()) co_return;
    // The draw has been paid for, so it is shown even without the reply.
    if (reply) {
        // Tells a missing reply from a reply that does not list the gacha. `gacha_` is empty in
        // both cases, but `ShowNotices` treats them differently.
        hasCatalogue_ = true;
        gacha_ = GachaCatalog::FindGacha(reply->lotTop->lotParamDictionary, GachaResultArgments::playGachaId);
        GachaCatalog::EndTimeLimitIfDrawn(*reply->lotTop);
    }
    SetReplayGachaInfo();
    co_await ShowGachaResult();
    block_->SetActive(false);
}

void GachaResult::SetReplayGachaInfo() {
    // `replay_` is set only when `gacha_` is, and the button is activated only when `replay_` is.
    // `OnClickReplayGacha` dereferences both without a check and relies on this.
    if (gacha_) replay_ = GachaOffer::Replay(*gacha_);
    if (!replay_) return;
    replayButton_->SetActive(true);
}

// The layout has room for two rows.
void GachaResult::CenterShortList() {
    // Up to one row of results is narrowed to its own width and moved down by half a row. With 5
    // columns, 3 results, cells 100 high and a spacing of 10, the grid gets 3 columns and 55 more
    // padding on top. The minimum of 1 keeps an empty result from asking for zero columns.
    const int count = play_->getCostumeList.size() + play_->getItemList.size();
    if (count > listParent_->columns) return;
    listParent_->columns = std::max(count, 1);
    listParent_->padding.top += (listParent_->cellSize.y + listParent_->spacing.y) / 2;
}

Routine GachaResult::ShowGachaResult() {
    // Reads the old value and sets the flag before the first wait, so a player who leaves halfway
    // through the announcements does not get them again on return.
    const bool isReturn = std::exchange(GachaResultArgments::isPresented, true);
    CenterShortList();
    for (const auto& drawn : play_->getCostumeList) {
        // Going back can lead here again after a costume has been stored or sold.
        const Costume costume = CostumeUtil::GetUserCostume(drawn->possessionId);
        if (!costume) continue;
        ShowCostume(costume, drawn->newFlag == 1);
        // Waiting inside the loop holds back the next icon until the popups for this one are
        // closed.
        if (!isReturn) co_await Announce(costume, drawn->newFlag == 1);
    }
    ShowItems();
    if (!isReturn) co_await ShowNotices();
}

void GachaResult::ShowCostume(Costume costume, bool isNew) {
    const auto icon =
        costumeIcons_.emplace_back(costumeIconTemplate_->Instantiate(listParent_->GetNode())->Get<CostumeIconA>());
    icon->SetData(CharaUtil::GetUserChara(costume->charaId), costume);
    icon->ShowNewMark(isNew);
    icon->onTapped = {this, &GachaResult::OnTapIcon};
}

Routine GachaResult::Announce(Costume costume, bool isNew) {
    const Chara member = CharaUtil::GetUserChara(costume->charaId);
    // Removing the id makes the introduction happen once per member: if two drawn costumes belong
    // to new member 7, the first removes the 7 and the second finds nothing to remove.
    const bool hasJoined = play_->getNewCharaIds.RemoveIf([&](int id) { return id == costume->charaId; }) > 0;
    if (hasJoined) co_await ShowNewMemberInfomation(member);
    // Checked after the introduction, which depends on the member alone and not on whether the
    // costume is new.
    if (!isNew) co_return;
    const auto notice = NewCostumeWindow::CreateWindow();
    notice->SetData(member, costume);
    co_await notice->ShowAndWait();
}

Routine GachaResult::ShowNewMemberInfomation(Chara member) {
    // Turns the tap callback into something to wait for: the window gets the signal, and the
    // routine resumes when it fires.
    const engine::Pending<> tapped;
    newMemberInformation_->Show(member->charaId, member->name, tapped.Signal());
    co_await tapped.Get();
}

void GachaResult::ShowItems() {
    for (const auto& item : play_->getItemList) {
        const auto icon = itemIconTemplate_->Instantiate(listParent_->GetNode())->Get<ItemIcon>();
        icon->SetData(item->itemId, item->icon, item->count);
        icon->ShowCountText(true);
    }
}

Routine GachaResult::ShowNotices() {
    std::vector<Handle<BaseDialog>> notices;
    if (const auto& gift = play_->lotFreeGift) {
        const auto bonus = GachaGiftWindow::CreateWindow();
        bonus->SetTitle("獲得したおまけ");
        bonus->SetData(gift->giftCostumes, gift->giftItems, nullptr, gift->freeGem, gift->friendPoint, gift->gold);
        notices.push_back(bonus);
    }
    if (!play_->newCostumeScenario.empty()) notices.push_back(CreateCostumeStoryNotice(play_->newCostumeScenario));
    // Of a box that the server no longer lists nothing is said.
    const auto box = gacha_ || !hasCatalogue_ ? play_->lotBoxInfo : nullptr;
    // If the catalogue request failed, the box notices still appear, only without the box number.
    const std::string whichBox = gacha_ ? Format("\n\n現在のBOX:{0}/{1}", gacha_->boxNo, gacha_->maxBoxNo) : "";
    // An `emptyType` of 0 means that the box was not emptied, so there is nothing to tell.
    if (box && box->emptyType > 0) notices.push_back(CreateBoxEmptiedNotice(BoxEmptyType(box->emptyType), whichBox));
    co_await CharaUtil::ShowWindow(std::move(notices));
    // The last, for its button leads away.
    if (box && !box->specialRewards.empty()) co_await ShowFeaturedPrizes(box, whichBox);
}

Routine GachaResult::ShowFeaturedPrizes(Ref<OrsolResponse::LotBoxInfo> info, std::string whichBox) {
    std::string message = "目玉アイテムを獲得しました。\n";
    for (const auto& prize : info->specialRewards) message += PrizeLines(*prize);
    // The hint on moving to the next box is added only if that has not happened yet and a further
    // box exists. Box 2 of 5 gets it; box 5 of 5 does not.
    const bool hasMovedOn = BoxEmptyType(info->emptyType) == BoxEmptyType::NextBox;
    const bool hasNextBox = gacha_ && gacha_->boxNo < gacha_->maxBoxNo;
    if (!hasMovedOn && hasNextBox)
        message +=
            "\n\n目玉アイテムをすべて獲得すると、\n「BOXの中身」内の「次のBOXへ進む」\nボタンで進めることができます。";
    message += whichBox;
    if (gacha_) {
        // Counts down from the size of the box: 100 prizes with 37 played read as 63/100.
        const int prizes = gacha_->boxMaxPlayCount;
        message += Format("\n残り報酬:{0}/{1}", prizes - gacha_->boxPlayCount, prizes);
    }

    const ButtonList closeOrLook{ButtonArgment::Close().WithId(1),
                                 ButtonArgment::Of(ButtonType::Other, nullptr, "BOXの中身へ").WithId(2)};
    const auto box = ConfirmDialog::CreateDialog("目玉アイテム獲得", message,
                                                 hasMovedOn ? ButtonList{ButtonArgment::Ok()} : closeOrLook);
    box->SetSize(450, 350);
    const DialogResult choice = co_await box->ShowAndWait();
    if (choice.type != ButtonType::Other) co_return;
    ReturnToPlayedGacha();
    // Set after the scene has been pushed, as the gacha's id is in `ReturnToPlayedGacha`, so both
    // rely on the gacha top reading its arguments later.
    GachaTopArgments::isShowBoxDetail = true;
}

void GachaResult::OnTapIcon(Chara chara, Costume costume) {
    PlayOk();
    const auto details = CostumeSpecsWindow::CreateSingleStatusWindow(chara, costume, false);
    // The window can change the lock while the icons stay on screen behind it. The match is by
    // possession id, since two icons may show the same kind of costume.
    details->onChangedCostumeLockStat = {this, [this](Costume changed) {
                                             for (const auto& icon : costumeIcons_)
                                                 if (icon->UserCostumeId() == changed->possessionId)
                                                     icon->UpdateLockInfo(changed->lockFlag);
                                         }};
    details->Show();
}

void GachaResult::OnClickReplayGacha() {
    PlayOk();
    // When this check raises its alert, the replay is not even offered for confirmation.
    if (CostumeUtil::CheckAndShowCostumeOverAlertDialog()) return;
    // If the replay is refused or its fetching fails, the player is taken to the gacha top on this
    // gacha, as the offer held here is out of date by then.
    StartRoutine(PlayGacha(GachaResultArgments::playGachaId, gacha_->name, *replay_, {this, &ReturnToPlayedGacha}));
}

void GachaResult::OnClickGachaTop() {
    PushFromHome(SceneID::GACHATOP);
    // Resets the arguments where `ReturnToPlayedGacha` names the played gacha, which is the
    // difference between the two ways back.
    GachaTopArgments::Init();
    PlayOk();
}

void GachaResult::ReturnToPlayedGacha() {
    PushFromHome(SceneID::GACHATOP);
    GachaTopArgments::gachaId = GachaResultArgments::playGachaId;
}

Routine GachaResult::TweetDiorama() {
    PlayOk();
    // The limit covers the player's own words. The tags are added to them afterwards.
    constexpr int kLongestComment = 100;
    const std::string tags = "#ヴェルゼル #ガチャ #ガチャ結果\n" + NetworkConst::GetHomePage();
    const auto form = ShareWindow::CreateDialog(
        "ガチャ結果をシェアしますか？", tags,
        Format("※枠内クリックで入力可能\n※全半角合わせて{0}文字以内\n※下記文言を含めてツイートされます",
               kLongestComment),
        kLongestComment, comment_);
    const DialogResult choice = co_await form->ShowAndWait();
    if (!choice.IsPositive()) co_return;
    // Kept before posting and cleared only on success, so after a failed post the form opens with
    // the same text. Cancelling the form leaves the earlier text as it was.
    comment_ = form->GetText();

    const bool posted = co_await PostToSocialNetwork(comment_ + " " + tags, CreateThumbnail());
    if (posted) comment_.clear();
}

// Popups lie on a canvas of their own, which this camera does not see.
std::future<Bytes> GachaResult::CreateThumbnail() const {
    constexpr int kSamples = 4;
    // Rendered off screen at the size of the canvas, so the shared picture does not depend on the
    // size of the display.
    engine::RenderTexture picture(Const::CanvasWidth, Const::CanvasHeight, kSamples);
    tweetCamera_->Render(picture);
    return Kp::Utility::LocalSave::RenderTexToByte(picture, false);
}
