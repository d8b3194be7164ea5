#include "screens/map/map_registries.h"
#include "screens/quest/extreme_select.h"
#include "tests/support/engine_test.h"
#include "ui/widgets/fader.h"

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

TEST_F(MapPartsTest, TheContainersAndTheSoundButtonBindFromALayout) {
    const auto scene = engine::Template::Parse(R"(<Layout><MapContainers>
        <Node name="field"/><Node name="effect"/>
        <MapVolumeButton button="." on="sound_on" off="sound_off"><Add.Image/></MapVolumeButton>
        </MapContainers></Layout>)",
                                               "map")
                           ->Instantiate();
    EXPECT_EQ(MapContainers::Effect(), scene->FindDeep("effect"));
    const auto volume = scene->GetInChildren<VolumeButton>();
    volume->SetIsOn(true);
    EXPECT_EQ(volume->GetComponent<engine::Image>()->sprite, engine::Sprite::Named("sound_on"));
}

TEST_F(MapPartsTest, ARecycledChainIsAsWideAsItsStagesAndShowsNoOthers) {
    const auto view = engine::Template::Parse(R"(<Layout><ScrollRect size="600 200" content="Chain" movement="clamped">
        <Card name="itemPrototype" size="200 100"/>
        <InfiniteScroll name="Chain" anchor="left" size="0 200" direction="Horizontal" itemPrototype="itemPrototype">
          <Add.PanelScrollController StageCount="3"/>
        </InfiniteScroll></ScrollRect></Layout>)",
                                              "chain")
                          ->Instantiate();
    const auto chain = view->GetInChildren<InfiniteScroll>();
    chain->Initialize();
    EXPECT_EQ(chain->GetRect().Size().x, 600);
    EXPECT_EQ(std::ranges::count_if(chain->itemList(), [](const auto& item) { return item->IsActiveSelf(); }), 3);
    EXPECT_EQ(view->Get<ScrollRect>()->movement, engine::ScrollMovement::Elastic);
}

}  // namespace
