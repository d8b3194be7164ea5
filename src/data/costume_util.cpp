/*
 * Holds the rules for costume lists: filtering, choosing what to sell, experience tables, option
 * texts and team membership. SortCostumeList decides what is shown and leaves the order to
 * DeckUtil. The sell choice rests on IsExpendable, which rests on IsIdle and so on a search
 * through the decks. Experience questions go through LevelTable and option texts through
 * OptionText, and both of these have an answer for an unknown key. GameData supplies the shared
 * lists and is not changed here.
 */
#include "data/costume_util.h"

#include "data/chara_util.h"
#include "data/deck_util.h"
#include "data/game_data.h"
#include "data/records/item.h"

namespace CostumeUtil {
namespace {

bool Has(const std::vector<int>& ids, int id) { return std::ranges::find(ids, id) != ids.end(); }

bool HasLearnedOption(const OrsolResponse::UserCostume& costume, const std::vector<int>& types) {
    // One matching option is enough, but it counts only once the costume has reached the level
    // that unlocks it.
    return std::ranges::any_of(costume.options, [&](const auto& option) {
        return option->learningLevel <= costume.level && Has(types, option->type);
    });
}

const std::vector<int>& LevelTable(int levelGroupId) {
    // An unknown group gets this static empty table, so the returned reference stays valid and
    // callers end up with 0 experience or level 1 without a special case.
    static const std::vector<int> none;
    const auto found = GameData::costumeLevelTable.find(levelGroupId);
    return found == GameData::costumeLevelTable.end() ? none : found->second;
}

/// Values are in hundredths. A percentage shows one decimal at most, anything else none.
std::string OptionText(int type, std::optional<int> value, bool named) {
    const auto row = GameData::optionNamesMaster.Find([=](const auto& name) { return name->type == type; });
    if (!row) return Format("Unknown Option : Type {0}", type);
    // The placeholder stays when no value is given, still followed by the percent sign where one
    // applies. The integer division comes before the float one, so digits are cut, not rounded:
    // 1259 becomes 125 and then 12.5 for a percentage, and 12 for a plain value.
    std::string number = "???";
    if (value) number = row->isPercent ? engine::ToString(float(*value / 10) / 10) : engine::ToString(*value / 100);
    return Format("{0}{1}{2}", named ? row->name : "", number, row->isPercent ? "%" : "");
}

}  // namespace

Costumes SortCostumeList(const Costumes& costumes, const CostumeSortSettings& settings, int baseCostumeId) {
    const auto elements = settings.GetEnableElementID();
    const auto rarities = settings.GetEnableRarityID();
    const auto battleTypes = settings.GetEnableBattleTypeID();
    const auto options = settings.GetEnableOptionID();
    // Only the first entry is tested. An empty option list turns this filter off, whereas an empty
    // list of elements, rarities or battle types lets nothing through.
    const bool filtersOptions = !options.empty() && options.front() > CostumeSortSettings::kAllOptions;

    const auto isShown = [&](const Costume& costume) {
        if (!Has(elements, costume->elementId) || !Has(rarities, costume->rarity) ||
            !Has(battleTypes, costume->battleType))
            return false;
        if (filtersOptions && !HasLearnedOption(*costume, options)) return false;
        // This choice returns at once, so the powerup setting has no effect with it. It keeps
        // costumes at their highest level with limit breaks left: level 50 of 50 with 2 of 4
        // breaks passes, with 4 of 4 it does not.
        if (settings.limitbreak == Const::LimitbreakFlags::LimitbreakOnly)
            return costume->level >= costume->maxLevel && costume->limitbreakCount < costume->maxLimitbreakCount;
        return settings.powerup != Const::PowerupFlags::SameAsBase || costume->costumeId == baseCostumeId;
    };
    return DeckUtil::GetCostumeSortQueryByPriority(costumes.Where(isShown), settings.priority);
}

bool MeetsSellConditions(const OrsolResponse::UserCostume& costume, const MultipleSellSettings& settings) {
    using enum Const::RarityConditionFlags;
    if (settings.rarityCondition == OnlyN && costume.rarity != int(Const::Rarity::N)) return false;
    // R itself passes; SR and above are refused.
    if (settings.rarityCondition == UnderR && costume.rarity > int(Const::Rarity::R)) return false;
    return settings.levelCondition != Const::LevelConditionFlags::OnlyLevel1 || costume.level == 1;
}

Costumes MultipleSellCostumeList(const Costumes& costumes, const MultipleSellSettings& settings) {
    Costumes chosen = kEmptyList;
    // Goes through the list in the order given, so the caller's sorting decides which costumes are
    // taken when more qualify than fit.
    for (const Costume& costume : costumes) {
        if (chosen.size() == Const::MaxSelectableCostumeCount) break;
        // The conditions read the costume directly, so the list must hold no absent entries. The
        // search through the decks runs only for costumes that meet them.
        if (MeetsSellConditions(*costume, settings) && IsExpendable(costume)) chosen.push_back(costume);
    }
    return chosen;
}

// A box that is exactly full is not over: with a limit of 100, the 101st costume is the first to
// exceed it.
bool IsCostumeBoxOver() { return GameData::userCostumeList.size() > GameData::maxCostumeCount; }

int GetRequireExp(int levelGroupId, int level) {
    const auto& table = LevelTable(levelGroupId);
    // Level 1 is the first entry: with {0, 100, 250}, level 2 begins at 100.
    return level >= 1 && level <= std::ssize(table) ? table[level - 1] : 0;
}

int GetNextLevelRequireExp(int levelGroupId, int level) {
    const auto& table = LevelTable(levelGroupId);
    // The next level's entry has the index level, so the last level has none and gives 0.
    // LevelProgress then finds no higher total and reports a full bar.
    return level >= 1 && level < std::ssize(table) ? table[level] : 0;
}

int ReachedLevel(int levelGroupId, int currentExp, int addExp) {
    return LevelInTable(LevelTable(levelGroupId), std::int64_t{currentExp} + addExp);
}

std::string GetOptionName(int type, int value) { return OptionText(type, value, true); }
std::string GetOptionValue(int type, int value) { return OptionText(type, value, false); }
std::string GetOptionNameRandomValue(int type) { return OptionText(type, std::nullopt, true); }

std::vector<std::string> GetOptionNames(const Options& options) {
    std::vector<std::string> names;
    // The map is ordered by key, so the texts come in ascending option type.
    for (const auto& [type, value] : options) names.push_back(GetOptionName(type, value));
    return names;
}

std::vector<std::string> GetOptionNames(const std::vector<int>& possessionIds) {
    return GetOptionNames(GetOptions(possessionIds));
}

std::string GetOptionTypeNames(const std::vector<int>& types) {
    std::string text;
    // Walks the master rows and not the types asked for, so the names follow the master's order
    // and a type given twice adds nothing extra.
    for (const auto& row : GameData::optionNamesMaster)
        if (Has(types, row->type)) text += row->filterName + "\n";
    return text;
}

bool IsCostumeInDeck(int possessionId, int checkDeckId) {
    return std::ranges::any_of(GameData::userDeckList, [=](const auto& deck) {
        const bool checked =
            checkDeckId == kAnyRegularDeck ? deck->deckId != DeckUtil::kSupporterDeckId : deck->deckId == checkDeckId;
        return checked && deck->deck.contains(possessionId);
    });
}

bool IsSupporterCostume(int possessionId) { return IsCostumeInDeck(possessionId, DeckUtil::kSupporterDeckId); }

bool IsIdle(const Costume& costume) {
    // Two searches are needed, because the default one leaves the supporter deck out.
    return !IsCostumeInDeck(costume->possessionId) && !IsSupporterCostume(costume->possessionId);
}

// The null test must stay first, since the lock test and IsIdle both read the costume.
bool IsExpendable(const Costume& costume) { return costume && costume->lockFlag == 0 && IsIdle(costume); }

TeamPlace GetDeckTeamID(int deckId, int possessionId) {
    const auto deck = DeckUtil::GetUserDeck(deckId);
    if (!deck || !deck->deck.contains(possessionId)) return {};
    // The search cannot fail here, because the line above has returned for a costume that is not
    // in the deck.
    const int slot = int(std::ranges::find(deck->deck, possessionId) - deck->deck.begin());
    for (int team = 0; team < Const::DeckTeamCount; ++team)
        if (DeckUtil::DeckRange[team].Contains(slot)) return {Const::DeckTeamID(team), DeckUtil::IsMainSlot(slot)};
    return {};
}

}  // namespace CostumeUtil
