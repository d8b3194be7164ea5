#pragma once

#include "screens/gacha/gacha_contents_base.h"

class GachaSelectPlate : public Component {
public:
    Callback<GachaCatalog::Group> onPlateTapped;

    void SetData(GachaCatalog::Group group, const GachaCatalog::Gachas& gachas);
    void Bind(Fields& f) override;

private:
    void OnClickPlate() { onPlateTapped(lotGroup_); }

    Handle<Image> banner_;
    Handle<Text> description_;
    Handle<GachaPeriod> period_;
    Handle<GachaBadge> bonusBadge_;
    GachaCatalog::Group lotGroup_;
};

/// The catalogue's groups, and the way to the history.
class GachaSelectListContents : public GachaContentsBase {
public:
    Callback<GachaCatalog::Group> onPlateTapped;

    /// Opens at the page of that group or, when it is gone, at the first.
    void CreateContents(RefList<OrsolResponse::LotGroup> groups, int groupId, GachaCatalog::Gachas lotParamDictionary);
    void Bind(Fields& f) override;

private:
    Routine ShowGachaHistory();
};
