// The gift box with its messages, and the serial codes that fill it.

#include "sandbox/server/gift_box.h"

#include "data/records/gift.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/endpoint.h"
#include "sandbox/server/rewards.h"
#include "sandbox/server/stories.h"

namespace sandbox {
namespace {

using Const::RewardType;

// clang-format off
struct ParcelRow {
    RECORD_FIELDS(
        (GiftNote, note, "note")
        (RefList<RewardRow>, rewards, "rewards")
    )
};

struct MessageRow {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, title, "title")
        (std::string, body, "body")
        (int, days, "days")  // 0 for no end
        (bool, read, "read")  // from the start
    )
};

struct CampaignRow {
    RECORD_FIELDS(
        (int, id, "id")
        (std::string, title, "title")
        (std::string, description, "description")
        (std::string, code, "code")
        (int, days, "days")
        (RefList<RewardRow>, rewards, "rewards")
    )
};

struct GiftRows {
    RECORD_FIELDS(
        (RefList<ParcelRow>, welcome, "welcome")
        (RefList<MessageRow>, messages, "messages")
        (RefList<CampaignRow>, campaigns, "campaigns")
    )
};

// What an account keeps about its gift box. An openedOn of 0 means that the box was never opened;
// MailboxOf sets it once, and the ends of messages and campaigns are counted from it.
struct Mailbox {
    static constexpr const char* kTopic = "mailbox";
    RECORD_FIELDS(
        // The day from which messages and campaigns are dated, so that every account finds them running.
        (std::int64_t, openedOn, "opened_on")
        (List<int>, readMessages, "read_messages")
        (List<int>, usedCampaigns, "used_campaigns")
    )
};
// clang-format on

constexpr int kHistoryDays = 30;
// The refusal text in GetGift spells out the same 20.
constexpr std::size_t kMostAtOnce = 20;

const DataFile<GiftRows> Rows{"gifts"};

// Gives the mailbox and opens it on first use. Later calls return at once because openedOn is no
// longer 0, so the welcome gifts arrive once per account. Code that depends on the opening day or
// on the welcome gifts has to come through here first.
Mailbox& MailboxOf(Player& player) {
    auto& mailbox = player.State<Mailbox>();
    if (mailbox.openedOn != 0) return mailbox;
    // Midnight instead of the current second, so that runs of whole days end at the end of a day.
    mailbox.openedOn = player.Midnight();
    for (const auto& parcel : Rows().welcome)
        for (const auto& reward : parcel->rewards) Give(player, *reward, parcel->note);
    return mailbox;
}

/// The last second of something that runs for so many days.
std::int64_t EndOf(Player& player, int days) { return MailboxOf(player).openedOn + days * kDaySeconds - 1; }

Ref<R::PresentModelCostume> DescribePresentOutfit(int outfitId) {
    const auto outfit = DescribeOutfit(outfitId);
    return MakeRef<R::PresentModelCostume>(R::PresentModelCostume{outfit->costumeIcon, outfit->name, outfit->charaId});
}

// Fills the one part of the present that suits the reward: a costume, an outfit, or an id with an
// icon. The last branch takes whatever is left, with ItemIdOf finding the item that stands for the
// reward.
Ref<R::Present> DescribePresent(const RewardRow& reward) {
    const auto present = MakeRef<R::Present>();
    if (reward.type == RewardType::Costume)
        present->costume = DescribeCostume(reward.id);
    else if (reward.type == RewardType::Model)
        present->modelCostume = DescribePresentOutfit(reward.id);
    else if (reward.type == kRoomItemReward)
        *present = {reward.id, DescribeRoomItem(reward.id)->icon};
    else
        *present = {ItemIdOf(reward), DescribeItem(ItemIdOf(reward), 1)->icon};
    return present;
}

