#pragma once

#include "screens/gacha/gacha_catalog.h"
#include "ui/widgets/paged_list.h"

/// Base of the two things that the gacha top shows in turn: the list of groups, and the panel of one group.
class GachaContentsBase : public Component {
public:
    ENGINE_MEMBER_ENUM(GachaType, Normal = 1, Box, StepUp, Member, New, CameBack)

    static bool IsBox(const OrsolResponse::LotParamDictionaryValue& gacha) {
        return GachaType(gacha.type) == GachaType::Box;
    }

    void SetGachaPage(int pageIndex) { pages->ShowPage(pageIndex); }
    void Bind(Fields& f) override { f("pages", pages); }

protected:
    Handle<PagedList> pages;
    GachaCatalog::Gachas gachas;
};

/// A gacha's end date or, for one that is open to this player for a limited time, a countdown.
class GachaPeriod : public Component {
public:
    /// Hides itself for an absent gacha, and for one without an end.
    void Show(const GachaCatalog::Gacha& gacha);
    void Bind(Fields& f) override { f("periodText", periodText_); }

protected:
    void OnUpdate() override;

private:
    Handle<Text> periodText_;
    bool isCountdown_ = false;
};

/// Tells of a discount or a limit.
class GachaBadge : public Component {
public:
    /// Takes what `GachaUtil::GetBonusBadgeIndex` gives.
    void Show(int index);
    void Bind(Fields& f) override { f("badges", badges_); }

private:
    std::vector<Handle<Node>> badges_;
};
