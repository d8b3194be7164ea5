/*
 * Drives the waiting overlay, its gauge and its tips. Three things can hold the overlay open: a
 * manual `Open`, living guards, and a request in flight. `CheckConnect` weighs them in every late
 * update, and `Show` applies the result. The tips run on their own timer and change text and
 * character together.
 */
#include "app/now_loading.h"

#include "app/asset_pack_resources.h"
#include "data/chara_util.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "net/network_manager.h"

ENGINE_COMPONENT(NowLoading);
ENGINE_COMPONENT(NowLoadingGuage);
ENGINE_COMPONENT(NowLoadingTips);

NowLoading::Guard::Guard(Mode mode) {
    const auto overlay = Instance();
    if (overlay->IsDisabled) return;
    overlay_ = overlay;
    // Ties the guard to the overlay's present generation, so that `Release` can tell whether
    // `Close` came in between.
    generation_ = overlay->generation_;
    ++overlay->guards_;
    // A light guard inside a full one must not reduce the full look.
    if (overlay->shown_ != Mode::Full) overlay->Show(mode);
}

void NowLoading::Guard::Release() {
    const auto overlay = std::exchange(overlay_, nullptr);
    // `Close` has already set the count to 0. A guard made in generation 4 finds 5 here and leaves
    // the count alone; otherwise it would fall to -1.
    if (!overlay || overlay->generation_ != generation_) return;
    // The next connection check lifts it, so that it neither blinks between two guards nor acts during a teardown.
    --overlay->guards_;
}

void NowLoading::Bind(Fields& f) {
    f("modeRoots", modeRoots_);
    f("blockRaycast", blockRaycast_);
}

void NowLoading::Open(Mode mode, bool isManual) {
    if (IsDisabled) return;
    // Once set, the flag stays until `Close`. An overlay opened with `isManual` false and no guard
    // lasts only until the next check.
    manualOpen_ |= isManual;
    Show(mode);
}

void NowLoading::Close() {
    if (IsDisabled) return;
    manualOpen_ = false;
    guards_ = 0;
    ++generation_;
    CheckConnect();
}

void NowLoading::OnLateUpdate() {
    constexpr float kSeenAfter = 0.15f, kWholeAfter = 0.35f;
    CheckConnect();
    const auto waited = float(engine::Time::UnscaledNow() - shownSince_);
    // The fade is linear: 0.25 s after the change, alpha is (0.25 - 0.15) / 0.2 = 0.5.
    for (const auto& root : modeRoots_) root->alpha = engine::InverseLerp(kSeenAfter, kWholeAfter, waited);
}

void NowLoading::CheckConnect() {
    if (IsDisabled || manualOpen_ || guards_ > 0) return;
    Show(NetworkManager::Instance().IsConnecting() ? std::optional(Mode::Light) : std::nullopt);
}

void NowLoading::Show(std::optional<Mode> mode) {
    // `CheckConnect` calls this every frame, so the fade restarts only on a real change; otherwise
    // the overlay would stay invisible.
    if (std::exchange(shown_, mode) != mode) {
        shownSince_ = engine::Time::UnscaledNow();
        for (const auto& root : modeRoots_) root->alpha = 0;
    }
    // Touches are blocked at once, while the look is still transparent.
    blockRaycast_->SetActive(mode.has_value());
    // The roots must be in the order of `Mode`: light first, then full. An empty mode equals
    // neither, so both are switched off.
    for (std::size_t i = 0; i < modeRoots_.size(); ++i) modeRoots_[i]->SetActive(mode == static_cast<Mode>(i));
}

void NowLoadingGuage::Bind(Fields& f) { f("loadingGuage", loadingGuage_); }

void NowLoadingGuage::SetGuage(float value) { loadingGuage_->SetValue(value); }

std::vector<NowLoadingTips::Tip> NowLoadingTips::LoadTips() {
    std::vector<Tip> tips;
    for (const auto& line :
         engine::Split(engine::BuiltIn().Load<engine::TextAsset>("texts/tips")->bytes, "\r\n", false)) {
        if (line.starts_with('#')) continue;
        // "12|Title|One|Two" gives character 12 and a text with the title in brackets, an empty
        // line, then "One" and "Two" on lines of their own.
        const auto cells = engine::Split(line, "|");
        const auto charaId = engine::ParseInt(cells[0]);
        if (!charaId || cells.size() < 3) throw engine::LoadError("texts/tips.txt: malformed line: " + line);
        tips.push_back({*charaId, Format("【{0}】\n\n{1}", cells[1], engine::Join(std::span(cells).subspan(2), "\n"))});
    }
    return tips;
}

void NowLoadingTips::Bind(Fields& f) {
    f("text", text_);
    f("chara", chara_);
}

void NowLoadingTips::OnStart() {
    tips_ = LoadTips();
    ChooseTip();
}

void NowLoadingTips::OnUpdate() {
    constexpr double kSecondsPerTip = 15;
    // The time between two pages counts, for most are over within a second.
    if (engine::Time::UnscaledNow() - chosenAt_ > kSecondsPerTip) ChooseTip();
}

void NowLoadingTips::ChooseTip() {
    // Set before the check below, so that a tip put off by a loading picture waits another full
    // period instead of trying again each frame.
    chosenAt_ = engine::Time::UnscaledNow();
    if (PictureSlot::IsLoading(chara_)) return;
    const int count = static_cast<int>(tips_.size());
    // A step of 1 to count - 1 cannot land on the same tip: with 10 tips, 7 plus a step of 5 gives
    // 12 % 10 = 2.
    now_ = now_ < 0 ? engine::Random::Range(0, count) : (now_ + engine::Random::Range(1, count)) % count;
    const auto& tip = tips_.at(now_);
    text_->text = tip.text;
    AssetPackResources::GetSdCharacterIcon(tip.charaId != 0 ? tip.charaId : CharaUtil::GetRandomTipsCharaID(),
                                           PictureSlot::Request(chara_, nullptr, PictureSlot::Meanwhile::KeepOld));
}
