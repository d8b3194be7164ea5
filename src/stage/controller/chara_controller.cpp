// A character's loading, assembly and face. Her motions are in chara_motion.cpp.

#include "stage/controller/chara_controller.h"

#include "data/chara_util.h"
#include "data/costume_util.h"
#include "data/game_data.h"
#include "engine/animation/animator.h"
#include "engine/render/renderer.h"
#include "stage/controller/accessory_controller.h"
#include "stage/controller/model_load.h"
#include "stage/dvn/commands/accessory.h"
#include "stage/dvn/state_query.h"

namespace orsol::controller {
namespace {

using dvn::StateQuery;
using dvn::Words;
using dvn::SubChara::Preset;
using dvn::SubChara::Set;
using engine::NextFrame;

constexpr std::string_view HEAD_NODE = "Head";
// Like `kStandardParts`, indexed by part number: 0 is hair, 1 is face, 2 is body.
constexpr std::array kPartFolders{"Chara/Parts/Hair/", "Chara/Parts/Face/", "Chara/Parts/Body/"};
constexpr std::array kStandardParts{"hair1", "face1", "body510"};
// Counted over all parts of one load: 20 failures are retried, and the 21st fails the option.
constexpr int kMaxPartFailures = 20;
// The last part at full progress gives (2 + 1) * 0.2 = 0.6, which leaves room for the 0.8 that is
// reported after assembly.
constexpr float kProgressPerPart = 0.2f;

struct HeightCategory {
    float hips, neck, lift, height;
};
// The index is the height type of the option. Hips and neck are bone scales, `lift` shifts her
// parts up or down to go with them, and `height` is what `Height` then reports.
constexpr std::array<HeightCategory, 7> kHeights{{{1, 1, 0, 1.522f},
                                                  {0.95f, 1, -0.0428f, 1.452f},
                                                  {1.05f, 0.98f, 0.0428f, 1.603f},
                                                  {0.975f, 1, -0.0214f, 1.491f},
                                                  {1.025f, 0.99f, 0.0214f, 1.561f},
                                                  {0.85f, 1.15f, -0.132f, 1.33f},
                                                  {1.025f, 1, 0.0214f, 1.562f}}};

// For example, part 2 gives "body510", or "body510_s" for an SD character.
std::string StandardPart(int part, bool isSD) { return kStandardParts.at(part) + std::string(isSD ? "_s" : ""); }

/// For whoever wears a costume that the server has withdrawn.
std::string StandardPreset(bool isSD) {
    return Format("ch $arg0 cset {0} - {1} - {2} -\nwait\n\nch $arg0 fa {3} time 0\nmo m_standup_idle_1 tran 0 mWait",
                  StandardPart(0, isSD), StandardPart(1, isSD), StandardPart(2, isSD), FacialController::NEUTRAL_FACE);
}

const StateQuery parsonal("Parsonal", [](CharaController& chara, const Words&) {
    return chara.GetMasterId(CharaController::MASTER::Personal);
});
const StateQuery level("Level", [](CharaController& chara, const Words&) { return chara.GetLevel(); });
const StateQuery costumeId("Costume", [](CharaController& chara, const Words&) {
    return chara.Costume() ? chara.Costume()->CostumeID : 0;
});
const StateQuery master("CMaster", [](CharaController& chara, const Words& arguments) {
    return chara.GetMasterId(arguments.Enum<CharaController::MASTER>(3));
});

}  // namespace

ENGINE_COMPONENT(CharaController);

// True when she has to be dressed from scratch. `isRedressed_` asks for that even if the preset is
// the same, either because single parts were changed since or because something was missing before
// a scene change.
bool CharaController::IsChangeCostume(const Preset& costume) const {
    if (!costume_ || !IsActive || isRedressed_) return true;
    // A preset that was stopped with its script may have left her half dressed.
    if (!costume_->Common() && !costume_->Finish()) return true;
    return costume.CostumeID != costume_->CostumeID || costume.CharaID != id_ || costume.IsSD != costume_->IsSD;
}

void CharaController::LoadStart(Ref<Preset> costume) {
    if (!IsChangeCostume(*costume)) {
        // She already wears it, so only the choice about the accessory is taken over. `costume_`
        // remains the earlier preset.
        costume_->CitedAccessory = costume->CitedAccessory;
        ShowCostume();
        return costume->MarkLoaded();
    }
    // Whoever enters a scene that is tinted for all, or changes there, would else stand in daylight. A change of light
    // that is under way goes on.
    const auto tint = GetColor();
    Kp::Ownership tinting;
    // Parked in a local while `Remove` and `Init` reset her, and handed back only after `Paint`,
    // so that the running change ends up owning the colour again.
    tinting.Inherit(Owner(Channel::Color));
    Remove();
    Init();
    Paint(tint.WithAlpha(0));
    Owner(Channel::Color).Inherit(tinting);
    id_ = costume->CharaID;
    // Set after `Remove`, which lets go of the former costume, and before the start, because the
    // routine itself clears `loading_` when it is done.
    loading_ = costume_ = costume;
    load_ = engine::RoutineRunner::StartNow(this, DownloadPreSet(costume, StandardPreset(costume->IsSD)));
}

void CharaController::LoadStart(Ref<dvn::SubAccessory::Preset> preset) {
    // An accessory that comes during another load is passed over, but marked loaded so that its
    // script is not left waiting.
    if (IsLoading()) return preset->MarkLoaded();
    loading_ = preset;
    load_ = engine::RoutineRunner::StartNow(this, DownloadPreSet(preset, ""));
}

// Fetches the text of a preset's script. Where the pack does not exist, `standIn` is used instead
// and `lacksSomething_` is noted for a later retry. Other failures are reported as 2000 when the
// pack had an error, or 2500 when it arrived without a text.
Routine CharaController::DownloadPreSet(Ref<dvn::SubBase::PreSet> preset, std::string standIn) {
    PackLoad pack(preset->DownLoad);
    while (!pack.IsDone()) {
        preset->LoadPar = pack.Progress();
        co_await NextFrame();
    }
    // The load counts as over before the script is handed on, since the script's own part options
    // are turned away while a load is running.
    loading_ = nullptr;
    preset->MarkLoaded();
    if (const auto text = pack.Result().LoadMainObject<engine::TextAsset>()) {
        // Each "$wait" in the text becomes the command `wait`, or nothing if the preset is not to
        // wait.
        preset->PresetScript = engine::Replace(text->bytes, "$wait", preset->Wait ? "wait" : "");
        co_return;
    }
    pack.Release();
    if (pack.Result().IsMissing) {
        Log::Warning("There is no preset {0}", preset->DownLoad);
        lacksSomething_ = true;
        preset->PresetScript = standIn;
        co_return;
    }
    const std::string code = pack.Result().Error.empty() ? "2500" : "2000";
    preset->Fail(code, preset->DownLoad);
}

void CharaController::LoadStart(Ref<Set> set) {
    if (IsLoading()) return set->MarkLoaded();
    // Hair is the first part to be loaded, so its presence means that there is something to take
    // down.
    if (GetPart(PARTS::Hair)) {
        DestroyParts();
        // Without her motion she would slide on.
        EndMove(Channel::Position);
    }
    // Until the costume has finished, the parts are its own.
    isRedressed_ = costume_ && costume_->Finish();
    // An id of 0 keeps the character she already is.
    if (set->CharaId != 0) id_ = set->CharaId;
    loading_ = set;
    // Not tied to the node being active, for a sequence may switch her off meanwhile.
    load_ = engine::RoutineRunner::StartNow(this, DownloadAndCreateObject(set));
}

// Cuts a load short from outside. The stopped routine can no longer answer its option, so that is
// marked loaded here, or a script waiting for it would hang. Without a running load, only a
// pending motion is dropped.
void CharaController::StopLoading() {
    load_.Stop();
    if (const auto dropped = std::exchange(loading_, nullptr)) {
        dropped->MarkLoaded();
        // The rest of its script would dress nobody.
        if (costume_) costume_->Abandon();
    }
    DropPendingMotion();
}

// Dresses her in a fixed order: load the parts, join them, scale, wait a frame, then set up
// springs and face. Each failure has cleared the parts and reported itself by the time this
// returns.
Routine CharaController::DownloadAndCreateObject(Ref<Set> set) {
    const bool loaded = co_await LoadParts(set);
    if (!loaded) co_return;
    if (const auto faulty = JoinParts()) {
        FailPart(*set, *faulty);
        co_return;
    }
    // Comes before the pause below, so that the spring bones take their measurements from the
    // final size.
    SetScale(set->HeightId);
    set->LoadPar = 0.8f;
    // The spring bones measure themselves on their first frame.
    co_await NextFrame();

    InitSprings();
    face_.Set(*GetPart(PARTS::Face), id_);
    // The new parts bring layers of their own and are put on hers.
    GetNode().SetLayerRecursively(GetNode().Layer());
    loading_ = nullptr;
    Activate(IsSD() ? "shadow_sd" : "shadow2");
    set->MarkLoaded();
}

// Loads hair, face and body one after another, moving on only when a part has succeeded. After a
// failure the names of all parts are replaced by the standard ones and the same part is tried
// again. Parts already loaded stay: if the face fails, her own hair is kept and she gets "face1"
// and "body510". Returns false once the failure has been reported.
Task<bool> CharaController::LoadParts(Ref<Set> set) {
    for (int part = 0, failures = 0; part < Set::PARTS_MAX;) {
        ModelLoad model;
        const std::string name = set->Parts[part];
        auto loading = model.Load(false, kPartFolders[part] + name, "@" + name, set->Texs[part]);
        while (loading.Step()) {
            set->LoadPar = (static_cast<float>(part) + model.Progress) * kProgressPerPart;
            co_await NextFrame();
        }
        if (model.Error.empty()) {
            const bool isBody = static_cast<PARTS>(part) == PARTS::Body;
            // `SetScale` shifts this extra node instead of the body's own root, and `DestroyParts`
            // destroys it with the body inside.
            if (isBody) bodyRoot_ = Node::Create("bodyRoot", GetNode());
            model.Object->SetParent(isBody ? bodyRoot_ : GetNode());
            // She shows once she is whole, or her hair would hang in the air until her body came.
            for (const auto& renderer : model.Object->GetAllInChildren<engine::Renderer>(engine::Inactive::Include))
                renderer->SetEnabled(false);
            parts_[part] = model.Object;
            textures_[part++] = model.Texture;
        } else if (failures++ < kMaxPartFailures) {
            Log::Warning("The part {0} cannot be loaded: {1}", name, model.Error);
            for (int i = 0; i < Set::PARTS_MAX; ++i) set->Parts[i] = StandardPart(i, IsSD());
            set->Texs = {};
            lacksSomething_ = true;
            // A pause between tries, so that a load failing at once cannot use up all its retries
            // within one frame.
            co_await NextFrame();
        } else {
            FailPart(*set, static_cast<PARTS>(part));
            co_return false;
        }
    }
    co_return true;
}

// The part number is appended to the error code: part 2 gives "10002" and a path below
// "Chara/Parts/Body/". `loading_` is cleared so that the next option is not turned away.
void CharaController::FailPart(Set& set, PARTS part) {
    const auto index = static_cast<std::size_t>(part);
    loading_ = nullptr;
    DestroyParts();
    set.Fail(Format("1000{0}", static_cast<int>(part)), kPartFolders[index] + set.Parts[index]);
}

// Hangs the heads of hair and face on the body's skeleton. Returns the part that does not fit, or
// nothing on success; the caller has to clean up a half-joined character.
std::optional<CharaController::PARTS> CharaController::JoinParts() {
    animator_ = GetPart(PARTS::Body)->Get<engine::Animator>();
    if (!InitHeadLook()) return PARTS::Body;
    // The eyes' point lies between the body's own children of the head.
    if (!InitEyeLook()) return PARTS::Face;
    for (const PARTS part : {PARTS::Hair, PARTS::Face}) {
        const auto head = GetPart(part)->FindDeep(HEAD_NODE);
        if (!head) return part;
        // Keeping the world transform preserves rotation and size under the new parent. The line
        // below then moves the head exactly onto the bone.
        head->SetParent(animator_->GetBone(engine::HumanBone::Head), engine::Keep::World);
        head->SetLocalPosition(Vec3(0));
    }
    return std::nullopt;
}

// Gives the head look a segment for the eyes. A body without "Lefteye" simply goes without and
// counts as success. False means that the body has the eye but the face lacks one of the two eye
// meshes.
bool CharaController::InitEyeLook() {
    const auto leftEye = GetPart(PARTS::Body)->FindDeep("Lefteye");
    if (!leftEye) return true;
    const auto left = GetPart(PARTS::Face)->FindDeep("eyeL_mesh"), right = GetPart(PARTS::Face)->FindDeep("eyeR_mesh");
    if (!left || !right) return false;

    const auto parent = leftEye->Parent();
    Vec3 middle(0);
    // Adds up to the average position: two children at x = -0.03 and x = 0.03 put the point at x =
    // 0. The count cannot be zero, as the left eye is one of them.
    for (const auto& child : parent->Children()) middle += child->LocalPosition() / float(parent->ChildCount());
    const auto point = Node::Create("LookFrom", parent);
    point->SetLocalPosition(middle);
    HeadLookController().AddSegment(
        MakeRef<model::EyeBendingSegment>(point, left->Get<engine::Renderer>(), right->Get<engine::Renderer>()));
    return true;
}

// Needs the animator that `JoinParts` sets. Type 1, for example, scales the hips to 0.95 and
// lowers her children by 0.0428. A type outside the table is remembered but changes nothing else.
// The shift is added to the current positions, so a second call on the same parts would move them
// again.
void CharaController::SetScale(int scaleType) {
    ScaleType = scaleType;
    if (scaleType < 0 || scaleType >= std::ssize(kHeights)) return;
    const auto& category = kHeights[scaleType];
    bodyHeight_ = category.lift;
    Height = category.height;
    animator_->GetBone(engine::HumanBone::Hips)->SetLocalScale(Vec3(category.hips));
    animator_->GetBone(engine::HumanBone::Neck)->SetLocalScale(Vec3(category.neck));
    for (const auto& child : GetNode().Children())
        child->SetLocalPosition(child->LocalPosition() + engine::kUp * bodyHeight_);
}

// Takes her apart, before new parts are loaded as well as after a failed assembly, and leaves
// costume and id alone. The body is not named in the loop because it goes with `bodyRoot_`. After
// a partial load some of the nodes are empty and are skipped.
void CharaController::DestroyParts() {
    DropPendingMotion();
    ReleaseModel();
    loopsOn_ = false;
    face_ = {};
    facial_ = nullptr;
    textures_ = {};
    for (const auto& node : {GetPart(PARTS::Hair), GetPart(PARTS::Face), bodyRoot_}) {
        if (!node) continue;
        DestroyContent(*node);
        // At once, or the next assembly would find its bones among these.
        node->DestroyNow();
    }
}

void CharaController::OnCreate() { engine::Scene::Changed().Add({this, &CharaController::OnSceneChanged}); }

void CharaController::OnSceneChanged(int, int) {
    // What was missing may be there by now.
    const auto isMissing = [](const auto& accessory) { return accessory && accessory->IsMissing; };
    // Nothing is loaded here. The mark makes `IsChangeCostume` answer true, so the next preset
    // dresses her anew even if it is the one she wears.
    if (lacksSomething_ || std::ranges::any_of(AccessoryList(), isMissing)) isRedressed_ = true;
}

void CharaController::Init() {
    if (costume_) costume_->CitedAccessory = Preset::CitedPos::USER_DATA;
    BaseCharaController::Init();
    face_.Init();
    // Only the stored expression is replaced, and only if there was one; `face_` has been reset
    // above.
    if (facial_) facial_ = MakeRef<dvn::SubChara::Facial>(FacialController::NEUTRAL_FACE);
    // Someone still being dressed is not active yet, so a reset cancels her load. `LoadStart`
    // therefore calls `Init` before it starts a new one.
    if (!IsActive) StopLoading();
}

void CharaController::Remove() {
    // Goes first, while `costume_` is still set, so that the stopped load can abandon the
    // costume's script and its option gets an answer.
    StopLoading();
    if (const auto costume = std::exchange(costume_, nullptr)) costume->Abandon();
    DestroyParts();
    for (const auto& child : GetNode().Children()) DestroyContent(*child);
    id_ = 0;
    isRedressed_ = lacksSomething_ = false;
    enableAccessory_ = true;
}

void CharaController::OnDestroy() {
    // Answers a waiting script also when she is destroyed in the middle of a load.
    StopLoading();
    BaseCharaController::OnDestroy();
}

void CharaController::OnUpdate() {
    BaseCharaController::OnUpdate();
    // A normalized time of 1 is the end of the clip. With loops on and no `motion_` set, the
    // motion then starts over.
    if (!motion_ && loopsOn_ && animator_ && animator_->NewestState().normalizedTime >= 1) RestartMotion();
    face_.ManualUpdate();
}

void CharaController::OnLateUpdate() {
    face_.ManualAfterUpdate(engine::Time::SmoothDelta());
    BaseCharaController::OnLateUpdate();
}

Handle<Node> CharaController::GetTransform(std::string_view path) const {
    // Names of human bones go to the animator. A name that is no bone, or a bone this body lacks,
    // falls through to the ordinary search.
    if (const auto bone = engine::ParseEnum<engine::HumanBone>(path); bone && animator_)
        if (const auto node = animator_->GetBone(*bone)) return node;
    return BaseCharaController::GetTransform(path);
}

void CharaController::PlayFacial(Ref<dvn::SubChara::Facial> facial) {
    if (!IsActive) return;
    // Kept even if the face cannot show it, because `GetCharaData` saves the name and
    // `RevertCharaData` plays it again.
    facial_ = facial;
    if (!face_.HasBlendShapes()) return;
    if (!face_.SetFacialData(face_.GetFacialData(facial->FacialName), facial->Time))
        Log::Warning("Character {0} has no expression \"{1}\"", id_, facial->FacialName);
    if (facial->ActiveMacro) face_.SetMacro(facial->MacroId, facial->MacroEnable, facial->IsForce);
}

void CharaController::SetLipSync(bool enable) { face_.SetMacro(FacialController::MACRO_ID::LIPSYNC, enable, false); }

TempCharaData CharaController::GetCharaData() const {
    auto data = BaseCharaController::GetCharaData();
    if (facial_) data.Face = facial_->FacialName;
    return data;
}

void CharaController::RevertCharaData(const TempCharaData& data) {
    BaseCharaController::RevertCharaData(data);
    // An empty name means that no expression was stored, and the present one stays.
    if (!data.Face.empty()) PlayFacial(MakeRef<dvn::SubChara::Facial>(data.Face));
}

// Says whether she wears her accessory. With `raw`, only her own switch counts. Otherwise the
// costume's explicit choice comes first, then what the user has set for this character. One the
// user does not own counts as wearing it, and so does one without a costume.
bool CharaController::GetAccessaryFlag(bool raw) {
    if (raw) return enableAccessory_;
    if (!costume_) return true;
    if (costume_->CitedAccessory != Preset::CitedPos::USER_DATA)
        return costume_->CitedAccessory == Preset::CitedPos::ON;
    if (!GameData::userCharaList) return enableAccessory_;
    const auto owned = CharaUtil::GetUserChara(id_);
    return !owned || owned->equipedAccessoryFlag != 0;
}

int CharaController::GetLevel() const {
    const auto owned = CharaUtil::GetUserChara(id_);
    return owned ? owned->level : 0;
}

int CharaController::GetMasterId(MASTER id) const {
    const auto owned = CharaUtil::GetUserChara(id_);
    if (!owned) return 0;
    // The order has to match the values of `MASTER`, which is used as the index. An index beyond
    // the list gives 0, as does a character the user does not own.
    const std::array values{owned->personality, owned->idle, owned->glad, owned->gree, owned->gacha};
    const auto index = static_cast<std::size_t>(id);
    return index < values.size() ? values[index] : 0;
}

int CharaController::GetElementId() const {
    const auto owned = costume_ ? CostumeUtil::GetCostume(costume_->CostumeID) : nullptr;
    // Without a costume, or with one the user does not have, the element is 1.
    return owned ? owned->elementId : 1;
}

// Fills in what depends on the user's character and leaves the other placeholders to the base
// class. With a personality of 3, "v_$personal" becomes "v_3"; for a character who is not owned it
// becomes "v_0".
std::string CharaController::ReplaceUserData(std::string_view text) const {
    auto result = engine::Replace(text, "$personal", engine::ToString(GetMasterId(MASTER::Personal)));
    result = engine::Replace(result, "$bEType", "0");
    result = engine::Replace(result, "$element", engine::ToString(GetElementId()));
    return BaseCharaController::ReplaceUserData(result);
}

}  // namespace orsol::controller
