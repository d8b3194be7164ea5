/*
 * Checks how XML layouts become nodes and components: binding of fields and handlers, cloning,
 * includes with parameters and slots, error reports, rectangles and reparenting. Two small
 * components, Switch and Board, exist only to be bound; Board appends each handler call to a
 * string, so one comparison covers order, arguments and receiver. Layouts are built from text, and
 * the results are read without running a frame.
 */
#include "tests/support/engine_test.h"

using namespace engine;
using testing::HasSubstr;

namespace {

class Switch : public Component {
public:
    Event<float> onFlip;
    void Bind(Fields& f) override { f("onFlip", onFlip); }
};
ENGINE_COMPONENT_AS(Switch, "TestSwitch");

class Board : public Component {
public:
    ENGINE_MEMBER_ENUM(Side, UpperLeft, LowerRight = 5)
    struct Row {
        Handle<Node> lamp;
        Color tint;
        void Bind(Fields& f) {
            f("lamp", lamp);
            f("tint", tint);
        }
    };

    Handle<Switch> main;
    Handle<Node> spare;
    std::vector<Handle<Switch>> switches;
    std::vector<Row> rows;
    Side side = Side::UpperLeft;
    std::string calls;

    // A field bound with plain f must find its node, or the build fails with "is not bound";
    // Optional ones may stay empty. Handler makes a method callable by name from layout text and
    // from SendMessage.
    void Bind(Fields& f) override {
        f("main", main);
        f.Optional("spare", spare);
        f.Optional("switches", switches);
        f.Optional("rows", rows);
        f("side", side);
        f.Handler("Number", this, &Board::Number);
        f.Handler("Chosen", this, &Board::Chosen);
    }
    void Number(float value) { calls += ToString(value) + " "; }
    // A handler may also be a routine. This one never waits, so its text is in `calls` as soon as
    // the event returns.
    Routine Chosen(Handle<Switch> chosen) {
        calls += chosen->GetNode().Path() + " ";
        co_return;
    }
};
ENGINE_COMPONENT_AS(Board, "TestBoard");

// Fields are matched to nodes by name: "main" fills the handle, and "switches0" and "switches1"
// fill the vector in index order. A row may name a node that is declared further down. In onFlip,
// a bare name takes the event's value, "." passes the switch itself, and $(...) is worked out
// while building.
constexpr const char* kBoard = R"xml(
    <TestBoard name="board" side="lower-right">
      <rows lamp="switches1" tint="#f00"/>
      <rows lamp="main/light"/>
      <TestSwitch name="main" onFlip="Number; Chosen(.)"><Node name="light"/></TestSwitch>
      <Repeat count="2"><TestSwitch name="switches$i" onFlip="Number($((i + 1) * 2.5))"/></Repeat>
    </TestBoard>)xml";

using Layouts = EngineTest;

TEST_F(Layouts, BindFieldsAndHandlersByName) {
    auto board = Build(kBoard)->Get<Board>();
    EXPECT_EQ(board->side, Board::Side::LowerRight);
    EXPECT_FALSE(board->spare);
    EXPECT_EQ(board->rows.at(0).tint, (Color{1, 0, 0, 1}));
    EXPECT_EQ(board->rows.at(1).lamp->Path(), "board/main/light");

    board->main->onFlip(7);
    board->switches.at(1)->onFlip(0);
    EXPECT_TRUE(board->GetNode().SendMessage("Number", 3));
    // The 7 is the event's own value. The second switch ignores its 0 and passes the fixed (1 + 1)
    // * 2.5 = 5.
    EXPECT_EQ(board->calls, "7 board/main 5 3 ");

    board->calls.clear();
    const Callback<Handle<Switch>> choose{board.Get(), &Board::Chosen};
    choose(board->main);
    EXPECT_EQ(board->calls, "board/main ");
}

TEST_F(Layouts, ACloneRefersToItsOwnNodesAndKeepsOutsideOnes) {
    auto original = Build(kBoard)->Get<Board>();
    original->spare = Node::Create("outside");
    // The copy is placed below its own original, so a handle still pointing at the original would
    // show in the paths, which lack "copy".
    auto copy = original->GetNode().Clone(original->GetNode())->Get<Board>();
    copy->GetNode().SetName("copy");

    copy->main->onFlip(1);
    EXPECT_EQ(copy->calls, "1 board/copy/main ");
    EXPECT_EQ(original->calls, "");
    EXPECT_EQ(copy->rows.at(0).lamp->Path(), "board/copy/switches1");
    EXPECT_EQ(copy->spare, original->spare);
}

