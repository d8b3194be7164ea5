/*
 * Makes a small room from given items and opens the room scene on it, either to edit or to view.
 */
#include "tools/drive/room.h"

#include "app/diorama_setting_data.h"
#include "app/scene_control_helper.h"
#include "data/diorama_argments.h"
#include "ui/popups/tutorial_dialog.h"

namespace drive {

using namespace Diorama;

RoomFile RoomOf(const std::vector<StageData>& items) {
    RoomFile room{
        {.Title = "見本の部屋", .CameraPos = {0, 2.4f, 6.2f}, .CameraTargetPos = {0, 0.9f, 0.3f}, .CameraFov = 40},
        {StageData::Create(0, StaresListType::Bg, 10001)}};
    room.items.insert(room.items.end(), items.begin(), items.end());
    return room;
}

void EnterRoom(Driver& driver, const Bytes& file, ViewerMode mode) {
    // Editing passes on only numbers, so the room must be in the slot before the scene opens;
    // viewing is handed the file itself.
    if (mode == ViewerMode::Edit && !DioramaSettingData::LoadSlot(1)->Store("", file))
        throw Failure("the slot cannot be written");
    if (const auto help = HelpPanel::ShowHelpPanel(HelpPanel::HelpID::DioramaLayout, false)) help->GetNode().Destroy();
    // The arguments are set after the push but before `WaitUntil` runs the next frame.
    SceneControlHelper::PushScene(Kp::SceneID::DIORAMA);
    if (mode == ViewerMode::View)
        DioramaArgments::InitView(7, "900000001", file, 12);
    else
        DioramaArgments::InitEdit(1, 3);
    if (!driver.WaitUntil([] { return ActiveScene() == Kp::SceneID::DIORAMA; })) throw Failure("the room did not open");
}

}  // namespace drive
