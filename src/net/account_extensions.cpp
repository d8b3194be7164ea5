/*
 * Checks the form of an e-mail address and draws a random display name from a fixed list.
 */
#include "net/account_extensions.h"

#include "engine/engine.h"

namespace {

// The adjacent literals are joined into one, so each line but the last must end in a space, or two
// names would run together.
constexpr std::string_view kNames =
    "Alder Ambrel Aster Basalt Birch Bramble Cairn Cedar Cinder Cobalt Corvin Dune Elm Ember Fathom Fennel Flint Gale "
    "Garnet Harbor Heron Indigo Juniper Kestrel Larch Linden Marlin Mistral Nimbus Onyx Osprey Pike Quill Rowan Sable "
    "Sorrel Tarn Thistle Umber Vesper Wren Yarrow Zephyr";

/// Words of letters, digits and `symbols`, with single dots between them.
bool IsDottedWords(std::string_view text, std::string_view symbols) {
    const auto allowed = [&](char c) {
        return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || symbols.find(c) != std::string_view::npos;
    };
    // Lower-casing first lets capitals pass the test for a to z. An empty word fails, as between
    // the dots of "a..b".
    return !text.empty() &&
           std::ranges::all_of(engine::Split(engine::ToLower(text), "."), [&](const std::string& word) {
               return !word.empty() && std::ranges::all_of(word, allowed);
           });
}

}  // namespace

bool AccountExtensions::IsValidEmail(std::string_view address) {
    const auto parts = engine::Split(address, "@");
    // "a@b@c" splits into three parts and fails. The domain "localhost" passes as a word but fails
    // for want of a dot.
    return parts.size() == 2 && IsDottedWords(parts[0], "!#$%&'*+-/=?^_`{|}~") && IsDottedWords(parts[1], "-") &&
           engine::Contains(parts[1], ".");
}

std::string AccountExtensions::GetRandomName() {
    const auto names = engine::Split(kNames, " ");
    // The upper bound is the size of the list, so this relies on Range leaving it out; at would
    // throw for that index.
    return names.at(engine::Random::Range(0, int(names.size())));
}
