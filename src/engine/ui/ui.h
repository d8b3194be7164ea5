#pragma once

/// The widget set (see docs/ui.md), and the names of it that game code uses without a prefix.

#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_rect.h"
#include "engine/ui/tween.h"

using engine::Button;
using engine::CanvasGroup;
using engine::Dropdown;
using engine::Graphic;
using engine::Image;
using engine::InputField;
using engine::PointerEvent;
using engine::RawImage;
using engine::ScrollRect;
using engine::Slider;
using engine::Sprite;
using engine::Text;
using engine::Toggle;
