#pragma once

#include "stage/dvn/dvn_main.h"

namespace dvn {

/// The runner: steps every script once a frame, in the order in which they were added, and drops the finished ones.
class DvnScript : public Component {
public:
    /// The first step comes with the runner's next pass, so there is time to install callbacks.
    Ref<DvnMain> AddStartScript(const std::string& scriptPath, Arguments args = {},
                                Ref<VariableData> variables = nullptr);
    /// Runs a text; `scriptName` serves as its path.
    Ref<DvnMain> AddStartScript(const std::string& scriptName, std::string_view script, Arguments args,
                                Ref<VariableData> variables);
    /// A script that is neither loaded nor running yet.
    Ref<DvnMain> CreateDvnMain(Ref<VariableData> variables = nullptr) const;
    /// Adds the script unless it is already running.
    Ref<DvnMain> AddScript(Ref<DvnMain> script);

    /// The first running script with that full path; absent when there is none.
    Ref<DvnMain> GetScript(std::string_view name) const;
    const std::vector<Ref<DvnMain>>& GetAllDvnScript() const { return scripts_; }
    void Pause(bool pause);
    /// Stops every script.
    void Remove();

    void Bind(Fields& f) override;

    /// Set while a scene is on its way out: no script is stepped, and no wait for one returns.
    bool Held = false;

private:
    void OnUpdate() override;
    /// Screens may hold a script longer than the stage lasts; by then its commands must be gone.
    void OnDestroy() override { Remove(); }

    Handle<DvnObjectController> host_;
    std::vector<Ref<DvnMain>> scripts_;
};

}  // namespace dvn