/// A `Gift` or a `GiftHistory`, which differ in their id and their date.
template <class Entry>
Entry& AddEntry(RefList<Entry>& list, const SavedGift& gift) {
    const RewardRow& reward = gift.reward;
    // Sets just the fields that both kinds share, and returns the new entry so that the caller can
    // add the id or the date.
    return *list.AddNew() = {.title = gift.title,
                             .name = NameOf(reward),
                             .body = gift.body,
                             .type = int(reward.type == kRoomItemReward ? RewardType::Item : reward.type),
                             .quantity = reward.count,
                             .present = DescribePresent(reward)};
}

void GetGiftBox(Call& call) {
    Player& player = call.player;
    // Must come before the gifts are read: on a first visit this call puts the welcome gifts among
    // them.
    const Mailbox& mailbox = MailboxOf(player);
    auto& saved = player.State<SavedGifts>().gifts;
    // Those that have expired are kept, for the clock may only be ahead.
    saved.RemoveIf([&](const auto& gift) {
        // A receivedAt of 0 marks a gift not yet received, which this never removes. Received ones
        // leave the history after 30 days.
        return gift->receivedAt != 0 && player.now > gift->receivedAt + kHistoryDays * kDaySeconds;
    });

    const auto box = call.reply.giftBox = MakeRef<R::GiftBox>();
    // A copy, so that reordering it leaves the saved order alone.
    auto newestFirst = KnownGifts(player).Items();
    std::ranges::reverse(newestFirst);
    // Reversing first and sorting stably settles ties in favour of the gift added later. Gifts A,
    // B and C, of which A and B were received together and C still waits, come out as B, A, C.
    std::ranges::stable_sort(newestFirst, std::greater(), [](const auto& gift) { return gift->receivedAt; });
    for (const auto& gift : newestFirst) {
        if (gift->receivedAt != 0) {
            AddEntry(box->history, *gift).receiptDate = ShownDate(gift->receivedAt);
            continue;
        }
        // Not received but past its end: left out of the reply, though still saved.
        if (!gift->IsWaiting(player.now)) continue;
        R::Gift& waiting = AddEntry(box->gifts, *gift);
        waiting.id = gift->id;
        if (gift->expiresAt != 0) waiting.endDate = ShownDate(gift->expiresAt);
    }

    for (const auto& row : Rows().messages) {
        // For a message of 0 days this is the second before the mailbox opened, so it means
        // nothing unless days is above 0; both uses below check that. Three days end one second
        // before the fourth midnight.
        const std::int64_t end = EndOf(player, row->days);
        if (row->days > 0 && player.now > end) continue;
        *box->messages.AddNew() = {row->id, row->title, row->body, row->read || mailbox.readMessages.contains(row->id),
                                   row->days > 0 ? ShownDate(end) : ""};
    }
}
const Endpoint giftBox{"/giftbox", GetGiftBox};

// Hands over one gift and writes down what the client has to show for it. Whether a costume or an
// outfit is new has to be found out before Give, since afterwards the player owns it either way.
void Receive(Player& player, const RewardRow& reward, R::GetGiftResult& result) {
    const bool isCostume = reward.type == RewardType::Costume;
    // The box needs room for all copies of the reward, not just for one.
    Require(!isCostume || player.BoxRoom() >= reward.count, "戦衣枠に空きがないため、戦衣を受け取れません。");
    const bool isNewCostume = isCostume && player.CopiesOf(reward.id).empty();
    const bool isNewOutfit = reward.type == RewardType::Model && !player.outfits.contains(reward.id);
    const Given given = Give(player, reward);

    // The client writes the member's name right behind the gift's.
    const int charaId = isCostume                          ? given.costumes.front()->charaId
                        : reward.type == RewardType::Model ? DescribeOutfit(reward.id)->charaId
                                                           : 0;
    *result.getGifts.AddNew() = {.name = charaId > 0 ? "【" + NameOf(reward) + "】" : NameOf(reward),
                                 .charaId = charaId,
                                 .quantity = reward.count};
    result.getNewCharaIds.Append(given.newMembers);
    if (isNewOutfit) result.modelCostumes.push_back(DescribePresentOutfit(reward.id));
    // Further copies of a known costume get no presentation and no story. Of several new copies
    // the first stands for all.
    if (!isNewCostume) return;
    result.costumes.push_back(given.costumes.front());
    if (HasCostumeStory(reward.id)) result.newCostumeScenario.push_back(given.costumes.front()->charaId);
}

