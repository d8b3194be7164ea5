#pragma once

#include "sandbox/content/generator/model.h"

namespace content {

/// The model as a binary glTF file, with its pictures inside.
engine::Bytes WriteGlb(const Model& model);

}  // namespace content
