/*
 * Shows one room slot as new, saved or locked. Loading by slot number reads the stored record,
 * shows it through the other SetData and then corrects the result for a damaged or empty one. Each
 * state is set through SetActivePlate, which keeps the plate, the visible root object and the
 * button in step, and a click passes the panel itself to its callback.
 */
#include "screens/room/diorama_slot_panel.h"

#include "app/diorama_setting_data.h"
#include "data/const.h"
#include "data/records/room.h"
#include "kp/local_save.h"
#include "kp/time_utility.h"

namespace Diorama {

ENGINE_COMPONENT(DioramaSlotPanel);

std::string RoomDateText(std::int64_t time) { return Kp::UnixTime::FromUnixTime(time).ToString(Const::DateTextFormat); }

void DioramaSlotPanel::Bind(Fields& f) {
    f("rootObjects", rootObjects_);
    f("thumbnail", thumbnail_);
    f("titleText", titleText_);
    f("dateText", dateText_);
    f("lockText", lockText_);
    f("activePlate", ActivePlate);
    f("slot", Slot);
    f.Handler("OnClick", this, &DioramaSlotPanel::OnClick);
}

void DioramaSlotPanel::Init() {
    for (const auto& text : {titleText_, dateText_, lockText_}) text->text.clear();
}

void DioramaSlotPanel::SetData(int slotNo, ClickAction callBack) {
    Slot = slotNo;
    const auto record = DioramaSettingData::LoadSlot(slotNo);
    SetData(record->Title, record->Time, record->Json.value_or(""), std::move(callBack));
    // Damage is tested first: such a slot keeps the Edit plate, so it is not offered as an empty
    // one to fill.
    if (record->IsDamaged()) {
        SetTitle("読み込めない作品");
        dateText_->text.clear();
    } else if (!record->Json) {
        SetActivePlate(Plate::New);
    }
}

void DioramaSlotPanel::SetData(const std::string& title, std::int64_t time, std::string_view thumbnail,
                               ClickAction callBack) {
    onClick = std::move(callBack);
    SetTitle(title);
    dateText_->text = "保存日時： " + RoomDateText(time);
    thumbnail_->texture = Kp::Utility::LocalSave::ByteToTexture(thumbnail);
    SetActivePlate(Plate::Edit);
}

void DioramaSlotPanel::SetLock(const OrsolResponse::DioramaRoomStoregeInfo& storageInfo) {
    Slot = storageInfo.no;
    onClick = nullptr;
    lockText_->text = Format("{0}イイネで解放", storageInfo.iine);
    SetActivePlate(Plate::Lock);
}

void DioramaSlotPanel::SetActivePlate(Plate plate) {
    ActivePlate = plate;
    // rootObjects_ must follow the order of Plate: Edit is 1, so only the second object stays on.
    for (int i = 0; i < std::ssize(rootObjects_); ++i) rootObjects_[i]->SetActive(i == static_cast<int>(plate));
    GetComponent<Button>()->SetEnabled(plate != Plate::Lock);
}

void DioramaSlotPanel::Resize() {
    GetNode().SetLocalScale(Vec3(1));
    GetRect().Fill();
}

Handle<DioramaSlotPanel> DioramaSlotPanel::ChildClone(const Handle<Node>& parent) const {
    const auto copy = GetNode().Clone(parent)->Get<DioramaSlotPanel>();
    copy->GetNode().SetLocalPose(Vec3(0), Quat(1, 0, 0, 0), Vec3(1));
    // A later SetActivePlate on the copy with New or Edit would switch the button on again.
    copy->GetComponent<Button>()->SetEnabled(false);
    return copy;
}

}  // namespace Diorama
