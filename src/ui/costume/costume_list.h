#pragma once

#include "app/costume_sort_setting_data.h"
#include "data/costume_util.h"
#include "ui/costume/costume_icon.h"

class PageControl;

/// The paged grid from which costumes are picked. It shares its source list with its owner, changes no costume, and
/// only shows what cannot be picked: refusing a grey costume is the owner's business.
class CostumeListContents : public Component {
public:
    using IconTapDelegate = BaseCostumeIcon::IconTapDelegate;
    using UpdateListDelegate = Callback<CostumeUtil::Costumes, const CostumeSortSettings&>;
    /// Bits of `ShowMarkFlags` and `ShowUnselectFlag`.
    struct ShowMarkFlag {
        enum : int {
            None = 0,
            Limitbreak = 1,
            ExtendCountUp = 2,
            InDeck = 4,
            Supporter = 8,
            RareMedal = 16,
            Locked = 32
        };
    };
    static constexpr int MaxCountPerPage = 24;

    /// As an icon's, so they are set before the first `Init`.
    IconTapDelegate onTapped, onLongTapped;
    /// The list was rebuilt. An owner that keeps its settings in the session stores these.
    UpdateListDelegate onUpdateList;
    Action onRemoveButtonClicked;

    int ShowMarkFlags = ShowMarkFlag::None;
    /// The states that grey an icon: `InDeck`, `Supporter` and `Locked`.
    int ShowUnselectFlag = ShowMarkFlag::None;
    /// The costume under the cursor; 0 for none.
    int SelectCostumePossessionId = 0;
    /// The costumes that bear the selected mark.
    std::vector<int> SellCostumePossessionIdList;
    /// The team whose costumes bear the in-team mark.
    int CheckDeckId = CostumeUtil::kAnyRegularDeck;
    /// Kept for the owner.
    int DeckId = 0;
    /// The costume being powered up, for the same-as-base mark.
    int BaseCostumeId = 0, BaseCostumePossessionId = 0;
    /// Its kind, for the filter. From 1 up the sort dialog offers the power-up condition.
    int PowerupBaseCostumeId = 0;
    /// The costume on whose page `Init` opens; 0 for none.
    int ShowRequestCostume = 0;
    /// The sort dialog offers the limit-break condition.
    bool IsLimitbreak = false;

    int CountPerPage() const { return countPerPage_; }
    void SetCountPerPage(int count) { countPerPage_ = std::clamp(count, 1, MaxCountPerPage); }
    int CurrentPage() const { return currentPage_; }

    /// Counts the player's costume box. A list that is shown again stays on its page, if that still exists.
    void Init(CostumeUtil::Costumes costumes, const CostumeSortSettings& settings);
    /// Counts the list given.
    void Init(CostumeUtil::Costumes costumes, int maxCostumeCount, const CostumeSortSettings& settings);
    /// Filters and orders the source list again and goes back to the first page.
    void UpdateList();
    void FinishUpdateList() { onUpdateList(costumeList_, sortSettings_); }

    void SetIconData(int pageIndex);
    /// Call it after changing marks, the selection or records.
    void UpdateCurrentPage() { SetIconData(currentPage_); }
    void Setup();
    void ShowRequestCostumePage(int possessionId);
    /// 0 for a costume that the filter removes.
    int GetRequestCostumePage(int possessionId);
    void SetCursor();
    bool CheckSell(int possessionId) const;
    static BaseCostumeIcon::ShowParamType GetShowParamType(Const::PriorityFlags priority);
    void ShowCostumeIconParam(Const::PriorityFlags priority);

    void OnSortButtonClicked();
    void OnClickPageButton(int index);
    void OnRemoveButtonClicked();

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void Open(CostumeUtil::Costumes costumes, const CostumeSortSettings& settings, CostumeUtil::Costumes counted,
              int maxCount);
    void Sort();
    int PageOf(int possessionId) const;
    void ShowCounter();
    void ShowPage(int index);
    void FillIcon(CostumeIconA& icon, const BaseCostumeIcon::Chara& chara, const CostumeUtil::Costume& costume);
    int StatesOf(const OrsolResponse::UserCostume& costume) const;
    static void ShowGuideMark(CostumeIconA& icon, int states);
    void OnTapCostumeIcon(BaseCostumeIcon::Chara chara, CostumeUtil::Costume costume);
    void OnLongTapCostumeIcon(BaseCostumeIcon::Chara chara, CostumeUtil::Costume costume);

    Handle<Node> tIconList_, goCursor_, tRemoveButtonCursorPos_, goEmpty_;
    Handle<engine::Text> haveCountText_, maxCountText_;
    Handle<PageControl> pageControlScript_;

    std::vector<Handle<CostumeIconA>> icons_;
    CostumeSortSettings sortSettings_;
    /// `countedList_` is what the counter counts, whatever the filter hides.
    CostumeUtil::Costumes srcCostumeList_, costumeList_, countedList_;
    int countPerPage_ = MaxCountPerPage, currentPage_ = 0, maxCostumeCount_ = 0;
    bool isCreated_ = false;
};

/// Base of the screens that are built around one grid.
class BaseCostumeList : public Component {
public:
    /// `costumeId` is the kind of the costume being powered up, or 0.
    void Init(CostumeUtil::Costumes costumes, const CostumeSortSettings& settings, int costumeId = 0);
    void Init(CostumeUtil::Costumes costumes, int maxCostumeCount, const CostumeSortSettings& settings,
              int costumeId = 0);

    void Bind(Fields& f) override;

protected:
    /// An override of this or of `OnUpdateList` calls it first.
    void OnCreate() override;
    virtual void OnTapCostumeIcon(BaseCostumeIcon::Chara, CostumeUtil::Costume) {}
    virtual void OnLongTapCostumeIcon(BaseCostumeIcon::Chara, CostumeUtil::Costume) {}
    virtual void OnUpdateList(CostumeUtil::Costumes costumes, const CostumeSortSettings& settings);

    Handle<CostumeListContents> costumeListContentsScript;
    CostumeSortSettingData::DataType settingDataType{};
    CostumeSortSettings sortSettings;
    CostumeUtil::Costumes costumeList, srcCostumeList;

private:
    void Keep(CostumeUtil::Costumes costumes, const CostumeSortSettings& settings, int costumeId);
};
