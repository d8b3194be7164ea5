#pragma once

#include "stage/dvn/options/loading.h"

namespace dvn::SubUnique {

/// "set model [texture]" of a unique model.
class Set : public SubBase::ObjectSet {
public:
    Set() : ObjectSet(OptionType::UNIQUE_SET) {}
    void Boot(const Words& fields) override;

    int ModelId = 0;
};

}  // namespace dvn::SubUnique
