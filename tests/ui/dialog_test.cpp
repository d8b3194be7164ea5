/*
 * Follows popups through opening, stacking and closing, and checks what is hard to see by eye:
 * that the screen is dimmed once and without a gap, and that a popup gives its result once. Much
 * of this happens between two frames, so some tests hang a check on driver.afterFrame, which runs
 * after each frame while the steps are played. Callbacks write short notes into one log, and their
 * order is compared at the end. The later tests cover the windows themselves: text input, help,
 * contact, the error box and the fit of texts.
 */
#include "app/now_loading.h"
#include "data/game_data.h"
#include "kp/device.h"
#include "net/request_chain.h"
#include "tests/ui/framework_test.h"
#include "ui/popups/confirm_dialog.h"
#include "ui/popups/info_windows.h"
#include "ui/popups/new_member_information.h"
#include "ui/popups/system_dialogs.h"
#include "ui/popups/text_windows.h"
#include "ui/popups/tutorial_dialog.h"

using namespace Orsol::UI;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

class DialogTest : public FrameworkTest {
protected:
    Action Note(std::string what) {
        return {scope, [this, what] { log.push_back(what); }};
    }
    // Notes the result as button type and dialog id, such as "OK 0". It comes through the hook for
    // the end of the hiding, so it follows the note of the button's own action.
    void NoteResultOf(BaseDialog& popup) {
        popup.onFinishedHideAction = {scope,
                                      [this](int id, ButtonType type) { log.push_back(Format("{0} {1}", type, id)); }};
    }
    static bool IsDimmed() { return BaseDialog::GetDialogRoot()->Get<DialogRoot>()->IsDimmed(); }
    static bool HasOwnDimmer(BaseDialog& popup) {
        return popup.GetNode().Find("Background")->Get<Image>()->color.a > 0;
    }
    /// Between the popups.
    static int Shades() {
        const auto images = BaseDialog::GetDialogRoot()->GetAllInChildren<Image>();
        return static_cast<int>(std::ranges::count_if(
            images, [](const auto& image) { return image->GetNode().Name() == "Background" && image->color.a > 0; }));
    }
    // Told by the theme color alone, so a shade is found wherever it lies and whatever its node is
    // called.
    static bool IsDimming(const engine::Graphic& graphic) { return graphic.color == engine::ThemeColor("dim"); }
    /// How many times over the screen is dimmed.
    static float Darkness() {
        // Both roots are added up and a fading shade counts by its alpha: a full one and a
        // half-faded one give 1.5.
        float layers = 0;
        for (const auto& root : {BaseDialog::GetDialogRoot(), BaseDialog::GetErrorDialogRoot()})
            for (const auto& image : root->GetAllInChildren<Image>())
                if (IsDimming(*image) && image->IsVisible()) layers += image->Tint().a;
        return layers;
    }
    // Waits until the popup's node is gone, not only until it begins to close. A failed ASSERT in
    // here leaves this function only; the test goes on.
    void Close(Handle<BaseDialog> popup) {
        popup->Hide();
        ASSERT_TRUE(driver.WaitUntil([&] { return !popup; }));
    }

    engine::Scope scope;
    std::vector<std::string> log;
};

// Buttons can still be pressed while a box fades out. Only the press that began the closing may
// run its action and set the result.
TEST_F(DialogTest, TheFirstClosingPressIsTheResult) {
    const auto box = ConfirmDialog::CreateCancelOkDialog("確認", "売却しますか？", Note("ok"), Note("cancel"));
    NoteResultOf(*box);
    box->Show();
    EXPECT_TRUE(IsDimmed()) << "what it follows may be gone by the next frame";
    const auto buttons = box->GetButtons();
    EXPECT_EQ(buttons.at(0)->label->text, "キャンセル");
    Play("tap DialogPositiveButton");
    ASSERT_TRUE(box && box->IsClosing());
    // Presses every button again, OK as well as cancel, while the box is closing.
    for (const auto& button : buttons) button->OnClicked();
    Settle();
    EXPECT_THAT(log, ElementsAre("ok", "OK 0"));
    EXPECT_FALSE(box);
    EXPECT_FALSE(IsDimmed());
}

