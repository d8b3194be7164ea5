#pragma once

#include "sandbox/content/generator/figure.h"
#include "sandbox/content/generator/studio.h"

namespace content {

/// How a member sits for a picture.
struct Sitting {
    int outfit;
    /// Her own idle pose unless given.
    std::string motion;
    std::string face = "smile";
    Form form = Form::Full;
    const Card* card = nullptr;
};

/// Puts her on the set, as the motion leaves her.
void AddSitter(Studio& studio, const Catalog& catalog, const std::map<std::string, Clip>& motions,
               const Sitting& sitting, const Mat4& place);

}  // namespace content
