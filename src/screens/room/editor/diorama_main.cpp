/*
 * Runs the room scene from creation to teardown. OnCreate stores the mode and slot, on which
 * IsEditing() depends; OnStart then picks the record to open, builds the catalogue and starts
 * FirstLoad, which looks its records up in that catalogue. From then on targetData_ is the shared
 * table: OnUpdate tints its items around the selection, TotalCost sums it, and Delete removes from
 * it and moves the selection on. Items are found by their stage controller, so Touch needs to keep
 * only a handle.
 */
#include "screens/room/editor/diorama_main.h"

#include "app/diorama_setting_data.h"
#include "app/now_loading.h"
#include "data/chara_util.h"
#include "data/diorama_argments.h"
#include "data/game_data.h"
#include "screens/room/editor/diorama_touch.h"
#include "screens/room/editor/room_hud.h"
#include "screens/room/editor/view_menu.h"
#include "stage/dvn/dvn.h"

namespace Diorama {
namespace {

// The member's charaId serves as both `no` and `id`, so FindStare(Chara, charaId) finds her and
// GetUserChara(stare->id) leads back to her.
Stare MemberEntry(const OrsolResponse::UserChara& member) {
    return MakeRef<OrsolResponse::Stares>(OrsolResponse::Stares{.no = member.charaId,
                                                                .id = member.charaId,
                                                                .type = static_cast<int>(StaresListType::Chara),
                                                                .cost = Main::CHARA_COST,
                                                                .category = 1,
                                                                .level = 1,
                                                                .name = member.name,
                                                                .scriptDiorama = "Diorama/Setting/chara_load",
                                                                .iconId = member.charaId,
                                                                .useFlag = 1});
}

// Level 0 marks an entry that must be listed among the player's own numbers; a positive level asks
// that member `entry.id` has reached it. With level 5, a member at 5 passes and one at 4 does not.
// A negative level never passes.
bool IsUnlocked(const OrsolResponse::Stares& entry) {
    if (entry.useFlag != 0 && entry.useFlag != 1) return false;
    if (entry.level == 0) return entry.no != 0 && std::ranges::count(GameData::userDioramaStareNo, entry.no) > 0;
    const auto member = CharaUtil::GetUserChara(entry.id);
    return entry.level > 0 && member && member->level >= entry.level;
}

}  // namespace

ENGINE_COMPONENT_AS(Main, "DioramaMain");

void Main::Bind(Fields& f) {
    f("fullLoading", fullLoading_);
    f("touch", Touch);
    f("viewMenuLeft", ViewMenuLeft);
    f("viewMenuRight", ViewMenuRight);
    f("viewTop", ViewTop);
    f.Handler("Save", this, &Main::OnClickSave);
    f.Handler("ScreenShotSave", this, &Main::ScreenShotSave);
    f.Handler("NonSaveBack", this, &Main::NonSaveBack);
}

void Main::OnCreate() {
    fullLoading_->Show();
    MainData.Init(DioramaArgments::Mode, DioramaArgments::SlotNo);
}

void Main::OnStart() {
    using Args = DioramaArgments;
    if (IsEditing()) {
        // There is none when the player comes back to a room that was saved meanwhile.
        const auto backup = Args::OpensBackup ? DioramaSettingData::LoadBackup() : nullptr;
        const auto record = backup ? backup : DioramaSettingData::LoadSlot(MainData.Slot);
        MainData.LoadSaveData(*record, Args::UploadNum, Args::InvitationId, 0, GameData::userData->name);
    } else {
        MainData.LoadViewerData(*Args::DioramaData, "", 0, Args::Iine, Args::UploadNum, Args::InvitationId,
                                Args::ProductId, "");
    }
    BuildCatalogue();
    dvn::DvnManager::Instance()->RemoveAll();
    StartRoutine(FirstLoad());
}

// Members must be pushed before the master entries, because DefaultRoom draws its members by index
// from the front of StareList. A visited room skips the ownership tests, since it shows what
// somebody else placed.
void Main::BuildCatalogue() {
    for (const auto& member : GameData::userCharaList)
        if (!IsEditing() || member->possessionFlag != 0) StareList.push_back(MemberEntry(*member));
    for (const auto& entry : GameData::miruModeMaster)
        if (!IsEditing() || IsUnlocked(*entry)) StareList.push_back(entry);
}

void Main::OnUpdate() {
    // With no selection, or with the transform mode at NONE, this is null and every item goes back
    // to white. The tint is set again each frame, so items placed meanwhile get it too.
    const Item selected = IsEditing() && Touch->ActiveMode() != Touch::TRANSFORM_MODE::NONE ? GetTarget() : nullptr;
    for (const auto& item : targetData_)
        if (item->BaseController)
            item->BaseController->SetColor(selected && item != selected ? NonSelectColor : engine::Color::White());

    if (!IsEditing()) return;
    autoSaveTimer_ += engine::Time::Delta();
    if (autoSaveTimer_ <= AUTO_SAVE_TIME) return;
    // Reset before saving, so whatever Save returns, the next attempt comes after another full
    // interval.
    autoSaveTimer_ = 0;
    Save(true);
}

// The stage outlasts the scene, and the next one expects neither the room nor its colours and camera.
void Main::OnDestroy() {
    const auto stage = dvn::DvnManager::Existing();
    if (!stage || !stage->ObjectController()) return;
    stage->ObjectController()->Init();
    stage->ObjectController()->Remove();
}

Item Main::GetControllerData(const Handle<BaseController>& bc) const {
    // The search also runs for an empty handle, which could match an item whose controller is
    // gone; the test of `bc` below turns that into null.
    const auto found = std::ranges::find(targetData_, bc, [](const Item& item) { return item->BaseController; });
    return bc && found != targetData_.end() ? *found : nullptr;
}

Item Main::GetTarget() const { return GetControllerData(Touch->ActiveController()); }

Item Main::BgData() const { return GetControllerData(dvn::Stage().GetController(0, dvn::Type::Bg)); }

Stare Main::FindStare(StaresListType type, int no) const {
    // Both values are compared, as a number by itself does not tell a pose from an object or a
    // member.
    const auto found =
        std::ranges::find_if(StareList, [&](const Stare& entry) { return TypeOf(entry) == type && entry->no == no; });
    return found == StareList.end() ? nullptr : *found;
}

bool Main::IsChanging() const {
    return !loading_.empty() || std::ranges::any_of(targetData_, [](const Item& item) { return item->IsChanging(); });
}

int Main::TotalCost() const {
    // Items still loading are not in the table yet; CheckCost adds those itself.
    int total = 0;
    for (const auto& item : targetData_) total += item->Stares->cost;
    return total;
}

void Main::ChangeTarget() { ViewMenuRight->Close(); }

void Main::ClearSelection() {
    Touch->SetActiveController(nullptr);
    Touch->SetTransformMode(Touch::TRANSFORM_MODE::POS);
}

void Main::SwitchLock() {
    const Item target = GetTarget();
    if (!target) return;
    target->Lock = !target->Lock;
    if (target->Lock) Touch->SetActiveController(nullptr);
}

// `bc` must be a live controller. One without an entry in the table is still taken off the stage,
// but the selection stays as it is. The entry is looked up before Remove, while the handle still
// identifies it.
void Main::Delete(Handle<BaseController> bc, bool moveActive) {
    const Item item = GetControllerData(bc);
    // A member's bank keeps its colour for whoever comes next.
    bc->SetColor(engine::Color::White());
    bc->Remove();
    if (!item) return;
    ClearSelection();
    // `place` is the item that followed the deleted one. Deleting B from A, B, C selects C; if C
    // is locked, the search from the end passes it and selects A. Deleting the last item leaves
    // `place` at the end, so the search from the back decides.
    const auto place = targetData_.erase(std::ranges::find(targetData_, item));
    if (!moveActive) return;
    // The handles of the background would move the whole room, and a locked item is to stay where it is.
    const auto mayBeNext = [](const Item& other) {
        return TypeOf(other->Stares) != StaresListType::Bg && !other->Lock;
    };
    const auto next = std::find_if(place, targetData_.end(), mayBeNext);
    if (next != targetData_.end()) return Touch->SetActiveController((*next)->BaseController);
    const auto last = std::find_if(targetData_.rbegin(), targetData_.rend(), mayBeNext);
    if (last != targetData_.rend()) Touch->SetActiveController((*last)->BaseController);
}

}  // namespace Diorama