// Two boxes with the same text, one too low and one with room to spare. The low one has to grow
// until the text fits at the same type size, and the other keeps the height it was given.
TEST_F(DialogTest, ABoxTooLowForItsMessageGrowsRatherThanShrinkingTheType) {
    const auto low = ConfirmDialog::CreateOkDialog("確認", "一\n二\n三");
    const auto roomy = ConfirmDialog::CreateOkDialog("確認", "一\n二\n三");
    low->SetHeight(200).Show();
    roomy->SetHeight(400).Show();
    Play("frames 15");
    EXPECT_GE(low->messageText->GetRect().Size().y, low->messageText->PreferredHeight());
    EXPECT_EQ(low->GetMessageFontSize(), roomy->GetMessageFontSize());
    EXPECT_EQ(roomy->GetHeight(), 400);
}

// After two frames the box is still opening. It must skip the notice that it was shown and, though
// it is hidden twice, report its end once, with no button.
TEST_F(DialogTest, HidingWhileItOpensClosesItOnceWithoutAResult) {
    const auto box = ConfirmDialog::CreateOkDialog("", "");
    NoteResultOf(*box);
    box->onFinishedShowAction = Note("shown");
    box->Show();
    driver.Frames(2);
    box->Hide();
    box->Hide();
    Settle();
    EXPECT_THAT(log, ElementsAre("None 0"));
}

TEST_F(DialogTest, AStackedPopupDimsAndShieldsTheOneBelow) {
    // Built before the lower one but shown after it: the order of showing decides which popup lies
    // on top. A third one that is never shown must not count at all.
    const auto upper =
        ConfirmDialog::CreateDialog("上", "", {ButtonArgment::Ok(Note("upper"), "上を閉じる").WithId(2)});
    const auto lower = ConfirmDialog::CreateOkDialog("下", "", Note("lower"));
    const auto neverShown = ConfirmDialog::CreateOkDialog("", "");
    NoteResultOf(*upper);
    // Made large, so that its button lies outside the upper box and would be hit if the shade let
    // the touch through.
    lower->SetSize(800, 600).Show();
    upper->Show();
    Settle();
    EXPECT_TRUE(HasOwnDimmer(*upper));
    EXPECT_FALSE(HasOwnDimmer(*lower));

    const Vec2 covered = engine::ScreenBounds(lower->GetButtons().at(0)->GetNode()).Center();
    Play(Format("tap {0} {1}\ntap \"上を閉じる\"", covered.x, covered.y));
    Settle();
    EXPECT_THAT(log, ElementsAre("upper", "OK 2"));
    EXPECT_TRUE(IsDimmed());
    Play("tap \"OK\"");
    Settle();
    EXPECT_FALSE(IsDimmed());
}

// A popup has a shade of its own only when it lies over another; the lowest is dimmed by the root.
// Both cases are run, without and with a popup below.
TEST_F(DialogTest, APopupOpenedByOneThatIsClosingTakesOverItsShade) {
    const auto popup = [](const std::string& name, Action onClick = nullptr) {
        return ConfirmDialog::CreateDialog("確認", "", {ButtonArgment::Ok(std::move(onClick), name)});
    };
    for (const int coversAnother : {0, 1}) {
        if (coversAnother) popup("下")->Show();
        const auto second = popup("二");
        const auto first = popup("一", {second, [&] { second->Show(); }});
        first->Show();
        Settle();
        // In every frame the two shades together are as many as one popup needs: none missing
        // during the change and none doubled. The first popup is destroyed on the way, so it is
        // tested before use.
        driver.afterFrame = [&] { EXPECT_EQ(HasOwnDimmer(*second) + (first && HasOwnDimmer(*first)), coversAnother); };
        Play("tap \"一\"\nframes 10");
        // The check refers to variables of this pass of the loop, so it has to go before they do.
        driver.afterFrame = nullptr;
        second->Hide();
        Settle();
    }
}

