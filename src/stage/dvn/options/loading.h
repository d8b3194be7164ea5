#pragma once

#include "stage/dvn/option.h"

namespace dvn {
class DvnMain;
}

namespace dvn::SubBase {

/// An option whose load a stage object carries out and reports on. Without a wait mark the script goes on meanwhile.
class Loading : public OptionCommand {
public:
    using OptionCommand::OptionCommand;

    /// Clears the progress; an override then starts the load.
    void Start() override;
    bool Next() override { return !Wait || IsLoadFinish; }

    /// Also for a load that was abandoned, so that nothing waits for it any longer.
    void MarkLoaded();
    /// Fails the option's script.
    void Fail(const std::string& code, const std::string& text);

    float LoadPar = 0;
    bool IsLoadFinish = false, IsLoadError = false;
    std::string ErrorCode;
};

/// Loads a template, an accessory or a unique model into its manager's bank.
class ObjectSet : public Loading {
public:
    using Loading::Loading;
    void Start() override;

    /// From the built-in templates instead of the pack `TemplatePath`.
    bool IsLocal = false;
    std::string TemplatePath, TemplateName, TextureName;

protected:
    /// For `Boot`: puts a placeholder in the bank, which the block's other lines then address.
    void SetDummy(std::string_view name);
};

/// Has a stage object download a preset, then runs the script that came with it, with the bank as its argument.
class PreSet : public Loading {
public:
    using Loading::Loading;

    void Update(float deltaTime) override;
    bool Next() override { return !Wait; }
    bool Finish() override { return scene_ == Scene::FINISH && Next(); }
    void Delete() override;
    /// Its object is being unloaded: stops its script, and counts as finished.
    void Abandon();

    /// The preset's pack, and the name that its script runs under.
    std::string DownLoad;
    /// Filled by the stage object before it sets `IsLoadFinish`.
    std::string PresetScript;
    bool IsClone = false;

protected:
    /// Hands the option to the stage object, in its first update.
    virtual void StartLoad() = 0;

private:
    enum class Scene { PRESET_DOWNLOAD, PRESET_UPDATE, SCRIPT_UPDATE, FINISH };

    Scene scene_ = Scene::PRESET_DOWNLOAD;
    Ref<DvnMain> child_;
};

/// "image url": finishes when the object has shown the picture or given up on it.
template <class Controller, OptionType kType>
class Image : public OptionCommand {
public:
    Image() : OptionCommand(kType) {}
    void Start() override {
        this->template ObjectAs<Controller>().SetImage(Oicmds()[1], {this, [this] { shown_ = true; }});
    }
    bool Next() override { return !Wait || shown_; }
    bool Finish() override { return shown_; }

private:
    bool shown_ = false;
};

/// "distance z": how far from its camera a flat object stands.
template <class Controller, OptionType kType>
class Distance : public InstantOption {
public:
    Distance() : InstantOption(kType) {}
    void Start() override { this->template ObjectAs<Controller>().SetDistance(Oicmds().Float(1)); }
};

}  // namespace dvn::SubBase
