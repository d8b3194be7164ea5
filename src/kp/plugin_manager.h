#pragma once

#include "engine/engine.h"

namespace engine {
class Texture;
}

namespace Kp {

/// Lets the player pick a picture file, to fill the screen with: it is given upright and cut to that shape.
class PluginManager {
public:
    ENGINE_MEMBER_ENUM(STATUS, NONE, OK, CANCEL, ERROR, ERROR_PATH, ERROR_SIZE_OVER)
    /// The picture is present exactly for OK. `ERROR` is the picker's own; `ERROR_PATH` names no picture that can be
    /// shown.
    using ResultAction = Callback<STATUS, Ref<engine::Texture>>;
    static constexpr std::uintmax_t kMaxFileSize = 10'000'000;

    virtual ~PluginManager() = default;
    static PluginManager& Instance();

    /// Answers once, in a later frame. A new pick replaces the callback of an earlier one.
    virtual void OpenGallery(ResultAction resultAction);
    /// Takes the picker's answer: a path, "cancel" or "error".
    Routine ResultGallery(std::string param);

private:
    ResultAction resultAction_;
};

/// For builds without a picker: answers at once, with a built-in picture.
class PluginManagerDummy : public PluginManager {
public:
    void OpenGallery(ResultAction resultAction) override;
};

}  // namespace Kp
