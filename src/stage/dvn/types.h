/*
 * Defines the vocabulary of stage commands: the kinds of things they address, the options they
 * set, and how many numbered places, or banks, some kinds have. A command's object is found by a
 * Type together with a bank, and BankCount tells code which types have a fixed table. It is
 * constexpr, so the count can also size an array at compile time.
 */
#pragma once

#include "engine/core/enum.h"

namespace dvn {

/// What a command addresses. Scripts write `Template` as "Prefab".
ENGINE_ENUM(Type, Message, All, Bg, Auto, Wait, LabelSet, LabelNext, Click, Chara, Download, Sound, Camera, CameraFront,
            Light, Branch, Template, Accessory, Unique, Screen, Ui, Battle, Cache, System, Func)

/// Scripts write `TEMPLATE_…` as "PREFAB_…".
ENGINE_ENUM(OptionType, RDRAW, COSTUME_SET, COSTUME, POSITION, SCALE, EULER, SHAKE, FADE, VOLUME, TRANSFORM_ANIMETION,
            TRANSFORM_CAMERA_ANIMETION, BG_SET, VISIBLE, MOTION, LOOK, LOOK_TARGET, HEAD_LOOK, SEGMENT, SPRING_ENABLE,
            CHARA_VOICE, BONE, WALK, COLOR, MSG_LIPSYNC, MSG_VOICE, MSG_TEXT, MSG_SIZE, FACIAL, TEMPLATE_SET,
            TEMPLATE_PLAY, TEMPLATE_CHANGE, TEMPLATE_TITLE, INIT, REMOVE, PARENT, UNIQUE_SET, WAIT_COUNT, WAIT_FRAME,
            WAIT_EVENT, MOVE_TARGET, LAYER, DOWNLOAD_CACHE, ACCESSORY, FOV, NEAR_FAR, CULLING_MASK, CLEAR_FLAGS,
            CONTROLLER_ROTATE, CONTROLLER_VIEWER, DOWNLOAD_RUN, DRAW_INFO_TEXT, SET_UI_GROUP, DRAW_SKILL_MESSAGE,
            BATTLE_VISIBLE, LOADING, ACTIVE, SHADOW, STORAGE, SEGMENT_CORRECTION, SPRING_BONE, WIND, TEMPLATE_DISTANCE,
            TEMPLATE_IMAGE, VISIBLE_ACCESSORY, WATEREYES, BG_IMAGE, BG_DISTANCE, DIALOG)

inline constexpr int CHARA_BANK_MAX = 11, BG_BANK_MAX = 2, CAMERA_BANK_MAX = 2, LIGHT_BANK_MAX = 1, TALK_BANK_MAX = 2,
                     UI_BANK_MAX = 1;

/// The size of a type's table of fixed objects; 0 when any bank will do.
constexpr int BankCount(Type type) {
    switch (type) {
        case Type::Chara:
            return CHARA_BANK_MAX;
        case Type::Bg:
            return BG_BANK_MAX;
        case Type::Camera:
            return CAMERA_BANK_MAX;
        case Type::Light:
            return LIGHT_BANK_MAX;
        // Both kinds share one limit, so changing TALK_BANK_MAX changes the two tables together.
        case Type::Message:
        case Type::Branch:
            return TALK_BANK_MAX;
        case Type::Ui:
            return UI_BANK_MAX;
        // Zero means no fixed table, not an empty one, so test for it before using the count as an
        // upper bound. A new Type lands here until it gets a case.
        default:
            return 0;
    }
}

}  // namespace dvn
