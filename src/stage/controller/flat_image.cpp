/*
 * Places flat images by their anchored position and fills them with pictures loaded from packs,
 * where a counter on each image's node lets a newer request overrule an older one.
 */
#include "stage/controller/flat_image.h"

#include "engine/render/texture.h"
#include "engine/ui/graphic.h"
#include "stage/controller/model_load.h"

namespace orsol::controller::FlatImage {
namespace {

// Lets only the latest of an image's requests through.
struct Requests : Component {
    int latest = 0;
};

Routine Load(Handle<engine::RawImage> image, std::string url, Action finish) {
    const auto requests = image->GetNode().GetOrAdd<Requests>();
    const int request = ++requests->latest;
    const auto texture = co_await LoadPackTexture(url);
    // If request 2 starts while 1 is loading, `latest` is 2 and the picture of 1 is dropped, but
    // its `finish` still runs.
    if (texture && image && requests->latest == request) image->texture = texture;
    finish();
}

}  // namespace

Vec3 Position(Node& node) { return {node.GetRect().AnchoredPosition(), node.LocalPosition().z}; }

void Place(Node& node, Vec3 position, Vec3 euler, Vec3 scale) {
    // Passes x and y through unchanged, as the anchored position sets them next.
    node.SetLocalPose({Vec2(node.LocalPosition()), position.z}, engine::Euler(euler), scale);
    node.GetRect().SetAnchoredPosition(position);
}

void Show(Handle<engine::RawImage> image, const std::string& url, Action finish) {
    if (!image) return finish();
    engine::RoutineRunner::StartNow(engine::Owner::Forever(), Load(std::move(image), url, std::move(finish)));
}

}  // namespace orsol::controller::FlatImage
