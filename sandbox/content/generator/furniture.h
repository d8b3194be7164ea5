#pragma once

#include <filesystem>

#include "engine/render/bounds.h"
#include "sandbox/content/generator/model.h"

namespace content {

/// The furniture and the rooms of data/furniture.txt. Their light is painted into the vertices.
class Workshop {
public:
    explicit Workshop(const std::filesystem::path& source);

    /// A room's walls come with their colliders. Throws for an unknown name or a malformed line.
    Model Build(const std::string& name) const;

    using Lines = std::vector<std::vector<std::string>>;

private:
    std::map<std::string, Lines> models_;
};

/// Without its shadow.
engine::Bounds BoundsOf(const Model& model);

}  // namespace content
