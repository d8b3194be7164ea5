/*
 * Turns a written list of layers into a bit mask.
 */
#include "engine/render/layer_mask.h"

namespace engine {

bool ParseField(std::string_view text, LayerMask& mask) {
    constexpr int kLayerCount = 32;
    unsigned bits = 0;
    for (const auto& word : Split(text, " ,", false)) {
        if (word == "all" || word == "none") {
            bits = word == "all" ? ~0u : 0u;
            continue;
        }
        const bool remove = word.starts_with('-');
        const auto layer = ParseInt(word.substr(remove));
        if (!layer || *layer < 0 || *layer >= kLayerCount) return false;
        // Words apply from left to right: "all -5" ends as 0xFFFFFFDF, while "-5 all" is every
        // layer. A bad word leaves the caller's mask untouched.
        bits = remove ? bits & ~(1u << *layer) : bits | 1u << *layer;
    }
    mask = static_cast<int>(bits);
    return true;
}

}  // namespace engine
