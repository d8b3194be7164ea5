#pragma once

#include "screens/gacha/gacha_contents_base.h"
#include "screens/gacha/gacha_play.h"
#include "ui/widgets/button_effects.h"

/// The button of one draw option.
class PlayGachaButton : public Component {
public:
    Callback<GachaOffer> onClickPlayGacha;

    /// Shows itself, unless the option is used up.
    void SetData(GachaOffer offer, const Ref<OrsolResponse::LotCondition>& condition);
    void Bind(Fields& f) override;

private:
    std::string GetCostText() const;
    void OnClickPlayGachaButton();

    Handle<GachaBadge> badge_;
    Handle<Text> gachaCountText_, costText_;
    Handle<ButtonSpriteSwap> playSpriteSwap_;
    GachaOffer offer_;
};

/// The panel of one group, with a page for each of its gachas.
class GachaContents : public GachaContentsBase {
public:
    /// After each page is filled.
    Callback<GachaCatalog::Gacha> onChangeGacha;
    /// What the panel shows of that gacha no longer holds.
    Callback<int> onOutOfDate;

    void CreateContents(GachaCatalog::Group group, GachaCatalog::Gachas gachaParamDict, int page);
    void Bind(Fields& f) override;

protected:
    void OnCreate() override { GachaResultArgments::Init(); }

private:
    using Gacha = OrsolResponse::LotParamDictionaryValue;

    void SetListItemData(int pageIndex);
    void SetPlayButtons(const Gacha& gacha);
    void SetBoxData(const Gacha& gacha);
    void SetCostText(const Gacha& gacha);
    void SetDetailButtonActive(const Gacha& gacha);

    void OnClickPlayGachaButton(GachaOffer offer);
    void OnClickMemberChange();
    void OnClickEventQuestButton();
    Routine OnClickDetailButton();
    Routine OnClickBoxDetailButton();
    Routine GetLotContents(bool isBox);
    Action Reload() const;

    Handle<Image> gachaPanel_;
    Handle<GachaPeriod> period_;
    Handle<Text> gachaNameText_, costText_, possessionCostText_, currentBoxText_, remainTreasureText_;
    Handle<Node> detailButton_, boxDetailButton_, memberChangeButton_, pageControl_;
    Handle<Node> goBoxContents_, goEventQuestButton_;
    /// The buttons of a box, and of any other lottery: those paid in bought gems, and the rest.
    Handle<PagedList> boxWays_, paidWays_, usualWays_;

    GachaCatalog::Group gachaGroup_;
    /// Of the gacha on show, which stays on a page that the catalogue does not describe.
    int gachaId_ = 0;
    GachaCatalog::Gacha gacha_;
};
