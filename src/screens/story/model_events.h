#pragma once

#include "screens/story/script_driver.h"

// The drivers of the screens whose staging is one script at a time. A layout adds one to any node of its scene.

/// Empties the stage, once the common scripts are there.
class CommonSceneModelEvent : public ScriptDriver {
protected:
    void OnStart() override;
};

/// Empties the stage and opens out of black.
class FadeSceneModelEvent : public ScriptDriver {
protected:
    void OnStart() override;
};

/// Unloads the stage and uncovers the screen. It needs no script, for none is downloaded yet.
class TitleSceneModelEvent : public Component {
protected:
    void OnStart() override;
};

class GachaTopModelEvent : public ScriptDriver {
public:
    /// Shows the partner.
    void StartTopScript();
    /// Shows a costume that a lottery offers.
    void StartDetailScript(int charaId, int costumeId);
    void LoadTop() { StartTopScript(); }
    void LoadStart(int charaId, int costumeId) { StartDetailScript(charaId, costumeId); }

protected:
    void OnCreate() override;
};

class VoteTopModelEvent : public ScriptDriver {
public:
    /// Shows the partner again.
    void VoteTop();
    /// Hides her, unless she is the candidate.
    void VoteSelect(int voteCharaId);

protected:
    void OnCreate() override;
};

class DioramaTopModelEvent : public ScriptDriver {
protected:
    void OnCreate() override;
};

/// Shows the member of `GameData::charaDetailsCharaId`.
class MemberDetailsModelEvent : public ScriptDriver {
protected:
    void OnStart() override;
};

/// For the screens that the member's details lead to: she already stands there, unless the player came back.
class MemberCommonModelEvent : public MemberDetailsModelEvent {
protected:
    void OnStart() override;
};

/// Does the title's start-up, for a scene that is opened without passing it.
class Talk : public Component {
protected:
    void OnCreate() override;
};
