#pragma once

#include "sandbox/content/generator/model.h"

namespace content {

/// Every bone's matrix from rest to `pose`, in the model's space. `root` moves the bones that have no parent.
std::vector<Mat4> SkinMatrices(const Model& model, const Pose& pose, const Mat4& root = Mat4(1));

struct Shot {
    Vec3 eye, target;
    /// Vertical, in degrees.
    float fieldOfView = 20;
    int width = 256, height = 256;
};

/// Photographs models for icons, in the look that the game gives them. It draws in software, so that building the
/// content needs no graphics driver and gives the same bytes everywhere.
class Studio {
public:
    /// Copies the posed model onto the set. `shapes` are blend-shape weights from 0 to 100, by name after the dot.
    void Add(const Model& model, const std::vector<Mat4>& skin, const std::map<std::string, int>& shapes = {});
    /// On a clear ground.
    engine::Picture Take(const Shot& shot) const;

private:
    std::vector<Surface> surfaces_;
};

}  // namespace content
