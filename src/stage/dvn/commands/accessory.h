#pragma once

#include "stage/dvn/command.h"
#include "stage/dvn/options/loading.h"

/// A part of the wearer that an accessory hides: while it shows, while it does not, or always.
struct VisibleHide {
    ENGINE_MEMBER_ENUM(Type, ON, OFF, ALL)
    std::string TargetPath;
    Type HideType = Type::ON;
};

namespace dvn {

/// "acc bank". Its load options pass these two settings on to the accessory.
class Accessory : public DvnTransform {
public:
    using DvnTransform::DvnTransform;
    void AddOption(const Words& fields) override;

    /// Worn whatever the wearer's accessory switch says.
    bool Required = false;
    std::vector<VisibleHide> HideList;
};

namespace SubAccessory {

/// "preset name member". An accessory bank has no loader for presets, so in a script it is done at once; code can have
/// a character download one.
class Preset : public SubBase::PreSet {
public:
    Preset() : PreSet(OptionType::ACCESSORY) {}
    void Boot(const Words& fields) override;

    std::string Name;
    int CharaID = 0;

private:
    void StartLoad() override { MarkLoaded(); }
};

}  // namespace SubAccessory
}  // namespace dvn
