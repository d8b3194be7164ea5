#pragma once

#include <sqlite3.h>

#include "app/diorama_setting_data.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "engine/platform/files.h"
#include "screens/room/editor/diorama_main.h"
#include "screens/room/editor/diorama_touch.h"
#include "tests/support/game_test.h"
#include "tools/drive/room.h"

/// A veteran at home, about to open a room.
class RoomEditorTest : public GameTest {
protected:
    using StageData = Diorama::StageData;
    using Record = Diorama::DioramaSettingData;
    static constexpr int kSlime = 10101, kSofa = 10202, kChair = 10301, kStudy = 10002;

    void SetUp() override { Play("include include/veteran.steps"); }

    static StageData At(StaresListType type, int no, Vec3 position = Vec3(0)) {
        auto record = StageData::Create(0, type, no);
        if (type == StaresListType::Chara) record.CostumeId = CharaUtil::GetUserChara(no)->equippedCostumeId;
        record.Pos = position;
        return record;
    }
    static Diorama::Main& Editor() { return *Find<Diorama::Main>(); }
    static Diorama::Item Placed(int index) { return Editor().TargetData().at(index); }
    static std::vector<int> PlacedNumbers() {
        std::vector<int> numbers;
        for (const auto& item : Editor().TargetData()) numbers.push_back(item->Stares->no);
        return numbers;
    }
    static Bytes Backup() {
        const auto backup = Record::LoadBackup();
        return backup ? backup->Json.value() : "";
    }

    void Open(const std::vector<StageData>& items, Diorama::ViewerMode mode = Diorama::ViewerMode::Edit) {
        Open(drive::RoomOf(items), mode);
    }
    void Open(const Diorama::RoomFile& room, Diorama::ViewerMode mode = Diorama::ViewerMode::Edit) {
        drive::EnterRoom(driver, room.Write(), mode);
        ASSERT_TRUE(driver.WaitUntil([] { return Editor().IsComplete(); }));
        driver.Frames(2);
    }
    void Select(int index) {
        Editor().Touch->SetActiveController(Placed(index)->BaseController);
        driver.Frames(2);
    }

    /// From now on the store refuses that record, and no other.
    void RefuseWritesOf(const LocalData& record) {
        sqlite3* store = nullptr;
        sqlite3_open((engine::Folders::Data() / "store.sqlite").c_str(), &store);
        const auto trigger = Format(
            "CREATE TRIGGER refuse BEFORE INSERT ON entries WHEN NEW.key = x'{0}' BEGIN SELECT RAISE(ABORT, 'no'); END",
            Kp::ToHex(record.Key()));
        EXPECT_EQ(sqlite3_exec(store, trigger.c_str(), nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(store);
        Play("expect-error \"cannot be written\"");
    }
};
