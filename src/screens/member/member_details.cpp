/*
 * Fills the member details scene and handles its two buttons. The scene reads the chosen member
 * and her details from GameData, so both must be there before it opens; FetchMemberDetails gets
 * the details, and its callers store them. The reward button builds a popup with one row for each
 * level reward. The favorite button asks the server first and only then changes the shared
 * records, the home entry and the profile panel.
 */
#include "screens/member/member_details.h"

#include "data/chara_util.h"
#include "data/game_data.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/tutorial_dialog.h"
#include "ui/widgets/button_effects.h"

ENGINE_COMPONENT(CharaLevelRewardWindowListPlate);
ENGINE_COMPONENT(MemberDetailsCharaLevelRewardWindow);
ENGINE_COMPONENT(MemberDetailsProfile);
ENGINE_COMPONENT(MemberDetails);

namespace {

std::string SynchroText(int rate) {
    // Only the part above the base rate is shown. Were the base 100, a rate of 115 would read
    // +15%, while 100 and 95 would both read 0%.
    const int bonus = rate - Const::BaseCostumeSynchroRate;
    return bonus >= 1 ? Format("+{0}%", bonus) : "0%";
}

}  // namespace

void CharaLevelRewardWindowListPlate::Bind(Fields& f) {
    f("title", title_);
    f("raward", raward_);
    f("goIcon", goIcon_);
}

void CharaLevelRewardWindowListPlate::SetData(int level, const std::vector<std::string>& rewards) {
    title_->text = Format("親愛度 Lv.{0}", level);
    raward_->text = engine::Join(rewards, "\n");
    // The present height of the text counts as one line, and the row grows from its present height
    // too. A second call would therefore add to sizes already grown, so SetData is for a fresh
    // row.
    const float line = raward_->GetRect().Size().y;
    // Three rewards on a line of 20 add 40, making the text 60 high. The signed count and the
    // floor of 0 keep an empty list from shrinking the row.
    const float growth = line * static_cast<float>(std::max<int>(std::ssize(rewards) - 1, 0));
    raward_->GetRect().SetHeight(line + growth);
    GetRect().SetHeight(GetRect().Size().y + growth);
}

void CharaLevelRewardWindowListPlate::SetObtain(bool yn) {
    goIcon_->SetActive(yn);
    GetComponent<ButtonSpriteSwap>()->SetSwapped(yn);
}

Handle<MemberDetailsCharaLevelRewardWindow> MemberDetailsCharaLevelRewardWindow::CraeteWindow() {
    return LoadTemplate<MemberDetailsCharaLevelRewardWindow>("Prefabs/RewardWindow");
}

void MemberDetailsCharaLevelRewardWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("rectTransformGroup", rectTransformGroup_);
    // Closing counts as a cancel, through the handler inherited from the base dialog.
    f.Handler("OnClickCloseButton", this, &MemberDetailsCharaLevelRewardWindow::Cancel);
}

// Rows are appended and earlier ones stay, so this is called once for each window.
void MemberDetailsCharaLevelRewardWindow::SetData(int level, const std::vector<MemberRules::LevelReward>& rewards) {
    for (const auto& reward : rewards) {
        const auto row = engine::Instantiate<CharaLevelRewardWindowListPlate>("Prefabs/CharaLevelRewardWindowListPlate",
                                                                              rectTransformGroup_);
        row->SetData(reward.level, reward.texts);
        // A reward counts as obtained from its own level on: at level 5 the rows for 3 and 5 are
        // marked, the row for 8 is not.
        row->SetObtain(level >= reward.level);
    }
}