// The log is taken by reference and used after each wait, so it must live until the routine has
// ended; the fixture's own log does. Between the boxes lie a request and one more frame, in which
// no popup is open.
Routine AskThenTell(std::vector<std::string>& log) {
    const bool yes = co_await ConfirmDialog::Ask("確認", "");
    log.push_back(engine::ToString(yes));
    co_await RefreshItems();
    // As if another flow went on from here.
    co_await engine::NextFrame();
    co_await ConfirmDialog::Tell("結果", "");
    log.push_back("told");
}

TEST_F(DialogTest, ARoutineChainsBoxesAndRequestsWithoutAGapInTheDimming) {
    for (const bool coversAnother : {false, true}) {
        const auto lower = ConfirmDialog::CreateDialog("下", "", {});
        if (coversAnother) lower->Show();
        log.clear();
        engine::RoutineRunner::StartNow(scope, AskThenTell(log));
        Settle();
        driver.afterFrame = [&] {
            EXPECT_TRUE(IsDimmed());
            // Taken as a number, the flag is the count expected: one shade over the lower popup,
            // none without it.
            EXPECT_EQ(Shades(), coversAnother);
        };
        Play("tap \"キャンセル\"\nwait-text \"結果\"\nframes 10");
        // Taken off before the last box closes, because from then on the dimming is meant to end.
        driver.afterFrame = nullptr;
        Play("tap \"OK\"");
        Settle();
        EXPECT_THAT(log, ElementsAre("False", "told"));
        EXPECT_EQ(Shades(), 0);
    }
}

TEST_F(DialogTest, APopupCanOpenAtAnyMomentOfAnothersClosing) {
    ConfirmDialog::CreateDialog("下", "", {})->Show();
    // Moves the opening of the second popup from the frame of the hiding to eleven frames after
    // it, so the handover is tried at each stage of the closing. Over the lower popup there must
    // be one shade each time, and none once the second has closed.
    for (int frames = 0; frames < 12; ++frames) {
        const auto first = ConfirmDialog::CreateOkDialog("", ""), second = ConfirmDialog::CreateOkDialog("", "");
        first->Show();
        Settle();
        first->Hide();
        driver.Frames(frames);
        second->Show();
        Settle();
        EXPECT_EQ(Shades(), 1) << frames;
        second->Hide();
        Settle();
        EXPECT_EQ(Shades(), 0) << frames;
    }
}

TEST_F(DialogTest, APopupThatClosesWithinOneSlowFrameLeavesTheScreenDimmed) {
    const auto question = ConfirmDialog::CreateOkDialog("", "");
    question->Show();
    driver.Frames(40);
    question->Hide();
    // One frame of a whole second, long enough for all of the closing to happen within it.
    engine::StepFrame(1);
    EXPECT_FALSE(question);
    EXPECT_EQ(Darkness(), 1) << "its result opens a frame later";
}

