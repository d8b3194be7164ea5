#pragma once

#include "data/records/reply.h"

// clang-format off

/// One banner of the home screen.
struct OrsolResponse::HomeBanner {
    RECORD_FIELDS(
        (std::string, name, "name")
        (int, type, "type")
        (int, id, "id")  // id of what the banner opens
    )
};

/// An event news script that the home screen plays.
struct OrsolResponse::EventNewsScript {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, script, "script")
    )
};

/// State of the account-linking form for a sister title.
struct OrsolResponse::SgDatg {
    RECORD_FIELDS(
        (std::string, text, "text")  // name of the sister title shown in the prompt
        (int, exists, "exists")  // 1 = already linked
        (int, rank, "rank")
        (std::string, name, "name")
    )
};

/// The home-screen reply.
struct OrsolResponse::HomeData {
    RECORD_FIELDS(
        (int, questFlag, "quest_flag")
        (int, charaPresent, "chara_present")  // non-zero while character presents wait
        (int, giftCount, "gift_count")
        (int, raidFlag, "raid_flag")
        (RefList<HomeBanner>, homebannerList, "banner", kEmptyList)
        (int, background, "background")
        (std::string, script, "script", "Home")  // script of the home scene
        (std::string, scriptOption, "script_option", "32")  // option text of that script
        (List<int>, happyCharaList, "happy_chara")
        (List<int>, suddenEvent, "sudden_event")
        (List<std::string>, infoBanner, "info_banner", kEmptyList)  // information banners shown once after login
        (int, receivedBeginnerStep, "received_beginner_step")  // beginner missions received so far
        (int, canReceiveChallengeRewards, "can_receive_challenge_rewards")  // 1 = challenge rewards wait
        (RefList<EventNewsScript>, eventScripts, "event_scripts", kEmptyList)
        (List<int>, lotGroupId, "lot_group", kEmptyList)  // lottery groups shown at home
        (Ref<HomeVote>, vote, "vote")
    )
};

/// The vote running at home.
struct OrsolResponse::HomeVote {
    RECORD_FIELDS(
        (int, groupId, "group_id")
        (std::string, endDate, "end_date")
        (int, questVoteId, "quest_vote_id")
    )
};

// clang-format on
