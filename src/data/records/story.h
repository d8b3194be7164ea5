#pragma once

#include "data/records/reply.h"

// clang-format off

/// Reply to starting a story scenario.
struct OrsolResponse::ScenarioBegin {
    RECORD_FIELDS(
        (std::string, script, "script")
    )
};

/// Main-story chapter with its episodes.
struct OrsolResponse::MainScenario {
    RECORD_FIELDS(
        (std::string, title, "title")
        (RefList<Scenario>, scenarios, "scenario", kEmptyList)
    )
};

/// Event-story chapter with its episodes.
struct OrsolResponse::EventScenario {
    RECORD_FIELDS(
        (std::string, title, "title")
        (RefList<Scenario>, scenarios, "scenario", kEmptyList)
    )
};

/// VR-story chapter with its episodes.
struct OrsolResponse::VRScenario {
    RECORD_FIELDS(
        (std::string, title, "title")
        (RefList<Scenario>, scenarios, "scenario", kEmptyList)
    )
};

/// The stories of one character.
struct OrsolResponse::CharaScenario {
    RECORD_FIELDS(
        (int, charaId, "chara_id")
        (RefList<MemberChapter>, chapter, "chapter", kEmptyList)
    )
};

/// The costume stories of one character.
struct OrsolResponse::CostumeScenario {
    RECORD_FIELDS(
        (int, charaId, "chara_id")
        (RefList<Chapter>, chapter, "chapter", kEmptyList)
    )
};

/// One story episode.
struct OrsolResponse::Scenario {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, name, "name")
        (int, newFlag, "new_flag")  // 1 = not read yet
        (int, isR18, "is_r18")
        (int, isVR, "is_vr")  // 1 = a VR episode
        (int, level, "level")
        (int, unlocked, "unlocked")  // 1 = readable
    )
};

/// A chapter of a character's stories.
struct OrsolResponse::MemberChapter {
    RECORD_FIELDS(
        (std::string, title, "title")
        (Ref<Scenario>, scenario, "scenario")
    )
};

/// A chapter of costume stories.
struct OrsolResponse::Chapter {
    RECORD_FIELDS(
        (std::string, title, "title")
        (RefList<Scenario>, scenarios, "scenario", kEmptyList)
        (int, costumeIcon, "costume_icon")
    )
};

/// Reply to reading a story episode.
struct OrsolResponse::ReadScenario {
    RECORD_FIELDS(
        (std::string, script, "script")
    )
};

// clang-format on
