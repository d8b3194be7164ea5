/*
 * Plays buttons, toggles, sliders, dropdowns, text fields, scroll lists and tweens as a user would
 * and checks what they report. A test builds a screen from XML, adds callbacks that count or
 * collect, sends input and steps frames before it looks at the result. The typing fixture can also
 * push SDL events, which covers the way from the window to a field. The order of events counts:
 * reports are compared as whole lists, and some tests post several events before a single frame to
 * see that they are handled in turn.
 */
#include <SDL.h>

#include "engine/platform/window.h"
#include "engine/render/camera.h"
#include "tests/engine/ui_test.h"

using namespace engine;
using testing::ElementsAre;

namespace {

using Controls = UiTest;

// Notes each pointer event as a word in one string, so that a single comparison checks which
// events came and in what order. It sits on the parent of the image that is hit, so it hears only
// what bubbles up.
class Recorder : public Component, public PointerHandler, public HoverHandler, public DragHandler {
public:
    std::string heard;
    void OnPointerEnter(const PointerEvent&) override { heard += "enter "; }
    void OnPointerExit(const PointerEvent&) override { heard += "exit "; }
    void OnPointerDown(const PointerEvent&) override { heard += "down "; }
    void OnPointerUp(const PointerEvent&) override { heard += "up "; }
    void OnPointerClick(const PointerEvent&) override { heard += "click "; }
    void OnBeginDrag(const PointerEvent&) override { heard += "begin "; }
    void OnEndDrag(const PointerEvent&) override { heard += "end "; }
};

TEST_F(Controls, EventsBubbleInOrderAndADragNeedsItsThreshold) {
    Show(R"(<Node name="parent"><Image/></Node>)");
    const auto recorder = screen->Find("parent")->Add<Recorder>();
    // The whole way is 8 units, which stays under the threshold, so press and release still make a
    // click.
    Drag(kMiddle, kMiddle + Vec2(8, 0));
    EXPECT_EQ(std::exchange(recorder->heard, ""), "enter down up click ");
    // The first of the four steps is 40 units, past the threshold, and still on the image; that is
    // why `begin` comes before `exit`. No second `enter` comes because the pointer has not left
    // since the first drag, and a press that became a drag ends without a click.
    Drag(kMiddle, kMiddle + Vec2(160, 0));
    EXPECT_EQ(recorder->heard, "down begin exit up end ");
}

TEST_F(Controls, AButtonIsClickedOnlyWhenItCanBeReached) {
    const std::string button = R"(<PrimaryButton name="b" label="OK"/>)";
    // The number is how many clicks one tap in the middle must give. A later sibling lies on top
    // and catches the tap unless it lets raycasts through, and a canvas with a higher sort order
    // lies on top even when it comes first. The masked button does stand in the middle, at 200 -
    // 200 = 0, but its mask is 200 units to the right.
    const std::pair<std::string, int> cases[] = {
        {button, 1},
        {button + "<Dimmer/>", 0},
        {button + "<TouchArea/>", 0},
        {button + R"(<Dimmer raycastTarget="false"/>)", 1},
        {button + R"(<CanvasGroup anchor="fill" blocksRaycasts="false"><Dimmer/></CanvasGroup>)", 1},
        {R"(<Canvas anchor="fill" sortOrder="1"><Dimmer/></Canvas>)" + button, 0},
        {R"(<PrimaryButton name="b" interactable="false"/>)", 0},
        {R"(<CanvasGroup interactable="false">)" + button + "</CanvasGroup>", 0},
        {R"(<Mask pos="200 0"><PrimaryButton name="b" pos="-200 0"/></Mask>)", 0},
        {R"(<Node scale="0">)" + button + "</Node>", 0},
    };
    for (const auto& [xml, expected] : cases) {
        Show(xml);
        int clicks = 0;
        The<Button>("b")->onClick.Add({screen, [&] { ++clicks; }});
        TapAt(kMiddle);
        EXPECT_EQ(clicks, expected) << xml;
        // Takes the screen away with its case, so that nothing of it can cover the next one or
        // answer to the name `b`.
        screen->DestroyNow();
    }
}

TEST_F(Controls, ADoubleClickDoesNotReachWhatTakesTheButtonsPlace) {
    // Both buttons stand in the same place with `ask` on top. The first tap hides `ask`, so the
    // second lands on `spend` and must be dropped as the second half of a double click. The two
    // taps after that both count, as `spend` takes quick clicks one by one until
    // `doubleClickIsOne` is set; from then on two taps add only one, 2 + 1 = 3.
    Show(R"(<PrimaryButton name="spend"/><PrimaryButton name="ask"/>)");
    int spent = 0;
    The<Button>("spend")->onClick.Add({screen, [&] { ++spent; }});
    The<Button>("ask")->onClick.Add({screen, [&] { The<Button>("ask")->GetNode().SetActive(false); }});
    TapAt(kMiddle);
    // Also when what the first click brought holds the next frame up.
    StepFrame(0.5f);
    TapAt(kMiddle);
    EXPECT_EQ(spent, 0);
    TapAt(kMiddle);
    TapAt(kMiddle);
    EXPECT_EQ(spent, 2);
    // Nor what the button itself has come to mean.
    The<Button>("spend")->doubleClickIsOne = true;
    TapAt(kMiddle);
    TapAt(kMiddle);
    EXPECT_EQ(spent, 3);
}

// If both taps counted, the box would be off again at the end.
TEST_F(Controls, ADoubleClickTicksABoxOnce) {
    Show(R"(<CheckBox name="tick"/>)");
    TapAt(kMiddle);
    TapAt(kMiddle);
    EXPECT_TRUE(The<Toggle>("tick")->IsOn());
}

TEST_F(Controls, AButtonOnACameraCanvasLiesWhereItsLayoutSaysAndMayDestroyItself) {
    // The camera is moved and turned so that a canvas that ignored either would put the button
    // elsewhere. The upper edge at 106 is the position of 50 plus the button's height of 56.
    screen = Build(R"(<Node><Camera name="eye" position="3 4 5" rotation="20 70 0"/>
        <Canvas mode="camera" camera="eye"><PrimaryButton name="b" anchor="bottom-left" pos="100 50"/></Canvas></Node>)");
    Frames();
    EXPECT_NEAR(BoundsOf("b").x, 100, 0.1);
    EXPECT_NEAR(BoundsOf("b").Max().y, 106, 0.1);
    // The click's own callback destroys the button along with its screen, so nothing may touch
    // either after the callback returns. The handle then tests as false.
    The<Button>("b")->onClick.Add({screen, [&] { screen->DestroyNow(); }});
    Tap("b");
    EXPECT_FALSE(screen);
}

TEST_F(Controls, InAGroupTheToggleGoingOffReportsFirstAndOneStaysOn) {
    Show(R"(<Tabs><Tab name="a" isOn="true"/><Tab name="b"/></Tabs>)");
    std::vector<std::string> reports;
    for (const std::string name : {"a", "b"})
        The<Toggle>(name)->onValueChanged.Add({screen, [&, name](bool on) { reports.push_back(name + ToString(on)); }});
    // The first tap reports `aFalse` before `bTrue`. The second changes nothing, as the group
    // keeps one toggle on, and so reports nothing; the same goes for the second `SetOn(true)`
    // below.
    Tap("b");
    Tap("b");
    EXPECT_FALSE(The<Toggle>("a")->checkMark->IsActiveSelf());
    The<Toggle>("a")->SetOn(true);
    The<Toggle>("a")->SetOn(true);
    EXPECT_THAT(reports, ElementsAre("aFalse", "bTrue", "bFalse", "aTrue"));
}

TEST_F(Controls, ASliderFollowsThePointerAndReportsOnlyChanges) {
    Show(R"(<SliderBar name="s" size="432 36" maxValue="4" wholeNumbers="true"/>)");
    std::vector<float> reports;
    The<Slider>("s")->onValueChanged.Add({screen, [&](float value) { reports.push_back(value); }});
    // The knob's centre can travel 200 units to either side, so a step of the value is 100 units
    // wide. The press in the middle gives 2, the moves to +100 and +200 give 3 and 4, and those to
    // +300 and +400 stay at 4 without a report. `SetValue(9)` is held at 4 and silent, too, while
    // the new range pulls the value down to 1 and reports it.
    Drag(kMiddle, kMiddle + Vec2(400, 80));
    The<Slider>("s")->SetValue(9);
    The<Slider>("s")->SetRange(0, 1);
    EXPECT_THAT(reports, ElementsAre(2, 3, 4, 1));
    EXPECT_FLOAT_EQ(BoundsOf("Knob").Center().x, kMiddle.x + 200);
}

TEST_F(Controls, ADropdownOpensOverMasksAndStaysOnTheScreen) {
    // The mask is only 48 units high and sits at the bottom edge, so the open list has to leave
    // the mask and find room on the screen; otherwise the tap on its third option would miss.
    Show(R"(<Mask anchor="bottom" size="240 48"><Select name="d" options="a, b, c"/></Mask>)");
    const auto dropdown = The<Dropdown>("d");
    Tap("d");
    // A tap beside the list closes it and chooses nothing.
    TapAt({5, 600});
    EXPECT_FALSE(dropdown->IsOpen());
    Tap("d");
    TapAt(ScreenBounds(screen->FindDeep("Content")->Child(2)).Center());
    EXPECT_EQ(dropdown->Value(), 2);
    EXPECT_EQ(dropdown->captionText->text, "c");
    EXPECT_FALSE(dropdown->IsOpen());
}

TEST_F(Controls, AnInputFieldEditsCharactersWithinItsLimit) {
    Show(R"(<TextField name="f" characterLimit="5" text="あい" hint="名前"/>)");
    const auto field = The<InputField>("f");
    std::vector<std::string> changes, ends;
    field->onValueChanged.Add({screen, [&](std::string text) { changes.push_back(text); }});
    field->onEndEdit.Add({screen, [&](std::string text) { ends.push_back(text); }});
    // No field has the focus yet, so this `x` must not turn up in any of the changes.
    Input::PostText("x");
    Tap("f");
    // A composition is shown in the text but is not part of the value: it reports no change, and
    // the empty one below takes it back.
    Input::PostComposition("う");
    Frames();
    EXPECT_EQ(field->textComponent->PlainText(), "あいう");
    Input::PostComposition("");
    // Two characters are there and the limit is 5, so only `<b>` fits and the rest is cut off. The
    // `z` then finds the field full and reports nothing. The tag is kept as plain characters.
    Input::PostText("<b>漢字");
    Input::PostText("z");
    // From `あい<b>` the caret goes left of `>`, Backspace removes `b`, Backspace at the start does
    // nothing, Delete removes `あ`, and Cut takes `い<>` and leaves the field empty. The first Paste
    // below puts it back and the second is cut at five characters, `い<>い<`.
    for (const Key key : {Key::Left, Key::Backspace, Key::Home, Key::Backspace, Key::Delete, Key::SelectAll, Key::Cut})
        Input::PostKey(key);
    Frames();
    EXPECT_TRUE(field->placeholder->IsVisible());
    for (const Key key : {Key::Paste, Key::Paste}) Input::PostKey(key);
    Frames();
    // The first stands for a picture, too.
    for (const char* clipboard : {"", "\n"}) {
        Window::SetClipboard(clipboard);
        for (const Key key : {Key::SelectAll, Key::Paste}) Input::PostKey(key);
        Frames();
    }
    Input::PostKey(Key::Enter);
    Frames();
    EXPECT_THAT(changes, ElementsAre("あい<b>", "あい<>", "い<>", "", "い<>", "い<>い<"));
    EXPECT_THAT(ends, ElementsAre("い<>い<"));
}

TEST_F(Controls, AMaskedFieldFiltersAndGivesNothingAway) {
    Show(R"(<TextField name="f" masked="true" characters="alphanumeric"/>)");
    const auto field = The<InputField>("f");
    Window::SetClipboard("before");
    Tap("f");
    // The hyphen, the kana and the line break are filtered out, which leaves `a01`, shown as three
    // asterisks. Copy then has to leave the clipboard as it was, because the selection is hidden
    // text.
    Input::PostText("a-0あ1\n");
    Input::PostKey(Key::SelectAll);
    Input::PostKey(Key::Copy);
    TapAt({5, 5});
    EXPECT_EQ(field->GetText(), "a01");
    EXPECT_EQ(field->textComponent->text, "***");
    EXPECT_EQ(Window::Clipboard(), "before");
    EXPECT_FALSE(field->IsFocused());
}

/// Typing as the window hears of it.
class Typing : public UiTest {
protected:
    // The window must be open before events can be polled from it. The constructor ends with `a`
    // in focus, and tests that start by composing or typing rely on that.
    Typing() {
        Window::EnsureOpen();
        Show(
            R"(<TextField name="a" hint="x"/><TextField name="b" pos="0 -80"/><PrimaryButton name="ok" pos="0 -160"/>)");
        Tap("a");
    }

