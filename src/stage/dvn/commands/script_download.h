#pragma once

#include "stage/controller/model_load.h"
#include "stage/dvn/command.h"

namespace dvn {

class DvnMain;

/// "#script download path": fetches a script's pack, and puts the script's lines in place of its own line.
class Script : public Command {
public:
    explicit Script(DvnMain& script);
    void Boot(const Words& fields) override;
    void Start() override { Wait = true; }
    void Update(float deltaTime) override;

private:
    Handle<DvnMain> script_;
    std::string path_, key_;
    std::optional<PackLoad> pack_;
};

}  // namespace dvn
