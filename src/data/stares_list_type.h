#pragma once

#include "engine/core/enum.h"

/// The kinds of entry in the catalogue that the member viewer and the rooms share: `OrsolResponse::Stares::type`.
/// The viewer's menu knows it as `MemberViewMenu::StaresListType`.
ENGINE_ENUM(StaresListType, None, Pose, Face, Bg, Unique, Object, Costume, Chara = 1000)
