#pragma once

#include <string>
#include <vector>

namespace sandbox {

/// Whether the album has a chapter for the owners of that costume.
bool HasCostumeStory(int costumeId);

/// The names of the stories of a member that can be read from just that level of hers.
std::vector<std::string> StoriesOpenedAt(int charaId, int level);

}  // namespace sandbox
