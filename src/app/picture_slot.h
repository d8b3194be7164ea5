#pragma once

#include "engine/engine.h"

namespace engine {
class Image;
class Sprite;
}  // namespace engine

/// Gets the picture, or nothing when it could not be loaded.
using PictureCallback = Callback<Ref<engine::Sprite>>;

/// Sees to it that an image shows only the picture that was last asked for, however late earlier ones arrive. It adds
/// itself to the image's node; usually it is enough to give the image to a loader of `AssetPackResources`.
class PictureSlot : public Component {
public:
    /// What the image shows until the picture arrives, and if none does. A blank image is disabled, so it takes no
    /// touches: a button needs a plate of its own.
    enum class Meanwhile { Blank, KeepOld };

    /// A callback for one load, which voids all earlier ones. `then` runs once the picture, or the failure, is applied.
    static PictureCallback Request(const Handle<engine::Image>& image, PictureCallback then = nullptr,
                                   Meanwhile meanwhile = Meanwhile::Blank);
    /// Shows a sprite that is at hand, or nothing, and voids the pending load.
    static void Set(const Handle<engine::Image>& image, Ref<engine::Sprite> sprite);
    static void Clear(const Handle<engine::Image>& image) { Set(image, nullptr); }
    /// False also once a scene change has dropped the load.
    static bool IsLoading(const Handle<engine::Image>& image);

private:
    static PictureSlot& Renewed(engine::Image& image);

    engine::Scope latest_;
    /// Owned by the pending callback, so it expires with a dropped load.
    std::weak_ptr<bool> waiting_;
};

/// Where a loader delivers: an image (through its slot), or a callback `{owner, function}`.
class PictureTarget {
public:
    PictureTarget(const Handle<engine::Image>& image) : deliver(PictureSlot::Request(image)) {}
    PictureTarget(PictureCallback callback) : deliver(std::move(callback)) {}
    template <class O, class F>
    PictureTarget(const O& owner, F function) : deliver(owner, std::move(function)) {}

    PictureCallback deliver;
};
