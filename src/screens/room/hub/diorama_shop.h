#pragma once

#include "screens/room/hub/shop_panels.h"

class PagedList;
class TabBar;

/// Sells poses, faces, backgrounds and furniture for medals, one by one and in bundles.
class DioramaShop : public Component {
public:
    ENGINE_MEMBER_ENUM(Group, Bundle, FaceAndPose, Room, Unique)
    ENGINE_MEMBER_ENUM(PoseFaceSwitchType, All, Pose, Face)

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    using Offers = RefList<OrsolResponse::DioramaShopIndividualItem>;

    Routine Open();
    /// False when it was given up.
    Task<bool> GetDioramaShop();
    Routine BuyDioramaItems(Handle<RoomPurchaseDialog> question, Offers offers);

    void ShowGroup(Group group);
    void ActivePoseAndFaceTab(int charaId);
    /// Builds the view that is open anew. `page` is that of the single items.
    void UpdateCurrentContents(int page = 0);
    Offers CurrentOffers() const;

    void OnClickTab(Group group);
    void OnClickFaceAndPoseTabButton();
    void OnClickBundleDetailsButton(RoomBundle bundle);
    void OnClickPoseFaceSwitchButton();
    void OnClickSeparateBuyingButton(RoomOffer offer);
    Routine OnClickBulkBuyingButton();
    void OnClickBackButton();

    Handle<TabBar> menuButtons_;
    Handle<PagedList> bundleContents_, individualContents_;
    Handle<Text> medalCountText_, poseFaceSwitchButtonLabel_;
    Handle<Image> banner_;
    Handle<Node> gobulkBuyingButton_, goPoseFaceSwitchButton_, goMemeberSwitchButton_;

    Ref<OrsolResponse::DioramaShop> dioramaShopData_;
    Offers shown_;
    Group group_ = Group::Bundle;
    /// As it was when it was opened; absent while the list of bundles shows.
    RoomBundle selectedBundle_;
    /// A bundle lists what is bought last when it is opened, and in its own order after a purchase.
    bool bundleIsFresh_ = false;
    int selectedCharaId_ = 0;
    PoseFaceSwitchType poseFaceSwitchType_ = PoseFaceSwitchType::All;
};
