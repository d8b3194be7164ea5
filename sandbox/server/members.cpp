// The members' presents, the favourite, and what each of them wears.

#include "sandbox/server/members.h"

#include "data/records/lottery.h"
#include "sandbox/server/affection.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/rewards.h"

namespace sandbox {
namespace {

using CampaignType = Const::MemberPresentCampaignType;

// clang-format off

struct CampaignRow {
    RECORD_FIELDS(
        (std::string, title, "title")
        (std::string, script, "script")  // {0} is the member
        (List<int>, members, "members")  // of the weekly one
        (RefList<RewardRow>, rewards, "rewards")  // gold, gems, items and costumes
    )
};

struct CampaignRows {
    RECORD_FIELDS(
        (CampaignRow, weekly, "weekly")
        (CampaignRow, birthday, "birthday")
    )
};

// Only the latest round is kept for each campaign and member. A new round makes the entry stale by
// itself, so nothing has to be reset when a week or a year turns.
struct ReceivedPresents {
    static constexpr const char* kTopic = "presents";
    RECORD_FIELDS(
        (TextMap<std::int64_t>, rounds, "rounds")  // by campaign and member: the last in which she gave hers
    )
};

// clang-format on

const DataFile<CampaignRows> Rows{"presents"};

/// A campaign as it runs today. Its id is its type.
struct Campaign {
    CampaignType type;
    // A reference to the loaded row, so a `Campaign` must not outlive the data that `Rows` hands
    // out.
    const CampaignRow& row;
    List<int> members;
    // Names one occurrence: a count of weeks for the weekly campaign, a yyyyMMdd for the birthday.
    // The two scales never meet, as the key in `LastRound` holds the type.
    std::int64_t round;

    // Gives access to the player's stored entry itself: `Waiting` compares it, and
    // `ReceivePresent` writes to it.
    std::int64_t& LastRound(Player& player, int charaId) const {
        return player.State<ReceivedPresents>().rounds[Format("{0}-{1}", int(type), charaId)];
    }
    List<int> Waiting(Player& player) const {
        // Leaves out members who have not joined, even if the campaign names them.
        return members.Where([&](int id) { return ById(player.members, id) && LastRound(player, id) != round; });
    }
};

/// As the number yyyyMMdd, today at the latest.
int LastBirthday(const Player& player, int charaId) {
    constexpr int kYear = 10'000;
    // Goes through `DateText` so that the day changes at midnight in Japan, as in the dates of the
    // replies.
    const auto today = *engine::DateTime::Parse(DateText(player.now));
    const int day = Master::Get().Member(charaId).BirthdayNumber();
    // On 8 April 2024 a birthday of 408 gives 20240408, while 1225 is still to come and gives
    // 20231225. The result is only compared as a number, so a 29 February would need no special
    // care in other years.
    return (day <= today.month * 100 + today.day ? today.year : today.year - 1) * kYear + day;
}

/// The last birthday is celebrated until the next, so that the sample always has one.
std::vector<Campaign> Campaigns(const Player& player) {
    // The round goes up by one every seven days: day 13 gives 1 and day 14 gives 2.
    std::vector<Campaign> campaigns{{CampaignType::Normal, Rows().weekly, Rows().weekly.members, player.Day() / 7}};
    // `std::ranges::max` must not be given an empty range.
    if (player.members.empty()) return campaigns;
    const auto birthday = [&](const auto& member) { return LastBirthday(player, member->id); };
    // Only members who have joined compete. Of several with the same birthday, the first in the
    // player's list is taken.
    const auto latest = std::ranges::max(player.members, {}, birthday);
    campaigns.push_back({CampaignType::Birthday, Rows().birthday, {latest->id}, birthday(latest)});
    return campaigns;
}

// A campaign with nobody waiting is left out. The id sent here is the type, by which
// `ReceivePresent` finds the campaign again.
void ListCampaigns(Call& call) {
    for (const auto& campaign : Campaigns(call.player))
        if (const auto waiting = campaign.Waiting(call.player); !waiting.empty())
            *call.reply.memberPresentCampaign.AddNew() = {int(campaign.type), int(campaign.type), campaign.row.title,
                                                          waiting, waiting.size()};
}
const Endpoint getMemberList{"/getMemberList", ListCampaigns};

void ReceivePresent(Call& call) {
    using enum Const::RewardType;
    Player& player = call.player;
    const int charaId = call.Int("chara_id");
    // Worked out anew from the present time, so a request from a list shown earlier counts only if
    // the present is still waiting now.
    const auto campaigns = Campaigns(player);
    const auto campaign = std::ranges::find(campaigns, CampaignType(call.Int("id")), &Campaign::type);
    // The test for the end must come first, since an unknown id finds no campaign to ask.
    Require(campaign != campaigns.end() && campaign->Waiting(player).contains(charaId),
            "受け取れるプレゼントはありません。");
    // From here on `Waiting` no longer includes her, so a repeated request is refused and not paid
    // again.
    campaign->LastRound(player, charaId) = campaign->round;

    const auto gift = MakeRef<R::ReceivedGift>();
    for (const auto& reward : campaign->row.rewards) {
        // `Give` does the paying for every kind of reward; the lines below only list for the reply
        // what was given.
        gift->costumes.Append(Give(player, *reward).costumes);
        if (reward->type == Gem) gift->gem.push_back(reward->count);
        if (reward->type == Gold) gift->gold.push_back(reward->count);
        if (reward->type == Item) gift->items.push_back(DescribeGiftItem(reward->id, reward->count));
    }
    call.reply.getMemberPresentResut =
        MakeRef<R::GetMemberPresentResult>(R::GetMemberPresentResult{Format(campaign->row.script, charaId), gift});
}
const Endpoint getMemberPresent{"/getMemberPresent", ReceivePresent};

void SetFavorite(Call& call) { call.player.partner = JoinedMember(call.player, call.Int("chara_id")).id; }
const Endpoint setFavoriteMember{"/setFavoriteMember", SetFavorite};

void ChangeOutfit(Call& call) {
    // As the script "Member/Details/change_costume" knows them.
    constexpr int kAsAlways = 1, kDressedUp = 2;
    OwnedMember& member = JoinedMember(call.player, call.Int("chara_id"));
    const auto outfits = call.player.OutfitsOf(member.id);
    member.outfit = call.Int("costume_id");
    Require(outfits.contains(member.outfit), "そのコスチュームは持っていません。");
    CountDeed(call.player, Deed::ChangeOutfit);
    // The first of her outfits counts as the everyday one. The list cannot be empty here, as it
    // has just been found to contain the chosen outfit.
    call.reply.changeCostumeResult = MakeRef<R::ChangeCostumeResult>(
        R::ChangeCostumeResult{member.outfit == outfits.front() ? kAsAlways : kDressedUp});
}
const Endpoint setModelCostume{"/setModelCostume", ChangeOutfit};

void SetAccessory(Call& call) {
    JoinedMember(call.player, call.Int("chara_id")).wearsAccessory = call.Int("equipped_accessory_flag") != 0;
}
const Endpoint setAccessory{"/setAccessory", SetAccessory};

}  // namespace

// Asks the same question as `ListCampaigns`, so the two agree on whether anything waits.
bool HasPresents(Player& player) {
    return std::ranges::any_of(Campaigns(player),
                               [&](const Campaign& campaign) { return !campaign.Waiting(player).empty(); });
}

}  // namespace sandbox
