#pragma once

namespace sandbox {

/// Whether the album has a chapter for the owners of that costume.
bool HasCostumeStory(int costumeId);

}  // namespace sandbox
