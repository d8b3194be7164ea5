#include "screens/quest/map_registries.h"
#include "tests/support/engine_test.h"
#include "ui/fader.h"

namespace {

using namespace Orsol::Map;
using MapPartsTest = EngineTest;

TEST_F(MapPartsTest, TheFaderHidesAfterOpeningUnlessItsCallbackClosesItAgain) {
    const auto cover =
        engine::Template::Parse(R"(<Layout><Fader image="." duration="0.5"><Add.Image/></Fader></Layout>)", "fader")
            ->Instantiate();
    const auto fader = cover->Get<Fader>();
    const auto& alpha = cover->Get<engine::Image>()->color.a;

    fader->Open();
    EXPECT_EQ(alpha, 1);
    Frames(8);
    EXPECT_NEAR(alpha, 0.5, 0.1);
    Frames(10);
    EXPECT_FALSE(cover->IsActiveSelf());

    int closed = 0;
    fader->Open({fader, [&] { fader->Close({fader, [&] { ++closed; }}); }});
    Frames(40);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(alpha, 1);
    EXPECT_TRUE(cover->IsActiveSelf());
}

TEST_F(MapPartsTest, ARegistryServesItsPicturesWhileItsSceneLasts) {
    const auto scene = engine::Template::Parse(R"(<Layout>
        <MapResources openMapCell="card_on" closeMapCell="card" openMapRootH="plus, minus" openMapRootV="plus"
                      closeMapRootH="plus" closeMapRootV="plus" openAchievement="gem, star"
                      closeAchievement="gem, star_empty" dropItemIcons="coin"/></Layout>)",
                                               "map")
                           ->Instantiate();
    constexpr auto kFirst = OrsolResponse::MapMove::Result::Achievement::Type::First;
    EXPECT_EQ(MapResources::GetAchievement(kFirst, true), engine::Sprite::Named("star"));
    EXPECT_EQ(MapResources::GetAchievement(kFirst, false), engine::Sprite::Named("star_empty"));
    EXPECT_EQ(MapResources::OpenMapRootH(2), engine::Sprite::Named("minus"));
    scene->DestroyNow();
    EXPECT_THROW(MapResources::OpenMapCell(), engine::UsageError);
}

}  // namespace
