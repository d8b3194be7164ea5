#pragma once

#include "engine/assets/pack.h"
#include "engine/platform/files.h"
#include "kp/asset_pack_manager.h"

namespace drive {

/// Puts packs of the sample content into the cache, for tests and benchmarks that run without a server.
inline void CacheSamplePacks(std::initializer_list<std::string_view> paths) {
    using Packs = Kp::AssetPackManager;
    for (const auto path : paths) {
        const auto name = Packs::GetFileName(engine::ToLower(path));
        const auto file = engine::Folders::Install() / "content/assets/Android" / name;
        engine::PackCache::Store(name, Packs::kDefaultVersion, engine::ReadFile(file).value());
    }
}

}  // namespace drive
