#pragma once

#include "tools/drive/screen.h"

namespace drive {

/// Where to press a 3D object: as near its middle as the UI allows, and on one of its colliders if it has any. A place
/// where no other collider lies in front is preferred, but not demanded, for handles are drawn over what hides them.
Aim AimAtObject(engine::Node& object);

}  // namespace drive
