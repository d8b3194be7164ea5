#pragma once

#include "data/records/room.h"
#include "ui/costume/icons.h"
#include "ui/widgets/paged_list.h"

using PostedRoom = Ref<OrsolResponse::DioramaRoomMetadata>;
using PostedRooms = RefList<OrsolResponse::DioramaRoomMetadata>;

/// Downloads a posted room's file, which is its picture too, and shows it unless the image has been given another
/// meanwhile. `arrived` gets the file, or nothing when it failed; a later call then tries again.
void ShowRoomThumbnail(const std::string& texture, const Handle<Image>& image, bool keepsCopy,
                       Callback<const Bytes&> arrived = nullptr);

/// The tile of one posted room: the widget `PostedRoomTile`.
class DioramaRankingPanel : public Component {
public:
    static constexpr int LowerRank = 30;

    Callback<PostedRoom> onClick;
    /// Gets the room's file; empty when the download failed.
    Callback<const Bytes&> onFinishedThumbnailDownload;

    void SetData(PostedRoom data, bool isShowRank, bool webdownload = true);
    void OnClick() { onClick(panelData_); }

    void Bind(Fields& f) override;

private:
    Handle<Image> thumbnail_, panelImage_, charaIconImage_;
    Handle<Text> nameText_, likeCountText_, dateText_;
    Handle<RankIcon> rankNoImage_;
    /// The ordinary background, then those of the first three places.
    std::vector<Ref<Sprite>> rankPanelSprites_;
    PostedRoom panelData_;
};

/// Has a list of room tiles filled from `rooms`. The caller then shows it.
void FillWithRooms(PagedList& list, PostedRooms rooms, bool isShowRank, Callback<PostedRoom> onClick);
