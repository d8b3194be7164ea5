#pragma once

#include "kp/asset_pack_manager.h"
#include "stage/controller/base_manager.h"
#include "stage/dvn/dvn_script.h"
#include "stage/dvn/touch_event_data.h"

namespace orsol::controller {
class CameraController;
}

namespace dvn {

/// The registry of stage objects by type and bank, and the host through which scripts reach the rest of the game.
class DvnObjectController : public Kp::AbstractTouchRecever {
public:
    using BaseController = orsol::controller::BaseController;
    using BaseManager = orsol::controller::BaseManager;

    /// Empty for a bank or a type that holds nothing.
    Handle<BaseController> GetController(int bank, Type type) const;
    /// The component `T` on that object's node: `GetComponent<CameraController>(0, Type::Camera)`.
    template <class T>
    Handle<T> GetComponent(int bank, Type type) const {
        const auto object = GetController(bank, type);
        return object ? object->GetComponent<T>() : nullptr;
    }
    /// The object's node, or its descendant of that name.
    Handle<Node> GetTransform(int bank, Type type, std::string_view target = "") const;
    /// Camera 0.
    Handle<orsol::controller::CameraController> MainCamera() const;
    /// Empty for any type but `Template`, `Accessory` and `Unique`.
    Handle<BaseManager> GetManager(Type type) const;
    /// Where flat templates go.
    Handle<Node> Canvas() const { return canvas_; }
    DvnScript& Runner() const { return *runner_; }

    /// These do nothing when there is no such object.
    void SetVisible(int bank, Type type, bool visible) const;
    void SetTransform(const DvnTransform& command) const;
    void ResetSpringBone(int bank, Type type, int warpNum = 30) const;
    void Remove(int bank, Type type) const;
    /// Copies a template or a unique model into another bank. Empty for other objects.
    Handle<BaseController> Clone(const BaseController& source, int newBank) const;

    /// Lets no object keep the curve and the looping of its last moves.
    void ForgetTweens() const;
    /// Returns the fixed objects to their first state and removes the templates and unique models.
    void Init();
    /// Unloads everything. The screen's cover stays as it is.
    void Remove();

    /// Every gesture goes to every handler, in the order of adding, until it is removed or its owner is gone.
    /// Returns the number to remove it by.
    int AddClick(Callback<const TouchEventData&> handler);
    void RemoveClick(int handler);

    /// Names that start with "/" are relative to the folder of `caller`. The new script has fresh variables.
    void AddScript(const std::string& name, std::string_view script, Arguments args, const VariableData& caller);
    void EndScript(const std::string& name, const VariableData& caller);
    Ref<DvnMain> GetDvnMain(const std::string& name, const VariableData& caller) const;

    /// The pack of the common scripts. It is kept from here on, whatever becomes of its entry.
    void SetCommonData(const Ref<Kp::AssetPackManager::Result>& pack) { commonData_ = *pack; }
    const Kp::AssetPackManager::Result& CommonData() const { return commonData_; }
    /// The decrypted text of an asset of that pack; empty when there is none.
    std::string ReadCommonData(std::string_view path) const;

    /// Each gives a placeholder when the player's data lacks the answer.
    std::string GetUserName() const;
    std::string GetUserNickName(int charaId) const;
    std::string GetCharaName(int charaId) const;
    std::string GetCharaEquipCostume(int charaId) const;

    /// Opens or closes the full loading overlay.
    void Loading(bool enable) const;
    /// Shows the error dialog; once, when several scripts fail alike in one frame.
    void Error(const std::string& title, const std::string& message);
    void UnloadAssets() const { engine::BuiltIn().ForgetLoaded(); }

    void Bind(Fields& f) override;
    void TouchBegan(Kp::Touch::TouchInfoDesc desc) override { Send(desc); }
    void TouchMoved(Kp::Touch::TouchInfoDesc desc) override { Send(desc); }
    void TouchEnded(Kp::Touch::TouchInfoDesc desc) override { Send(desc); }
    void Pinch(Kp::Touch::TouchInfoDesc desc) override { Send(desc); }
    void DoubleMoved(Kp::Touch::TouchInfoDesc desc) override { Send(desc); }
    void TouchCanceled(Kp::Touch::TouchInfoDesc desc) override { Send(desc); }

private:
    using Banks = std::vector<Handle<BaseController>>;

    void OnCreate() override;
    void Send(const Kp::Touch::TouchInfoDesc& desc);
    /// All fixed objects but the screen's cover.
    Banks FixedObjects() const;

    Handle<DvnScript> runner_;
    Handle<BaseController> cameraFront_, screen_;
    Banks cameras_, bgs_, charas_, lights_, talks_, uis_;
    std::vector<Handle<Node>> charaNodes_;
    Handle<BaseManager> templates_, uniques_, accessories_;
    Handle<Node> canvas_;
    std::map<int, Callback<const TouchEventData&>> clicks_;
    int lastClick_ = 0;
    std::pair<std::int64_t, std::string> lastError_;
    Kp::AssetPackManager::Result commonData_{"DvnScript/WebCommon"};
};

}  // namespace dvn
