/*
 * Works out what a battle result leads to: the help to show after an unlock, the lists to request
 * again and the scene to go to. The help tables are built on first use and shared from then on.
 * The functions for navigation return nothing but leave their decision in static state, namely the
 * arguments of the loading scene and of the quest and raid screens, so they have to run before the
 * scene changes. PrepareNextScene chooses the target, selects the quest of a redirect and hands
 * the stack of scenes to PreparePush.
 */
#include "ui/battle/result_rules.h"

#include "data/api.h"
#include "data/records/quest.h"
#include "data/screen_arguments.h"
#include "engine/engine.h"

namespace orsol::battle::result {
namespace {

using BattleResult = OrsolResponse::BattleResult;

// The number in nextTarget replaces {0} in the teaser. The last row of a table has 0 and an empty
// teaser, as nothing follows it.
struct HelpRow {
    int key, nextTarget;
    const char* teaser;
};

// For the kind "rank", the row with key 2 and target 4 yields the image "lock_rank_2_1" and a
// teaser in which every {0} reads 4.
std::map<int, HelpDialogDetail> HelpTable(std::string_view kind, std::initializer_list<HelpRow> rows) {
    std::map<int, HelpDialogDetail> table;
    for (const auto& row : rows)
        table[row.key] = {{Format("lock_{0}_{1}_1", kind, row.key)}, Format(row.teaser, row.nextTarget)};
    return table;
}

}  // namespace

// clang-format off
const std::map<int, HelpDialogDetail>& RankHelps() {
    // The target of each row is the key of the next one: 2 leads to 4, 4 to 6, and so on up to 30.
    // A new rank in between therefore also changes the row before it. Ranks such as 3 or 5 have no
    // entry, so a lookup has to allow for finding nothing.
    static const auto helps = HelpTable("rank", {
        {2, 4, "次は「<color=red>ユーザーランク{0}</color>」で\n新しい遊び「ヴェルナリウム」が遊べるように！\n\n"
               "「<color=red>ランク{0}</color>」を目指してがんばりましょう！"},
        {4, 6, "次は「<color=red>ユーザーランク{0}</color>」で\n新たな戦力が！\n\n"
               "「<color=red>ランク{0}</color>」になれば戦力アップ間違いなし！！"},
        {6, 7, "次は「<color=red>ユーザーランク{0}</color>」で\nまたまた新しい戦力が！？\n\n"
               "「<color=red>ランク{0}</color>」達成でチーム増強！"},
        {7, 8, "次は「<color=red>ユーザーランク{0}</color>」で\n全自動なアレがついに解禁！\n\n"
               "「<color=red>ランク{0}</color>」を目指せ！"},
        {8, 10, "次は「<color=red>ユーザーランク{0}</color>」で\nヴェルナリウムで自分だけの作品を！\n\n"
                "「<color=red>ランク{0}</color>」になって毎日投稿を！！"},
        {10, 12, "次は「<color=red>ユーザーランク{0}</color>」で\nチームのアシストが全解放！？\n\n"
                 "「<color=red>ランク{0}</color>」達成で最強チームに！"},
        {12, 20, "次は「<color=red>ユーザーランク{0}</color>」で\n模擬戦へ！\n\n"
                 "「<color=red>ランク{0}</color>」到達で出会ってないメンバーに会いに行こう！！"},
        {20, 30, "次は「<color=red>ユーザーランク{0}</color>」を目指そう！\n\nトモダチ申請はかかさずに！"},
        {30, 0, ""},
    });
    return helps;
}

const std::map<int, HelpDialogDetail>& ClearHelps() {
    // Chained like the ranks: 2 leads to 3, and 3 to 5, which is the last.
    static const auto helps = HelpTable("main", {
        {2, 3, "次は「<color=red>メインミッション{0}章クリア</color>」で\nスペシャルミッションへ行けるようになるぞ\n"
               "強力な戦衣や着替え衣裳をゲット！"},
        {3, 5, "次は「<color=red>メインミッション{0}章クリア</color>」で\nSSRの戦衣が取れる特異点ゲートが開くぞ\n"
               "特別な戦衣でチームを強化！"},
        {5, 0, ""},
    });
    return helps;
}
// clang-format on

std::vector<NetworkConst::API> ChangedLists(const BattleResult& result) {
    using Type = BattleResult::Reward::Type;
    // Rewards can sit in four places: two single records and two lists. A type counts as gained if
    // it turns up in one of them.
    const auto gained = [&](Type type) {
        // A record may be null, so it is tested before its type is read.
        const auto matches = [type](const auto& reward) { return reward && reward->type == type; };
        return matches(result.firstStageClear) || matches(result.firstQuestClear) ||
               std::ranges::any_of(result.rewards, matches) || std::ranges::any_of(result.rankUpRewards, matches);
    };
    // An exchange turns parts into a costume, so it changes the costume list even when no reward
    // is itself a costume.
    const bool exchanged = !result.exchangedParts.empty();
    std::vector<NetworkConst::API> lists;
    if (!result.getNewCharacters.empty()) lists.push_back(NetworkConst::API::GetCharaList);
    if (gained(Type::Costume) || exchanged || !result.getNewCostumes.empty())
        lists.push_back(NetworkConst::API::GetCostumeList);
    // Whatever was gained, the way in may have cost keys.
    lists.push_back(NetworkConst::API::GetItemList);
    return lists;
}

// The stack runs from the bottom up, with home first, and `next` goes on top. The three fields
// belong together: the scenes count as a stack to push onto only along with isPushScene.
void PreparePush(std::vector<Kp::SceneID> stack, Kp::SceneID next) {
    auto& loading = GameData::changeSceneLoadingArgment;
    loading.stackScenes = std::move(stack);
    loading.nextSceneId = next;
    loading.isPushScene = true;
}

void SelectRedirectedQuest(const BattleResult::Redirect& redirect) {
    // Type and character are set before the quest is looked at, because a redirect may lead to a
    // category without naming a quest. In that case the function returns early and leaves the
    // selected quest and stage as they were.
    QuestArgments::questType = redirect.questType;
    QuestArgments::questCharaId = redirect.characterId;
    OrsolResponse::Quest quest;
    if (redirect.quest)
        quest = {.questId = redirect.quest->questId,
                 .bonusText = redirect.quest->bonusText,
                 .questName = redirect.quest->questName};
    else if (redirect.questType == Const::QuestType::Corridor)
        quest.questId = Const::CorridorQuestId;  // its only one, which need not be named
    else
        return;
    auto& selected = QuestArgments::selectQuestData;
    // A battle that was resumed may belong to another quest than the one that was looked at last.
    if (!selected || selected->questId != quest.questId) QuestArgments::selectStageData = nullptr;
    // This has to follow the comparison above, which still needs the old selection. With the same
    // id the quest is replaced too, but the chosen stage is kept.
    selected = MakeRef<OrsolResponse::Quest>(std::move(quest));
}

void PrepareNextScene(const Ref<BattleResult::Redirect>& redirect, bool toUnidentifiedRaid) {
    using enum Kp::SceneID;
    // The raid takes precedence: a redirect given along with it is not looked at.
    if (toUnidentifiedRaid) {
        RaidSelectArgments::selectedType = Orsol::RaidSelectType::Unidentified;
        return PreparePush({HOME}, RAIDSELECT);
    }
    if (!redirect) {
        GameData::changeSceneLoadingArgment.nextSceneId = HOME;
        GameData::changeSceneLoadingArgment.isPushScene = false;
        return;
    }

    SelectRedirectedQuest(*redirect);
    const bool isCorridor = redirect->questType == Const::QuestType::Corridor;
    // Extream is tested first because it leads to QUESTENDSELECT with or without a quest.
    // Otherwise a missing quest means a short stack of home alone, while a named quest puts the
    // selection screens that lead to it underneath.
    if (redirect->questType == Const::QuestType::Extream)
        PreparePush({HOME, QUESTSELECT}, QUESTENDSELECT);
    else if (!redirect->quest)
        PreparePush({HOME}, isCorridor ? QUESTSTAGESELECT : QUESTMISSIONSELECT);
    else if (isCorridor)
        PreparePush({HOME, QUESTSELECT}, QUESTSTAGESELECT);
    else
        PreparePush({HOME, QUESTSELECT, QUESTMISSIONSELECT}, QUESTSTAGESELECT);
}

}  // namespace orsol::battle::result
