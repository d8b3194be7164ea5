#pragma once

#include <deque>

#include "net/response_data.h"
#include "screens/battle/battle_assets.h"

namespace orsol::battle2 {

class BattleData;
class NowLoading;

/// The battle scene's requests. They are sent one at a time, in the order in which they were made.
class BattleEngine : public Component {
public:
    /// Absent when the request came to nothing. The player has then been told, and a scene change may be under way.
    using Answer = Task<Ref<Battle>>;
    enum class Entry { First, Again };

    void Init();
    /// Begins what `GameData::battle2Argument` names. A battle that is already decided leads to its result.
    Answer BattleBegin(Entry entry);
    Answer BattleReload(const std::string& battleId);
    Answer BattleCheer(const std::string& battleId);
    Answer BattleMemberAction(const std::string& battleId, int index, int skillIndex, int targetIndex);
    Answer BattleEnemyAction(const std::string& battleId, int index);
    Answer BattleRescue(const std::string& battleId, bool isAll, bool isFriend);
    /// The result is `Continue`, the offer, when the player's gems do not suffice.
    Answer BattleContinue(const std::string& battleId);
    /// The result is `Lose`, unless the battle had already been decided.
    Answer BattleRetire(const std::string& battleId);
    Answer BattleEntrantList(const std::string& battleId);

    /// Ends with the change to the title.
    static Routine ShowUnexptectedErrorDialog();

    /// The turn order of the local battle, for which `local` must be set.
    struct TempActor {
        int index = 0, spd = 0, gauge = 0;
        /// The time to a full gauge, as of the last round.
        float step = 0;
    };
    /// Those who stand and can move.
    std::vector<TempActor> GetTempActors() const;
    std::vector<int> GetOrders() const;
    /// Runs the local battle's gauges until one is full.
    void Next();
    /// A local battle is only put on the stage, for the test controls; it needs no hand-over and no account.
    bool IsLocal() const { return isLocal_; }

    Ref<BattleData> local;

    void Bind(Fields& f) override;

private:
    /// A return code that counts as an answer with that result.
    struct Refusal {
        int code;
        Battle::Result result;
    };
    Answer Send(std::function<void(ResponseCallback)> send, std::vector<Battle::Result> accepted, Refusal refusal = {});
    /// Sets the local battle up, with a result after which no turn follows.
    Ref<Battle> LocalOpening() const;
    void OnLateUpdate() override;

    bool isLocal_ = false;
    Handle<NowLoading> nowLoading_;
    /// Each request's routine owns its ticket, so one that is stopped leaves the queue.
    std::deque<std::weak_ptr<bool>> queue_;
};

}  // namespace orsol::battle2