// The three popups each add one layer of dimming. Closing one leaves its layer in place for a
// while, in case another popup follows, then fades it out. The numbers of frames pin this down:
// unchanged after one frame, on its way 14 frames later, gone after another 12.
TEST_F(DialogTest, WhatAPopupLeavesDimmedAwaitsASuccessorButNotForLong) {
    const auto menu = ConfirmDialog::CreateOkDialog("", ""), question = ConfirmDialog::CreateOkDialog("", "");
    const auto error = ConfirmDialog::CreateOkDialog("", "");
    error->MoveToErrorRoot();
    for (const auto& popup : {menu, question, error}) popup->Show();
    Settle();
    const NowLoading::Guard loading;
    for (const auto& popup : {error, question, menu}) {
        const float before = Darkness();
        Close(popup);
        // As when the successor takes long to make.
        engine::StepFrame(1);
        EXPECT_EQ(Darkness(), before);
        driver.Frames(14);
        EXPECT_LT(Darkness(), before);
        EXPECT_GT(Darkness(), before - 1);
        const auto touched = engine::Pointer::RaycastAll({568, 320});
        // Counts the shades that would take a touch in the middle of the screen. After the error
        // closes, the question is still open over the menu and its shade counts; later there is
        // only what closed popups have left, and that lets touches through.
        const auto shields = std::ranges::count_if(touched, [](const auto& hit) { return IsDimming(*hit); });
        EXPECT_EQ(shields, question ? 1 : 0) << "only an open popup takes touches";
        driver.Frames(12);
        EXPECT_EQ(Darkness(), before - 1);
    }
}

// Each of the two popups leaves its layer behind, but together they may darken the screen only
// once. In the second pass the question lies in the error root, so the rule has to hold across
// both roots.
TEST_F(DialogTest, PopupsThatCloseOneAfterAnotherLeaveTheScreenDimmedOnce) {
    const NowLoading::Guard loading;
    for (const bool isError : {false, true}) {
        const auto menu = ConfirmDialog::CreateOkDialog("", ""), question = ConfirmDialog::CreateOkDialog("", "");
        if (isError) question->MoveToErrorRoot();
        menu->Show();
        question->Show();
        Settle();
        Close(question);
        Close(menu);
        EXPECT_EQ(Darkness(), 1) << isError;
        // Long enough for the remainder to fade, so that the next pass starts from a bright
        // screen.
        driver.Frames(30);
    }
}

TEST_F(DialogTest, WhatHasBegunToFadeDoesNotDarkenAgain) {
    const auto menu = ConfirmDialog::CreateOkDialog("", ""), question = ConfirmDialog::CreateOkDialog("", "");
    menu->Show();
    question->Show();
    Settle();
    const NowLoading::Guard loading;
    Close(question);
    // Far enough for the question's shade to have begun to fade, which the next check makes sure
    // of.
    driver.Frames(18);
    const float before = Darkness();
    EXPECT_LT(before, 2);
    // Closing the menu now leaves a layer too. It must not bring the faded one back, not even for
    // a frame, so every frame of the closing is checked.
    driver.afterFrame = [&] { EXPECT_LE(Darkness(), before); };
    Close(menu);
    driver.afterFrame = nullptr;
}

// An error box and the new member panel do not take over the dimming that a closed popup has left.
// It has to end when they open.
TEST_F(DialogTest, WhatAPopupLeavesDimmedDarkensNeitherAnErrorNorANewMember) {
    const auto panel = engine::Instantiate<orsol::battle::NewMemberInformation>("Battle/Result/NewMemberInformation");
    const Action followers[]{{scope, [] { ShowErrorBox("", "", {ButtonArgment::Ok()}, nullptr); }},
                             {scope, [&] { panel->Show(1, "", nullptr); }}};
    for (const auto& follow : followers) {
        const auto box = ConfirmDialog::CreateOkDialog("", "");
        box->Show();
        Settle();
        box->Hide();
        driver.WaitUntil([&] { return !box; });
        ASSERT_TRUE(IsDimmed());
        follow();
        // No frame is stepped in between, so the dimming must have ended within the call itself.
        EXPECT_FALSE(IsDimmed());
    }
}

Routine AskForName(std::vector<std::string>& log) {
    const auto input = TextInputWindow::CreateDialog("名前の変更", "新しい名前を入力してください", 6, "ロザ");
    // The window has closed by the time the routine goes on, yet its text must still be readable.
    const DialogResult answer = co_await input->ShowAndWait();
    if (answer.IsPositive()) log.push_back(input->GetText());
}

