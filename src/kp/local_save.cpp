/*
 * Keeps encrypted preferences in the key-value store and writes pictures to the picture folder.
 * Preferences go through `WithStore`, which turns faults of the store or its data into warnings,
 * so readers fall back to their defaults. Pictures are read from the render texture on the calling
 * thread, then encoded and written in the background, with the file's path delivered through a
 * future.
 */
#include "kp/local_save.h"

#include "engine/platform/files.h"
#include "engine/platform/key_value_store.h"
#include "engine/render/texture.h"
#include "kp/crypt.h"

using engine::KeyValueStore;

namespace Kp::Utility {
namespace {

// Closes each value before encryption, so that `GetString` can tell the value's own end from zero
// bytes after it.
constexpr char kEndMark = '^';

/// Runs an operation on the store or its contents, whose faults only cost a preference.
template <class F>
void WithStore(std::string_view key, F operation) {
    try {
        operation(KeyValueStore::Default());
    } catch (const engine::StoreError& error) {
        Log::Warning("Preference {0}: {1}", key, error.what());
    } catch (const DataError& error) {
        Log::Warning("Preference {0}: {1}", key, error.what());
    }
}

std::filesystem::path PictureFolder() { return engine::Folders::Pictures() / "velnazelth"; }

// Throws for a name that would lead out of the folder, such as one with "..".
std::filesystem::path PictureFile(std::string_view name) {
    const auto file = engine::PathInside(PictureFolder(), name);
    if (!file) throw engine::FileError("A picture's name may not leave the picture folder.");
    return *file;
}

/// Writes a picture under the first free one of the names `nameOf(1)`, `nameOf(2)` and so on.
template <class F>
std::string WriteNewPicture(const Bytes& bytes, F nameOf) {
    // Another photograph may be on its way to the same name.
    static std::mutex naming;
    // Held until the file is written, since a name only counts as taken once its file exists. Each
    // type `F` has a mutex of its own, so callers with different naming functions must not produce
    // the same names; here the endings keep them apart.
    const std::lock_guard lock(naming);
    std::filesystem::path file;
    std::error_code ignored;
    int number = 0;
    do file = PictureFile(nameOf(++number));
    while (std::filesystem::exists(file, ignored));
    engine::WriteFile(file, bytes);
    return file.string();
}

/// Local time in units of 100 ns since the year 1.
std::int64_t Ticks() {
    // The ticks from the start of the year 1 to the start of 1970.
    constexpr std::int64_t kUnixEpoch = 621'355'968'000'000'000;
    return kUnixEpoch + static_cast<std::int64_t>((engine::Clock::UnixNow() + engine::Clock::UtcOffset()) * 1e7);
}

}  // namespace

void LocalSave::SetString(std::string_view key, std::string_view value) {
    WithStore(key, [&](KeyValueStore& store) {
        const auto marked = std::string(value) + kEndMark;
        // An empty value is stored as empty text, without mark or encryption. `GetString` answers
        // it with the default, though `IsKey` still finds the key.
        store.Set(key,
                  value.empty() ? "" : Crypt::EnCryptText(marked, PaddingMode::PKCS7, Crypt::AesKey(), Crypt::AesIV()));
    });
}

std::string LocalSave::GetString(std::string_view key, std::string_view defaultValue) {
    // Stays the default unless the stored text is decrypted and its end mark found.
    std::string value(defaultValue);
    WithStore(key, [&](KeyValueStore& store) {
        const auto stored = store.Get(key).value_or("");
        if (stored.empty()) return;
        const auto marked = Crypt::DecryptText(stored, PaddingMode::PKCS7, Crypt::AesKey(), Crypt::AesIV());
        // Skips zero bytes at the end: for "12^" and two zeros `end` is 2, which leaves "12". A
        // value that itself ends in the mark survives, because only the last one is removed.
        const auto end = marked.find_last_not_of('\0');
        if (end != std::string::npos && marked[end] == kEndMark) value = marked.substr(0, end);
    });
    return value;
}

// A missing key, unreadable data and text that is no number all give the default.
int LocalSave::GetInt(std::string_view key, int defaultValue) {
    return engine::ParseInt(GetString(key)).value_or(defaultValue);
}

bool LocalSave::IsKey(std::string_view key) {
    // Stays false when the store fails.
    bool held = false;
    WithStore(key, [&](KeyValueStore& store) { held = store.Has(key); });
    return held;
}

void LocalSave::Delete(std::string_view key) {
    WithStore(key, [&](KeyValueStore& store) { store.Erase(key); });
}

std::future<Bytes> LocalSave::RenderTexToByte(engine::RenderTexture& renderTexture, bool isPng) {
    // The capture reads the pixels before the task starts, so the texture may change once this
    // returns. Only the encoding is left to the background.
    return engine::InBackground([isPng, picture = renderTexture.ReadPixels()] {
        return isPng ? engine::EncodePng(picture) : engine::EncodeJpeg(picture);
    });
}

Ref<engine::Texture> LocalSave::ByteToTexture(std::string_view bytes) {
    try {
        return MakeRef<engine::Texture>(engine::DecodePicture(bytes, "picture"));
    } catch (const engine::LoadError&) {
        return nullptr;
    }
}

std::future<std::string> LocalSave::SaveToFile(engine::RenderTexture& renderTexture, std::string_view name) {
    // The name is copied because the view may not outlive the call. The task waits for the
    // encoding and uses the name as given, without adding an ending.
    return engine::InBackground([name = std::string(name), png = RenderTexToByte(renderTexture, true)]() mutable {
        const auto file = PictureFile(name);
        engine::WriteFile(file, png.get());
        return file.string();
    });
}

std::future<std::string> LocalSave::SaveToNewFile(engine::RenderTexture& renderTexture, std::string_view name) {
    return engine::InBackground([name = std::string(name), png = RenderTexToByte(renderTexture, true)]() mutable {
        // `png.get()` is evaluated before the call, so the wait for the encoding does not hold the
        // naming lock. The names run "a.png", "a_2.png", "a_3.png".
        return WriteNewPicture(
            png.get(), [&](int number) { return number == 1 ? name + ".png" : Format("{0}_{1}.png", name, number); });
    });
}

std::future<std::string> LocalSave::SaveToByte(std::future<Bytes> jpeg) {
    // The time is taken at the call and not when the picture is ready. If that name is taken, the
    // following tick numbers are tried.
    return engine::InBackground([ticks = Ticks(), jpeg = std::move(jpeg)]() mutable {
        return WriteNewPicture(jpeg.get(), [=](int number) { return Format("{0}.jpeg", ticks + number - 1); });
    });
}

}  // namespace Kp::Utility
