#pragma once

#include "screens/costume/growth_scenes.h"

class PagedList;

struct CostumeLimitbreakArgments {
    static int limitbreakUserCostumeId;
    static Ref<OrsolResponse::LimitbreakCostumeResult> confirmResponse, limitbreakResponse;
};

/// Asks the server what a limit break of that costume would do and cost, and opens the confirm scene over the target
/// pick.
Routine OpenLimitbreak(int possessionId);

/// One item of the price.
class LimitbreakUseItem : public Component {
public:
    void Show(const OrsolResponse::UseItem& item);
    void Bind(Fields& f) override;

private:
    Handle<Image> itemIcon_;
    Handle<Text> useCountText_, haveCountText_;
};

/// The scene COSTUMELIMITBREAKCONFIRM.
class CostumeLimitbreakConfirm : public GrowthConfirm {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;
    Task<bool> Commit() override;
    void OpenResult() override;

private:
    Handle<PagedList> useItems_;
    Handle<Node> goErrorLevel_, goErrorItem_, goErrorGold_;
};

/// The scene COSTUMELIMITBREAKRESULT.
class CostumeLimitbreakResult : public GrowthResult {
public:
    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void PlayVoice(int limitbreakCount) const;
    void OnOkButtonClicked();
    void OnPowerupButtonClicked();
};