// The field starts with two characters and five are typed after them, which makes seven; the limit
// of six drops the last. The pass with cancel adds nothing to the log.
TEST_F(DialogTest, TheTextOfAClosedWindowIsCutToTheLimit) {
    for (const char* button : {"キャンセル", "OK"}) {
        engine::RoutineRunner::StartNow(scope, AskForName(log));
        Play(Format("tap inputField\nkey End\ntype \"リアの部屋\"\nshot text_input\ntap \"{0}\"", button));
        Settle();
    }
    EXPECT_THAT(log, ElementsAre("ロザリアの部"));
}

TEST_F(DialogTest, HelpClosesOnlyOnItsLastPage) {
    const auto help = HelpPanel::Show(HelpPanel::HelpID::VoteTop);
    // One character for each button, in the order back, next, close: "-x-" is a first page, "xx-"
    // one in the middle and "x-x" the last.
    const auto enabled = [&] {
        Settle();
        std::string states;
        for (const auto& button : help->GetButtons()) states += button->Interactable() ? 'x' : '-';
        return states;
    };
    EXPECT_EQ(enabled(), "-x-");
    Play("tap \"次へ\"");
    EXPECT_EQ(enabled(), "xx-");
    // Dragging to the left turns the page just as the next button does.
    Play("shot help\ndrag 850 350 -500 0");
    EXPECT_EQ(enabled(), "x-x");
    Play("tap \"閉じる\"\nwait-no-text \"ヘルプ\"");

    // Without any pages the dialog must still let itself be closed.
    TutorialDialog::CreateOkDialog("ヘルプ", {})->Show();
    Play("tap \"閉じる\"\nwait-no-text \"ヘルプ\"");
}

// A refusal does not use up the one showing: Corridor is refused at rank 16 and still offered at
// 15, and Warehouse is offered once IsReview is off. Warehouse also shows that the rank limit does
// not hold for every help.
TEST_F(DialogTest, FirstTimeHelpIsForBeginnersAndShownOnce) {
    using enum HelpPanel::HelpID;
    const auto offered = [](HelpPanel::HelpID id, int rank) {
        GameData::userData->rank = rank;
        return static_cast<bool>(HelpPanel::ShowHelpPanel(id, false));
    };
    EXPECT_FALSE(offered(Corridor, 16));
    EXPECT_TRUE(offered(Corridor, 15));
    EXPECT_FALSE(offered(Corridor, 15));
    GameData::IsReview = true;
    EXPECT_FALSE(offered(Warehouse, 1));
    GameData::IsReview = false;
    EXPECT_TRUE(offered(Warehouse, 16));
}

TEST_F(DialogTest, OnlyOkInTheContactBoxOpensTheMail) {
    const auto device = Kp::RecordingDevice::Install();
    Play(
        "tap MenuButton\ntap contactButton\nframes 20\nshot contact\ntap \"キャンセル\"\ntap contactButton\ntap "
        "DialogPositiveButton");
    // The box is still closing at this point, and the address is opened only when it is done.
    EXPECT_TRUE(device->openedUrls.empty()) << "not before the box has closed";
    Settle();
    ASSERT_THAT(device->openedUrls, ElementsAre(testing::StartsWith("mailto:")));
    EXPECT_THAT(device->openedUrls[0], HasSubstr("GameVersion"));
}

// The component throws again in each frame, but only one box may come up. Game time is stopped as
// well, so neither the box nor the way to the title may depend on it.
TEST_F(DialogTest, AFailureInEveryFrameGivesOneBoxThatLeadsToTheTitle) {
    struct Broken : Component {
        void OnUpdate() override { throw std::runtime_error("broken screen"); }
    };
    // Announced beforehand, since an error log that no one announced fails the test.
    Play("expect-error \"broken screen\"");
    Node::Create()->Add<Broken>();
    engine::Time::SetScale(0);
    Settle();
    EXPECT_EQ(BaseDialog::GetErrorDialogRoot()->ChildCount(), 1);
    Play("shot unexpected_error\ntap DialogPositiveButton\nwait-scene TITLE\nframes 20\nexpect-no-text \"予期しない\"");
}

