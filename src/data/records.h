#pragma once

/// Every reply record. Including only the topics that a file needs builds faster.

#include "data/records/battle.h"
#include "data/records/battle_result.h"
#include "data/records/challenge.h"
#include "data/records/deck.h"
#include "data/records/event.h"
#include "data/records/friend.h"
#include "data/records/gift.h"
#include "data/records/home.h"
#include "data/records/item.h"
#include "data/records/login.h"
#include "data/records/lottery.h"
#include "data/records/map.h"
#include "data/records/member.h"
#include "data/records/panel_battle.h"
#include "data/records/player.h"
#include "data/records/quest.h"
#include "data/records/reply.h"
#include "data/records/room.h"
#include "data/records/story.h"
#include "data/records/vote.h"
