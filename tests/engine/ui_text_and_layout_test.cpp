/*
 * Checks how text is measured and broken into lines, where layout groups put their children, and
 * how the web view loads, scrolls and refuses pages. The text tests share one small text box whose
 * content they replace, and the group tests build a screen for each case and compare the rectangle
 * of the child named `last`. The web tests write pages into the fixture's folder, load them and
 * wait with `Settle` before they look, since loading takes an unknown number of frames. Heights
 * and offsets are chosen so that each expected number can be added up from the markup.
 */
#include "engine/platform/files.h"
#include "engine/ui/web_view.h"
#include "tests/engine/ui_test.h"

using namespace engine;
using testing::HasSubstr;

namespace {

class Texts : public UiTest {
protected:
    /// Five full-width characters wide and two lines high.
    Texts() {
        // Five characters of 20 units fill the width of 100, and a line is 25 high.
        Show(R"(<Text name="t" size="100 50" fontSize="20" align="upper-left"/>)");
        text = The<Text>("t");
    }
    /// The text with a bar wherever a line ends.
    std::string Lines() {
        std::string lines;
        const auto characters = ToUtf32(text->PlainText());
        for (int i = 0; i < static_cast<int>(characters.size()); ++i) {
            // A character belongs to a new line when its caret is at another height than the one
            // before it. A line break therefore stays on the line that it ends.
            if (i > 0 && text->CaretRect(i).y != text->CaretRect(i - 1).y) lines += '|';
            AppendCharacter(lines, characters[i]);
        }
        return lines;
    }
    Handle<Text> text;
};

TEST_F(Texts, TagsNestAndUnmatchedOnesAreHarmless) {
    // Known tags vanish from the plain text even when they are unmatched, wrongly nested or hold a
    // bad value, while unknown ones stay as they were typed. A zero-width space behind `<` keeps a
    // tag from being read as one and is itself left out of the plain text.
    const std::pair<const char*, const char*> cases[] = {
        {"<color=#f00>a<b><size=30>b</size></b></color><I>c</I>", "abc"},
        {"</color></b></size>a<color=red>", "a"},
        {"<color=nonsense>a<size=-5><size=1e30>b", "ab"},
        {"<color=red><\u200Bb>a<\u200B/color></color>", "<b>a</color>"},
        {"1<2 <> <x>y> <b", "1<2 <> <x>y> <b"},
    };
    for (const auto& [source, plain] : cases) {
        text->text = source;
        EXPECT_EQ(text->PlainText(), plain);
        EXPECT_GT(text->PreferredWidth(), 0);
    }
    // Closing a size returns to the one around it, so the widths add up to 20 + 40 + 10 + 40 + 20
    // = 130.
    text->text = "あ<size=40>い<size=10>う</size>え</size>お";
    EXPECT_EQ(text->PreferredWidth(), 130);
}

TEST_F(Texts, LinesBreakByTheRulesOfJapaneseAndOfWords) {
    // A full stop, a closing bracket or a small kana must not begin a line and an opening bracket
    // must not end one, so the character that would stand alone goes along to the next line. Words
    // of Latin letters move as a whole if they fit a line and are cut if they don't.
    for (const char* expected : {"あいうえお|かき", "あいうえ|お。か", "あいうえ|「お」", "あいうえ|チャー",
                                 "あい a |knights", "あ\n|い", "WWWWW|WW", "あ\tい\tう|え"}) {
        // The source is the expected text without its bars, which `Lines` has to put back in the
        // same places.
        text->text = Replace(expected, "|", "");
        EXPECT_EQ(Lines(), expected);
    }
}

TEST_F(Texts, OverflowAndMissingGlyphsAreToldAndShrinkingMakesItFit) {
    // Nine characters need two lines and the closing line break opens a third, so the height is 3
    // * 25 = 75 and does not fit into 50.
    text->text = "※→【あ】いうえお\n";
    EXPECT_EQ(text->PreferredHeight(), 75);
    EXPECT_TRUE(text->Overflows());
    EXPECT_FALSE(text->LacksGlyph());
    text->shrinkToFit = true;
    EXPECT_FALSE(text->Overflows());
    // Shrinking has a limit, so this still overflows. The last character is from a private range
    // that the font has no glyph for.
    text->text = std::string(500, 'a') + "\U0010FFFD";
    EXPECT_TRUE(text->Overflows());
    EXPECT_TRUE(text->LacksGlyph());
}

TEST_F(Texts, OnAPlateALetterTooManyTakesNoLineOfItsOwn) {
    text->shrinkToFit = true;
    // In a box of 50 one character too many is squeezed into the line, while two too many make a
    // second line. The box of 75 has height to spare, so the same six characters break there.
    const std::tuple<float, const char*, const char*> cases[] = {{50, "あいうえおか", "あいうえおか"},
                                                                 {50, "あいうえおかき", "あいうえお|かき"},
                                                                 {75, "あいうえおか", "あいうえお|か"}};
    for (const auto& [height, source, lines] : cases) {
        text->GetRect().SetSizeDelta({100, height});
        text->text = source;
        EXPECT_EQ(Lines(), lines);
    }
}

TEST_F(Texts, AMissingFontSaysWhatToInstall) {
    SetFontFolder(folder);
    // `RequireFont` is handed over without being called, since the matcher calls it and catches
    // what it throws.
    EXPECT_THAT(RequireFont, testing::ThrowsMessage<LoadError>(HasSubstr("fonts-noto-cjk")));
}

using Groups = UiTest;

TEST_F(Groups, PlaceTheirChildren) {
    const std::string a = R"(<Node size="40 20"/>)", last = R"(<Node name="last" size="40 20"/>)";
    const auto group = [](std::string type, std::string fields, std::string children) {
        return Format(R"(<{0} anchor="bottom-left" size="200 100" {1}>{2}</{0}>)", type, fields, children);
    };
    // Rectangles count from the group's lower left corner, and the group is 200 by 100. In the
    // first case x is 10 + 40 + 5 = 55 and y is 100 - 4 - 20 = 76, as the inactive node takes
    // neither place nor spacing. In the sixth, eleven characters in a width of 200 take two lines
    // of 25, so `last` lies at 100 - 50 - 20 = 30.
    const std::pair<std::string, Rect> cases[] = {
        {group("RowLayout", R"(spacing="5" padding="10 4")", a + R"(<Node active="false"/>)" + last), {55, 76, 40, 20}},
        {group("RowLayout", R"(align="middle-center")", a + last), {100, 40, 40, 20}},
        {group("RowLayout", R"(expandWidth="true" expandHeight="true")", a + last), {100, 0, 100, 100}},
        {group("RowLayout", "", R"(<LayoutItem flexible="1"/><LayoutItem ignoreLayout="true"/>)" + last),
         {160, 80, 40, 20}},
        {group("ColumnLayout", R"(align="lower-right")", last + a), {160, 20, 40, 20}},
        {group("ColumnLayout", R"(expandWidth="true" controlHeight="true")",
               R"(<Text fontSize="20" text="あいうえおかきくけこさ"/>)" + last),
         {0, 30, 200, 20}},
        {group("GridLayout", R"(cellSize="60 30" spacing="10 5")", a + a + a + a + last), {70, 35, 60, 30}},
        {group("GridLayout", R"(cellSize="60 30" rows="2")", a + a + last), {60, 70, 60, 30}},
        {group("RowLayout", R"(shrinkToFit="true")", a + R"(<Node size="320 20"/>)" + last), {180, 40, 20, 10}},
        {group("GridLayout", R"(cellSize="100 50" shrinkToFit="true" align="lower-left")",
               R"(<Repeat count="14"><Node/></Repeat>)" + last),
         {100, 0, 50, 25}},
        {group("RowLayout", R"(name="last" padding="3" spacing="2")",
               R"(<Add.ContentFitter fitWidth="true" fitHeight="true"/>)" + a + a),
         {0, 0, 88, 26}},
    };
    for (const auto& [xml, expected] : cases) {
        Show(xml);
        const Rect actual = BoundsOf("last");
        EXPECT_THAT((std::array{actual.x, actual.y, actual.width, actual.height}),
                    testing::ElementsAre(expected.x, expected.y, expected.width, expected.height))
            << xml;
        screen->DestroyNow();
    }
}

TEST_F(Groups, AWidgetsDefaultsGiveWayToStretchingAndStyles) {
    // The anchor stretches the width over the whole screen and leaves the label's own height of
    // 32, and the style replaces its alignment.
    Show(R"(<Label name="l" anchor="fill-top" style="right"/>)");
    EXPECT_EQ(BoundsOf("l").Size(), Vec2(1136, 32));
    EXPECT_EQ(The<Text>("l")->align, Alignment::MiddleRight);
}

class Web : public UiTest {
protected:
    Web() {
        Show(R"(<WebView name="web" size="400 200"/>)");
        web = The<WebView>("web");
    }
    /// A link that covers the view.
    static std::string Link(const std::string& to) {
        return R"(<a style="display: block; height: 600px" href=")" + to + R"(">次へ</a>)";
    }
    std::string UrlOf(const std::string& file) { return "file://" + (folder / file).string(); }
    void Settle() {
        // A failed assertion here returns only from `Settle`; the test that called it goes on.
        ASSERT_TRUE(StepUntil([&] { return !web->IsLoading(); }));
    }
    Handle<WebView> web;
};

TEST_F(Web, FollowsLinksScrollsAndGoesBackAndForward) {
    WriteFile(folder / "news/first.html", "<title>題</title>" + Link("../second page.html"));
    WriteFile(folder / "second page.html", R"(<link rel="stylesheet" href="a.css"><h1>お知らせ</h1><p>隠す</p>)");
    // The style sheet imports itself, and loading has to come to an end all the same.
    WriteFile(folder / "a.css", "@import url(a.css); p { display: none }");
    std::vector<std::string> loaded;
    web->onLoaded.Add({screen, [&](std::string url) { loaded.push_back(url); }});
    web->LoadUrl(UrlOf("news/first.html"));
    Settle();
    // The pointer moves up, which pulls the page up and so scrolls down by the same 80 units. The
    // link is 600 high and still lies under the middle for the tap.
    Drag(kMiddle, kMiddle + Vec2(0, 80));
    EXPECT_EQ(web->ScrollOffset(), 80);
    EXPECT_EQ(web->PlainText(), "次へ");
    TapAt(kMiddle);
    Frames(6);
    EXPECT_EQ(web->PlainText(), "お知らせ");
    // The second page is the newest, so this leads nowhere and adds nothing to `loaded`; going
    // back then loads the first page a third entry long.
    web->GoForward();
    web->GoBack();
    Settle();
    EXPECT_TRUE(web->CanGoForward());
    EXPECT_FALSE(web->CanGoBack());
    EXPECT_THAT(loaded,
                testing::ElementsAre(UrlOf("news/first.html"), UrlOf("second%20page.html"), UrlOf("news/first.html")));
}

TEST_F(Web, ScrollsToThePlaceThatTheAddressNamesUntilItIsScrolled) {
    WriteFile(folder / "news.html", R"(<link rel="stylesheet" href="a.css"><div></div><h1 id="助け">ヘルプ</h1>)" +
                                        Link("#end") + R"(<p id="end" style="margin: 0; padding: 9px">終</p>)" +
                                        Link(""));
    WriteFile(folder / "a.css", "body, h1 { margin: 0 } div { height: 300px }");
    const auto page = UrlOf("news.html");
    // The heading's id comes percent-encoded and lies below 300 pixels of `div`. An unknown place,
    // or none, shows the top, even though the page before was scrolled.
    for (const auto& [place, offset] : {std::pair("#%E5%8A%A9%E3%81%91", 300), {"#none", 0}, {"", 0}}) {
        web->LoadUrl(page + place);
        Settle();
        Frames(3);
        EXPECT_EQ(web->ScrollOffset(), offset) << place;
    }
    Drag(kMiddle, kMiddle + Vec2(0, 400));
    EXPECT_EQ(web->ScrollOffset(), 400);
    // The link to `#end` now lies under the pointer. Its target comes after the 300 of the `div`,
    // the heading and the link's own 600, hence more than 900.
    TapAt(kMiddle);
    Frames(6);
    EXPECT_GT(web->ScrollOffset(), 900);
}

TEST_F(Web, AMarkWithoutABoxLeadsToItsPlaceAllTheSame) {
    const std::pair<const char*, int> cases[] = {
        {"<a id=x></a><h2>a</h2>", 300},
        {"<b>\n<!-- --><i><a id=x></a></i></b> <h2>a</h2>", 300},
        {"<a id=x><h2>a</h2></a>", 300},
        {"<p>a</p><a id=x></a> <p>b</p>", 320},
        {"<p>a</p><p>b <span id=x>c</span></p>", 320},
        {"<p>a<br>b<br><span id=x>c</span></p>", 340},
        {"<p>a</p><p>b<a id=x></a></p><p>c</p>", 320},
        {"<p>a</p><p><a id=x></a></p><p>b</p>", 320},
        {"<table><tr><td>a</td></tr><tr id=x><td>b</td></tr></table>", 320},
        {"<hr><a id=x></a>", 600},
    };
    // Every line is 20 high and every rule 300, and one rule stands before the case. A mark at the
    // start of the case is thus at 300, one line down at 320, two lines down at 340, and behind
    // another rule at 600.
    const std::string style =
        "* { margin: 0; padding: 0; font-size: 16px; line-height: 20px; border-spacing: 0 }"
        "hr { height: 300px; border: 0 }";
    for (const auto& [html, offset] : cases) {
        // The two rules at the end give the page enough height to scroll the mark to the top of
        // the view.
        WriteFile(folder / "page.html", Format("<style>{0}</style><hr>{1}<hr><hr>", style, html));
        web->LoadUrl(UrlOf("page.html") + "#x");
        Settle();
        Frames(3);
        EXPECT_NEAR(web->ScrollOffset(), offset, 3) << html;
    }
    // Here nothing follows the mark, so the page can't bring it to the top and stops at its end. A
    // further pull must not move it, which shows that the offset was already held at the limit.
    WriteFile(folder / "page.html", "<p>a</p><p style='height: 900px'>b</p><a id=x></a>");
    web->LoadUrl(UrlOf("page.html") + "#x");
    Settle();
    const float start = web->ScrollOffset();
    EXPECT_GT(start, 700);
    Drag(kMiddle, kMiddle + Vec2(0, 100));
    EXPECT_EQ(web->ScrollOffset(), start) << "the page's end";
}

TEST_F(Web, APageThatWouldHangOrBreakTheParserShowsTheNotice) {
    const auto repeated = [](const std::string& html, int count) { return Join(std::vector(count, html), ""); };
    // The flag says whether the page must be shown. Similar pages stand on both sides: a `colspan`
    // of 2 is fine and a huge one is refused, also with its first digit written as `&#50;`. End
    // tags inside a comment or an attribute close nothing, so those 2000 elements are nested and
    // not side by side.
    const std::pair<std::string, bool> cases[] = {
        {repeated("<div><p>a<br><b>b</b></div>", 1100), true},
        {"<table><tr><td colspan=2 width=2000>a</table>", true},
        {repeated("<div></i>", 20000), false},
        {repeated("<table><tr><td>a", 25), false},
        {repeated("<div style='display: inline-block'>a", 30), false},
        {"<table><tr><td COLSPAN='2000000000'>a</table>", false},
        {"<style>@media ( { }</style><p>a", false},
        {repeated("<li><dd>", 20000), false},
        {"<html style=display:table-row>", true},
        {"<style>p/* {}</style>", false},
        {repeated("<div><!--</div>-->", 2000), false},
        {repeated("<div title='</div>'>", 2000), false},
        {"<table><td colspan=&#50;000000000>", false},
        {"<table>" + repeated("<tr><td colspan=1000>", 1000), false},
        {"<ol start=2000000000 style=list-style-type:upper-roman><li>", false},
        {"<p style='--a:var(--a);color:var(--a)'>a", false},
        {"<style>x " + repeated("b ", 20) + "{color:red}</style>" + repeated("<b>", 100), false},
        {"<style>" + repeated("@media{", 5000) + "</style>", false},
        {"<style>" + repeated("i:after{content:'" + repeated("a ", 1000) + "'}", 30) + "</style>" +
             repeated("<i></i>", 9000),
         false},
        {"<table><svg><desc><![CDATA[a]]><math><td><mo><select></table>", true}};
    // Stays empty until one of the two events comes, and is emptied again for each page. A page
    // that reports nothing therefore matches neither answer.
    std::optional<bool> shown;
    web->onLoaded.Add({screen, [&] { shown = true; }});
    web->onError.Add({screen, [&] { shown = false; }});
    for (const auto& [html, usable] : cases) {
        WriteFile(folder / "page.html", html);
        web->LoadUrl(UrlOf("page.html"));
        Settle();
        EXPECT_EQ(std::exchange(shown, {}), usable) << html.substr(0, 60);
    }
}

TEST_F(Web, APageFromTheNetworkReachesNoFileAndFailuresAreReported) {
    WriteFile(folder / "secret.html", "secret");
    std::string message, error;
    web->onMessage.Add({screen, [&](std::string text) { message = text; }});
    web->onError.Add({screen, [&](std::string text) { error = text; }});
    // The text is given directly, but its base address is on the network, so a link to a file must
    // not be followed. Its address goes to `onMessage` instead, and the page stays as it was.
    web->LoadHtml(Link(UrlOf("secret.html")), "https://example.invalid/");
    TapAt(kMiddle);
    Settle();
    EXPECT_EQ(web->PlainText(), "次へ");
    EXPECT_EQ(message, UrlOf("secret.html"));

    // The connection is expected to fail at once, which must both reach `onError` and put the
    // notice in place of the page.
    web->LoadUrl("http://127.0.0.1:1/");
    Settle();
    EXPECT_NE(error, "");
    EXPECT_THAT(web->PlainText(), HasSubstr("読み込めません"));
}

}  // namespace
