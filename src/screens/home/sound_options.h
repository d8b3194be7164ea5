#pragma once

#include "ui/popups/option_dialog.h"
#include "ui/widgets/tab_bar.h"

/// The sound options screen, which saves however it is left.
class MenuOptionSound : public Component {
public:
    void Bind(Fields& f) override { f("options", options_); }

protected:
    void OnDestroy() override;

private:
    Handle<SoundOptions> options_;
};

/// The tabs of the two options screens.
class OptionMenuButtons : public Component {
public:
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void OnTabPressed(int index);

    Handle<TabBar> tabs_;
};
