/*
 * Builds four popups about a member: an experience gauge that fills up, a list of level-up
 * bonuses, the arrival of a new member and that of a new costume. Each creator loads a prefab,
 * whose parts `Bind` connects by name. The gauge alone has a running state: its creator sets the
 * start and the target, and `OnUpdate` moves from one to the other until it stops itself. The
 * costume window gets its content later, from `SetData`.
 */
#include "ui/popups/member_windows.h"

#include "app/asset_pack_resources.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "kp/sound_manager.h"

using orsol::SoundHelper;

ENGINE_COMPONENT(GetNewMemberWindow);
ENGINE_COMPONENT(NewCostumeWindow);

namespace Orsol::UI {

ENGINE_COMPONENT(CharaGetExpWindow);
ENGINE_COMPONENT(CharaLevelupBonusTextWindow);

Handle<CharaGetExpWindow> CharaGetExpWindow::CreateWindow(int charaId, int beforeLevel, int beforeExp, int beforeMaxExp,
                                                          int afterLevel, int afterExp, int afterMaxExp, int maxLevel,
                                                          bool isBonus, Action okAction) {
    const auto dialog = LoadTemplate<CharaGetExpWindow>("Prefabs/UI/Window/CharaGetExpWindow");
    dialog->Create("親愛度アップ", {ButtonArgment::Ok(std::move(okAction))});
    dialog->charaIcon_->SetData(charaId);
    dialog->afterLevel_ = afterLevel;
    // Has to precede the two `ShareOfLevel` calls, which compare against it. While it is still 0,
    // every ordinary level would count as the highest and give a full bar.
    dialog->maxLevel_ = maxLevel;
    dialog->animLevel_ = beforeLevel;
    dialog->animRatio_ = dialog->ShareOfLevel(beforeLevel, beforeExp, beforeMaxExp);
    dialog->animTargetRatio_ = dialog->ShareOfLevel(afterLevel, afterExp, afterMaxExp);
    dialog->ShowBonusMark(isBonus);
    dialog->SetLevelText(beforeLevel);
    // Clamped so that a total past the threshold reads 0; 130 of 200 leaves 70. The text is filled
    // in now but stays hidden until the gauge has stopped.
    dialog->SetExpText(std::max(afterMaxExp - afterExp, 0));
    dialog->ShowExpText(false);
    dialog->SetExpBar(dialog->animRatio_);
    return dialog;
}

// Turns an experience total into the filled part of one level. The table is indexed from level 1
// at element 0, and a level outside it is taken to start at 0. The highest level is full whatever
// its experience.
float CharaGetExpWindow::ShareOfLevel(int level, int exp, int maxExp) const {
    const auto& starts = GameData::charaLevelTable;
    const int start = level >= 1 && level <= std::ssize(starts) ? starts[level - 1] : 0;
    return level >= maxLevel_ ? 1 : LevelProgress(exp, start, maxExp);
}

void CharaGetExpWindow::SetLevelText(int level) { levelText_->text = Format("{0}/{1}", level, maxLevel_); }

void CharaGetExpWindow::SetExpText(int exp) { expText_->text = Format("あと{0}", exp); }

void CharaGetExpWindow::PlayGaugeSound() { SoundHelper::PlaySe(SoundHelper::SeID::GaugeUp); }

void CharaGetExpWindow::OnUpdate() {
    constexpr float kSecondsPerLevel = 0.75f, kGaugeSoundPeriod = 1;
    if (stopped_ || !IsFinishedTweenForward()) return;
    // The sound's handle doubles as the sign that the gauge is moving. The first frame with
    // something to gain only starts the sound, and later ones advance the ratio. With nothing
    // gained there is no sound, and the block below stops the gauge at once.
    if (sound_) {
        animRatio_ += engine::Time::Delta() / kSecondsPerLevel;
    } else if (animLevel_ < afterLevel_ || animRatio_ < animTargetRatio_) {
        PlayGaugeSound();
        sound_ = engine::Every(kGaugeSoundPeriod, {this, &CharaGetExpWindow::PlayGaugeSound});
    }
    // Takes at most one level a frame and drops the excess over 1, so that a long frame skips no
    // level.
    if (animRatio_ >= 1 && animLevel_ < afterLevel_) {
        SetLevelText(++animLevel_);
        goLevelup_->SetActive(true);
        animRatio_ = 0;
        SoundHelper::PlaySe(SoundHelper::SeID::MemberLevelUp);
    }
    // The target ratio belongs to the last level, so it counts only once that level is reached. An
    // overshoot is set back to the exact target.
    if (animLevel_ >= afterLevel_ && animRatio_ >= animTargetRatio_) {
        ShowExpText(true);
        animRatio_ = animTargetRatio_;
        stopped_ = true;
        // Only the gauge's own sound is cut short, and not the fanfare of a level gained.
        if (sound_ && !goLevelup_->IsActiveSelf()) Kp::SoundManager::Instance()->Stop(Kp::SoundManager::Type::Se);
        sound_.Stop();
    }
    SetExpBar(animRatio_);
}

void CharaGetExpWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("charaIcon", charaIcon_);
    f("levelText", levelText_);
    f("expText", expText_);
    f("expBar", expBar_);
    f("goExpBonusMark", goExpBonusMark_);
    f("goLevelup", goLevelup_);
}

