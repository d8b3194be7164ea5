// How a room, and each item of it, comes onto the stage.

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "engine/render/collider.h"
#include "engine/render/renderer.h"
#include "net/dialog_util.h"
#include "net/member_endpoints.h"
#include "net/request_chain.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/diorama_touch.h"
#include "screens/room/editor/view_menu.h"
#include "stage/controller/bg_controller.h"
#include "stage/controller/chara_controller.h"
#include "stage/controller/layers.h"
#include "stage/controller/unique_controller.h"
#include "stage/dvn/dvn.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/picture_picking.h"
#include "ui/popups/tutorial_dialog.h"

using namespace orsol::controller;
using orsol::SoundHelper;
using Orsol::UI::ConfirmDialog;

namespace Diorama {
namespace {

using enum StaresListType;

/// Another player's file may list hundreds of monsters, which would stall a visit behind the gauge. The margin is for
/// honest rooms whose items have grown dearer since.
constexpr int kMaxVisitedCost = 2 * Main::MAX_COST;

// For a member, `stare->id` must be known to GetUserChara, whose result is used unchecked. She
// starts in the costume she has equipped now.
StageData NewRecord(const Stare& stare, int loadIndex) {
    auto record = StageData::Create(loadIndex, TypeOf(stare), stare->no);
    if (record.type == Chara) record.CostumeId = CharaUtil::GetUserChara(stare->id)->equippedCostumeId;
    if (record.type == Unique) record.Scale = Main::UNIQUE_SCALE;
    return record;
}

/// A visitor's catalogue is the whole master, with the entries that only the member viewer can show.
bool HasRoomScript(const Stare& entry) { return !entry->scriptDiorama.empty(); }

// The four motion fields are replaced together, since number, name, time and speed describe one
// pose. Her place, face and costume stay as they were.
void TakeUsualPose(StageData& member) {
    const auto fresh = StageData::Create(0, Chara, member.No);
    member.MotionNo = fresh.MotionNo;
    member.MotionName = fresh.MotionName;
    member.MotionNormalize = fresh.MotionNormalize;
    member.MotionSpeed = fresh.MotionSpeed;
}

/// The file list need not name every pack, so its silence counts only where it names a sibling that must exist.
bool IsUnlisted(const std::string& pack, const std::string& sibling) {
    // The path is lowered and reduced to its file name first, because that is the form in which
    // the list is searched.
    const auto isListed = [](const std::string& path) {
        return GameData::files.contains(Kp::AssetPackManager::GetFileName(engine::ToLower(path)));
    };
    return !isListed(pack) && isListed(sibling);
}

/// Another player's file is not worth a request for what the list lacks. In one's own only the server's word counts.
Task<bool> IsMissing(std::string pack, std::string usual, bool isVisit) {
    // The usual pack is the fallback itself, so nothing could replace it and no request is made.
    if (pack == usual) co_return false;
    if (isVisit && IsUnlisted(pack, usual)) co_return true;
    const auto packs = Kp::AssetPackManager::Instance();
    const engine::Pending<Ref<Kp::AssetPackManager::Result>> load;
    packs->LoadIfAny(pack, load.Setter());
    const auto result = co_await load.Get();
    // Only a pack that turned out to be missing is disposed of here; one that was found is left
    // with the manager.
    if (result->IsMissing) packs->Dispose(pack);
    co_return result->IsMissing;
}

/// Without its pack, a costume would give way to the stage's standard one, and a pose to none. Gives the record with
/// her usual costume or pose in their place, and nothing when all is there.
Task<std::optional<StageData>> ReplaceMissingPacks(StageData record, Stare member, bool isVisit) {
    // This record never reaches the stage; it only supplies her usual costume and motion, so the
    // load index of 0 has no effect.
    const auto usual = NewRecord(member, 0);
    const auto costume = [&](int id) {
        // An id of 0 stands for the usual costume. For member 12 with usual costume 3, a record
        // with 0 gives costume_3_12 on both sides and IsMissing returns at once, while one with 7
        // has costume_7_12 checked against costume_3_12.
        return Format("Costume/CostumeData/costume_{0}_{1}", id != 0 ? id : usual.CostumeId, member->id);
    };
    const auto motion = [&](const std::string& name) {
        return Format(CharaController::DOWNLOAD_MOTION_PATH, name.empty() ? usual.MotionName : name);
    };
    const bool lacksCostume = co_await IsMissing(costume(record.CostumeId), costume(usual.CostumeId), isVisit);
    const bool lacksMotion = co_await IsMissing(motion(record.MotionName), motion(usual.MotionName), isVisit);
    // Beyond this point at least one pack is missing, so if the motion is there, it is the costume
    // that is not.
    if (!lacksCostume && !lacksMotion) co_return std::nullopt;
    // The special pose belongs to the outfit.
    if (lacksMotion || record.MotionNo == StageData::kSpecialPose) TakeUsualPose(record);
    if (lacksCostume) record.CostumeId = usual.CostumeId;
    co_return record;
}

// The object's own range collider decides the box if it has one, otherwise the bounds of the first
// mesh found give the size. With neither, the box keeps the size it has. Height is taken last,
// from whichever size resulted.
void AddPickingBox(BaseController& object) {
    const auto node = object.GetTransform();
    const auto box = node->GetOrAdd<engine::BoxCollider>();
    if (const auto range = node->Get<RangeCollider>()) {
        box->center = range->box.Offset();
        box->size = range->box.Range();
    } else if (const auto renderer = node->GetInChildren<engine::MeshRenderer>(); renderer && renderer->mesh) {
        box->size = renderer->mesh->LocalBounds().Size();
    }
    object.Height = box->size.y;
}

}  // namespace

// Loads the records one after another, so that banks, cost and the list of missing numbers are
// settled for one item before the next is looked at. Each early return leaves firstLoad_ set, so
// IsComplete() stays false and a partly built room does not count as fit to be saved.
Routine Main::FirstLoad() {
    const bool staged = co_await dvn::Run("Diorama/Setting/diorama_new");
    if (!staged) co_return;
    const auto records = ReadRoom();
    if (!records) {
        co_await ConfirmDialog::Tell("エラー", "作品のデータを読み込めませんでした。");
        SceneControlHelper::PopScene();
        co_return;
    }

    float done = 0;
    int cost = 0;
    std::vector<std::string> missing;
    bool redressed = false;
    for (StageData record : *records) {
        // Counted before any record is skipped, so the gauge always reaches the end: four records
        // give 0.25, 0.5, 0.75 and 1.
        fullLoading_->SetGuage(++done / static_cast<float>(records->size()));
        const bool isOption = record.type == Pose || record.type == Face || record.type == Costume;
        // Poses, faces and costumes are not items of their own; OptionsOf and the member's record
        // bring them in. Members beyond the free banks are dropped here, before the lookup, and so
        // are not reported as missing.
        if (isOption || (record.type == Chara && !FreeMemberBank())) continue;
        const Stare stare = FindStare(record.type, record.No);
        if (!stare || !HasRoomScript(stare)) {
            const auto code = engine::ToString(record.No);
            // Each number is noted once, however many copies of the item the room holds.
            if (std::ranges::count(missing, code) == 0) missing.push_back(code);
            continue;
        }
        // Skips the item without ending the loop, so a cheaper one may still fit. The limit is
        // 8000: at 7900, an item of 200 is left out and a later one of 100 is placed.
        if (!IsEditing() && cost + stare->cost > kMaxVisitedCost) continue;
        cost += stare->cost;
        if (record.type == Chara) {
            // Must come before OptionsOf, which reads the pose number that a replacement may have
            // changed.
            const auto replaced = co_await ReplaceMissingPacks(record, stare, !IsEditing());
            redressed |= replaced.has_value();
            record = replaced.value_or(record);
        }
        const StareOptions options = OptionsOf(record);
        const Item item = co_await Load(stare, options, record);
        // The failed script has told the player, and a room with a hole in it must not be saved.
        if (!item) co_return;
    }

    // Even if its own background is among what is missing, a room has a floor.
    const Stare background = BgData() ? nullptr : DefaultBackground();
    if (background) {
        const StareOptions none;
        const StageData record = NewRecord(background, 0);
        const Item item = co_await Load(background, none, record);
        if (!item) co_return;
    }

    // From here on IsComplete() can be true. The default background had to stand first, or the
    // room could have been saved without one.
    firstLoad_ = false;
    fullLoading_->Hide();
    // LoadChara selects a member whenever nothing is selected, so the loop has left one selected;
    // the room opens with none.
    ClearSelection();
    if (!IsEditing()) co_return;
    if (!missing.empty()) {
        const auto message =
            Format("所持していないものを除いて開きました。\n保存すると、それらは作品から失われます。\nCode:{0}",
                   engine::Join(missing, ", "));
        co_await ConfirmDialog::Tell("エラー", message);
    }
    if (redressed)
        co_await ConfirmDialog::Tell("配信終了",
                                     "配信が終了したコスチュームやポーズを\n標準のものに替えて開きました。\n"
                                     "保存すると、元には戻せません。");
    HelpPanel::ShowHelpPanel(HelpPanel::HelpID::DioramaLayout);
}

// Three outcomes: no data, or less than the smallest possible file, gives the default room; a
// readable file gives its items; a Kp::DataError gives nothing, and FirstLoad then leaves the
// scene. Other exceptions pass through.
std::optional<std::vector<StageData>> Main::ReadRoom() {
    if (!MainData.Json || MainData.Json->size() < RoomFile::kLeastSize) return DefaultRoom();
    try {
        auto room = RoomFile::Read(*MainData.Json);
        // The header goes into MainData first, because Touch is set up from it on the next line.
        MainData.GetJsonToData(room.header);
        Touch->Init(MainData);
        // The items are a member of a local, which a return would copy without the explicit move.
        return std::move(room.items);
    } catch (const Kp::DataError& error) {
        Log::Warning("The room cannot be read: {0}", error.what());
        return std::nullopt;
    }
}

std::vector<StageData> Main::DefaultRoom() const {
    std::vector<StageData> records;
    if (const Stare background = DefaultBackground()) records.push_back(NewRecord(background, 0));
    // The members come first in the catalogue.
    const int members = static_cast<int>(std::ranges::count(StareList, Chara, TypeOf));
    // Each draw is independent, so the same member may appear twice. ReadRoom runs before any
    // Load, while LoadIndex is still 1, so the five get the indices 1 to 5, after the background's
    // 0.
    for (int i = 0; i < DIORAMA_CHARA_MAX && members > 0; ++i)
        records.push_back(NewRecord(StareList[engine::Random::Range(0, members)], i + LoadIndex));
    return records;
}

Stare Main::DefaultBackground() const {
    const auto found =
        std::ranges::find_if(StareList, [](const Stare& entry) { return TypeOf(entry) == Bg && HasRoomScript(entry); });
    return found == StareList.end() ? nullptr : *found;
}

// A number of 0 means no choice and is not looked up. A face or pose that the catalogue lacks, or
// that has no room script, becomes null, and the member is loaded without it.
StareOptions Main::OptionsOf(const StageData& record) const {
    if (record.type != Chara) return {};
    const auto option = [this](StaresListType type, int no) {
        const Stare entry = no != 0 ? FindStare(type, no) : nullptr;
        return entry && HasRoomScript(entry) ? entry : nullptr;
    };
    return {option(Face, record.FacialNo), option(Pose, record.MotionNo)};
}

bool Main::CheckCost(int cost) const {
    // `cost` starts as the price of the new item and grows by all that is on its way. With 3700
    // placed and 200 loading, an item of 100 just fits and one of 101 is refused.
    for (const auto& stare : loading_) cost += stare->cost;
    // The count is what a room's file can hold; the cost runs out long before, unless items are free.
    if (TotalCost() + cost <= MAX_COST && targetData_.size() + loading_.size() < RoomFile::kMaxItems) return true;
    SoundHelper::PlaySe(SoundHelper::SeID::Cancel);
    ConfirmDialog::CreateOkDialog("コストオーバー", "コストオーバーの為、ロード出来ませんでした。")->Show();
    return false;
}

void Main::Add(const Stare& stare) {
    if (!stare) return SoundHelper::PlaySe(SoundHelper::SeID::Cancel);
    // Handled before the cost check, since a new background gives back the price of the old one
    // and only the difference counts.
    if (TypeOf(stare) == Bg) {
        StartRoutine(ChangeBackground(stare));
        return;
    }
    if (!CheckCost(stare->cost)) return;
    PlayOk();
    LoadData(stare, {}, NewRecord(stare, LoadIndex));
}

// The background stays in the table until the new one replaces it, so TotalCost still includes it
// and only the surplus is checked. Going from 300 to 500 asks for 200. An equal or cheaper one
// needs no check, even when the room is over its limit.
Routine Main::ChangeBackground(Stare stare) {
    const Item before = BgData();
    const int dearer = stare->cost - (before ? before->Stares->cost : 0);
    if (dearer > 0 && !CheckCost(dearer)) co_return;
    PlayOk();

    const NowLoading::Guard loading;
    Ref<engine::Texture> picture;
    // The picture is chosen before anything is loaded, so cancelling leaves the present background
    // standing.
    if (stare->no == ViewMenu::READ_BG_NO) {
        picture = co_await Orsol::UI::PickPicture();
        if (!picture) co_return;
    }
    const StareOptions none;
    const StageData record = NewRecord(stare, 0);
    const Item background = co_await Load(stare, none, record);
    if (!background || !picture) co_return;
    if (const auto image = background->BaseController->GetNode().GetInChildren<engine::RawImage>())
        image->texture = picture;
    background->HasOwnPicture = true;
}

void Main::LoadData(Stare stare, StareOptions staresOption, StageData stageData, Callback<Item> end) {
    StartRoutine(LoadThen(std::move(stare), std::move(staresOption), std::move(stageData), std::move(end)));
}

// The parameters are taken by value because the routine outlives the call that started it;
// references could dangle after the first co_await. `end` is not run when the load fails.
Routine Main::LoadThen(Stare stare, StareOptions staresOption, StageData stageData, Callback<Item> end) {
    // On a slow line the player would press again, and another member would be dropped.
    const NowLoading::Guard loading;
    const Item item = co_await Load(stare, staresOption, stageData);
    if (item) end(item);
}

// The one way onto the stage for every kind of item. While it waits, the entry sits in loading_,
// where CheckCost counts its price and IsChanging() sees it. Types without a branch here give
// null.
Task<Item> Main::Load(Stare stare, StareOptions staresOption, StageData stageData) {
    const auto type = TypeOf(stare);
    // Refused before LoadIndex and loading_ are touched, so a dropped member leaves no trace.
    // Callers see the same null as for a failed script.
    if (type == Chara && charaLoading_) co_return nullptr;
    ++LoadIndex;
    loading_.push_back(stare);
    Item item;
    if (type == Bg) item = co_await LoadBg(stare, stageData);
    if (type == Unique) item = co_await LoadUnique(stare, stageData);
    if (type == Object) item = co_await LoadObject(stare, stageData);
    if (type == Chara) {
        charaLoading_ = true;
        item = co_await LoadChara(stare, staresOption, stageData);
        charaLoading_ = false;
    }
    // Removes a single occurrence; if the same entry is being loaded twice, the other load keeps
    // its own.
    loading_.erase(std::ranges::find(loading_, stare));
    co_return item;
}

// Last step shared by everything but members. The record takes the bank that the object really
// got, not the one it was created or saved with.
Task<Item> Main::Place(Handle<BaseController> object, Stare stare, StageData record) {
    const auto item = MakeRef<ControllerData>();
    const StareOptions none;
    record.Bank = object->Bank;
    object->Enable(true);
    co_await item->InitData(object, stare, none, record);
    // A controller may already be in the table, as when a new background arrives in bank 0. The
    // old entry must go before the new one is added, or two items would claim one controller and
    // the lookup would return the older. If there is none, the null matches nothing.
    std::erase(targetData_, GetControllerData(object));
    targetData_.push_back(item);
    co_return item;
}

Task<Item> Main::LoadBg(Stare stare, StageData record) {
    const bool loaded = co_await dvn::Run(stare->scriptDiorama, dvn::Args(0));
    if (!loaded) co_return nullptr;
    const auto bg = dvn::Stage().GetComponent<BgController>(0, dvn::Type::Bg);
    bg->GetNode().SetLayerRecursively(kWallLayer);
    // Renewed with each background, because the room's extent comes from that background's range
    // collider.
    Touch->SetRange(bg->RangeCollider().Range(), bg->RangeCollider().Offset());
    co_return co_await Place(bg, stare, record);
}

// The counter moves before the test, so the first bank is 1, and it never goes back: at 3 with
// bank 4 taken, the result is 5. Uniques and objects share it. Two loads that overlap therefore
// get different banks, even before either has put anything on the stage.
int Main::NextBank(dvn::Type type) {
    do ++loadUniqueIndex_;
    while (dvn::Stage().GetController(loadUniqueIndex_, type));
    return loadUniqueIndex_;
}

Task<Item> Main::LoadUnique(Stare stare, StageData record) {
    const auto type = ControllerData::StaresListTypeToDvnType(Unique);
    const int bank = NextBank(type);
    const bool loaded = co_await dvn::Run(stare->scriptDiorama, dvn::Args(bank));
    if (!loaded) co_return nullptr;
    const auto model = dvn::Stage().GetComponent<UniqueController>(bank, type);
    model->AddCollider();
    co_return co_await Place(model, stare, record);
}

Task<Item> Main::LoadObject(Stare stare, StageData record) {
    const auto type = ControllerData::StaresListTypeToDvnType(Object);
    const int bank = NextBank(type);
    // An object of the same entry that already stands is cloned into the new bank, which spares
    // running the script again. InitData, called by Place, then gives the copy its own record.
    const auto twin = std::ranges::find(targetData_, stare, [](const Item& item) { return item->Stares; });
    if (twin != targetData_.end()) {
        dvn::Stage().Clone(*(*twin)->BaseController, bank);
    } else {
        const bool loaded = co_await dvn::Run(stare->scriptDiorama, dvn::Args(bank));
        if (!loaded) co_return nullptr;
    }
    const auto object = dvn::Stage().GetController(bank, type);
    AddPickingBox(*object);
    co_return co_await Place(object, stare, record);
}

// Each bank from 0 to 4 must already hold a member controller, as it is used unchecked. Both tests
// are needed: a member who is still loading may not be active yet, and her bank would be given
// away.
std::optional<int> Main::FreeMemberBank() const {
    for (int bank = 0; bank < DIORAMA_CHARA_MAX; ++bank) {
        const auto member = dvn::Stage().GetComponent<CharaController>(bank, dvn::Type::Chara);
        if (!member->IsActive && !member->IsLoading()) return bank;
    }
    return std::nullopt;
}

// Does not go through Place: she takes her face and pose along, is enabled only after InitData has
// applied them, and enters the table at the very end, once her outfits have been dealt with.
Task<Item> Main::LoadChara(Stare stare, StareOptions staresOption, StageData record) {
    const auto bank = FreeMemberBank();
    if (!bank) {
        DialogUtil::ShowNetworkErrorOkDialog("ロードエラー", "メンバーは最大5名までとなります");
        co_return nullptr;
    }
    record.Bank = *bank;
    const bool loaded = co_await dvn::Run(stare->scriptDiorama, dvn::Args(*bank, stare->id, record.CostumeId));
    if (!loaded) co_return nullptr;
    const auto member = dvn::Stage().GetComponent<CharaController>(*bank, dvn::Type::Chara);
    const auto item = MakeRef<ControllerData>();
    co_await item->InitData(member, stare, staresOption, record);
    member->SpringReset(30, true);
    member->Enable(true);

    // Outfits are asked for once per member and kept in the map. A failed request stores nothing,
    // so her next load asks again; until then her list stays empty, but she is placed all the
    // same.
    if (IsEditing() && !modelCostumeListBackup_.contains(stare->id)) {
        const Reply reply = co_await Request([&](auto done) { NetworkAPI::GetModelCostumeList(stare->id, done); });
        if (reply) modelCostumeListBackup_[stare->id] = reply->charaModelCostumeList;
        // The scene may have begun to change during the request, in which case she must not be
        // added or selected any more.
        if (SceneControlHelper::IsLoading()) co_return nullptr;
    }
    if (modelCostumeListBackup_.contains(stare->id)) item->ModelCostumeList = modelCostumeListBackup_[stare->id];
    targetData_.push_back(item);
    // An existing selection is kept; otherwise the new member becomes the selected one, which also
    // selects her again after a change of costume.
    if (!GetTarget()) Touch->SetActiveController(member);
    co_return item;
}

Routine Main::ChangeCostume(int costumeId) {
    const Item before = GetTarget();
    if (!before || !before->Member() || redressing_) co_return;
    const NowLoading::Guard loading;
    // Set before the wait, so a second call returns at the check above, and IsComplete() is false
    // for as long as she is off the stage.
    redressing_ = true;
    // Her reload would be dropped meanwhile.
    while (charaLoading_) co_await engine::NextFrame();

    // Taken while she still stands, since Save reads her present state; after Delete there would
    // be nothing to read.
    StageData record = before->Save();
    record.CostumeId = costumeId;
    if (record.MotionNo == StageData::kSpecialPose) TakeUsualPose(record);
    // Frees her bank for the reload, which matters when all five are taken. `before` keeps the
    // entry alive after it has left the table, so its Stares can still be used below. No cost
    // check is needed, as she returns at the price just given back.
    Delete(before->BaseController, false);
    const StareOptions options = OptionsOf(record);
    const Item after = co_await Load(before->Stares, options, record);
    // Should she fail to load, the backup keeps the room with her in it.
    redressing_ = !after;
}

}  // namespace Diorama
