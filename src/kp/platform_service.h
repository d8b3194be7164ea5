#pragma once

#include "engine/engine.h"

namespace orsol::service {

/// The platform that this edition is published on. Read `Id` and `Name` once `Init` has ended.
class ServiceBase {
public:
    virtual ~ServiceBase() = default;

    std::string Id, Name;

    /// The caller starts these routines, which report success. The service must outlive them.
    virtual Routine Init(Callback<bool> callback) = 0;
    virtual Routine LoginInit(Callback<bool> callback) {
        callback(true);
        co_return;
    }
    virtual void SendNameCheck(const std::string&) {}
    virtual bool IsNameCheck() const { return false; }
};

/// The phone edition has no platform account.
class PhoneService : public ServiceBase {
public:
    Routine Init(Callback<bool> callback) override { return LoginInit(std::move(callback)); }
};

}  // namespace orsol::service
