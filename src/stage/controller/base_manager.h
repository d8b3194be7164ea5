#pragma once

#include "stage/controller/base_controller.h"

namespace dvn::SubBase {
class Loading;
class ObjectSet;
}  // namespace dvn::SubBase

namespace orsol::controller {

/// The banks of one kind of object that scripts make at run time: templates, accessories or unique models. While an
/// object loads, a placeholder takes the commands meant for it. The scene owns the objects; one that is destroyed by
/// other means simply leaves its bank.
class BaseManager : public Component {
public:
    /// `Remove` takes this to mean every bank.
    static constexpr int kAllBanks = -1;

    /// A line of the table of controller classes; see `DVN_OBJECT_KIND`.
    struct Kind {
        using Attach = Handle<BaseController> (*)(Node&);
        Kind(dvn::Type type, const char* className, Attach getOrAdd);
        const char* className;
        Attach getOrAdd;
    };

    /// Empty when the bank is.
    Handle<BaseController> GetController(int bank) const;
    /// A snapshot, in the order in which the banks were filled.
    std::vector<Handle<BaseController>> GetAll() const;
    void Init(int bank);
    void Remove(int bank) { bank == kAllBanks ? AllClear() : RemoveOne(bank); }
    /// Takes `kAllBanks` for a bank like any other.
    void RemoveOne(int bank);
    void AllClear();

    /// Unloads what the bank holds and puts a placeholder there. A negative bank that is taken stays as it is, and
    /// the placeholder gets a fresh one: read its `Bank`.
    Handle<BaseController> AddDummy(std::string_view name, int bank);
    /// Loads what the option names into its bank. A failure is error 5000 of its script, but an accessory is left out.
    void Add(Ref<dvn::SubBase::ObjectSet> set);
    /// Copies an object into another bank, at once. Empty when there is nothing to copy.
    Handle<BaseController> Clone(int bank, int newBank);

    void Bind(Fields& f) override;

private:
    struct Entry {
        Handle<BaseController> object;
        /// The one load that may still fill this bank.
        int load = 0;
    };

    const Kind& GetKind() const;
    Routine CreateTemplate(Ref<dvn::SubBase::ObjectSet> set, int bank, int load);
    void Place(BaseController& object);
    static void Destroy(BaseController& object);

    dvn::Type type_ = dvn::Type::Template;
    Handle<Node> canvas_;
    engine::OrderedMap<int, Entry> banks_;
    int loads_ = 0, freshBank_ = -1000;
    /// How many placeholders that frame has made.
    std::int64_t madeInFrame_ = 0;
    int made_ = 0;
};

}  // namespace orsol::controller

/// In the controller's source file: `DVN_OBJECT_KIND(Unique, UniqueController);` names the class of a manager's
/// objects.
#define DVN_OBJECT_KIND(type, Class)                                                          \
    static const ::orsol::controller::BaseManager::Kind ENGINE_JOIN(objectKind, __COUNTER__)( \
        ::dvn::Type::type, "orsol.controller." #Class,                                        \
        [](Node& node) -> Handle<::orsol::controller::BaseController> { return node.GetOrAdd<Class>(); })
