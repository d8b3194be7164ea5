#pragma once

#include "data/room_file.h"
#include "tools/drive/driver.h"

namespace drive {

/// The sample content's free background with these items in it, seen from the front.
Diorama::RoomFile RoomOf(const std::vector<Diorama::StageData>& items);
/// Pushes the room scene on that file, without the hub or the help: in slot 1, or as posted room 7 of player
/// "900000001". Returns once the scene is up; its first load has then only begun.
void EnterRoom(Driver& driver, const Bytes& file, Diorama::ViewerMode mode);

}  // namespace drive
