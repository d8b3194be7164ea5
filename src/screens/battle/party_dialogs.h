#pragma once

#include "screens/battle/actor.h"
#include "ui/popups/base_dialog.h"

/// The popups that show the party.
namespace orsol::battle2 {

/// The in-battle menu.
class MenuDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<MenuDialog> Create();

    bool IsCorridor = false;
    Action onRetire, onHome, onRescue, onEntrant;

    /// Slot i shows the member of index i. `items` are the five drop counts.
    void SetData(const ActorTable& actors, const List<int>& items, bool isRaid);
    Routine OnRetireButtonClicked();
    Routine OnHomeButtonClicked();
    void OnRescueButtonClicked() { onRescue(); }
    void OnEntrantButtonClicked() { onEntrant(); }

    void Bind(Fields& f) override;

private:
    struct Member {
        Handle<Image> icon, hpGauge;
        Handle<Node> dead, hp, empty;
        void Bind(Fields& f);
        void Show(const Ref<Actor>& actor) const;
    };

    std::vector<Member> members_;
    /// Items, rare items, costumes, rare costumes and gold.
    std::vector<Handle<Text>> items_;
    Handle<Node> rescueButton_, entrantButton_;
    bool isRaid_ = false;
};

/// Asks which of the fallen members to revive.
class SelectMemberDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<SelectMemberDialog> Create(const ActorTable& actors, Callback<const Actor&> onSelected);
    void Bind(Fields& f) override;

private:
    struct Member {
        Handle<Button> button;
        Handle<Image> icon;
        Handle<Node> dead, empty;
        void Bind(Fields& f);
    };

    void Select(int index) { OnClick(index, Orsol::UI::ButtonType::Other); }

    std::vector<Member> members_;
};

}  // namespace orsol::battle2
