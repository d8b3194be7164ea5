#pragma once

#include <future>

#include "engine/engine.h"

/// Has the server post a text and a picture to the player's social account, and tells the player how it went. No
/// failure leads away from the screen; an account that is not linked gets the offer to link it. True once posted.
Task<bool> PostToSocialNetwork(std::string text, std::future<Bytes> picture, int voteGroupId = 0, int voteId = 0,
                               int voteCharaId = 0);