TEST_F(DialogTest, EveryNoticeFitsItsWindow) {
    const auto chara = GameData::userCharaList.at(0);
    const auto message = MessageWindow::CreateWindow();
    message->SetData("運営からのお知らせ", "いつもご利用ありがとうございます。\nお詫びの品をお送りしました。");
    const std::map<std::string, Handle<BaseDialog>> popups{
        {"new_costume", GetItemWindow::CreateNewCostumeDialog(chara, GameData::userCostumeList.at(0))},
        {"new_outfit", GetItemWindow::CreateNewModelCostumeDialog(chara->name, "白銀の騎士装束", 102)},
        {"new_story", GetItemWindow::CreateNewCharaScenarioDialog("夜明けの誓い")},
        {"options", OptionInfoDialog::CreateDialog(std::vector<std::string>(20, "攻撃力 +5%"))},
        {"text_area", TextAreaWindow::CreateDialog("コメント", "コメントを入力してください", 140, "", "ここに入力")},
        {"share",
         ShareWindow::CreateDialog("シェア", "結果をシェアします", "※一行目\n※二行目\n※三行目", 100, "仲間が増えた！")},
        {"message", message},
        {"badge_box", GetItemWindow::CreateNewBadgeBoxDialog(chara->name)},
        {"new_mission", GetItemWindow::CreateNewCharaQuestDialog("砦の記憶")},
        {"scrolling", ConfirmDialog::CreateScrollOkDialog(
                          "ご注意", engine::Join(std::vector<std::string>(30, "よくお読みください。"), "\n"))},
    };
    for (const auto& [name, popup] : popups) {
        popup->Show();
        Settle();
        Play("shot " + name);
        // Every text in the popup is checked, the titles and button labels as well as the message.
        for (const auto& text : popup->GetNode().GetAllInChildren<Text>())
            EXPECT_FALSE(text->Overflows()) << text->text;
        popup->Hide();
        Settle();
    }
}

TEST_F(DialogTest, ALongTextScrollsInsideItsField) {
    std::string words;
    // Five characters thirty times make 150: cut to 60 in the single line and within the 400 of
    // the area, but wider than either can show at once.
    for (int i = 0; i < 30; ++i) words += "風見の丘へ";
    const auto expectCaretInside = [&](const char* shot) {
        const auto field = InputField::Focused();
        const Text& view = *field->textComponent;
        Play(Format("frames 2\nshot {0}", shot));
        // The caret stands after the last character. Unless the text has scrolled along with it,
        // this place lies outside the visible part of the field.
        const engine::Rect caret = view.CaretRect(engine::CharacterCount(field->GetText()));
        EXPECT_TRUE(view.GetRect().LocalRect().Contains(caret.Center())) << shot;
    };
    TextInputWindow::CreateDialog("名前", "入力してください", 60, "")->Show();
    Play(Format("tap inputField\ntype \"{0}\"", words));
    expectCaretInside("long_line");
    // The first window has to be gone, so that inputField can only mean the one in the area.
    Play("tap \"OK\"\nwait-no-text \"OK\"");

    const auto area = TextAreaWindow::CreateDialog("コメント", "入力してください", 400, "", "");
    area->Show();
    // Up goes from the end of the second line to the end of the first, where the mark is added.
    // Down returns to the second line, and Enter adds the empty third.
    Play("tap inputField\ntype \"一行目\"\nkey Enter\ntype \"二行目\"\nkey Up\ntype \"！\"\nkey Down\nkey Enter");
    EXPECT_EQ(area->GetText(), "一行目！\n二行目\n");
    Play(Format("type \"{0}\"", words));
    expectCaretInside("long_area");
}

}  // namespace
