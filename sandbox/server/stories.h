#pragma once

#include "sandbox/server/player.h"

namespace sandbox {

/// Whether the album has a chapter for the owners of that costume.
bool HasCostumeStory(int costumeId);
/// How many of that chapter's episodes the player can read.
int CostumeStoriesOpen(const Player& player, int costumeId);
bool HasReadVrStory(Player& player);
/// For a story that is played outside the album: there it is no longer new.
void Bookmark(Player& player, std::string_view script);

/// The names of the stories of a member that can be read from just that level of hers.
std::vector<std::string> StoriesOpenedAt(int charaId, int level);

}  // namespace sandbox
