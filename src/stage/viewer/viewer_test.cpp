/*
 * Shows one character in a scene and steps through its motions and faces on demand. OnCreate gets
 * the controller and starts Load, which awaits its parts in turn: the lists of faces and motions,
 * the background, the character and then the accessory, which needs the character as its parent.
 * The handlers draw on those lists, and an empty list makes them do nothing.
 */
#include "stage/viewer/viewer_test.h"

#include "engine/ui/text.h"
#include "stage/controller/model_load.h"
#include "stage/dvn/dvn.h"

using dvn::Type;
using engine::NextFrame;
using Kp::AssetPackManager;

ENGINE_COMPONENT(ViewerTest);
ENGINE_COMPONENT(ViewerTest2);

namespace {

Task<bool> RunText(std::string text) {
    return dvn::WaitFinish(dvn::Scripts().AddStartScript("acc", text, {}, nullptr));
}

// An empty text keeps the start value, so callers pass 0 for position and angles but 1 for scale.
Vec3 Applied(Vec3 start, const std::string& text) { return text.empty() ? start : dvn::Utility::Convert(start, text); }

}  // namespace

void ViewerTest::Bind(Fields& f) {
    // The order matters: LoadCharacter takes the last part, the body, to name the default texture.
    f("hairName", parts_[0]);
    f("faceName", parts_[1]);
    f("bodyName", parts_[2]);
    f("bodyTexture", bodyTexture_);
    f("heightId", heightId_);
    f("charaId", charaId_);
    f("accName", accName_);
    f("accParent", accParent_);
    f("accPos", accPos_);
    f("accRot", accRot_);
    f("accScale", accScale_);
    f("bgName", bgName_);
    f("motionNames", motionNames_);
    f("trans", trans_);
    f.Optional("motionText", motionText_);
    f.Optional("facialText", facialText_);
    f.Optional("lookTarget", lookTarget_);
    f.Handler("Motion", this, &ViewerTest::Motion);
    f.Handler("Facial", this, &ViewerTest::Facial);
    f.Handler("HeadLook", this, &ViewerTest::HeadLook);
}

void ViewerTest2::Bind(Fields& f) {
    ViewerTest::Bind(f);
    f.Handler("MotionOneMore", this, &ViewerTest2::MotionOneMore);
}

void ViewerTest::OnCreate() {
    character_ = GetNode().GetOrAdd<orsol::controller::CharaController>();
    engine::RoutineRunner::Start(this, Load());
}

Routine ViewerTest::Load() {
    dvn::Stage().SetVisible(0, Type::Camera, false);
    dvn::Stage().SetVisible(0, Type::Light, false);
    co_await ListFacials();
    co_await DropMissingMotions();
    if (!bgName_.empty()) {
        co_await RunText(Format("bg 0\nset {0}\nwait", bgName_));
        dvn::Stage().SetVisible(0, Type::Bg, true);
    }
    co_await LoadCharacter();
    if (!accName_.empty()) co_await LoadAccessory();
    // Shown only after the character and accessory have been awaited. The first motion and face
    // follow, since they need the loaded character and the finished lists.
    character_->Enable(true);
    character_->EnableShadow = true;
    FirstMotion();
    Facial();
    if (lookTarget_) character_->HeadLook(true, lookTarget_);
}

Routine ViewerTest::ListFacials() {
    // No login has preceded a development scene.
    const bool loaded = co_await dvn::LoadCommonScripts();
    // Leaves the list of faces empty and ends only this routine; Load goes on with the rest.
    if (!loaded) co_return;
    const auto pack = dvn::Stage().CommonData().GetAsset();
    const auto folder = Format("chara/facial/{0}/", charaId_);
    for (const auto& file : pack->Files())
        if (engine::ToLower(file).starts_with(folder))
            facialNames_.push_back(file.substr(folder.size(), file.rfind('.') - folder.size()));
    // Puts the neutral face first, so that the first call of Facial shows it. The others keep
    // their order.
    std::ranges::stable_partition(facialNames_, [](const std::string& name) {
        return name == orsol::controller::FacialController::NEUTRAL_FACE;
    });
}

// Packs cannot be listed, so the layout proposes names and each is tried.
Routine ViewerTest::DropMissingMotions() {
    std::vector<std::string> found;
    // Taking the names out leaves the member empty while the packs are awaited, so a Motion call
    // in that time returns early. The surviving names are put back at the end, in their old order.
    for (const auto& name : std::exchange(motionNames_, {})) {
        const auto path = Format(orsol::controller::CharaController::DOWNLOAD_MOTION_PATH, name);
        const engine::Pending<Ref<AssetPackManager::Result>> arrived;
        AssetPackManager::Instance()->Load(path, arrived.Setter());
        const auto result = co_await arrived.Get();
        if (result->Error.empty()) found.push_back(name);
        // Each pack was loaded just to see whether it exists, so it is given back whether or not
        // the load failed.
        AssetPackManager::Instance()->Dispose(path);
    }
    motionNames_ = std::move(found);
}

Routine ViewerTest::LoadCharacter() {
    const auto set = MakeRef<dvn::SubChara::Set>();
    set->Parts = parts_;
    // Without a texture name, a body called "body01" uses "body01_0_0".
    set->Texs.back() = bodyTexture_.empty() ? parts_.back() + "_0_0" : bodyTexture_;
    set->HeightId = heightId_;
    set->CharaId = charaId_;
    character_->LoadStart(set);
    while (character_->IsLoading()) co_await NextFrame();
}

Routine ViewerTest::LoadAccessory() {
    // The name fills both places: "hat" gives "acc -1 wset Chara/Parts/Accessory/hat @hat -". The
    // wait line holds the script, so the controller of bank -1 is fetched below only after it has
    // finished.
    const bool loaded = co_await RunText(Format("acc -1 wset Chara/Parts/Accessory/{0} @{0} -\nwait", accName_));
    if (!loaded) co_return;
    const auto accessory = dvn::Stage().GetController(-1, Type::Accessory);
    accessory->SetParent(*character_, accParent_);
    accessory->SetTransform(Applied(Vec3(0), accPos_), Applied(Vec3(0), accRot_), Applied(Vec3(1), accScale_));
    character_->EnableAccessory(true);
}

void ViewerTest::Motion() { ShowMotion(motionCnt_++); }

void ViewerTest::ShowMotion(std::size_t index) {
    if (motionNames_.empty()) return;
    // The remainder lets the counter run on: with three motions, index 4 plays the second. The
    // check for an empty list above must stay before it, as it would divide by zero.
    const auto motion = MakeRef<dvn::SubBase::Motion>(motionNames_[index % motionNames_.size()], trans_);
    motion->SpringReset = true;
    if (motionText_) motionText_->text = "モーション\n" + motion->MotionName;
    character_->PlayMotion(motion);
}

void ViewerTest::Facial() {
    if (facialNames_.empty()) return;
    const auto& name = facialNames_[facialCnt_++ % facialNames_.size()];
    character_->PlayFacial(MakeRef<dvn::SubChara::Facial>(name));
    if (facialText_) facialText_->text = "表情\n" + name;
}

void ViewerTest::HeadLook() {
    // Flips whatever state the look is in, including the one that Load sets when there is a
    // target.
    auto& look = character_->HeadLookController();
    look.SetEnable(!look.Enable());
}