Handle<CharaLevelupBonusTextWindow> CharaLevelupBonusTextWindow::CreateWindow(const std::vector<std::string>& messages,
                                                                              Action okAction) {
    const auto dialog = LoadTemplate<CharaLevelupBonusTextWindow>("Prefabs/UI/Window/CharaLevelupBonusTextWindow");
    dialog->Create("レベルアップボーナス", {ButtonArgment::Ok(std::move(okAction))});
    // The first message gets an empty gap and each later one a blank line before it, so no gap
    // trails at the end.
    for (const char* gap = ""; const auto& message : messages)
        dialog->contentText_->text += std::exchange(gap, "\n\n") + message;
    return dialog;
}

void CharaLevelupBonusTextWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("contentText", contentText_);
}

}  // namespace Orsol::UI

Handle<GetNewMemberWindow> GetNewMemberWindow::CreateWindow(int charaId, std::string charaName) {
    const auto dialog = LoadTemplate<GetNewMemberWindow>("Prefabs/UI/Window/GetNewMemberWindow");
    AssetPackResources::GetCharaIconL(charaId, dialog->charaIcon_);
    dialog->charaName_->text = std::move(charaName);
    dialog->Create("");
    return dialog;
}

// `CreateWindow` passes no buttons, so this handler stands in for the press of one.
void GetNewMemberWindow::OnTap() { OnClick(0, Orsol::UI::ButtonType::OK); }

void GetNewMemberWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("charaIcon", charaIcon_);
    f("charaName", charaName_);
    f.Handler("OnTap", this, &GetNewMemberWindow::OnTap);
}

Handle<NewCostumeWindow> NewCostumeWindow::CreateWindow() {
    return LoadTemplate<NewCostumeWindow>("Prefabs/NewCostumeWindow");
}

void NewCostumeWindow::SetData(BaseCostumeIcon::Chara chara, BaseCostumeIcon::Costume costume) {
    costumeIcon_->SetData(chara, costume);
    costumeInfoText_->text =
        Format("「{0}」\n<color=lime>「{1}」</color>\n(+コスチューム追加)", chara->name, costume->name);
}

void NewCostumeWindow::OnClickCloseButton() {
    Hide();
    PlayOk();
}

void NewCostumeWindow::Bind(Fields& f) {
    BaseDialog::Bind(f);
    f("costumeIcon", costumeIcon_);
    f("costumeInfoText", costumeInfoText_);
    f.Handler("OnClickCloseButton", this, &NewCostumeWindow::OnClickCloseButton);
}
