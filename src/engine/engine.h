#pragma once

/// The engine's common headers, precompiled, and the few names that game code uses without a prefix.

#include <algorithm>
#include <array>
#include <cmath>
#include <deque>
#include <map>
#include <numeric>
#include <set>
#include <span>
#include <unordered_set>

#include "engine/assets/asset.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/ordered_map.h"
#include "engine/core/random.h"
#include "engine/core/reset.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/scene/fields.h"
#include "engine/scene/layout.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/scene.h"

using engine::Action;
using engine::Bytes;
using engine::Callback;
using engine::Component;
using engine::Fields;
using engine::Format;
using engine::Handle;
using engine::Log;
using engine::MakeRef;
using engine::Node;
using engine::Quat;
using engine::Ref;
using engine::Routine;
using engine::Task;
using engine::Vec2;
using engine::Vec3;
