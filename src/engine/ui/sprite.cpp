/*
 * Makes sprites from either an SVG drawing or a texture, and reads the border widths that go with
 * them. A drawing keeps its themed source text and takes its size and border from the root
 * element's attributes; a texture sprite shares the texture and takes its pixel size.
 */
#include "engine/ui/sprite.h"

#include <pugixml.hpp>

#include "engine/core/format.h"
#include "engine/render/texture.h"
#include "engine/scene/layout.h"

namespace engine {

bool ParseField(std::string_view text, Edges& value) {
    std::vector<float> numbers;
    for (const auto& word : Split(text, " ", false)) {
        const auto number = ParseFloat(word);
        if (!number) return false;
        numbers.push_back(*number);
    }
    const std::size_t count = numbers.size();
    // Rules out zero as well, which the remainders below could not take. The value is untouched on
    // failure.
    if (count != 1 && count != 2 && count != 4) return false;
    // The remainder repeats short lists: "8 4" becomes left 8, top 4, right 8, bottom 4.
    value = {numbers[0], numbers[1 % count], numbers[2 % count], numbers[3 % count]};
    return true;
}

Ref<Sprite> Sprite::Load(AssetSource& source, std::string_view name) {
    const auto file = source.Find("sprites/" + std::string(name), {".svg"});
    // A drawing wins over a texture of the same name. With neither, an absent texture gives an
    // absent sprite.
    if (!file) return FromTexture(source.Load<Texture>(name));

    auto sprite = MakeRef<Sprite>();
    try {
        sprite->svg_ = ApplyTheme(file->bytes);
    } catch (const LoadError& failure) {
        // Thrown again only to put the file's path before the message.
        throw LoadError(Format("{0}: {1}", file->path, failure.what()));
    }
    pugi::xml_document document;
    document.load_buffer(sprite->svg_.data(), sprite->svg_.size());
    const auto root = document.child("svg");
    sprite->size_ = {ParseFloat(root.attribute("width").value()).value_or(0),
                     ParseFloat(root.attribute("height").value()).value_or(0)};
    // Without an svg root the attributes read as empty and both sizes as 0, so that case ends here
    // too.
    if (sprite->size_.x < 1 || sprite->size_.y < 1)
        throw LoadError(Format("{0}: not an SVG drawing with a width and a height", file->path));
    if (!ParseField(root.attribute("data-border").as_string("0"), sprite->border_))
        throw LoadError(Format("{0}: data-border is not \"left top right bottom\"", file->path));
    return sprite;
}

Ref<Sprite> Sprite::Named(std::string_view name) {
    auto sprite = BuiltIn().Load<Sprite>(name);
    if (!sprite) throw LoadError(Format("there is no built-in sprite \"{0}\"", name));
    return sprite;
}

Ref<Sprite> Sprite::FromTexture(Ref<Texture> texture, Edges border) {
    if (!texture) return nullptr;
    auto sprite = MakeRef<Sprite>();
    sprite->name = texture->name;
    sprite->size_ = texture->Size();
    sprite->border_ = border;
    // Moved last, since the name and size above are still read through it.
    sprite->texture_ = std::move(texture);
    return sprite;
}

}  // namespace engine
