#pragma once

#include "ui/widgets/tab_bar.h"

/// The tabs that lead from one of the shop's five scenes to another.
class ShopMenuButtons : public Component {
public:
    /// The way there from the screens that have run out of gems.
    static void OpenGemShop();

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    void OnClickTab(int index);

    Handle<TabBar> tabs_;
};
