#pragma once

#include "engine/engine.h"
#include "engine/ui/text.h"

/// Writes a count into the text of a tab's badge. The badge is the text's parent, and is hidden at 0.
inline void ShowCountBadge(const Handle<engine::Text>& text, int count) {
    constexpr int kMostShown = 99;
    text->GetNode().Parent()->SetActive(count > 0);
    text->text = count > kMostShown ? "99＋" : engine::ToString(count);
}
