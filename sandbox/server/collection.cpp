/*
 * Sends the client its costumes, members and items, the level tables, master data and the list of
 * asset packs, and handles locking costumes and recovering points. The handlers do not call one
 * another: an Endpoint constant ties each to its path, and it reads the call's parameters, works
 * on the player or the shared Master and fills the reply. Costumes and packs are sent in pages by
 * offset and length. The pack list is the only state kept here; it is built once and then reused.
 */
#include "data/const.h"
#include "data/user_data_util.h"
#include "net/network_api.h"
#include "sandbox/server/affection.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/view_modes.h"

/// The lists and masters that the loading scene fetches, and what changes them from any screen.
namespace sandbox {
namespace {

void ListCostumes(Call& call) {
    const auto page = call.reply.userCostumeData = MakeRef<R::UserCostumeData>();
    page->maxCostumeCount = call.player.Capacity(call.Int("no"));
    const auto costumes = call.player.CostumesIn(call.Int("no"));
    // Without a length everything from the offset on is sent. Of 25 costumes, offset 20 and length
    // 10 give the last 5; an offset past the end gives an empty list, and a negative one counts as
    // 0.
    const int length = call.params.Has("length") ? call.Int("length") : INT32_MAX;
    for (int i = std::max(call.Int("offset"), 0); i < costumes.size() && page->userCostumeList.size() < length; ++i)
        page->userCostumeList.push_back(DescribeOwned(*costumes[i]));
}
const Endpoint getCostumeList{"/getCostumeList", ListCostumes};

void LockCostumes(Call& call) {
    // Locks are applied before unlocks, so an id in both lists ends up unlocked.
    for (const bool locked : {true, false})
        for (const auto& id : call.params["costumes"][locked ? "lock" : "unlock"].AsArray()) {
            auto costume = ById(call.player.costumes, id.AsInt());
            // Costumes in storage can be locked as well, so both lists are searched before the id
            // is refused.
            if (!costume) costume = ById(call.player.storedCostumes, id.AsInt());
            Require(costume, "その戦衣は持っていません。");
            costume->locked = locked;
        }
}
const Endpoint lockCostume{"/lockCostume", LockCostumes};

void ListMembers(Call& call) {
    // Goes through the master's members, so the list has an entry for each of them, in the
    // master's order.
    for (const auto& row : Master::Get().members) call.reply.userCharaList.push_back(call.player.Member(row->id));
    call.reply.favorites = FavoriteGifts();
}
const Endpoint getCharaList{"/getCharaList", ListMembers};

void ListItems(Call& call) {
    const int type = call.Int("type");
    call.reply.userItemList = call.player.items.Where([&](const auto& item) {
        // An item that the game no longer has is of no type.
        const auto row = ById(Master::Get().items, item->itemId);
        // Type 0 asks for everything, including items without a row.
        return type == 0 || (row && row->type == type);
    });
}
const Endpoint getItemList{"/getItemList", ListItems};

/// Entry i is the experience at which level i + 2 is reached.
List<int> LevelTable(int step, int levels) {
    List<int> table;
    // With 3 levels the table holds the experience for levels 2, 3 and 4.
    for (int level = 1; level <= levels; ++level) table.push_back(ExpForLevel(level + 1, step));
    return table;
}

void GetLevelTables(Call& call) {
    const Master& master = Master::Get();
    int highest = 1;
    // One table serves all costumes, so it must reach the highest cap that any of them has after
    // its last limit break.
    for (const auto& row : master.costumes) highest = std::max(highest, row->LevelCap(row->MaxLimitBreaks()));
    call.reply.costumeLevelTable["1"] = LevelTable(master.rules.costumeExpStep, highest);
    call.reply.charaLevelTable =
        LevelTable(master.rules.memberExpStep, master.rules.MemberLevelCap(master.rules.memberMaxBreaks));
}
const Endpoint getLevelTable{"/getLevelTable", GetLevelTables};

void GetMaster(Call& call) {
    switch (static_cast<Const::MasterID>(call.Int("master_id"))) {
        case Const::MasterID::Item:
            call.reply.mstParams = Master::Get().items;
            break;
        case Const::MasterID::ExchangeItem:
            call.reply.mstParams = Master::Get().itemExchanges;
            break;
        case Const::MasterID::OptionNames:
            call.reply.optionNames = Master::Get().options;
            break;
        case Const::MasterID::MiruMode:
            call.reply.staresMaster = kEmptyList;
            for (const auto& row : ViewModes()) *call.reply.staresMaster.AddNew() = *row;
            break;
        default:
            throw Refusal(kRefused, "そのマスターデータはありません。");
    }
}
const Endpoint getMaster{"/getMaster", GetMaster};

void Recover(Call& call, Player::Pool pool, Const::ItemID item, int pointsPerItem) {
    Player& player = call.player;
    if (call.Int("type") == NetworkAPI::kRecoveryByGem) {
        // Checked before PayGems, so a full pool costs no gem.
        if (player.Current(pool) >= player.Max(pool)) throw Refusal(kRefused, "これ以上回復できません。");
        player.PayGems(1);
        const int full = player.Max(pool);
        // The amount follows from the pool's maximum, not from what is missing.
        return player.Change(pool, pool == Player::Pool::Ap ? ShopUtil::ApPerGem(full) : full);
    }
    for (const auto& use : call.params["use_items"].AsArray()) {
        const int count = use["count"].AsInt();
        // A count below 1 would turn the removal into a gain of items, and the upper bound limits
        // the product below.
        if (use["item_id"].AsInt() != static_cast<int>(item) || count < 1 || count > Const::LimitAp)
            throw Refusal(kRefused, "そのアイテムは使えません。");
        // Items are taken before points are given, so if taking them fails, no points have been
        // added for them.
        player.AddItem(static_cast<int>(item), -count);
        player.Change(pool, count * pointsPerItem);
    }
    call.reply.userItemList = player.items;
}
const Endpoint apRecovery{
    "/apRecovery",
    [](Call& call) { Recover(call, Player::Pool::Ap, Const::ItemID::APRecoveryItem, Const::ApItemRecoveryValue); }};
const Endpoint bpRecovery{
    "/bpRecovery",
    [](Call& call) { Recover(call, Player::Pool::Bp, Const::ItemID::BPRecoveryItem, Const::BpItemRecoveryValue); }};

/// A pack's version follows from its bytes, so a client fetches it again exactly when it has been rebuilt differently.
const RefList<R::File>& PackVersions() {
    // Built by the first call and kept while the server runs, so a pack rebuilt meanwhile keeps
    // its old version until a restart.
    static const RefList<R::File> files = [] {
        RefList<R::File> found;
        const auto folder = engine::Folders::Install() / "content/assets/Android";
        std::error_code noContent;
        // Given an error code, the iterator of a missing folder is simply at its end, and the list
        // stays empty. Versions lie between 1000 and 1,000,000,999, which fits a 32-bit int; names
        // are paths relative to the folder, the + 1 skipping the slash.
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, noContent)) {
            if (!entry.is_regular_file()) continue;
            // A build may just have taken it out.
            if (const auto pack = engine::ReadFile(entry.path()))
                *found.AddNew() = {entry.path().native().substr(folder.native().size() + 1),
                                   static_cast<int>(1000 + std::hash<Bytes>()(*pack) % 1'000'000'000)};
        }
        return found;
    }();
    return files;
}

void ListFiles(Call& call) {
    const auto& files = PackVersions();
    const int length = call.Int("length");
    call.reply.files = kEmptyList;
    // A directory is read in no particular order, but the kept list fixes it, so successive pages
    // neither overlap nor leave gaps.
    for (int i = std::max(call.Int("offset"), 0); i < files.size() && call.reply.files.size() < length; ++i)
        call.reply.files.push_back(files[i]);
}
const Endpoint fileList{"/fileList", ListFiles};

}  // namespace
}  // namespace sandbox
