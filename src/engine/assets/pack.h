#pragma once

#include <map>

#include "engine/assets/asset.h"
#include "engine/core/callback.h"

namespace engine {

/// Opens a zip archive held in memory. Throws `LoadError` when it is damaged, when an entry's name would leave the
/// pack, or when it would inflate beyond reason.
Ref<AssetSource> OpenPack(std::string name, Bytes archive);

/// Makes the archive for `OpenPack` from file names and contents. The same files always give the same bytes.
Bytes BuildPack(const std::map<std::string, Bytes>& files);

/// Downloaded packs on disk, below `Folders::Cache()`. It keeps one version of each name, holds only whole packs,
/// and drops the longest unused ones to stay within its limit.
class PackCache {
public:
    /// Waits until every copy is on the disk. `Has` and `Clear` do so first.
    static void FinishWriting();
    static bool Has(std::string_view name, int version);
    /// Absent when it is not held. A damaged copy is dropped and counts as not held. Without a version, the one that is
    /// held will do.
    static Ref<AssetSource> Open(std::string_view name, std::optional<int> version);
    /// Opens a download and keeps it; throws `LoadError` when it is no pack. The copy is written in the background.
    /// A failed write only costs that copy, and calls `notKept` in a later frame.
    static Ref<AssetSource> Store(std::string_view name, int version, Bytes archive, Callback<> notKept = nullptr);
    /// False, and logged, when something could not be removed.
    static bool Clear();
    static std::uint64_t Limit();
    static void SetLimit(std::uint64_t bytes);
};

}  // namespace engine