// Receives the chosen gifts in the order sent. One bad id refuses the whole request: the player is
// saved after the handler has returned, so gifts taken earlier in the loop stay unreceived.
void GetGift(Call& call) {
    Player& player = call.player;
    const auto& ids = call.params["ids"].AsArray();
    Require(!ids.empty() && ids.size() <= kMostAtOnce, "一度に受け取れるのは20件までです。");
    call.reply.getGiftResult = MakeRef<R::GetGiftResult>();
    for (const auto& id : ids) {
        // Looked up anew for each id, after the gifts before it have been marked as received.
        const auto gift = ById(WaitingGifts(player), id.AsInt());
        Require(gift, "受け取り済みか、受取期限を過ぎたプレゼントです。");
        Receive(player, gift->reward, *call.reply.getGiftResult);
        gift->receivedAt = player.now;
        CountDeed(player, Deed::ReceiveGift);
    }
}
const Endpoint getGift{"/getGift", GetGift};

void ReadMessage(Call& call) {
    const int id = call.Int("id");
    Require(ById(Rows().messages, id), "そのメッセージはありません。");
    auto& read = MailboxOf(call.player).readMessages;
    // Reading a message twice must not make the saved list grow.
    if (!read.contains(id)) read.push_back(id);
}
const Endpoint readMessage{"/readMessage", ReadMessage};

void GetSerialCodes(Call& call) {
    // A campaign of 0 days is not endless as a message is: its end lies before the opening day, so
    // it is not listed.
    for (const auto& row : Rows().campaigns)
        if (const std::int64_t end = EndOf(call.player, row->days); call.player.now <= end)
            *call.reply.serialcodes.AddNew() = {row->id, row->title, row->description, ShownDate(end)};
}
const Endpoint getSerialCodes{"/getSerialCodes", GetSerialCodes};

// Tests the code first, then the period, then earlier use; a used campaign that has ended
// therefore answers OutOfPeriod. An unknown campaign and a wrong code give the same verdict.
// Letter case does not matter.
SerialcodeVerdict Redeem(Player& player, const Ref<CampaignRow>& campaign, const std::string& code) {
    if (!campaign || !engine::EqualsIgnoreCase(code, campaign->code)) return SerialcodeVerdict::Wrong;
    if (player.now > EndOf(player, campaign->days)) return SerialcodeVerdict::OutOfPeriod;
    auto& used = MailboxOf(player).usedCampaigns;
    if (used.contains(campaign->id)) return SerialcodeVerdict::Used;
    // Use is recorded per campaign id, so changing the code in the data file does not let an
    // account redeem it again.
    used.push_back(campaign->id);
    for (const auto& reward : campaign->rewards)
        Give(player, *reward, GiftNote{campaign->title, "シリアルコードの入力特典です。"});
    return SerialcodeVerdict::Accepted;
}

void SendSerialCode(Call& call) {
    // A wrong code is no refusal: the request succeeds, and the verdict travels in this field,
    // Accepted included.
    call.reply.invalid = int(Redeem(call.player, ById(Rows().campaigns, call.Int("id")), call.Text("serial_code")));
}
const Endpoint sendSerialCode{"/sendSerialCode", SendSerialCode};

}  // namespace

// Reads the state directly instead of through MailboxOf, so that asking does not open the box.
std::int64_t FirstDayAtHome(Player& player) { return player.State<Mailbox>().openedOn; }

int CountGifts(Player& player) {
    // Called for its effect: without it a new account would count its gifts before the welcome
    // gifts are there.
    MailboxOf(player);
    return WaitingGifts(player).size();
}

}  // namespace sandbox
