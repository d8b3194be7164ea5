#pragma once

#include "engine/engine.h"
#include "engine/ui/graphic.h"

namespace Orsol::Map {

/// A black cover over the map board or the battle result: `<Fader anchor="fill" image="."><Add.Image/></Fader>`.
/// The later of two fades wins, and the earlier one's callback is dropped.
class Fader : public Component {
public:
    /// Fades the cover away and hides it.
    void Open(Action finished = nullptr) { Start(true, std::move(finished)); }
    /// Fades it in; it stays.
    void Close(Action finished = nullptr) { Start(false, std::move(finished)); }

    void Bind(Fields& f) override;

private:
    void Start(bool opens, Action finished);
    Routine Fade(bool opens, Action finished);

    Handle<engine::Image> image_;
    float duration_ = 1;
    int latestFade_ = 0;
};

}  // namespace Orsol::Map