void MemberDetailsProfile::Bind(Fields& f) {
    f("charaName", charaName_);
    f("level", level_);
    f("gauge", gauge_);
    f("limitbreak", limitbreak_);
    f("hpSynchroRate", hpSynchroRate_);
    f("atkSynchroRate", atkSynchroRate_);
    f("bitrhday", bitrhday_);
    f("constellation", constellation_);
    f("bloodtype", bloodtype_);
    f("height", height_);
    f("description", description_);
    f("voice", voice_);
    f("goBtnRoomMate", goBtnRoomMate_);
    f("goRoommateMark", goRoommateMark_);
}

void MemberDetailsProfile::SetData(const Ref<OrsolResponse::UserChara>& chara) {
    if (!chara) return;
    charaName_->text = Format("{0}<size=12>（{1}）</size>", chara->name, chara->ruby);
    level_->text = Format("{0}/{1}", chara->level, chara->maxLevel);
    gauge_->Show(*chara);
    limitbreak_->text = Format("{0}/{1}", chara->limitbreakCount, chara->maxLimitbreakCount);
    hpSynchroRate_->text = SynchroText(chara->hpSynchroRate);
    atkSynchroRate_->text = SynchroText(chara->atkSynchroRate);
    bitrhday_->text = Format("{0}生まれ", chara->birthday);
    constellation_->text = chara->constellation;
    bloodtype_->text = Format("{0}型", chara->bloodType);
    height_->text = Format("身長:{0}cm", chara->height);
    description_->text = chara->description;
    voice_->text = chara->cv;
    SetBtnRoomMateActive(chara->favoriteFlag == 1);
}

// Mark and button exclude each other: the current favorite has nothing left to choose.
void MemberDetailsProfile::SetBtnRoomMateActive(bool isRoomMate) {
    goRoommateMark_->SetActive(isRoomMate);
    goBtnRoomMate_->SetActive(!isRoomMate);
}

void MemberDetails::Bind(Fields& f) {
    f("profile", profile_);
    f.Handler("OnClickRewardButton", this, &MemberDetails::ShowLevelupRewardWindow);
    f.Handler("OnClickFavoriteButtton", this, &MemberDetails::OnClickFavoriteButtton);
}

void MemberDetails::OnStart() {
    profile_->SetData(MemberRules::ChosenMember());
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::MemberDetails);
}

void MemberDetails::ShowLevelupRewardWindow() {
    PlayOk();
    const int level = MemberRules::ChosenMember()->level;
    const auto popup = MemberDetailsCharaLevelRewardWindow::CraeteWindow();
    // The rows are added before the popup is shown. The level is passed twice, once to order the
    // rewards and once to mark those already reached.
    popup->SetData(level, MemberRules::OrderLevelRewards(*GameData::memberDetails, level));
    popup->Show();
}

Routine MemberDetails::OnClickFavoriteButtton() {
    PlayOk();
    return SetFavoriteMember(GameData::charaDetailsCharaId);
}

Routine MemberDetails::SetFavoriteMember(int charaId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::SetFavoriteMember(charaId, done); });
    // Without a reply nothing local has changed, so the old favorite stays in place.
    if (!reply) co_return;
    // The comparison stores 1 for the chosen member and 0 for the others, which also clears the
    // previous favorite.
    for (const auto& chara : GameData::userCharaList) chara->favoriteFlag = chara->charaId == charaId;
    GameData::isUpdateHomeChara = true;
    // Other scenes stage the first of them, and may do so before home has chosen again.
    if (!GameData::homeChara.empty()) GameData::homeChara.front()->homeChara = CharaUtil::GetUserChara(charaId);
    Orsol::UI::ConfirmDialog::CreateOkDialog("お気に入り設定", "お気に入りに設定しました")->Show();
    // The profile was filled when the scene started and does not follow the record, so its button
    // is switched by hand.
    profile_->SetBtnRoomMateActive(true);
}

Task<Ref<OrsolResponse::MemberDetails>> FetchMemberDetails(int charaId) {
    const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetMemberDetails(charaId, done); });
    // Null tells the caller to leave GameData alone.
    if (!reply) co_return nullptr;
    co_return reply->memberDetails;
}
