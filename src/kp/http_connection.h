#pragma once

#include "engine/engine.h"
#include "engine/platform/http.h"

namespace Kp {

/// One plain GET or form POST at a time, as a routine that the owner starts. Exactly one callback ends it.
class HttpConnection {
public:
    using Parameters = std::vector<std::pair<std::string, std::string>>;
    static constexpr float DEFAULT_EXIT_TIME = 30;

    Callback<const engine::HttpResponse&> onComplete;
    Callback<const std::string&> onError;
    Action onTimeout, onCancel;

    /// The connection must outlive the routine. `exitTime` is in real seconds.
    Routine StartGetConnection(const std::string& url, const Parameters& parameters = {},
                               float exitTime = DEFAULT_EXIT_TIME);
    /// Without parameters this is a GET.
    Routine StartPostConnection(const std::string& url, const Parameters& parameters,
                                float exitTime = DEFAULT_EXIT_TIME);
    void ConnectCancel() { connectCancel_ = true; }
    bool IsConnecting() const { return connecting_; }

private:
    Routine Run(engine::HttpRequest request);

    bool connecting_ = false;
    bool connectCancel_ = false;
};

}  // namespace Kp
