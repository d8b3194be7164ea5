#pragma once

#include "data/records/reply.h"
#include "engine/ui/ui.h"

namespace Diorama {

/// One of the player's room slots: empty, saved or still locked.
class DioramaSlotPanel : public Component {
public:
    ENGINE_MEMBER_ENUM(Plate, New, Edit, Lock)
    using ClickAction = Callback<Handle<DioramaSlotPanel>>;
    static constexpr const char* kTemplate = "DioramaSlotPanel";

    ClickAction onClick;
    Plate ActivePlate = Plate::New;
    int Slot = 0;

    /// Empties the texts.
    void Init();
    /// Shows that slot as the store holds it.
    void SetData(int slotNo, ClickAction callBack);
    /// Shows a room that is in no slot yet.
    void SetData(const std::string& title, std::int64_t time, std::string_view thumbnail, ClickAction callBack);
    void SetLock(const OrsolResponse::DioramaRoomStoregeInfo& storageInfo);
    void SetActivePlate(Plate plate);
    void SetTitle(std::string title) { titleText_->text = std::move(title); }

    /// Makes it fill its parent.
    void Resize();
    /// A copy for a popup to show. It takes no taps.
    Handle<DioramaSlotPanel> ChildClone(const Handle<Node>& parent = nullptr) const;

    void OnClick() { onClick(this); }
    void Bind(Fields& f) override;

private:
    std::vector<Handle<Node>> rootObjects_;
    Handle<engine::RawImage> thumbnail_;
    Handle<Text> titleText_, dateText_, lockText_;
};

/// When a room was saved, by its record's Unix time.
std::string RoomDateText(std::int64_t time);

}  // namespace Diorama
