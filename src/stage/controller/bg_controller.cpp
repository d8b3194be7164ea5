/*
 * Loads a background into this node and keeps the former one standing until the new one is there.
 * `LoadStart` moves a visible room out of the node, clears the rest with `Remove` and starts
 * `Load`, which ends in `EndLoad`: the old room goes and the waiting options are marked loaded.
 * `set_` tells which room is loaded or loading, and a repeated request for it is answered at once
 * or queued. For a flat background, position, rotation and scale belong to its image instead of
 * the node.
 */
#include "stage/controller/bg_controller.h"

#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "stage/controller/camera_controller.h"
#include "stage/controller/flat_image.h"
#include "stage/controller/layers.h"
#include "stage/controller/model_load.h"
#include "stage/dvn/commands/bg.h"
#include "stage/dvn/dvn.h"

namespace orsol::controller {

ENGINE_COMPONENT(RangeCollider);
ENGINE_COMPONENT(BgController);

void RangeCollider::Bind(Fields& f) {
    f("range", box.halfExtents);
    f("offset", box.center);
}

void BgController::LoadStart(Ref<dvn::SubBg::Set> set) {
    if (set_ && set_->BgName == set->BgName && set_->Texture == set->Texture) {
        if (IsActive) return set->MarkLoaded();
        return waiting_.push_back(set);
    }
    // A load that is cut short hands on what it has left standing.
    auto standing = std::exchange(lastObject_, nullptr);
    if (object_ && Visible) {
        standing = object_;
        // Becomes a sibling of this node, since `Remove` destroys all children.
        standing->SetParent(GetNode().Parent(), engine::Keep::World);
    }
    Remove();
    // Stored only now, because `Remove` runs `EndLoad`, which drops whatever `lastObject_` holds.
    lastObject_ = standing;
    set_ = set;
    waiting_ = {set};
    load_ = engine::RoutineRunner::StartNow(this, Load(set));
}

Routine BgController::Load(Ref<dvn::SubBg::Set> set) {
    const std::string url = "Room/" + set->BgName;
    ModelLoad model;
    auto loading = model.Load(false, url, "@" + set->BgName, set->Texture);
    while (loading.Step()) {
        set->LoadPar = model.Progress;
        co_await engine::NextFrame();
    }
    if (!model.Error.empty()) {
        // Forgotten, so that the next request for this room loads it again instead of joining a
        // queue.
        set_ = nullptr;
        set->Fail("3000" + set->BgId, url);
        // The failed option has had its answer. The others that waited for the same room are still
        // marked loaded by `EndLoad`.
        std::erase(waiting_, set);
        EndLoad();
        co_return;
    }

    object_ = model.Object;
    object_->SetParent(GetNode());
    if (set->BgId == TWO_BG_ID) {
        image_ = object_->GetInChildren<engine::RawImage>();
        canvas_ = object_->Get<engine::Canvas>();
        if (image_ && model.Texture) image_->texture = model.Texture;
        if (canvas_ && !canvas_->camera) canvas_->camera = dvn::Stage().MainCamera()->Camera();
    }
    // A room without this component keeps the default box that `Remove` has put back.
    if (const auto range = object_->Get<controller::RangeCollider>()) box_ = range->box;
    SetObjectLayer();
    IsActive = true;
    // `Visible` may have changed during the load, when there was no object to switch.
    Enable(Visible);
    EndLoad();
}

void BgController::SetObjectLayer() {
    object_->SetLayerRecursively(DimensionType::IsPlane(*object_) ? kPlaneBgLayer : GetNode().Layer());
}

void BgController::DropLastObject() {
    if (const auto object = std::exchange(lastObject_, nullptr)) DestroyContent(*object);
}

void BgController::EndLoad() {
    DropLastObject();
    // The list is emptied before the first option is marked, so a request made in response cannot
    // change what is being walked through.
    for (const auto& set : std::exchange(waiting_, {})) set->MarkLoaded();
}

void BgController::Remove() {
    // Stopped first, or the routine could go on to attach its model to a cleared background.
    load_.Stop();
    EndLoad();
    for (const auto& child : GetNode().Children()) DestroyContent(*child);
    GetNode().SetLayerRecursively(kStageLayer);
    set_ = nullptr;
    object_ = nullptr;
    image_ = nullptr;
    canvas_ = nullptr;
    box_ = {};
    IsActive = false;
}

void BgController::Init() {
    Visible = false;
    BaseController::Init();
    if (object_) SetObjectLayer();
    if (image_) SetTransform(Vec3(0), Vec3(0), Vec3(1));
}

void BgController::Enable(bool enable) {
    Visible = enable;
    if (object_) object_->SetActive(enable);
    // The former room stands outside this node's object and would stay on screen if it were not
    // dropped here.
    if (!enable) DropLastObject();
}

void BgController::SetTransform(Vec3 position, Vec3 euler, Vec3 scale) {
    if (!image_) return BaseController::SetTransform(position, euler, scale);
    EulerAngles = euler;
    FlatImage::Place(image_->GetNode(), position, euler, scale);
}

Vec3 BgController::GetPosition() const {
    return image_ ? FlatImage::Position(image_->GetNode()) : GetNode().LocalPosition();
}
Vec3 BgController::GetEulerRotation() const { return (image_ ? image_->GetNode() : GetNode()).LocalEuler(); }
Vec3 BgController::GetScale() const { return (image_ ? image_->GetNode() : GetNode()).LocalScale(); }

std::string BgController::GetId() const { return set_ ? set_->BgName : std::string(); }

void BgController::SetImage(const std::string& url, Action finish) { FlatImage::Show(image_, url, std::move(finish)); }

void BgController::SetDistance(float z) {
    if (canvas_) canvas_->planeDistance = z;
}

}  // namespace orsol::controller
