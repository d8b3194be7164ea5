/*
 * Fills the tiles of posted rooms and loads their thumbnails. ShowRoomThumbnail claims the image,
 * checks the server's text and starts the download; ShowDownload then decodes the file in the
 * background, discards a bad one and reports the sprite. The file's bytes travel beside the
 * picture in a shared buffer, so that the caller's callback can use them as room data.
 */
#include "screens/room/room_panel.h"

#include "app/asset_pack_resources.h"
#include "data/const.h"
#include "engine/assets/picture.h"
#include "engine/core/background.h"
#include "engine/core/error.h"
#include "engine/platform/files.h"
#include "engine/render/texture.h"
#include "net/network_const.h"

ENGINE_COMPONENT(DioramaRankingPanel);

namespace {

using Download = Ref<Kp::AssetPackManager::Result>;

/// A small file can unpack to hundreds of megabytes, and a list shows many, all from other players.
std::optional<engine::Picture> DecodeIfModest(const Bytes& file) {
    // 2,097,152 bytes; a file of exactly this size still passes.
    constexpr std::size_t kLargestRoom = 2 << 20;
    if (file.size() > kLargestRoom) return std::nullopt;
    try {
        // The pixels are counted before decoding, so an oversized picture is never unpacked.
        if (engine::CountPixels(file, "room") > Const::CanvasWidth * Const::CanvasHeight) return std::nullopt;
        return engine::DecodePicture(file, "room");
    } catch (const engine::LoadError&) {
        return std::nullopt;
    }
}

// The parameters are taken by value because the routine goes on after its caller has returned,
// when references would dangle.
Routine ShowDownload(std::string path, Download download, PictureCallback show) {
    Ref<Sprite> sprite;
    if (download->GetBinary()) {
        constexpr int kFrames = 3;
        auto decoding = engine::InBackground([file = *download->GetBinary()] { return DecodeIfModest(file); });
        auto picture = co_await engine::ResultAfter(kFrames, std::move(decoding));
        if (picture) sprite = Sprite::FromTexture(MakeRef<engine::Texture>(std::move(*picture)));
    }
    // A failure, or a file that came damaged, would be kept and answer the next try.
    const auto manager = Kp::AssetPackManager::Instance();
    // Discarded only while the manager still holds this very download; a newer result for the same
    // path is left alone.
    if (!sprite && manager->GetResult(path) == download) {
        manager->Dispose(path);
        Kp::AssetPackManager::ForgetLocalCopy(path);
    }
    // Called after a failure too, with a null sprite, so that the request is answered either way.
    show(sprite);
}

}  // namespace

void ShowRoomThumbnail(const std::string& texture, const Handle<Image>& image, bool keepsCopy,
                       Callback<const Bytes&> arrived) {
    const auto file = std::make_shared<Bytes>();
    // Claimed before the path is checked, so that a refused path also replaces what the image was
    // waiting for.
    const auto show = PictureSlot::Request(image, {image, [file, arrived] { arrived(*file); }});
    // The server's text becomes the path of the local copy.
    if (engine::Contains(texture, "..") || engine::Contains(texture, "\\") ||
        !engine::PathInside("thumbnails", texture)) {
        engine::After(0, {image, [show] { show(nullptr); }});
        return;
    }

    const std::string path = NetworkConst::GetDioramaThumbBaseURL() + texture;
    const auto take = [=](const Download& download) {
        if (arrived) *file = download->GetBinary().value_or("");
        engine::RoutineRunner::StartNow(engine::Owner::Forever(), ShowDownload(path, download, show));
    };
    // The download belongs to no screen, so a bad file is still discarded when the image is gone.
    // Only the showing is tied to the image.
    Kp::AssetPackManager::Instance()->WebDataLoad(path, {engine::Owner::Forever(), take}, keepsCopy);
}

void DioramaRankingPanel::Bind(Fields& f) {
    f("thumbnail", thumbnail_);
    f("panelImage", panelImage_);
    f("charaIconImage", charaIconImage_);
    f("nameText", nameText_);
    f("likeCountText", likeCountText_);
    f("dateText", dateText_);
    f("rankNoImage", rankNoImage_);
    f("rankPanelSprites", rankPanelSprites_);
    f.Handler("OnClick", this, &DioramaRankingPanel::OnClick);
}

void DioramaRankingPanel::SetData(PostedRoom data, bool isShowRank, bool webdownload) {
    panelData_ = data;
    // 0 stands for no rank. With LowerRank at 30, rank 30 is shown and rank 31 counts as 0.
    const int rank = isShowRank && data->rank > 0 && data->rank <= LowerRank ? data->rank : 0;
    rankNoImage_->SetActive(rank > 0);
    if (rank > 0) rankNoImage_->SetData(rank);
    // With four sprites rank 2 takes the one at index 2, while rank 12 falls back to the ordinary
    // one at index 0, which must therefore exist.
    panelImage_->sprite = rankPanelSprites_.at(rank < std::ssize(rankPanelSprites_) ? rank : 0);
    nameText_->text = data->name;
    likeCountText_->text = Format(Const::GoldTextFormat, data->iine);
    dateText_->text = engine::Replace(data->date, " ", "\n");
    // Cleared first, so that a room without a character does not keep the icon of the tile's
    // previous room.
    PictureSlot::Clear(charaIconImage_);
    if (data->charaId != 0) AssetPackResources::GetCharaIcon(data->charaId, false, charaIconImage_);
    ShowRoomThumbnail(data->texture, thumbnail_, webdownload, onFinishedThumbnailDownload);
}

void FillWithRooms(PagedList& list, PostedRooms rooms, bool isShowRank, Callback<PostedRoom> onClick) {
    // The filler holds its own copies of the rooms handle and the callback, since the list runs it
    // after this function's arguments are gone.
    list.FillWith<DioramaRankingPanel>(&list, [=](auto& panel, int index) {
        panel.onClick = onClick;
        panel.SetData(rooms[index], isShowRank);
    });
}
