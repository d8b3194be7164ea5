#pragma once

#include "engine/engine.h"
#include "engine/ui/ui.h"

class ObservableTapTrigger;

/// The title screen. It prepares the client for the run; a tap logs in, or starts or transfers an account.
class Title : public Component {
public:
    /// Asks the server whether this version is under review, and if so switches to the servers that it names.
    static Task<bool> Status();
    /// Takes "API address,resource address"; any other text changes nothing.
    static void UseReviewServers(std::string_view addresses);
    /// Takes over the account that belongs to a platform account, or forgets the stored one when there is none.
    static Task<bool> QevCheck(std::string platformId);

    void Bind(Fields& f) override;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void OnTap();
    void OnClickCacheClear();
    void OnClickOption();
    void OnClickNews();
    void OnClickLink();
    /// For a developer's button, to try out text entry.
    void OnClickTextAreaTestButton();

    /// Runs one of the routines below, ignoring taps and buttons until it has ended.
    void Begin(Routine (Title::*activity)());
    Routine CheckStatus();
    Routine StartWithoutAccount();
    Routine DataLink();
    Routine ClearCache();
    Task<bool> InitService();

    Handle<ObservableTapTrigger> goBackground_;
    Handle<Text> userIdText_, appVersionText_;
    /// A developer's button, which players never see.
    Handle<Node> goResetButton_;
    engine::RoutineHandle activity_;
};
