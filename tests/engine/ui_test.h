#pragma once

#include "engine/platform/input.h"
#include "engine/ui/ui.h"
#include "tests/support/engine_test.h"

/// One screen, played through posted events.
class UiTest : public EngineTest {
protected:
    static constexpr Vec2 kMiddle = {568, 319.5f};

    void Show(const std::string& xml) {
        // A tap on it must not count as the second of a double click on the screen before.
        Frames(10);
        screen = Build("<Screen>" + xml + "</Screen>");
        Frames(2);
    }
    template <class T>
    Handle<T> The(std::string_view name) {
        return screen->FindDeep(name)->Get<T>();
    }
    engine::Rect BoundsOf(std::string_view name) { return engine::ScreenBounds(*screen->FindDeep(name)); }

    static void MoveTo(Vec2 point) {
        engine::Input::PostPointerMove(point);
        Frames();
    }
    static void Hold(bool down) {
        engine::Input::PostButton(engine::MouseButton::Left, down);
        Frames();
    }
    static void Drag(Vec2 from, Vec2 to) {
        MoveTo(from);
        Hold(true);
        for (const float share : {0.25f, 0.5f, 0.75f, 1.f}) MoveTo(engine::Lerp(from, to, share));
        Hold(false);
    }
    static void TapAt(Vec2 point) { Drag(point, point); }
    void Tap(std::string_view name) { TapAt(BoundsOf(name).Center()); }

    Handle<Node> screen;
};
