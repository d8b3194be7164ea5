#pragma once

#include <stdexcept>
#include <vector>

#include "engine/core/format.h"

namespace tinygltf {
class Model;
}

/// Checked reading of a parsed glTF file. All failures are `std::invalid_argument`.
namespace engine::gltf {

inline void Require(bool condition, const char* problem) {
    if (!condition) throw std::invalid_argument(problem);
}

/// An entry of one of the file's lists, by an index that the file gave.
template <class T>
const T& At(const std::vector<T>& list, int index, const char* what) {
    if (index < 0 || index >= std::ssize(list)) throw std::invalid_argument(Format("no {0} {1}", what, index));
    return list[index];
}

class AccessorReader {
public:
    /// Borrows the file.
    explicit AccessorReader(const tinygltf::Model& file) : file_(file) {}

    /// All components of all elements, finite, with normalised integers as fractions. The elements must have `width`
    /// components.
    std::vector<float> Floats(int accessor, int width);
    /// For indices: the accessor must hold unsigned integers.
    std::vector<std::uint32_t> Integers(int accessor, int width);
    int Width(int accessor) const;
    std::string_view ViewBytes(int view) const;
    /// Counts elements against the limit for the whole file. For data that is made from what was read.
    void Charge(std::size_t count, std::size_t width);

private:
    template <class T>
    std::vector<T> Read(int accessor, int width);

    const tinygltf::Model& file_;
    /// Accessors can overlap or have no data at all, so a small file could otherwise ask for any amount of memory.
    std::size_t componentsLeft_ = std::size_t{1} << 25;
};

}  // namespace engine::gltf
