#pragma once

#include "screens/battle/hud.h"
#include "ui/popups/base_dialog.h"

/// What only raids show.
namespace orsol::battle2 {

/// Counts the raid's time down, in real seconds, and stays at zero.
class Timer : public HudPiece {
public:
    /// `finished` runs only for a negative time.
    void Set(const Battle::Raid& raid, Action finished = nullptr);
    void Bind(Fields& f) override { f("valueText", value_); }

private:
    Routine CountDown(int seconds);

    Handle<Text> value_;
    engine::RoutineHandle countdown_;
};

class RaidLogs : public HudPiece {
public:
    void Set(const Battle::Raid& raid);
    void Bind(Fields& f) override { f("valueText", value_); }

private:
    Handle<Text> value_;
};

class RaidPoint : public HudPiece {
public:
    void Show(int point);
    void Bind(Fields& f) override { f("valueText", point_); }

private:
    Handle<Text> point_;
    engine::RoutineHandle hiding_;
};

/// The count of participants.
class Entrant : public HudPiece {
public:
    void Set(const Battle::Raid& raid) { value_->text = Format("{0}/{1}", raid.count, raid.maxCount); }
    void Bind(Fields& f) override { f("valueText", value_); }

private:
    Handle<Text> value_;
};

class EntrantDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<EntrantDialog> Create(const Battle::Raid& raid);
    void Bind(Fields& f) override;

private:
    Handle<ScrollRect> scroll_;
};

class EntrantNode : public Component {
public:
    /// `ranking` counts those who are still there, from 1; it is 0 for one who has left.
    static Handle<EntrantNode> Create(int ranking, const Battle::Raid::Entrant& entrant, const Handle<Node>& parent);

    void Init(int ranking, const Battle::Raid::Entrant& entrant);
    void Bind(Fields& f) override;

private:
    Handle<Image> mvp_, qmvp_;
    Handle<Text> rank_, name_, point_;
    engine::Color absentColor_, selfColor_, otherColor_;
};

/// Asks whom to call for help.
class RescueDialog : public Orsol::UI::BaseDialog {
public:
    static Handle<RescueDialog> Create(const std::string& passphrase, const Battle::Raid::Rescue& rescue);

    Action onTweet;

    bool IsOnAll() const { return all_->IsOn(); }
    bool IsOnFriend() const { return friend_->IsOn(); }
    void OnCheckChanged();
    void OnTweetButtonClicked() { onTweet(); }

    void Bind(Fields& f) override;

private:
    void Init(const std::string& passphrase, const Battle::Raid::Rescue& rescue);

    Handle<engine::Toggle> all_, friend_;
    Handle<Text> resendAll_, resendFriend_, passphrase_;
};

}  // namespace orsol::battle2