TEST_F(Layouts, IncludesTakeParametersAndChildren) {
    // Layout names match file names regardless of case. The declared parameter `tag` fills $tag,
    // while name and size, which are not declared, override attributes of the included root. The
    // guest goes into the Slot, and the If with value 0 leaves out its node.
    auto pack = MakePack({{"row.xml", R"(<Layout tag="none"><Node size="10"><Node name="$tag"><Slot/></Node>
                                         <If value="0"><Node/></If></Node></Layout>)"},
                          {"Page.xml", R"(<Layout><Include layout="ROW" name="r" tag="t" size="30 40">
                                          <Node name="guest"/><At node="t" layer="3"/></Include></Layout>)"}});
    const auto page = pack->Load<Template>("page");
    // The exchange gives up the test's own reference, so the count shows whether the built nodes
    // hold on to the pack as well.
    const std::weak_ptr<AssetSource> watched = std::exchange(pack, nullptr).Shared();
    auto root = page->Instantiate();
    EXPECT_EQ(root->GetRect().Size(), Vec2(30, 40));
    EXPECT_EQ(root->ChildCount(), 1);
    EXPECT_EQ(root->Find("t/guest")->Layer(), 3);
    EXPECT_EQ(watched.use_count(), 1) << "only the template holds its pack";
}

TEST_F(Layouts, MistakesNameFileAndLineAndLeaveNothingBehind) {
    const std::pair<const char*, const char*> cases[] = {
        {"<Nonsense/>", "unknown component or widget Nonsense"},
        {"<TestBoard/>", "main of TestBoard is not bound"},
        {"<TestBoard main='nobody'/>", "does not fit the field main"},
        {"<TestBoard name='main'/>", "is not bound"},
        {"<TestSwitch colour='red'/>", "has no field colour"},
        {"<TestSwitch onFlip='Missing'/>", "nothing has the handler Missing"},
        {"<Node pos='1 2 3'/>", "is no value for pos"},
        {"<Node name='$nothing'/>", "unknown name $nothing"},
        {"<Node name='$(1 +'/>", "unknown name"},
        {"<Node style='nothing'/>", "unknown style"},
        {"<Include layout='nothing'/>", "there is no layout"},
        {"<Repeat count='2000000000'/>", "too large"},
        {"<Node></Wrong>", "mismatch"}};
    for (const auto& [xml, message] : cases) {
        const auto build = [&] { Build(Format("<Node>\n{0}</Node>", xml)); };
        EXPECT_THAT(build,
                    testing::ThrowsMessage<LoadError>(testing::AllOf(HasSubstr("test.xml:2:"), HasSubstr(message))));
        EXPECT_TRUE(Scene::Roots().empty()) << xml;
    }
    // Unlike Build, Load reports the error and returns an empty handle, so the expectation has to
    // be set beforehand.
    ExpectError("nests too deeply");
    EXPECT_FALSE(MakePack({{"self.xml", "<Layout><Include layout='self'/></Layout>"}})->Load<Template>("self"));
}

TEST_F(Layouts, SlotsCannotStackUpBeyondTheNestingLimit) {
    const auto nested = [](int levels, std::string_view open, std::string inside, std::string_view close) {
        while (levels-- > 0) inside = std::string(open).append(inside).append(close);
        return "<Layout>" + inside + "</Layout>";
    };
    // Each file nests only 40 levels, but every include goes into the slot of the one around it,
    // which adds up to 40 * 40 = 1600 levels.
    const auto pack = MakePack({{"deep.xml", nested(40, "<Node>", "<Slot/>", "</Node>")},
                                {"deeper.xml", nested(40, "<Include layout='deep'>", "", "</Include>")}});
    ExpectError("nests too deeply");
    EXPECT_FALSE(pack->Load<Template>("deeper"));
}

TEST_F(Layouts, RectanglesFollowTheirParents) {
    auto root = Build(R"(<Node size="400 200" pivot="0 0">
                           <Node name="bar" anchor="fill-top" size="0 30" inset="10 0 20 0">
                             <Node name="corner" anchor="bottom-right" pos="-5 5" size="10"/></Node></Node>)");
    auto corner = root->FindDeep("corner");
    // Corner 3 is the bottom right. The bar spans x from 10 to 400 - 20 = 380 and y from 170 to
    // 200; an offset of (-5, 5) from its bottom right gives (375, 175).
    EXPECT_EQ(corner->GetRect().WorldCorners()[3], Vec3(375, 175, 0));
    root->GetRect().SetSize({500, 300});
    EXPECT_EQ(root->Find("bar")->GetRect().Size(), Vec2(470, 30));
    EXPECT_EQ(corner->GetRect().WorldCorners()[3], Vec3(475, 275, 0));
    corner->SetPosition({470, 280, 0});
    // The bar's bottom right is now at (480, 270), so the world position turns into an offset of
    // (-10, 10).
    EXPECT_EQ(corner->GetRect().AnchoredPosition(), Vec2(-10, 10));
}

TEST_F(Layouts, ReparentingKeepsLocalOrWorldValues) {
    auto parent = Build(R"(<Node name="p" position="1 0 0" rotation="0 90 0" scale="2"><Node name="first"/></Node>)");
    auto node = Build(R"(<Node name="n" position="0 0 1"/>)");
    node->SetParent(parent, Keep::World);
    EXPECT_LT(glm::distance(node->Position(), Vec3(0, 0, 1)), 1e-5f);
    EXPECT_EQ(node->LocalScale(), Vec3(0.5f));
    node->SetLocalPosition({0, 0, 1});
    // The parent doubles (0, 0, 1), turns it onto the x axis and adds its own (1, 0, 0).
    EXPECT_LT(glm::distance(node->Position(), Vec3(3, 0, 0)), 1e-5f);
    node->SetAsFirstSibling();
    EXPECT_EQ(parent->Find("first")->SiblingIndex(), 1);
    EXPECT_EQ(Scene::Find("/p/n"), node);
    EXPECT_FALSE(Scene::Find("/n"));
    // A node cannot move below its own child, as that would close a loop.
    EXPECT_THROW(parent->SetParent(node), UsageError);
}

}  // namespace
