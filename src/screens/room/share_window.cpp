/*
 * Runs the dialog in which a player edits a post and switches hashtags on. CreateDialog loads the
 * window, stores the caller's message and makes one row for each entry of kTags; VoteCreateDialog
 * adds the vote header to the same window. The text is composed afresh in each OnUpdate and again
 * at the press of OK, from the input field, the message, the rows that are on and the home page
 * link. Both places measure it with CharacterLimit, so the figure on display and the check at the
 * press follow one rule.
 */
#include "screens/room/share_window.h"

#include "data/chara_util.h"
#include "data/game_data.h"
#include "kp/text_utility.h"
#include "net/network_const.h"
#include "ui/costume/icons.h"
#include "ui/popups/confirm_dialog.h"

using namespace Orsol::UI;

ENGINE_COMPONENT(TagNameBase);
ENGINE_COMPONENT(DioramaShareWindow);

namespace {

constexpr std::array kTags{"ラブコメ", "ファンタジー", "ホラー", "和服",     "浴衣",     "エプロン", "めがね",
                           "アイドル", "お姫様",       "くノ一", "ツンデレ", "ユーモア", "おもしろ", "再現",
                           "春",       "夏",           "秋",     "冬",       "事件",     "大惨事",   "発想の勝利"};

std::string OverflowText(int excess) {
    return Format("※半角{0}文字オーバーしてます。\nハッシュタグを外すか、文言を減らしてください", excess);
}

}  // namespace

std::string ShareText(const std::string& title, int roomId) {
    return Format("{0}\n\n【作品ID】{1}\n#ヴェルナリウム #ヴェルゼル", title, roomId);
}

void TagNameBase::Bind(Fields& f) {
    f("toggle", toggle_);
    f("tagName", tagName_);
}

void TagNameBase::SetData(std::string tagName, bool toggle) {
    tagName_->text = std::move(tagName);
    toggle_->SetOn(toggle);
}

std::string TagNameBase::GetEnableTagNeme() const { return toggle_->IsOn() ? "#" + tagName_->text + " " : ""; }

void DioramaShareWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("inputField", inputField_);
    f("messageText", messageText_);
    f("subMessageText", subMessageText_);
    f("tagNameBase", tagNameBase_);
    f("voteMessageText", voteMessageText_);
    f("voteIconRoot", voteIconRoot_);
}

Handle<DioramaShareWindow> DioramaShareWindow::CreateDialog(const std::string& title, std::string message) {
    const auto popup = LoadTemplate<DioramaShareWindow>("DioramaShareWindow");
    popup->message_ = std::move(message);
    // OK keeps the window open because the press may be refused for length, and because closing it
    // is left to the caller, after the sending.
    popup->Create(title,
                  {ButtonArgment::Cancel(),
                   ButtonArgment::Ok({popup.Get(), &DioramaShareWindow::OnClickOkButton}, "シェア").KeepingOpen()});
    popup->SetTag();
    return popup;
}

Handle<DioramaShareWindow> DioramaShareWindow::VoteCreateDialog(const std::string& title, std::string message,
                                                                int charaId) {
    const auto popup = CreateDialog(title, std::move(message));
    popup->VoteInit(charaId);
    return popup;
}

void DioramaShareWindow::SetTag() {
    for (const char* tag : kTags) {
        // The template row is cloned beside itself, and the clone is activated explicitly so that
        // it shows even if the template is inactive.
        const auto row = tagNameBase_->GetNode().Clone(tagNameBase_->GetNode().Parent());
        row->SetActive(true);
        tagList_.emplace_back(row->Get<TagNameBase>())->SetData(tag, false);
    }
}

void DioramaShareWindow::VoteInit(int charaId) {
    voteIconRoot_->Parent()->SetActive(true);
    const auto icon = CharaIcon::Create(voteIconRoot_);
    icon->GetRect().Fill();
    icon->SetData(charaId);
    voteMessageText_->text =
        Format("【{0}】に投票しました\nTwitterにシェアするとさらに1票入ります", CharaUtil::GetUserChara(charaId)->name);
}

std::string DioramaShareWindow::FixedText() const {
    std::string tags = "\n";
    // Each enabled tag ends in a space, so two of them give "#春 #夏 " and the trim below drops the
    // last space.
    for (const auto& tag : tagList_) tags += tag->GetEnableTagNeme();
    return Format("{0}{1}\n{2}", message_, engine::TrimEnd(tags), NetworkConst::GetHomePage());
}

int DioramaShareWindow::CharacterLimit() const {
    // With a maximum of 280 and 290 counted the result is -10, which both callers negate to report
    // 10 characters too many.
    return GameData::MaxTweetTextLength - Kp::StringUtility::GetByteCount(GetText() + FixedText());
}

void DioramaShareWindow::OnUpdate() {
    const int left = CharacterLimit();
    messageText_->text = FixedText();
    subMessageText_->text =
        left < 0 ? "<color=red>" + OverflowText(-left) + "</color>"
                 : Format("※枠内クリックであと半角{0}文字入力可能\n※下記文言を含めてツイートされます", left);
}

void DioramaShareWindow::OnClickOkButton() {
    if (const int left = CharacterLimit(); left < 0)
        return ConfirmDialog::CreateOkDialog("文字数オーバー", OverflowText(-left))->Show();
    onClickOkButton(GetText() + FixedText());
}
