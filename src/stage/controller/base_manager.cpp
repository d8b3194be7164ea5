/*
 * Fills numbered banks with objects that scripts make at run time: a placeholder goes in first,
 * and the loaded object takes its place later. `Add` makes sure the bank has an object, stamps the
 * entry with a new load number and starts `CreateTemplate`, which goes on only while that number
 * stands. `AddDummy` and `Clone` fill a bank at once and clear it through `RemoveOne` beforehand.
 * Which controller class a node gets is looked up by `type_` in a table that `Kind` objects fill
 * as they are constructed.
 */
#include "stage/controller/base_manager.h"

#include "stage/controller/model_load.h"
#include "stage/dvn/options/loading.h"

namespace orsol::controller {
namespace {

// A script that makes objects in an endless loop would take seconds to be found out by its lines alone.
constexpr int kMaxObjectsPerFrame = 500;

// Built on first use, so a static `Kind` in another source file can register itself whatever the
// order in which the files are initialized.
auto& Kinds() {
    static std::map<dvn::Type, const BaseManager::Kind*> kinds;
    return kinds;
}

}  // namespace

ENGINE_COMPONENT(BaseManager);

BaseManager::Kind::Kind(dvn::Type type, const char* name, Attach attach) : className(name), getOrAdd(attach) {
    Kinds()[type] = this;
}

const BaseManager::Kind& BaseManager::GetKind() const {
    if (!Kinds().contains(type_)) throw dvn::ScriptError("this client has no {0} objects", type_);
    return *Kinds().at(type_);
}

void BaseManager::Bind(Fields& f) {
    f("type", type_);
    f("canvas", canvas_);
}

Handle<BaseController> BaseManager::GetController(int bank) const {
    const auto* entry = banks_.Find(bank);
    return entry ? entry->object : nullptr;
}

std::vector<Handle<BaseController>> BaseManager::GetAll() const {
    std::vector<Handle<BaseController>> objects;
    for (const auto& [bank, entry] : banks_)
        if (entry.object) objects.push_back(entry.object);
    return objects;
}

void BaseManager::Init(int bank) {
    if (const auto object = GetController(bank)) object->Init();
}

void BaseManager::RemoveOne(int bank) {
    const auto object = GetController(bank);
    // Erasing the entry also ends a load that is under way for this bank, for `CreateTemplate`
    // then finds no object here.
    banks_.erase(bank);
    if (object) Destroy(*object);
}

void BaseManager::AllClear() {
    const auto objects = GetAll();
    banks_.clear();
    for (const auto& object : objects)
        if (object) Destroy(*object);
}

void BaseManager::Destroy(BaseController& object) {
    // It is still there for the rest of the frame.
    object.EndMoves();
    object.Remove();
}

Handle<BaseController> BaseManager::AddDummy(std::string_view name, int bank) {
    const auto& kind = GetKind();
    if (std::exchange(madeInFrame_, engine::Time::FrameCount()) != engine::Time::FrameCount()) made_ = 0;
    // The 500th object of a frame still passes and the 501st throws, before any bank has been
    // touched.
    if (++made_ > kMaxObjectsPerFrame) throw dvn::ScriptError("too many {0} objects are made at once", type_);
    while (bank < 0 && GetController(bank)) bank = --freshBank_;
    // A taken negative bank has been swapped for a free number by now, the first candidate being
    // -1001. So an object is unloaded here only from a bank of zero or above.
    RemoveOne(bank);

    const auto node = Node::Create(Format("{0}_{1}_dummy", name, bank));
    node->SetLayer(GetNode().Layer());
    const auto dummy = kind.getOrAdd(*node);
    dummy->Bank = bank;
    dummy->Init();
    banks_[bank] = {dummy};
    return dummy;
}

void BaseManager::Add(Ref<dvn::SubBase::ObjectSet> set) {
    const int bank = set->Bank();
    if (!GetController(bank)) AddDummy(set->TemplateName, bank);
    // The newest load wins. If load 4 is running and this one gets 5, the routine of load 4 sees
    // the mismatch and leaves the bank alone.
    banks_.at(bank).load = ++loads_;
    StartRoutine(CreateTemplate(std::move(set), bank, loads_));
}

Routine BaseManager::CreateTemplate(Ref<dvn::SubBase::ObjectSet> set, int bank, int load) {
    ModelLoad model;
    auto loading = model.Load(set->IsLocal, set->TemplatePath, set->TemplateName, set->TextureName);
    // The block's other options reach the placeholder first, also when the object is at hand.
    co_await engine::NextFrame();
    while (GetController(bank) && banks_.at(bank).load == load) {
        if (loading.Step()) {
            set->LoadPar = model.Progress * 0.9f;
            co_await engine::NextFrame();
            continue;
        }
        if (!model.Error.empty()) {
            const auto path = set->TemplatePath + "/" + set->TemplateName;
            if (type_ != dvn::Type::Accessory) {
                set->Fail("5000", path);
                co_return;
            }
            // She can do without. The placeholder goes on taking commands.
            Log::Warning("The accessory {0} cannot be loaded: {1}", path, model.Error);
            GetController(bank)->IsMissing = true;
            break;
        }
        const auto dummy = GetController(bank), object = GetKind().getOrAdd(*model.Object);
        object->Copy(*dummy);
        object->InheritMoves(*dummy);
        // Controllers that hang on the old object move over before it is removed.
        for (const auto& child : dummy->GetNode().Children())
            if (child->Get<BaseController>()) child->SetParent(model.Object);
        dummy->Remove();
        // The new entry has load number 0, which no load ever gets, so the loop ends after this
        // pass.
        banks_.at(bank) = {object};
        Place(*object);
        object->OnLoaded(set);
    }
    // Reached after success, after a missing accessory and after being overtaken by another load;
    // only a reported failure skips it.
    set->MarkLoaded();
}

Handle<BaseController> BaseManager::Clone(int bank, int newBank) {
    const auto source = GetController(bank);
    // Without the check for equal banks, `RemoveOne` would destroy the very object that is to be
    // copied.
    if (!source || bank == newBank) return source;
    RemoveOne(newBank);

    const auto node = source->GetNode().Clone();
    node->SetName(Format("c@{0}{1}", GetKind().className, newBank));
    const auto copy = GetKind().getOrAdd(*node);
    copy->Copy(*source);
    copy->Bank = newBank;
    banks_[newBank] = {copy};
    Place(*copy);
    copy->OnLoaded(nullptr);
    return copy;
}

void BaseManager::Place(BaseController& object) {
    object.IsActive = true;
    auto& node = object.GetNode();
    const bool isPlane = DimensionType::IsPlane(node);
    const auto home = isPlane ? canvas_ : GetNode();
    object.SetHome(home, home->Layer());
    // A node that already has a parent stays there; only its home has been set.
    if (node.Parent()) return;
    if (!isPlane) return node.SetParent(home);
    const Vec3 position = node.LocalPosition();
    node.SetParent(canvas_);
    node.SetLocalPosition(position);
    node.SetLayerRecursively(canvas_->Layer());
}

}  // namespace orsol::controller
