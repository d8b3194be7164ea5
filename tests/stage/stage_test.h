#pragma once

#include "net/dialog_util.h"
#include "stage/dvn/dvn.h"
#include "tests/support/engine_test.h"

/// The stage without a server: packs are put straight into the cache, and every other download is refused.
class StageTest : public EngineTest {
protected:
    using Files = std::map<std::string, Bytes>;

    StageTest();

    static void AddPack(const std::string& path, const Files& files);
    /// Takes script texts by name, and stores them as the packs do.
    static Files Encrypted(const Files& scripts);
    static void SetCommonScripts(const Files& scripts);

    /// The script is named "Test/main". The fields after the word of its "event" lines go to `events`.
    Ref<dvn::DvnMain> Start(std::string_view text, dvn::Arguments args = {});
    /// Returns how many frames it took to finish or fail; -1 when it does neither.
    int Play(std::string_view text, dvn::Arguments args = {});

    static void Tap(Vec2 position = {568, 500});
    static orsol::controller::BaseController& Object(dvn::Type type, int bank = 0) {
        return *dvn::Stage().GetController(bank, type);
    }

    /// The last one started.
    Ref<dvn::DvnMain> script;
    /// Apart by "|".
    std::string events;
    /// "title message" of each error dialog.
    std::vector<std::string> dialogs;
};

MATCHER_P(IsNear, expected, "") {
    *result_listener << dvn::Utility::VectorText(arg);
    return glm::length(arg - expected) < 0.002f;
}
