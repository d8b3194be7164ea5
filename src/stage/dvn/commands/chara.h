#pragma once

#include "stage/controller/facial_controller.h"
#include "stage/dvn/options/loading.h"

namespace orsol::controller {
class BaseCharaController;
}

/// The options of "ch" that a character keeps.
namespace dvn::SubChara {

/// "costume id member [sd] [citedAcc rule]"
class Preset : public SubBase::PreSet {
public:
    /// Whether the costume's accessories show: as the player has chosen, always, or never.
    ENGINE_MEMBER_ENUM(CitedPos, USER_DATA, ON, OFF)

    Preset() : PreSet(OptionType::COSTUME) {}
    void AddOption(const Words& fields) override;
    void Start() override;

    int CharaID = 0, CostumeID = 0;
    CitedPos CitedAccessory = CitedPos::USER_DATA;
    /// The small battle form.
    bool IsSD = false;

private:
    void StartLoad() override;
};

/// "cset hair texture face texture body texture t height i member", in any order.
class Set : public SubBase::Loading {
public:
    static constexpr int PARTS_MAX = 3;

    Set() : Loading(OptionType::COSTUME_SET) {}
    void AddOption(const Words& fields) override;
    void Start() override;

    /// Hair, face and body.
    std::array<std::string, PARTS_MAX> Parts, Texs;
    int HeightId = 0;
    /// 0 keeps the character's.
    int CharaId = 0;
};

/// "fa name [time s] [macro id bool] [macroForce]", and the record through which code asks for an expression.
class Facial : public InstantOption {
public:
    using MACRO_ID = orsol::controller::FacialController::MACRO_ID;

    explicit Facial(std::string name = "", float time = 0.1f)
        : InstantOption(OptionType::FACIAL), FacialName(std::move(name)), Time(time) {}
    void Boot(const Words& fields) override;
    void AddOption(const Words& fields) override;
    void Start() override;

    std::string FacialName;
    float Time;
    /// With `ActiveMacro`, the other three go to `FacialController::SetMacro`.
    bool ActiveMacro = false, MacroEnable = false, IsForce = false;
    MACRO_ID MacroId = MACRO_ID::EYE_BLINK;
};

}  // namespace dvn::SubChara

namespace dvn::CharaUtility {

/// Where `self`, going straight toward `target`, touches its footprint. Zero when the two touch already.
Vec3 AccessTargetPos(const orsol::controller::BaseCharaController& self,
                     const orsol::controller::BaseCharaController& target);

}  // namespace dvn::CharaUtility
