/*
 * Draws screens into pictures and checks single pixels of them, so that masks, blending, fills,
 * tints, canvas order and web pages are judged by what can be seen. A test builds its nodes from
 * XML, takes a picture with `Shoot` and then asks `ExpectPixel` about points counted from the
 * middle of the screen. `Shoot` fills the one `shot` that `ExpectPixel` reads, so after a change
 * to the nodes a new picture must be taken first. The last test draws every built-in sprite and a
 * gallery of widgets.
 */
#include "engine/platform/files.h"
#include "engine/render/camera.h"
#include "engine/render/graphics.h"
#include "engine/ui/web_view.h"
#include "tests/engine/ui_test.h"

using namespace engine;

namespace {

class UiDrawing : public UiTest {
protected:
    // The sizes are multiples of the screen's own, so at scale 1 a unit is one pixel and at scale
    // 2 it is two.
    void Shoot(int scale = 1) { shot = Graphics::Screenshot(1136 * scale, 639 * scale, 1); }
    /// `offset` counts from the middle of the screen.
    void ExpectPixel(Vec2 offset, glm::ivec3 expected) {
        const Vec2 point = (kMiddle + offset) * (shot.width / kScreenSize.x);
        // Screen coordinates count upwards and the picture's rows downwards, hence the turned y.
        // The tolerance of 3 in each channel leaves room for rounding in blending.
        const auto* pixel = shot.At(ToInt(point.x), shot.height - 1 - ToInt(point.y));
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(pixel[i], expected[i], 3) << "at " << offset.x << ", " << offset.y;
    }
    Picture shot;
};

constexpr glm::ivec3 kBlack{0}, kWhite{255}, kRed{255, 0, 0}, kBlue{0, 0, 255};

TEST_F(UiDrawing, MasksNestAndFollowChanges) {
    // The outer mask spans -100 to 100 and the inner one 0 to 200, so only 0 to 100 stays visible,
    // with the height of 50 to either side from the outer one. Once the inner mask is off, the
    // part left of the middle shows as well.
    Show(R"(<Mask size="200 100"><Mask name="inner" pos="100 0" size="200 400">
        <Image size="900 900" color="#f00"/></Mask></Mask><Image pos="300 0" color="#00f"/>)");
    for (const int scale : {1, 2}) {
        Shoot(scale);
        for (const Vec2& inside : {Vec2(2, 0), Vec2(98, 48)}) ExpectPixel(inside, kRed);
        for (const Vec2& outside : {Vec2(-2, 0), Vec2(102, 0), Vec2(50, 52)}) ExpectPixel(outside, kBlack);
        ExpectPixel({300, 0}, kBlue);
    }
    The<Mask>("inner")->SetEnabled(false);
    Shoot(2);
    ExpectPixel({-50, 0}, kRed);
}

TEST_F(UiDrawing, AlphaGroupsAndAdditiveBlend) {
    Show(R"(<Image anchor="fill" color="#00f"/><Image color="#ff000080"/>
        <CanvasGroup pos="200 0" alpha="0.5"><CanvasGroup alpha="0.5"><Image color="#f00"/></CanvasGroup></CanvasGroup>
        <Image pos="-200 0" color="#f00" additive="true"/>)");
    Shoot();
    // Half a unit inside the edges is the centre of the outermost pixel.
    for (const Vec2& corner : {Vec2(-567.5f, -319), Vec2(567.5f, 319)}) ExpectPixel(corner, kBlue);
    // An alpha of 0x80 is 128 of 255, which leaves 127 of the blue. The nested groups multiply,
    // 0.5 * 0.5 = 0.25, so a quarter of red gives 64 and leaves 191. The additive image keeps all
    // of the blue under it.
    ExpectPixel({0, 0}, {128, 0, 127});
    ExpectPixel({200, 0}, {64, 0, 191});
    ExpectPixel({-200, 0}, {255, 0, 255});
}

TEST_F(UiDrawing, FillsSlicesAndPictures) {
    Show(R"(<Image fill="radial" fillAmount="0.3"/><Image pos="200 0" fill="right-to-left" fillAmount="0.25"/>
        <Image pos="0 200" size="600 100" sprite="frame"/><RawImage name="raw" pos="-200 0"/>)");
    Picture picture(1, 2);
    picture.pixels = {255, 0, 0, 255, 0, 0, 255, 255};
    The<RawImage>("raw")->texture = MakeRef<Texture>(picture);
    Shoot();
    // The radial fill runs clockwise from the top through 0.3 * 360 = 108 degrees, so (45, -5) is
    // lit and (20, -40) is not. The quarter filled from the right covers 225 to 250. The stretched
    // frame ends at 300 and keeps its thin border, so 298.5 is lit and 295 already empty.
    for (const Vec2& lit : {Vec2(30, 30), Vec2(45, -5), Vec2(230, 0), Vec2(298.5f, 200)}) ExpectPixel(lit, kWhite);
    for (const Vec2& dark : {Vec2(-30, 30), Vec2(20, -40), Vec2(220, 0), Vec2(295, 200)}) ExpectPixel(dark, kBlack);
    // The picture's first row is its upper one.
    ExpectPixel({-200, 45}, kRed);
    ExpectPixel({-200, -45}, kBlue);
}

TEST_F(UiDrawing, TextTakesItsTagsColourAndAControlShowsItsState) {
    Show(R"(<Text size="300 120" fontSize="100" color="#f00" text="■&lt;color=#00f&gt;■"/>
        <Button name="b" pos="0 200" pressedTint="#f00" disabledTint="#00f"><Image/></Button>)");
    MoveTo(BoundsOf("b").Center());
    Hold(true);
    Shoot();
    ExpectPixel({-50, 0}, kRed);
    ExpectPixel({50, 0}, kBlue);
    ExpectPixel({0, 200}, kRed);
    // The pointer still holds the button down, so this also shows that the disabled tint wins over
    // the pressed one.
    The<Button>("b")->interactable = false;
    Shoot();
    ExpectPixel({0, 200}, kBlue);
}

TEST_F(UiDrawing, OverlaysLieOverCameraAndWorldCanvasesBySortOrder) {
    // The camera shows 3.195 world units above its middle on 319.5 screen units, so one world unit
    // is 100. The world canvas at x = 2 therefore draws its image from 150 to 250. Sort order
    // ranks overlays among themselves; the camera canvas stays below them despite its 9.
    Build(R"(<Node><Canvas sortOrder="2"><Image size="20 20" color="#f00"/></Canvas>
        <Canvas sortOrder="1"><Image size="60 60" color="#00f"/></Canvas>
        <Camera name="eye" orthographic="true" orthographicSize="3.195"/>
        <Canvas mode="camera" camera="eye" sortOrder="9"><Mask size="200 200"><Image size="900 900"/></Mask></Canvas>
        <Canvas mode="world" position="2 0 5" scale="0.01"><Image color="#f00"/></Canvas></Node>)");
    Shoot();
    ExpectPixel({0, 0}, kRed);
    ExpectPixel({20, 0}, kBlue);
    ExpectPixel({97, 0}, kWhite);
    ExpectPixel({103, 0}, kBlack);
    ExpectPixel({245, 45}, kRed);
    EXPECT_TRUE(Pointer::IsOverUi(kMiddle + Vec2(245, 45)));
    EXPECT_FALSE(Pointer::IsOverUi(kMiddle + Vec2(255, 45)));
}

TEST_F(UiDrawing, AWebPageShowsItsPicturesInsideItsRectangle) {
    Picture picture(1, 1);
    picture.pixels = {255, 0, 0, 255};
    WriteFile(folder / "red.png", EncodePng(picture));
    // The picture is far taller than the view, so it must end with the view's lower edge at -100,
    // while the page's white shows beside it.
    WriteFile(folder / "a.html", R"(<body style="margin: 0"><img src="red.png" width="100" height="900">)");
    Show(R"(<WebView name="web" size="200 200"/>)");
    The<WebView>("web")->LoadUrl("file://" + (folder / "a.html").string());
    Frames(6);
    Shoot();
    ExpectPixel({-50, -95}, kRed);
    ExpectPixel({-50, -105}, kBlack);
    ExpectPixel({50, 0}, kWhite);
}

TEST_F(UiDrawing, AWebPageThatPilesUpItsPaintShowsTheNotice) {
    const auto pile = [](const char* style) {
        // The doubled braces come out of `Format` as single ones. All 200 elements lie on the same
        // spot, so the painted area grows with each one although the page stays small: 200 * 1000
        // * 600 is 120 million pixels. Nine thousand ordinary words, which hardly overlap, must
        // still be shown.
        return Format("<style>i {{position: absolute; top: 0; left: 0; {0}}}</style>", style) +
               Join(std::vector<std::string>(200, "<i>字</i>"), "");
    };
    const std::pair<std::string, bool> cases[] = {
        {"<body style='font-size: 12px; line-height: 1'>" + Join(std::vector<std::string>(9000, "word"), " "), true},
        {pile("font-size: 300px"), false},
        {pile("width: 1000px; height: 600px; background: red"), false}};
    Show(R"(<WebView name="web" anchor="fill"/>)");
    for (const auto& [html, usable] : cases) {
        The<WebView>("web")->LoadHtml(html);
        Frames();
        Shoot();
        EXPECT_EQ(!Contains(The<WebView>("web")->PlainText(), "読み込めません"), usable) << html.substr(0, 80);
    }
}

TEST_F(UiDrawing, EverySpriteAndWidgetDrawsAndEveryTextFits) {
    for (const auto& file : BuiltIn().Files())
        if (file.starts_with("sprites/")) {
            // Cuts off the 8 characters of `sprites/` and the 4 of the ending: `sprites/frame.svg`
            // has 17, and 17 - 12 = 5 leaves `frame`.
            const auto sprite = Sprite::Named(file.substr(8, file.size() - 12));
            EXPECT_THAT(RasterizeSvg(sprite->Svg(), file, 0.5f).pixels, testing::Contains(testing::Gt(0))) << file;
        }
    screen = Template::Parse(ReadFile("tests/engine/ui_gallery.xml").value(), "ui_gallery.xml")->Instantiate();
    The<WebView>("web")->LoadHtml(
        "<h2>お知らせ</h2><ul><li><b>新章</b>を公開。<li><a href='x'>詳しく</a></ul><hr><p>以上</p>");
    Frames(2);
    for (const auto& text : screen->GetAllInChildren<Text>())
        EXPECT_FALSE(text->Overflows() || text->LacksGlyph()) << text->text;
    Shoot();
    // Guards the batching: a change that splits the gallery into more draws fails here even if the
    // picture looks the same.
    EXPECT_LE(Graphics::DrawCalls(), 20);
    // Writes the gallery to a file for looking at, and only when the variable names one; the text
    // typed first shows the field in use.
    if (const char* file = std::getenv("UI_GALLERY_SHOT")) {
        Tap("field");
        Input::PostText("とても長い名前を入力する");
        Frames();
        WriteFile(file, EncodePng(Graphics::Screenshot()));
    }
}

}  // namespace