    // Goes the whole way: into SDL's queue, out of it through the window's polling, and through a
    // frame in which the controls see the result.
    static void Send(SDL_Event event) {
        SDL_PushEvent(&event);
        Window::PollEvents();
        Frames();
    }
    static void Compose(const char* text) {
        SDL_Event event{.type = SDL_TEXTEDITING};
        SDL_strlcpy(event.edit.text, text, sizeof event.edit.text);
        Send(event);
    }
    static void Enter(const char* text) {
        SDL_Event event{.type = SDL_TEXTINPUT};
        SDL_strlcpy(event.text.text, text, sizeof event.text.text);
        Send(event);
    }
    static void Press(SDL_Keycode key) {
        SDL_Event event{.type = SDL_KEYDOWN};
        event.key.keysym.sym = key;
        Send(event);
    }
    static void LoseFocus() {
        SDL_Event event{.type = SDL_WINDOWEVENT};
        event.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
        Send(event);
    }
    std::string Shown(std::string_view field) { return The<InputField>(field)->textComponent->PlainText(); }
};

TEST_F(Typing, AFieldThatIsLeftKeepsWhatItShows) {
    const std::string left = "changed to さくら, left, ";
    // Each way of leaving must turn the composition into text, report the change and then the end
    // of editing, in that order. When only the window loses its focus, the field keeps its own and
    // no end is reported. The click on OK proves the order: the button is disabled until the
    // change is reported, so it could not be clicked if the report came later.
    const std::tuple<const char*, std::function<void()>, std::string> ways[] = {
        {"a click on a button", [&] { Tap("ok"); }, left + "OK with さくら, "},
        {"a click into another field", [&] { Tap("b"); }, left},
        {"a click into the field itself", [&] { Tap("a"); }, left},
        {"a click into another window", [] { LoseFocus(); }, "changed to さくら, "},
        {"a form that closes", [&] { screen->FindDeep("a")->SetActive(false); }, left},
        {"a field that is switched off", [&] { The<InputField>("a")->interactable = false; }, left},
    };
    for (const auto& [way, leave, expected] : ways) {
        SCOPED_TRACE(way);
        Show(R"(<TextField name="a"/><TextField name="b" pos="0 -80"/>
                <PrimaryButton name="ok" pos="0 -160" interactable="false"/>)");
        const auto field = The<InputField>("a");
        const auto ok = The<Button>("ok");
        field->SetText("はな");
        std::string heard;
        field->onValueChanged.Add({screen, [&](std::string text) {
                                       heard += "changed to " + text + ", ";
                                       ok->interactable = true;
                                   }});
        field->onEndEdit.Add({screen, [&] { heard += "left, "; }});
        ok->onClick.Add({screen, [&] { heard += "OK with " + field->GetText() + ", "; }});

        Tap("a");
        // This is handled in the frame that `Compose` steps, ahead of the composition, which
        // therefore replaces `はな` instead of following it.
        Input::PostKey(Key::SelectAll);
        Compose("さくら");
        EXPECT_EQ(Shown("a"), "さくら");
        leave();
        Frames();
        // Stands for the input method handing over its text late. The field has already taken it,
        // so it must neither be doubled in `a` nor land in `b`.
        Enter("さくら");
        EXPECT_EQ(field->GetText(), "さくら");
        EXPECT_EQ(Shown("b"), "");
        EXPECT_EQ(heard, expected);
        screen->DestroyNow();
    }
}

TEST_F(Typing, OnlyTheInputMethodsOwnCopyIsDropped) {
    // Ten characters of three bytes make 30, which with the closing zero still fits the 32 bytes
    // of an SDL text event. A longer text would be cut by `SDL_strlcpy`.
    const std::string longest = "さくらさくらさくらさ";
    // Each case starts with `さくら` left behind in `a` and the focus in `b`, where one late copy may
    // be dropped. A new composition or a key pressed in the field ends the wait, so the same
    // characters then count as typed; text that is not part of the copy, such as the space, is
    // kept at once.
    const std::tuple<const char*, std::function<void()>, std::string> cases[] = {
        {"no copy comes, and the same is composed", [] { Compose("さ"), Compose("さくら"), Enter("さくら"); },
         "さくら"},
        {"the copy comes first", [] { Enter("さくら"), Compose("さくら"), Enter("さくら"); }, "さくら"},
        {"no copy comes, and a key types the same", [] { Press(SDLK_s), Enter("さ"); }, "さ"},
        {"a space of the input method's", [] { Enter("　"); }, "　"},
    };
    for (const auto& [what, type, expected] : cases) {
        The<InputField>("b")->SetText("");
        Tap("a");
        Compose("さくら");
        Tap("b");
        type();
        EXPECT_EQ(The<InputField>("b")->GetText(), expected) << what;
    }

    // It may also wait until text is next asked for, whatever happens until then, and comes in pieces.
    The<InputField>("b")->SetText("");
    Tap("a");
    Compose(longest.c_str());
    Tap("ok");
    // No field is in focus here, so neither the window's loss of focus nor this key ends the wait.
    // The copy then comes as six characters and four, which together are the ten of `longest`, and
    // both pieces are dropped.
    LoseFocus();
    Press(SDLK_ESCAPE);
    Tap("b");
    Enter("さくらさくら");
    Enter("さくらさ");
    EXPECT_EQ(Shown("b"), "");
}

TEST_F(Typing, WhatCameJustBeforeAClickStaysInItsField) {
    // The text is posted after the press on `b` but within the same click, once as a composition
    // and once as finished text. Both ways it replaces the open `さく` in `a`, giving `はなさくら`, and
    // `b` gets nothing.
    for (const auto post : {Input::PostComposition, Input::PostText}) {
        The<InputField>("a")->SetText("");
        Tap("a");
        Input::PostText("はな");
        Input::PostComposition("さく");
        Input::PostPointerMove(BoundsOf("b").Center());
        Input::PostButton(MouseButton::Left, true);
        post("さくら");
        Input::PostButton(MouseButton::Left, false);
        Frames(3);
        EXPECT_EQ(Shown("a"), "はなさくら");
        EXPECT_EQ(Shown("b"), "");
    }
}

TEST_F(Typing, AClickSelectsOnlyANumber) {
    const auto field = The<InputField>("a");
    // The caret's rectangle is in the text's own coordinates, so the corner of the text is taken
    // off and its corner on the screen added. This holds as long as nothing scales the field.
    const auto at = [&](int caret) {
        const Rect text = field->textComponent->GetRect().LocalRect(), mark = field->textComponent->CaretRect(caret);
        return ScreenBounds(field->textComponent->GetNode()).Min() + mark.Center() - text.Min();
    };
    // An `X` typed afterwards shows what was selected in `1234`: nothing for a plain click behind
    // the 1, everything for a field that selects on click, and just `23` for a drag from caret 1
    // to 3, even in such a field.
    const std::tuple<bool, std::function<void()>, const char*> cases[] = {
        {false, [&] { TapAt(at(1)); }, "1X234"},
        {true, [&] { TapAt(at(1)); }, "X"},
        {true, [&] { TapAt(at(1)), TapAt(at(1)); }, "X"},
        {true, [&] { Drag(at(1), at(3)); }, "1X4"}};
    for (const auto& [isNumber, act, expected] : cases) {
        // The field has to be out of focus first, so that the click under test is the one that
        // enters it.
        field->Unfocus();
        field->clickSelectsAll = isNumber;
        field->SetText("1234");
        Frames();
        act();
        Enter("X");
        EXPECT_EQ(field->GetText(), expected);
    }
}

// A composition is shown as the field would accept it: a letter among digits not at all, a
// full-width digit as its plain form, and with a limit of 4 only the two characters that fit after
// `はな`. What is shown last is also what remains when the field is left.
TEST_F(Typing, WhatAFieldWillRefuseDoesNotLookEntered) {
    const auto field = The<InputField>("a");
    field->characters = CharacterSet::Digits;
    Compose("ご");
    EXPECT_TRUE(field->placeholder->IsVisible());
    Compose("５");
    EXPECT_EQ(Shown("a"), "5");
    field->characters = CharacterSet::Any;
    field->characterLimit = 4;
    Enter("はな");
    Compose("さくら");
    EXPECT_EQ(Shown("a"), "はなさく");
    Tap("ok");
    EXPECT_EQ(field->GetText(), "はなさく");
}

TEST_F(Typing, TabGoesThroughTheFieldsThatCanBeReached) {
    // `behind` is covered by the dimmer and `off` is disabled, so Tab must pass over both and
    // knows only `a` and `b`.
    Show(R"(<TextField name="behind"/><Dimmer/>
            <TextField name="a"/><TextField name="off" pos="0 -80" interactable="false"/>
            <TextField name="b" pos="0 -160"/>)");
    Tap("a");
    // All in one frame.
    Input::PostText("1");
    // Each key moves the focus before the next text is handed out, so `1` and `3` go to `a` and
    // `2` to `b`, although no frame lies between them.
    Input::PostKey(Key::Tab);
    Input::PostText("2");
    Input::PostKey(Key::BackTab);
    Input::PostText("3");
    Input::PostKey(Key::Tab);
    Frames();
    EXPECT_TRUE(The<InputField>("b")->IsFocused());
    EXPECT_EQ(Shown("a") + "/" + Shown("b"), "13/2");
    // Tab does not wrap around: past the last field, or before the first, no field is in focus.
    for (const auto& [end, key] : {std::pair("b", Key::Tab), {"a", Key::BackTab}}) {
        Tap(end);
        Input::PostKey(key);
        Frames();
        EXPECT_FALSE(InputField::Focused()) << end;
    }
}

TEST_F(Typing, AClickWithinTheFrameOfAKeyComesAfterIt) {
    const auto click = [this](std::string_view target) {
        Input::PostPointerMove(BoundsOf(target).Center());
        Input::PostButton(MouseButton::Left, true);
        Input::PostButton(MouseButton::Left, false);
        Frames(3);
    };
    for (const auto& [field, key] : {std::pair("a", Key::Tab), {"b", Key::BackTab}}) {
        Tap(field);
        Input::PostKey(key);
        // The key first moves the focus to the other field, and the click that follows must then
        // take it away from there.
        click("ok");
        EXPECT_FALSE(InputField::Focused()) << field;
    }
    Tap("a");
    Input::PostKey(Key::Enter);
    // Enter has ended the editing of `a`, so this text belongs to no field, and the click on `b`
    // behind it must not make it arrive there.
    Input::PostText("for nobody");
    click("b");
    EXPECT_EQ(Shown("a") + Shown("b"), "");
}

TEST_F(Typing, TheWindowLetsGoOfTheButtonsWithItsFocus) {
    Show(R"(<PrimaryButton name="b"/><SliderBar name="s" pos="0 -100" size="432 36"/>)");
    The<Button>("b")->onClick.Add({screen, [] { FAIL() << "that is no click"; }});
    MoveTo(BoundsOf("b").Center());
    Hold(true);
    // No release was posted, so the loss of focus itself has to lift the button, and without a
    // click. The slider below shows the same: it took 0.5 from the press in its middle and no
    // longer follows the pointer to its corner.
    LoseFocus();
    EXPECT_FALSE(The<Button>("b")->IsPressed());

    MoveTo(BoundsOf("s").Center());
    Hold(true);
    LoseFocus();
    MoveTo(BoundsOf("s").Max());
    EXPECT_NEAR(The<Slider>("s")->Value(), 0.5, 0.01);
}

class Scrolling : public UiTest {
protected:
    Scrolling() {
        // The 40 rows, `row0` to `row39`, are more than the view can show, so there is something
        // to scroll.
        Show(R"(<ScrollList name="list"><Repeat count="40" var="i"><RowButton name="row$i"/></Repeat></ScrollList>)");
        list = The<ScrollRect>("list");
    }
    float Offset() { return list->content->AnchoredPosition().y; }
    Handle<ScrollRect> list;
};

TEST_F(Scrolling, ADragTakesThePressFromAButtonAndCoasts) {
    The<Button>("row2")->onClick.Add({screen, [] { FAIL() << "a drag is no click"; }});
    // The sideways 30 units must be ignored, as the list scrolls only up and down. After the
    // release it has to run on by more than 50 and then come to rest with a velocity of exactly
    // zero.
    Drag(BoundsOf("row2").Center(), BoundsOf("row2").Center() + Vec2(30, 100));
    const float released = Offset();
    EXPECT_GE(released, 100);
    Frames(150);
    EXPECT_GT(Offset(), released + 50);
    EXPECT_EQ(list->velocity, Vec2(0));
    EXPECT_EQ(list->content->AnchoredPosition().x, 0);
}

TEST_F(Scrolling, APullPastTheEndGivesALittleAndSpringsBack) {
    // The list is at its start, so a pull of 200 the wrong way moves it by only a part of that,
    // between 20 and 150, and it springs back to 0.
    Drag(kMiddle, kMiddle - Vec2(0, 200));
    EXPECT_THAT(Offset(), testing::AllOf(testing::Lt(-20), testing::Gt(-150)));
    Frames(30);
    EXPECT_NEAR(Offset(), 0, 0.01);
}

TEST_F(Scrolling, AClickThatSlipsStillCountsInAListThatShowsAll) {
    // Two rows are left and fit the view, so there is nothing to scroll and a slip of 20 units
    // remains a click.
    for (int i = 2; i < 40; ++i) screen->FindDeep(Format("row{0}", i))->DestroyNow();
    Frames();
    int clicks = 0;
    The<Button>("row1")->onClick.Add({screen, [&] { ++clicks; }});
    const Vec2 point = BoundsOf("row1").Center();
    Drag(point, point + Vec2(0, 20));
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(Offset(), 0);
}

TEST_F(Scrolling, WheelBarAndCodeAllStopAtTheEnds) {
    MoveTo(kMiddle);
    // Two notches down scroll 2 * 60 = 120 units, and nine up would pass the start by far, so the
    // offset stops at 0.
    for (const auto& [notches, offset] : {std::pair(-2.f, 120.f), {9, 0}}) {
        Input::PostWheel(notches);
        Frames();
        EXPECT_NEAR(Offset(), offset, 0.01);
    }
    EXPECT_FALSE(The<Image>("row39")->IsVisible());
    // Pulls the grip to the screen's lower edge. The normalized position is 0 at the end of the
    // list and 1 at its start.
    Drag(BoundsOf("Grip").Center(), {kMiddle.x, 0});
    EXPECT_NEAR(list->NormalizedPosition().y, 0, 1e-4);
    EXPECT_TRUE(The<Image>("row39")->IsVisible());
    list->SetVerticalPosition(1.f / 3);
    EXPECT_EQ(list->NormalizedPosition().y, 1.f / 3);
    list->ScrollTo(*screen->FindDeep("row7"));
    EXPECT_NEAR(BoundsOf("row7").Max().y, BoundsOf("Viewport").Max().y, 0.01);

    // An empty list has nowhere to be but at its start, and its scrollbar hides.
    list->content->GetNode().DestroyChildren();
    Frames(40);
    EXPECT_NEAR(Offset(), 0, 0.01);
    EXPECT_FALSE(list->verticalScrollbar->IsActiveAndEnabled());
}

using Tweens = UiTest;

TEST_F(Tweens, OneThatIsTurnedBackFinishesOnceAtItsStart) {
    Show(R"(<TweenScale name="t" duration="1" enabled="false"/>)");
    const auto tween = The<TweenScale>("t");
    int finished = 0;
    tween->onFinished.Add({screen, [&] { ++finished; }});
    tween->PlayForward();
    // Fifteen frames are half of the second, so a frame lasts a thirtieth. Fourteen frames back
    // leave one still to go and nothing is reported; the ten after that pass the start and must
    // report it once.
    Frames(15);
    EXPECT_NEAR(tween->GetNode().LocalScale().x, 0.5, 1e-4);
    tween->PlayReverse();
    Frames(14);
    EXPECT_EQ(finished, 0);
    Frames(10);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(tween->GetNode().LocalScale(), Vec3(0));
}

TEST_F(Tweens, TheFirstStateStandsInTheFrameThatMakesIt) {
    // No frame is stepped after building. The waiting time of `playing` must not show the scale
    // before `from`, and a tween that is switched off must not touch its node.
    const auto made = Build(R"(<Node>
        <TweenScale name="playing" from="0.5" delay="1"/>
        <TweenScale name="waiting" enabled="false"/>
    </Node>)");
    EXPECT_EQ(made->FindDeep("playing")->LocalScale(), Vec3(0.5f));
    EXPECT_EQ(made->FindDeep("waiting")->LocalScale(), Vec3(1));
}

TEST_F(Tweens, LoopsWrapOrBounceAfterTheirDelay) {
    Show(R"(<TweenPosition name="a" to="30 0 0" loop="loop" delay="0.1"/><TweenAlpha name="b" loop="ping-pong"/>)");
    // With the two frames of `Show` these make 36, or 1.2 seconds. Less the delay of 0.1, the loop
    // stands at 1.1, which wraps to 0.1 of 30 = 3; the other has turned at 1 and come back to 0.8.
    Frames(34);
    EXPECT_NEAR(The<RectTransform>("a")->AnchoredPosition().x, 3, 0.01);
    EXPECT_NEAR(The<CanvasGroup>("b")->alpha, 0.8, 0.001);
}

TEST_F(Tweens, TheShortFormEndsExactlyAndDiesWithItsOwner) {
    const auto owner = Node::Create(), doomed = Node::Create();
    std::vector<float> steps;
    // Two frames long, so it steps at 0, 0.5 and 1, and the curve makes 0.5 * 0.5 * 0.5 = 0.125 of
    // the middle one. The -1 marks the finish, which must come once and after the last step.
    Tween(2.f / 30, {owner, [&](float t) { steps.push_back(t); }},
          {.ease = EaseIn, .onFinished = {owner, [&] { steps.push_back(-1); }}});
    Tween(0.1f, {doomed, [] {}}, {.onFinished = {owner, [] { FAIL() << "its owner is gone"; }}});
    doomed->DestroyNow();
    Frames(6);
    EXPECT_THAT(steps, ElementsAre(0, testing::FloatEq(0.125f), 1, -1));
}

}  // namespace
