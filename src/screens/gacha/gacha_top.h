#pragma once

#include "screens/gacha/gacha_catalog.h"
#include "screens/gacha/gacha_top_model_event.h"
#include "ui/costume/max_param_costumes.h"
#include "ui/widgets/tab_bar.h"

/// Shows the list of gacha groups or the panel of one, beside a costume that can be drawn. It opens at the gacha of
/// `GachaTopArgments`.
class GachaTop : public Component {
public:
    /// The tabs.
    ENGINE_MEMBER_ENUM(GachaType, Top, Special, Premium, Member, Rare, Event)

    /// Notes those groups as seen, for the footer's badge, and forgets all others.
    static void UpdateGachaBadge(const std::vector<int>& lotGroupId);

    /// Fetches the catalogue anew and opens at that gacha.
    void UpdateGachaTop(int gachaId);
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine GetGachaTop();
    bool CheckValidGacha(int gachaId) const;
    /// 0 shows the list.
    void SetGachaTop(int gachaId);
    void SetGachaType(int tabType);
    void SetGachaSelectListContents();
    void SetGachaContents(int gachaId);
    void ShowRecommendation(int gachaId);
    void OnTapSelectListPlate(GachaCatalog::Group group);
    void OnChangeGacha(GachaCatalog::Gacha gacha);
    /// A negative index shows one of the gacha's costumes at random.
    void SetDisplayModelInfo(GachaCatalog::Gacha gacha, int index);

    void OnClickTab(int index);
    void OnClickDisplayGachaButton();
    void OnClickChangeDisplayCostume();
    Routine OnClickCostumeInfoButton();
    void OnClickBackButton();

    Ref<engine::Template> selectListTemplate_, contentsTemplate_;
    Handle<Node> goContentsBase_, goDisplayModelInfo_, goDisplayGacha_;
    Handle<Node> changeDisplayCostumeButton_, costumeInfoButton_;
    Handle<TabBar> tabs_;
    Handle<Text> displayCostumeName_, displayMemberName_;
    Handle<Image> displayCostumeRarityIcon_, displayGachaBanner_;
    std::vector<Ref<Sprite>> rarityIcons_;
    Handle<GachaTopModelEvent> modelEvent_;

    /// Absent until it has been fetched.
    Ref<OrsolResponse::LotTop> gachaTopInfo_;
    int listedOn_ = 0;
    bool isGachaTop_ = true, isDispRandom_ = false;
    /// The tab's recommendation, which a button beside the list opens.
    int displayGachaId_ = 0;
    /// The gacha whose costume is on the stage.
    GachaCatalog::Gacha displayed_;
    int currentDisplayCostumeIndex_ = 0;
    MaxParamCostumes maxParamCostumes_;
};
