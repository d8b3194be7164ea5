#pragma once

#include "app/now_loading.h"
#include "app/scene_control_helper.h"
#include "data/game_data.h"
#include "data/records.h"
#include "screens/member/member_rules.h"
#include "stage/dvn/dvn.h"
#include "tests/support/game_test.h"

using R = OrsolResponse;

/// Starts on the home screen with a veteran's account. Her second member, of level 18, is the chosen one.
class MemberTest : public GameTest {
protected:
    void SetUp() override {
        Play("include include/veteran.steps");
        GameData::charaDetailsCharaId = 2;
    }

    static bool IsLoading() { return NowLoading::Instance()->IsOpen(); }

    /// Makes that script fail as soon as it has been started.
    void FailScript(const std::string& path) {
        Play("expect-error \"script error 6800\"");
        driver.afterFrame = [path] {
            const auto script = dvn::Scripts().GetScript(path);
            if (script && !script->IsFailed()) script->VariableData()->SetError("6800", "broken");
        };
    }
};
