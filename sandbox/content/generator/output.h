#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json_fwd.hpp>

#include "engine/assets/picture.h"

namespace content {

using Files = std::map<std::string, engine::Bytes>;

/// Throws when the file is missing or unreadable.
engine::Bytes ReadSource(const std::filesystem::path& file);
/// The same for one that holds JSON. A mistake in it is told with the file and the line.
nlohmann::json ReadJson(const std::filesystem::path& file);

/// The resource host's tree.
class Output {
public:
    explicit Output(std::filesystem::path root) : root_(std::move(root)) {}

    const std::filesystem::path& Root() const { return root_; }
    void File(const std::filesystem::path& name, std::string_view bytes) const;
    /// `path` is the one that the client loads.
    void Pack(std::string_view path, const Files& files) const;
    /// A pack of one asset, named as the path's last component.
    void Asset(std::string_view path, std::string_view extension, engine::Bytes bytes) const;
    void Picture(std::string_view path, const engine::Picture& picture) const;
    void Svg(std::string_view path, std::string_view svg) const;

private:
    std::filesystem::path root_;
};

}  // namespace content
