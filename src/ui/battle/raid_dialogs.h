#pragma once

#include "data/records/panel_battle.h"
#include "ui/popups/base_dialog.h"

/// The popups that the raids of both battles have.
namespace orsol {

class EntrantNode : public Component {
public:
    /// `ranking` counts those who are still there, from 1; it is 0 for one who has left.
    void Init(int ranking, const OrsolResponse::BattleEntrantList::Player& entrant);
    void Bind(Fields& f) override;

private:
    Handle<Image> mvp_, qmvp_;
    Handle<Text> rank_, name_, point_;
    engine::Color absentColor_, selfColor_, otherColor_;
};

class EntrantDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<EntrantDialog> Create(const OrsolResponse::BattleEntrantList& entrants);
    void Bind(Fields& f) override;

private:
    Handle<ScrollRect> scroll_;
    Ref<engine::Template> row_;
};

/// Asks whom to call for help.
class RescueDialog : public Orsol::UI::BaseDialog {
public:
    struct Raid {
        std::string questName, stageName, passphrase;
    };
    struct Audience {
        bool all = false, friends = false;
    };

    static Handle<RescueDialog> Create(Raid raid, const OrsolResponse::BattleRescue& rescue);
    /// Shows it and waits. Nothing when the player declines.
    static Task<std::optional<Audience>> Ask(Handle<RescueDialog> dialog);
    /// Tells the player that the call has gone out.
    static Routine ShowCompleted();

    bool IsOnAll() const { return all_->IsOn(); }
    bool IsOnFriend() const { return friend_->IsOn(); }
    void OnCheckChanged();
    /// Opens the social network's page with a post that recruits for the raid.
    void OnTweetButtonClicked();

    void Bind(Fields& f) override;

private:
    Raid raid_;
    Handle<engine::Toggle> all_, friend_;
    Handle<Text> resendAll_, resendFriend_, passphrase_;
};

}  // namespace orsol
