/*
 * Recolours the image on every update, so a tint set elsewhere does not last.
 */
#include "ui/widgets/window_text.h"

ENGINE_COMPONENT(WindowText);

void WindowText::OnUpdate() { image_->color = text_->text.empty() ? engine::Color::Clear() : engine::Color::White(); }
