/*
 * Plays lotteries, expands the costume box and collects gifts through requests, checking both the
 * replies and what the player has left. A play also states how many have gone before it, so the
 * order of calls within a test matters: later counts follow from the draws above them. The rate
 * test goes round the requests and draws from the lotteries directly, since it needs thousands of
 * draws.
 */
#include "data/api.h"
#include "data/records/gift.h"
#include "sandbox/server/deeds.h"
#include "sandbox/server/lotteries.h"
#include "tests/sandbox/player_test.h"

namespace sandbox {
namespace {

using enum GachaCostType;

class SandboxShop : public SandboxPlayer {
protected:
    static constexpr int kBoxTicket = 403;

    // The tests pass as count what has gone before: plays for an option with a fixed number, draws
    // for one-by-one options and for boxes, where it starts again at 0 with a new box.
    Ref<R> Draw(int lottery, GachaCostType use, int draws, int count) {
        return Ask(API::PlayLot,
                   Format(R"(,"lot_id":{0},"use":{1},"play_count":{2},"count":{3})", lottery, int(use), draws, count));
    }
};

TEST_F(SandboxShop, APlayThatIsNotOnOfferCostsAndGivesNothing) {
    // Tickets and points are plentiful so that a lack of them is not the reason for a refusal: 101
    // draws at 200 points would cost 20,200 of the 50,000.
    player.AddItem(kBoxTicket, 50);
    player.friendPoints = 50'000;
    ASSERT_FALSE(IsRefused(Draw(1, FreeGem, 1, 0)));
    ASSERT_FALSE(IsRefused(Draw(2, FreeGem, 1, 0)));
    EXPECT_EQ(player.gems, 29);

    const struct {
        const char* why;
        int lottery;
        GachaCostType use;
        int draws, count;
    } cases[] = {{"the first price again", 1, FreeGem, 1, 0},
                 {"no such option", 1, FreeGem, 7, 0},
                 {"no such currency", 1, Gold, 1, 0},
                 {"free gems for a paid option", 1, PaidGem, 10, 0},
                 {"the daily draw again", 2, FreeGem, 1, 1},
                 {"no draws", 2, FriendPoint, 0, 0},
                 {"negative draws", 2, FriendPoint, -3, 0},
                 {"too many draws", 2, FriendPoint, 101, 0},
                 {"more than the box holds", 32, Ticket, 6, 0},
                 {"no ticket", 42, Ticket, 1, 0},
                 {"not open", 70, FreeGem, 3, 0},
                 {"no such lottery", 999, FreeGem, 1, 0}};
    for (const auto& c : cases) EXPECT_TRUE(IsRefused(Draw(c.lottery, c.use, c.draws, c.count))) << c.why;
    EXPECT_EQ(player.gems, 29);
    EXPECT_EQ(player.friendPoints, 50'000);
    EXPECT_EQ(player.costumes.size(), 8);
    // The two accepted plays count as deeds, the refused ones do not.
    EXPECT_EQ(DeedsEver(player, Deed::DrawLottery), 2);

    EXPECT_FALSE(IsRefused(Draw(2, FriendPoint, 100, 0)));
    // Room is looked at before the draw and not for what the draw adds: 50 more take 108 costumes
    // to 158 in 150 places, and it is the next play that is refused.
    EXPECT_FALSE(IsRefused(Draw(2, FriendPoint, 50, 100)));
    EXPECT_TRUE(IsRefused(Draw(2, FriendPoint, 2, 150))) << "the costume box is overfull";
}

TEST_F(SandboxShop, APlayCostsWhatItsButtonShows) {
    player.AddItem(kBoxTicket, 50);
    player.friendPoints = 50'000;
    // These are the server's own lists.
    auto medals = ById(TheLotteries().lotteries, 2)->options, box = ById(TheLotteries().lotteries, 31)->options;
    *medals.AddNew() = {.use = FriendPoint, .draws = 10, .cost = {500, 900}, .maxCount = 2};
    *box.AddNew() = {.use = Ticket, .ticket = kBoxTicket, .draws = 10, .cost = {7, 8}};

    // A price of 0 marks a play that must be refused. The rows build on each other: 500 and 900
    // use up both plays of the fixed option, so the next ten cost 10 * 200 = 2000. The box of 20
    // has given 10 + 3 when the last row asks for ten of the remaining 7.
    const struct {
        const char* why;
        int lottery, draws, count, price;
    } cases[] = {{"the first price of a fixed number", 2, 10, 0, 500},
                 {"two one by one", 2, 2, 0, 400},
                 {"the later price", 2, 10, 1, 900},
                 {"the fixed number is used up", 2, 10, 2, 2000},
                 {"a fixed number from a box", 31, 10, 0, 7},
                 {"one by one from a box", 31, 3, 10, 3},
                 {"more than the box has left", 31, 10, 13, 0}};
    for (const auto& c : cases) {
        const bool isBox = c.lottery == 31;
        // The box may give friend points, too.
        const auto means = [&] { return isBox ? player.ItemCount(kBoxTicket) : player.friendPoints; };
        const int before = means();
        EXPECT_EQ(IsRefused(Draw(c.lottery, isBox ? Ticket : FriendPoint, c.draws, c.count)), c.price == 0) << c.why;
        EXPECT_EQ(before - means(), c.price) << c.why;
    }
    // The added options have to go again, since the lists belong to the server and outlast this
    // test.
    medals.Edit().pop_back();
    box.Edit().pop_back();
}

TEST_F(SandboxShop, DrawsFollowTheRatesThatAreShown) {
    constexpr int kDraws = 20'000;
    const Kp::Json params;
    R reply;
    Database database(folder / "unused");
    // The fixed seed makes the draws repeatable, so the comparison with the rates does not pass
    // one day and fail the next.
    std::mt19937 dice(7);
    Call call{params, {}, reply, database, dice};
    for (const auto& lottery : TheLotteries().lotteries) {
        // Prizes in a box run out, which shifts the chances from draw to draw, so fixed rates
        // cannot be compared with it.
        if (!lottery->boxes.empty()) continue;
        const auto shown = DescribeRates(*lottery);
        std::map<std::string, int> byRarity;
        std::set<int> drawn, listed;
        for (int i = 0; i < kDraws; ++i) {
            // insert points to the element even when it was there already, so repeated costumes
            // are counted as well.
            const int id = *drawn.insert(DrawCostume(*lottery, call)).first;
            ++byRarity[Const::RarityNames.at(ById(Master::Get().costumes, id)->rarity)];
        }
        for (const auto& costume : shown->lotContentsCostumeList) listed.insert(costume->costumeId);
        // Fails on a costume that is drawn but not listed, and on a listed one that did not come
        // up in 20,000 draws.
        EXPECT_EQ(drawn, listed) << lottery->name;

        float total = 0;
        for (const auto& line : shown->rarityText) {
            // A line of the form SR：15% becomes SR%15% and splits into name and number; a line
            // without a rate gives fewer than two words and is skipped.
            const auto words = engine::Split(engine::Replace(line, "：", "%"), "%");
            if (words.size() < 2) continue;
            const float percent = *engine::ParseFloat(words[1]);
            // The standard deviation of a share in 20,000 draws is at most about 0.07 times the
            // root of the percentage, so 0.3 allows four of them: a rate of 4 percent may be off
            // by 0.6.
            EXPECT_NEAR(100.0 * byRarity[words[0]] / kDraws, percent, 0.3 * std::sqrt(percent)) << line;
            total += percent;
        }
        EXPECT_FLOAT_EQ(total, 100) << lottery->name;
    }
}

TEST_F(SandboxShop, ABoxGivesEachPrizeOnceAndThenMovesOnRefillsOrEnds) {
    player.AddItem(kBoxTicket, 100);
    const int gold = player.gold;
    EXPECT_TRUE(IsRefused(Ask(API::ResetBox, R"(,"lot_id":32)"))) << "its featured prize remains";
    const auto first = Draw(32, Ticket, 5, 0)->playLot;
    // An emptied box reports what follows it: 1 for a next box, 3 for the end and 2 for a refill.
    EXPECT_EQ(first->lotBoxInfo->emptyType, 1);
    EXPECT_EQ(first->lotBoxInfo->specialRewards.at(0)->costume->costumeId, 1041);
    EXPECT_THAT(first->getNewCharaIds.Items(), testing::ElementsAre(4));
    EXPECT_EQ(player.gold, gold + 2000);
    EXPECT_EQ(player.ItemCount(300), 2);
    EXPECT_EQ(Draw(32, Ticket, 5, 0)->playLot->lotBoxInfo->emptyType, 3);
    EXPECT_TRUE(IsRefused(Draw(32, Ticket, 1, 5)));
    EXPECT_TRUE(IsRefused(Ask(API::ResetBox, R"(,"lot_id":32)")));

    EXPECT_FALSE(Draw(31, Ticket, 4, 0)->playLot->lotFreeGift);
    EXPECT_TRUE(Draw(31, Ticket, 1, 4)->playLot->lotFreeGift) << "the milestone of five draws";
    // These draws go from 5 to 20 and empty the box, so the counts below start from 0 again.
    EXPECT_TRUE(Draw(31, Ticket, 15, 5)->playLot->lotFreeGift);
    Draw(31, Ticket, 10, 0);
    EXPECT_EQ(Draw(31, Ticket, 10, 0)->playLot->lotBoxInfo->emptyType, 2);
    EXPECT_EQ(Ask(API::LotTop)->lotTop->lotParamDictionary.at("31")->boxPlayCount, 0);
    // 5 + 5 from lottery 32 and 4 + 1 + 15 + 10 + 10 from lottery 31 make 50; the refused play
    // cost no ticket.
    EXPECT_EQ(player.ItemCount(kBoxTicket), 50);
}

TEST_F(SandboxShop, TheBoxIsExpandedOnlyFromItsPresentSizeAndUpToTheLimit) {
    player.gems = 100;
    const auto buy = [&](int count, int ceiling) {
        return !IsRefused(Ask(API::BuyCostumeBox, Format(R"(,"count":{0},"costume_ceiling":{1})", count, ceiling)));
    };
    // The gems would pay for 71 steps, but at five places each they would lead to 505, past the
    // limit of 500. The last pair names a size that the box does not have.
    for (const auto& [count, ceiling] : {std::pair{0, 150}, {-1, 150}, {71, 150}, {1, 145}})
        EXPECT_FALSE(buy(count, ceiling)) << count << " at " << ceiling;
    EXPECT_TRUE(buy(70, 150));
    EXPECT_EQ(player.Capacity(), 500);
    EXPECT_EQ(player.gems, 30);
}

TEST_F(SandboxShop, AGiftIsReceivedOnceInTimeAndOnlyWithRoomForIt) {
    const auto gifts = Ask(API::GiftBox)->giftBox->gifts;
    std::set<int> types;
    for (const auto& gift : gifts) types.insert(gift->type);
    EXPECT_THAT(types, testing::ElementsAre(1, 2, 3, 4, 5, 6));
    const auto idOf = [&](Const::RewardType type) {
        return gifts.Find([=](const auto& gift) { return gift->type == int(type); })->id;
    };
    const auto receive = [&](const std::string& ids) {
        return !IsRefused(Ask(API::GetGift, Format(R"(,"ids":[{0}])", ids)));
    };
    const int gold = idOf(Const::RewardType::Gold), costume = idOf(Const::RewardType::Costume);

    EXPECT_FALSE(receive(Format("{0},{0}", gold)));
    // Makes the capacity equal to the number of costumes owned. With 6 costumes and 150 places
    // this would be -144, which leaves no room.
    player.boughtBoxSlots = player.costumes.size() - player.Capacity();
    // One gift without room refuses the whole request, so the gold named beside it stays in the
    // gift box too.
    EXPECT_FALSE(receive(Format("{0},{1}", gold, costume)));
    EXPECT_EQ(player.gold, 3000);
    EXPECT_TRUE(receive(Format("{0}", gold)));
    EXPECT_FALSE(receive(Format("{0}", gold)));
    EXPECT_EQ(player.gold, 13000);

    const int gem = idOf(Const::RewardType::Gem);
    ById(player.State<SavedGifts>().gifts, gem)->expiresAt = 1;
    EXPECT_FALSE(receive(Format("{0}", gem)));
    // Two are gone from the first list: the gold that was received and the gem that expired.
    EXPECT_EQ(Ask(API::GiftBox)->giftBox->gifts.size(), gifts.size() - 2);
}

}  // namespace
}  // namespace sandbox
