#pragma once

#include "sandbox/content/generator/model.h"
#include "sandbox/content/generator/output.h"

namespace content {

/// The model as a binary glTF file, with its pictures inside.
engine::Bytes WriteGlb(const Model& model);
/// The pack `folder/name`, with the template "@name".
void WriteModel(const Output& output, std::string_view folder, const std::string& name, const Model& model);

}  // namespace content
