#pragma once

#include "stage/dvn/options/loading.h"

namespace dvn::SubBg {

/// "set id [texture]" of a background.
class Set : public SubBase::Loading {
public:
    Set() : Loading(OptionType::BG_SET) {}
    void Boot(const Words& fields) override;
    void Start() override;

    std::string BgId, BgName;
    /// Empty for the room's own.
    std::string Texture;
};

}  // namespace dvn::SubBg
