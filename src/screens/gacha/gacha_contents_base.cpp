/*
 * Fills two small displays of the gacha panel: a period text, which is either an end date or a
 * countdown rewritten on each update, and a row of badges with at most one visible.
 */
#include "screens/gacha/gacha_contents_base.h"

#include "ui/navigation/footer_button.h"

ENGINE_COMPONENT(GachaPeriod);
ENGINE_COMPONENT(GachaBadge);

void GachaPeriod::Show(const GachaCatalog::Gacha& gacha) {
    using enum GachaContentsBase::GachaType;
    isCountdown_ = gacha && (gacha->type == int(New) || gacha->type == int(CameBack));
    SetActive(isCountdown_ || (gacha && !gacha->endDate.starts_with("00-00")));
    if (gacha) periodText_->text = Format("{0} まで", gacha->endDate);
    // Called at once so that a countdown replaces the date written just above without waiting for
    // the next update.
    OnUpdate();
}

void GachaPeriod::OnUpdate() {
    if (isCountdown_) periodText_->text = FooterButton::LimitCountDown(true);
}

void GachaBadge::Show(int index) {
    for (int i = 0; const auto& badge : badges_) badge->SetActive(i++ == index);
}
