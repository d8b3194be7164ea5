// Looks up the ids in all data files as the server starts, so that a slip in one does not wait for a player.

#include "sandbox/server/fight.h"
#include "sandbox/server/lotteries.h"
#include "sandbox/server/map_boards.h"
#include "sandbox/server/view_modes.h"

namespace sandbox {
namespace {

using record::Type;

/// What the numbers under these keys name, one by one or in a list. 0 names nothing.
const std::pair<void (*)(int id), std::set<std::string_view>> kNames[]{
    {[](int id) { Master::Get().Costume(id); }, {"costume", "costume_id", "costumes", "featured", "first_costume"}},
    {[](int id) { Master::Get().Item(id); },
     {"item", "item_id", "items", "src_item_id", "dest_item_id", "key_item", "ticket"}},
    {[](int id) { Master::Get().Member(id); }, {"chara_id", "member", "members", "partners"}},
    {[](int id) { Master::Get().Outfit(id); }, {"model_costume", "default_model_costume", "outfits"}},
    {[](int id) { Master::Get().Skill(id); }, {"skills"}},
    {[](int id) { FindMonster(id); }, {"monster"}},
    {[](int id) { ConditionName(id); }, {"effect"}},
    {[](int id) { RowOf("quests", Quests(), id); }, {"after", "quest", "quest_id"}},
    {[](int id) { RowOf("lotteries", TheLotteries().lotteries, id); }, {"lot", "lot_id", "recommend_lot"}},
};

/// With 0 or nothing under one of these keys, the server could not serve anybody.
const std::set<std::string_view> kNeeded{"great_success_every", "hp",       "lot_id", "lotteries",
                                         "members_per_squad",   "partners", "rivals"};

class Inspector {
public:
    void Inspect(const ListedDataFile& file) {
        path_ = {Format("{0}.json", file.name)};
        Visit(*file.type, file.read(), {});
        if (file.check) Try(file.check);
    }

    std::vector<std::string> mistakes;

private:
    void Visit(const Type& type, const void* value, std::string_view key) {
        if (type.kind == Type::Kind::Record) return VisitRecord(type, value);
        if (type.kind == Type::Kind::Int) {
            const int id = *static_cast<const int*>(value);
            for (const auto& [find, keys] : kNames)
                if (id != 0 && keys.contains(key)) Try([&] { find(id); });
        }
        ForEach(type, value, [&](auto, const void* entry) { Visit(*type.element, entry, key); });
    }

    void VisitRecord(const Type& type, const void* value) {
        if (type.fields == record::kTypeOf<RewardRow>.fields)
            return Try([&] { CheckReward(*static_cast<const RewardRow*>(value)); });
        if (type.fields == record::kTypeOf<MemberRow>.fields)
            Try([&] { (void)static_cast<const MemberRow*>(value)->BirthdayNumber(); });
        const std::size_t depth = path_.size();
        if (type.fields == record::kTypeOf<MapRow>.fields) {
            const auto& map = *static_cast<const MapRow*>(value);
            AddId(Format("{0}-{1}", map.questId, map.stageId));
        }
        for (const auto& field : type.fields()) {
            // These are a stage of the same quest, and skills that the panel battle has to itself.
            if (field.key == "after" && type.fields == record::kTypeOf<StageRow>.fields) continue;
            if (field.key == "skills" && path_.front() == "panel_skills.json") continue;
            const void* part = static_cast<const char*>(value) + field.offset;
            // A banner has the id of what it opens, as another may.
            const bool isOwnId = (field.key == "id" || field.key == "no") && field.type->kind == Type::Kind::Int &&
                                 type.fields != record::kTypeOf<R::HomeBanner>.fields;
            if (isOwnId) AddId(std::to_string(*static_cast<const int*>(part)));
            path_.emplace_back(field.key);
            if (kNeeded.contains(field.key) && IsBlank(*field.type, part)) Note("must not be empty");
            Visit(*field.type, part, field.key);
            path_.pop_back();
        }
        path_.resize(depth);
    }

    /// Only the first row of an id would ever be found.
    void AddId(std::string id) {
        path_.push_back(std::move(id));
        if (path_.back() != "0" && !ids_.insert(engine::Join(path_, "/")).second) Note("is there twice");
    }

    void CheckReward(const RewardRow& reward) {
        // There, these ids count through each member's own.
        const bool counts = reward.type == Const::RewardType::Costume || reward.type == Const::RewardType::Model;
        if (path_.front() != "affection.json" || !counts) (void)NameOf(reward);
    }

    void Try(const std::function<void()>& check) {
        try {
            check();
        } catch (const engine::LoadError& mistake) {
            Note(mistake.what());
        }
    }
    void Note(std::string_view mistake) { mistakes.push_back(Format("{0}: {1}", engine::Join(path_, "/"), mistake)); }

    static void ForEach(const Type& type, const void* value, const Type::EntryVisitor& visit) {
        if (type.forEach && (!type.isPresent || type.isPresent(value))) type.forEach(value, visit);
    }

    static bool IsBlank(const Type& type, const void* value) {
        if (type.kind == Type::Kind::Int) return *static_cast<const int*>(value) == 0;
        bool blank = true;
        ForEach(type, value, [&](auto, auto) { blank = false; });
        return blank;
    }

    std::vector<std::string> path_;
    std::set<std::string> ids_;
};

}  // namespace

void CheckDataFiles() {
    const Master& master = Master::Get();
    auto files = ListedDataFiles();
    const auto list = [&]<class T>(std::string name, const T& rows) {
        files.push_back({std::move(name), &record::kTypeOf<T>, [rows = &rows] { return rows; }});
    };
    list("rules", master.rules);
    list("members", master.members);
    list("costumes", master.costumes);
    list("model_costumes", master.outfits);
    list("skills", master.skills);
    list("items", master.items);
    list("item_exchanges", master.itemExchanges);

    // First, so that a file that cannot be read is named once.
    for (const auto& file : files) file.read();
    Inspector inspector;
    for (const auto& file : files) inspector.Inspect(file);
    if (!inspector.mistakes.empty()) throw engine::LoadError(engine::Join(inspector.mistakes, "\n"));
}

}  // namespace sandbox
