#pragma once

#include "engine/engine.h"

namespace engine {
class RawImage;
}

/// What flat backgrounds and template images share.
namespace orsol::controller::FlatImage {

/// x and y are the anchored position.
Vec3 Position(Node& node);
void Place(Node& node, Vec3 position, Vec3 euler, Vec3 scale);
/// Loads a pack's picture into the image, then runs `finish`. On any failure the old picture stays and `finish` runs.
void Show(Handle<engine::RawImage> image, const std::string& url, Action finish);

}  // namespace orsol::controller::FlatImage
