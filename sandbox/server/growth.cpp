/*
 * Changes the costumes a player owns: feeding them with others, breaking their level limit,
 * selling them and moving them between warehouses. Handlers work on the player in the call,
 * checking and taking as they go, and rely on a refusal keeping that player from being saved. The
 * two previews share their code with the real action: a power-up is rehearsed on a copy of the
 * player, while a limit break is priced on a copy of the costume.
 */
#include "data/const.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/stories.h"

/// Power-ups, limit breaks, sales and warehouses.
namespace sandbox {
namespace {

// clang-format off

struct SpareRow {
    RECORD_FIELDS(
        (int, costumeId, "costume_id")
        (int, count, "count")
        (int, level, "level", 1)
    )
};

struct GrowthRows {
    RECORD_FIELDS(
        (int, greatSuccessEvery, "great_success_every")  // so many power-ups
        (int, greatSuccessPercent, "great_success_percent")  // of the experience
        (int, limitBreakGold, "limit_break_gold")  // times the rarity and the number of the break
        (RefList<R::Warehouse>, warehouses, "warehouses")  // bought in this order
        (RefList<SpareRow>, veteranSpares, "veteran_spares")
    )
};

// The number of names is the number of warehouses bought, and warehouse n is named by entry n - 1.
// Buying in order keeps the two in step.
struct Storehouse {
    static constexpr const char* kTopic = "warehouses";
    RECORD_FIELDS(
        (List<std::string>, names, "names")  // of those bought, from number 1
    )
};

// clang-format on

const DataFile<GrowthRows> Rows{"growth"};

int ExpAt(int level) { return ExpForLevel(level, Master::Get().rules.costumeExpStep); }

// Gives the veteran spare costumes, each raised by setting its experience, from which its level
// follows.
const OnVeteran hasSpareCostumes{[](Player& player) {
    for (const auto& spare : Rows().veteranSpares)
        for (int i = 0; i < spare->count; ++i) player.AddCostume(spare->costumeId)->exp = ExpAt(spare->level);
}};

// Refuses instead of returning null. The result is the player's own entry, so changing it changes
// the player.
Ref<OwnedCostume> InBox(const Player& player, int possessionId) {
    const auto costume = ById(player.costumes, possessionId);
    Require(costume, "その戦衣は持っていません。");
    return costume;
}

// Reads the chosen ids and limits how many there are. An empty list passes, and repeats stay in;
// where costumes are given up, the second mention is refused because the first has already taken
// the costume out of the box.
std::vector<int> ListedCostumes(const Call& call) {
    std::vector<int> ids;
    for (const auto& id : call.params["costumes"].AsArray()) ids.push_back(id.AsInt());
    Require(ids.size() <= Const::MaxSelectableCostumeCount, "一度に選べる数を超えています。");
    return ids;
}

/// Takes a costume out of the box for good.
Ref<R::UserCostume> GiveUp(Player& player, int possessionId) {
    const auto costume = InBox(player, possessionId);
    Require(!costume->locked, "ロック中の戦衣は使えません。");
    Require(!player.IsInTeam(possessionId), "チームに編成中の戦衣は使えません。");
    std::erase(player.costumes.Edit(), costume);
    // The local reference keeps the costume alive after it has left the box.
    return DescribeOwned(*costume);
}

/// A preview is the real thing, done to a copy of the player.
Player Rehearsal(Player& player) {
    // Going through JSON gives a copy that shares no costumes or items with the original. The
    // current time is not part of what is saved, so it is carried over by hand.
    auto copy = record::FromJson<Player>(player.Save());
    copy.now = player.now;
    return copy;
}

/// The materials of a power-up, summed in single precision like the client's preview.
struct Fuel {
    float exp = 0, cost = 0;
    int units = 0, awakenings = 0;
};

// Takes the materials from the player and adds up their worth in one pass. Costumes add one unit
// each, items as many as their count; a costume of the same kind as the target also adds an
// awakening.
Fuel UseMaterials(const Call& call, Player& player, const R::UserCostume& target) {
    Fuel fuel;
    const auto add = [&](int exp, int cost, int count, bool suits, bool awakens) {
        // The element bonus raises experience but not cost. The cast comes before the
        // multiplication, so a large count cannot overflow an int.
        fuel.exp += static_cast<float>(exp) * count * (suits ? Const::CostumePowerupElementBonusRate : 1);
        fuel.cost += static_cast<float>(cost) * count;
        fuel.units += count;
        fuel.awakenings += awakens ? count : 0;
    };
    for (const int id : ListedCostumes(call)) {
        // Otherwise the target would leave the box and the gains would go to a costume that nobody
        // owns.
        Require(id != target.possessionId, "強化する戦衣は素材にできません。");
        const auto used = GiveUp(player, id);
        add(used->powerupMaterialExp, used->cost, 1, used->elementId == target.elementId,
            used->costumeId == target.costumeId);
    }
    for (const auto& use : call.params["use_items"].AsArray()) {
        const auto item = ById(Master::Get().items, use["item_id"].AsInt());
        const int count = use["count"].AsInt();
        // An unknown item gets a type that neither accepted kind has, so the check below refuses
        // it before the item is read.
        const auto type = item ? static_cast<Const::ItemType>(item->type) : Const::ItemType::All;
        // An awakening item works for one rarity, which it holds as its value.
        const bool awakens = type == Const::ItemType::SkillPowerUp && item->value == target.rarity;
        // The count must be above 0, or taking it away below would add items.
        Require((awakens || type == Const::ItemType::Comp) && count > 0 && count <= Const::MaxSelectableCostumeCount,
                "そのアイテムは使えません。");
        player.AddItem(item->id, -count);
        add(item->exp, item->cost, count, item->element == 0 || item->element == target.elementId, awakens);
    }
    // Costumes and items were limited separately; together they must keep to the same limit. Using
    // nothing is refused too.
    Require(fuel.units > 0 && fuel.units <= Const::MaxSelectableCostumeCount, "素材の数が正しくありません。");
    return fuel;
}

// Does the power-up on the given player, either the real one or a rehearsal copy, and fills the
// reply from the result. The description taken at the start serves as the state to compare with.
void PowerUp(Call& call, Player& player, bool great) {
    const auto owned = InBox(player, call.Int("target_costume"));
    const auto before = DescribeOwned(*owned);
    // The client sends the level that it showed; another one means that its choice rests on old
    // data.
    Require(before->level == call.Int("level"), "戦衣の状態が変わっています。");
    const int stories = CostumeStoriesOpen(player, owned->costumeId);
    const Fuel fuel = UseMaterials(call, player, *before);
    // A tenth of the cost, with fractions dropped: 1234 comes to 123 gold.
    player.AddItem(static_cast<int>(Const::ItemID::Gold), -static_cast<int>(fuel.cost * 0.1f));
    // The fraction is dropped before the percentage and again after it. With 150 percent, 101.8
    // experience becomes 101, then 151.
    const int exp = static_cast<int>(fuel.exp) * (great ? Rows().greatSuccessPercent : 100) / 100;
    GainUpTo(ExpAt(before->maxLevel), owned->exp, exp);
    GainUpTo(before->maxExtendCount, owned->awakenings, fuel.awakenings);
    // One of the two has to rise, so a costume at its highest level can still be awakened.
    Require(owned->exp > before->exp || owned->awakenings > before->extendCount, "この戦衣はこれ以上強化できません。");

    const auto after = DescribeOwned(*owned);
    *(call.reply.powerupCostumeResult = MakeRef<R::PowerupCostumeResult>()) = {
        .possessionId = after->possessionId,
        .exp = after->exp,
        .nextLevelExp = after->nextLevelExp,
        .level = after->level,
        .hp = after->hp,
        .atk = after->atk,
        .spd = after->spd,
        .extendCount = after->extendCount,
        .skills = after->skills,
        .options = after->options,
        .greatSuccessFlag = great,
        .unlockScenario = CostumeStoriesOpen(player, owned->costumeId) > stories};
}

void ConfirmPowerup(Call& call) {
    Player player = Rehearsal(call.player);
    // Previewed without great success, so the real power-up may give more.
    PowerUp(call, player, false);
}
const Endpoint confirmPowerupCostume{"/confirmPowerupCostume", ConfirmPowerup};

void Powerup(Call& call) {
    // Counted first, so that the count includes this power-up. With a great success every 5, the
    // 5th and 10th are great; counting afterwards would find 0 and make the very first one great.
    CountDeed(call.player, Deed::PowerUpCostume);
    PowerUp(call, call.player, DeedsEver(call.player, Deed::PowerUpCostume) % Rows().greatSuccessEvery == 0);
}
const Endpoint powerupCostume{"/powerupCostume", Powerup};

/// Crystals of the costume's element, and from SR up rainbow crystals too; more with each break.
void PriceLimitbreak(Call& call) {
    constexpr int kFirstCrystal = 100, kRainbowCrystal = 110;
    // A copy, raised by one break to show the result. The owned costume stays as it is, so
    // Limitbreak can use this function to get its price.
    OwnedCostume broken = *InBox(call.player, call.Int("target_costume"));
    const CostumeRow& row = Master::Get().Costume(broken.costumeId);
    Require(++broken.limitBreaks <= row.MaxLimitBreaks(), "これ以上限界突破できません。");

    auto& result = *(call.reply.limitbreakCostumeResult = MakeRef<R::LimitbreakCostumeResult>());
    result.userCostume = DescribeOwned(broken);
    // Rarity 4 at the second break costs 8 times the base gold, and 8 crystals of the element
    // below.
    result.requireGold = Rows().limitBreakGold * row.rarity * broken.limitBreaks;
    const auto ask = [&](int itemId, int count) {
        *result.useItemList.AddNew() = {itemId, count, call.player.ItemCount(itemId),
                                        Master::Get().Item(itemId).iconId};
    };
    // Crystal ids follow the element: element 3 asks for item 103.
    ask(kFirstCrystal + row.element, row.rarity * broken.limitBreaks);
    if (row.rarity >= static_cast<int>(Const::Rarity::SR)) ask(kRainbowCrystal, broken.limitBreaks);
}
const Endpoint confirmLimitbreakCostume{"/confirmLimitbreakCostume", PriceLimitbreak};

void Limitbreak(Call& call) {
    // Fills the reply with the costume as it will be and the price, which is then paid from that
    // reply. The preview and the real break thus cannot disagree.
    PriceLimitbreak(call);
    const auto owned = InBox(call.player, call.Int("target_costume"));
    const auto before = DescribeOwned(*owned);
    // Pricing does not ask for this, so the preview also works below the highest level.
    Require(before->level >= before->maxLevel, "レベルが上限に達していません。");
    const auto& price = *call.reply.limitbreakCostumeResult;
    call.player.AddItem(static_cast<int>(Const::ItemID::Gold), -price.requireGold);
    for (const auto& item : price.useItemList) call.player.AddItem(item->itemId, -item->useCount);
    ++owned->limitBreaks;
    CountDeed(call.player, Deed::LimitBreakCostume);
}
const Endpoint limitbreakCostume{"/limitbreakCostume", Limitbreak};

// Sells costume by costume, each with its own gold, medals and deed. The reply carries all items,
// so the client sees the new totals.
void Sell(Call& call) {
    for (const int id : ListedCostumes(call)) {
        const auto sold = GiveUp(call.player, id);
        call.player.AddItem(static_cast<int>(Const::ItemID::Gold), sold->sellPrice);
        if (sold->medal > 0) call.player.AddItem(static_cast<int>(Const::ItemID::RareMedal), sold->medal);
        CountDeed(call.player, Deed::SellCostume);
    }
    call.reply.userItemList = call.player.items;
}
const Endpoint sellCostumes{"/sellCostumes", Sell};

List<std::string>& WarehouseNames(Call& call) { return call.player.State<Storehouse>().names; }

void ListWarehouses(Call& call) {
    const auto& names = WarehouseNames(call);
    auto& all = *(call.reply.warehouses = MakeRef<R::Warehouses>());
    all.count = names.size();
    all.maxCount = Rows().warehouses.size();
    for (const auto& row : Rows().warehouses) {
        // Copies the row, so that the name and counts written below do not reach the shared data.
        R::Warehouse& warehouse = *all.list.AddNew() = *row;
        warehouse.isCreated = row->no <= names.size();
        if (warehouse.isCreated) warehouse.name = names[row->no - 1];
        warehouse.count = call.player.CostumesIn(row->no).size();
        warehouse.capacity = call.player.Capacity(row->no);
    }
}
const Endpoint getWarehouseTop{"/getWarehouseTop", ListWarehouses};

void BuyWarehouse(Call& call) {
    auto& names = WarehouseNames(call);
    // Just the next warehouse can be bought: with two owned, number 3. The second half keeps the
    // index below within the rows.
    Require(call.Int("no") == names.size() + 1 && names.size() < Rows().warehouses.size(),
            "その倉庫は購入できません。");
    const R::Warehouse& offer = *Rows().warehouses[names.size()];
    Require(call.player.Rank() >= offer.conditionRank && call.player.Capacity() >= offer.conditionCapacity,
            "購入条件を満たしていません。");
    call.player.PayGems(offer.requireGem);
    names.push_back(offer.name);
    // The reply is the whole list again, with the new warehouse in it.
    ListWarehouses(call);
}
const Endpoint createWarehouse{"/createWarehouse", BuyWarehouse};

void RenameWarehouse(Call& call) {
    constexpr int kNameLimit = 12;
    const int no = call.Int("no");
    const std::string name = call.Text("name");
    Require(no >= 1 && no <= WarehouseNames(call).size(), "その倉庫は持っていません。");
    Require(FitsLine(name, kNameLimit), "その名前は使えません。");
    WarehouseNames(call).at(no - 1) = name;
    ListWarehouses(call);
}
const Endpoint setWarehouseName{"/setWarehouseName", RenameWarehouse};

void MoveCostumes(Call& call) {
    const int no = call.Int("no");
    // Number 0 passes even for a player without warehouses. Moving there does not count as
    // storing, as the loop shows.
    Require(no <= WarehouseNames(call).size(), "その倉庫は持っていません。");
    for (const int id : ListedCostumes(call)) {
        call.player.MoveCostume(id, no);
        if (no != 0) CountDeed(call.player, Deed::StoreCostume);
    }
}
const Endpoint moveCostumes{"/moveCostumes", MoveCostumes};

}  // namespace
}  // namespace sandbox
