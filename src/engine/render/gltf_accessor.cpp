/*
 * Turns accessors of a parsed glTF file into plain arrays of floats or unsigned integers, and
 * refuses any that would reach outside their bytes. `Floats` and `Integers` lead to `Read`, which
 * charges the size to a budget for the whole file before it allocates, then has `Decode` pick the
 * stored type for `Convert`, where the range is checked and the numbers are copied. Sparse changes
 * take the same path and are laid over the base values. The budget only shrinks, so reading an
 * accessor twice costs twice.
 */
#include "engine/render/gltf_accessor.h"

#include <tiny_gltf.h>

#include <cstring>

namespace engine::gltf {
namespace {

/// Where an accessor's elements lie.
struct Elements {
    std::string_view bytes;
    std::size_t offset, stride, count;
    int componentType, width;
    bool normalized;
};

template <class Stored, class T>
std::vector<T> Convert(Elements from) {
    // A stride of 0 means tightly packed: three floats then advance by 12 bytes.
    const std::size_t size = sizeof(Stored) * from.width, stride = from.stride ? from.stride : size;
    const std::size_t room = from.bytes.size();
    // Subtracting and dividing avoids sums and products that could overflow. With 100 bytes,
    // offset 4, size 12 and stride 16, (100 - 4 - 12) / 16 = 5, so six elements fit, the last at
    // bytes 84 to 95. The count must not be 0 here.
    Require(stride >= size && from.offset <= room && size <= room - from.offset &&
                from.count - 1 <= (room - from.offset - size) / stride,
            "an accessor reaches outside its buffer view");

    std::vector<T> values(from.count * from.width);
    for (std::size_t i = 0; i < values.size(); ++i) {
        Stored stored;
        // `i` counts components. With three floats and a stride of 16, `i` = 7 is component 1 of
        // element 2, at 2 * 16 + 4 = 36 bytes past the offset.
        const std::size_t place = from.offset + i / from.width * stride + i % from.width * sizeof stored;
        // The place need not be aligned for the type, so it cannot be read through a pointer.
        std::memcpy(&stored, from.bytes.data() + place, sizeof stored);
        values[i] = static_cast<T>(stored);
        // Normalised integers are divided by their largest value: an unsigned byte of 255 becomes
        // 1. A signed byte of -128 would give slightly less than -1 and is raised to it.
        if constexpr (std::is_floating_point_v<Stored>)
            Require(std::isfinite(stored), "an accessor holds a number that is not finite");
        else if constexpr (std::is_floating_point_v<T>)
            if (from.normalized)
                values[i] = std::max(values[i] / static_cast<T>(std::numeric_limits<Stored>::max()), T{-1});
    }
    return values;
}

template <class T>
std::vector<T> Decode(const Elements& from) {
    switch (from.componentType) {
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_BYTE:
            return Convert<std::uint8_t, T>(from);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_SHORT:
            return Convert<std::uint16_t, T>(from);
        case TINYGLTF_COMPONENT_TYPE_UNSIGNED_INT:
            return Convert<std::uint32_t, T>(from);
    }
    // Signed and floating types are accepted only when floats are wanted; for indices they end at
    // the throw.
    if constexpr (std::is_floating_point_v<T>) {
        switch (from.componentType) {
            case TINYGLTF_COMPONENT_TYPE_BYTE:
                return Convert<std::int8_t, T>(from);
            case TINYGLTF_COMPONENT_TYPE_SHORT:
                return Convert<std::int16_t, T>(from);
            case TINYGLTF_COMPONENT_TYPE_FLOAT:
                return Convert<float, T>(from);
        }
    }
    throw std::invalid_argument("an accessor has the wrong component type");
}

}  // namespace

std::string_view AccessorReader::ViewBytes(int index) const {
    const auto& view = At(file_.bufferViews, index, "buffer view");
    const auto& data = At(file_.buffers, view.buffer, "buffer").data;
    // The offset is tested first, so that the subtraction cannot wrap.
    Require(view.byteOffset <= data.size() && view.byteLength <= data.size() - view.byteOffset,
            "a buffer view reaches outside its buffer");
    return {reinterpret_cast<const char*>(data.data()) + view.byteOffset, view.byteLength};
}

int AccessorReader::Width(int accessor) const {
    return tinygltf::GetNumComponentsInType(At(file_.accessors, accessor, "accessor").type);
}

void AccessorReader::Charge(std::size_t count, std::size_t width) {
    // Dividing keeps a huge count from overflowing the product. `width` must not be 0.
    Require(count <= componentsLeft_ / width, "it holds too much data");
    componentsLeft_ -= count * width;
}

template <class T>
std::vector<T> AccessorReader::Read(int index, int width) {
    // `Width` also checks the index, so the next line can use it directly.
    Require(Width(index) == width, "an accessor has the wrong type");
    const auto& accessor = file_.accessors[index];
    Require(accessor.count > 0, "an accessor is empty");
    Charge(accessor.count, width);

    // Without a buffer view the elements are zeros, which sparse changes may then replace.
    auto values = accessor.bufferView < 0
                      ? std::vector<T>(accessor.count * width)
                      : Decode<T>({ViewBytes(accessor.bufferView), accessor.byteOffset,
                                   At(file_.bufferViews, accessor.bufferView, "buffer view").byteStride, accessor.count,
                                   accessor.componentType, width, accessor.normalized});
    const auto& sparse = accessor.sparse;
    if (!sparse.isSparse) return values;

    const auto count = static_cast<std::size_t>(sparse.count);
    Require(count > 0 && count <= accessor.count, "a sparse accessor has the wrong count");
    const auto places = Decode<std::uint32_t>({ViewBytes(sparse.indices.bufferView),
                                               static_cast<std::size_t>(sparse.indices.byteOffset), 0, count,
                                               sparse.indices.componentType, 1, false});
    const auto changes =
        Decode<T>({ViewBytes(sparse.values.bufferView), static_cast<std::size_t>(sparse.values.byteOffset), 0, count,
                   accessor.componentType, width, accessor.normalized});
    for (std::size_t i = 0; i < count; ++i) {
        Require(places[i] < accessor.count, "a sparse accessor names an element that it lacks");
        // When an element is named twice, the later change wins.
        std::copy_n(&changes[i * width], width, &values[places[i] * width]);
    }
    return values;
}

std::vector<float> AccessorReader::Floats(int accessor, int width) { return Read<float>(accessor, width); }

std::vector<std::uint32_t> AccessorReader::Integers(int accessor, int width) {
    return Read<std::uint32_t>(accessor, width);
}

}  // namespace engine::gltf
