#pragma once

#include <future>

#include "app/diorama_main_data.h"
#include "screens/room/editor/controller_data.h"

class DioramaShareWindow;
class NowLoadingGuage;

namespace Diorama {

class Touch;
class ViewMenuLeft;
class ViewMenuRight;
class ViewTop;

/// The room scene: one of the player's slots to edit, or a posted room to look at. It keeps the catalogue and the table
/// of placed items; loading is in diorama_main_load.cpp, and saving and posting in diorama_main_save.cpp.
class Main : public Component {
public:
    static constexpr int MAX_COST = 4000, CHARA_COST = 100, DIORAMA_CHARA_MAX = 5;
    static constexpr float UNIQUE_SCALE = 0.5f, AUTO_SAVE_TIME = 10;
    static constexpr engine::Color NonSelectColor{0.6f, 0.6f, 0.6f, 1};

    /// Its camera is the one that the room was opened or last saved with.
    Diorama::MainData MainData;
    Handle<Diorama::Touch> Touch;
    Handle<Diorama::ViewMenuLeft> ViewMenuLeft;
    Handle<Diorama::ViewMenuRight> ViewMenuRight;
    Handle<Diorama::ViewTop> ViewTop;
    /// What can be placed, and the members' poses and faces.
    std::vector<Stare> StareList;
    /// Counts the loads; it gives new items their places.
    int LoadIndex = 1;

    bool IsEditing() const { return MainData.Mode == ViewerMode::Edit; }
    /// Whether the stage holds the whole room, so that it may be saved.
    bool IsComplete() const { return !firstLoad_ && !redressing_; }
    /// Whether something that the player has placed or chosen is still on its way.
    bool IsChanging() const;

    /// In the order of placing, the background among them.
    const std::vector<Item>& TargetData() const { return targetData_; }
    /// These three are absent when there is no such item.
    Item BgData() const;
    Item GetTarget() const;
    Item GetControllerData(const Handle<BaseController>& bc) const;
    /// Absent when the catalogue lacks it.
    Stare FindStare(StaresListType type, int no) const;
    /// Of the placed items.
    int TotalCost() const;

    /// Starts to place an item; `end` runs once it stands. A member is dropped while another one loads.
    void LoadData(Stare stare, StareOptions staresOption, StageData stageData, Callback<Item> end = nullptr);
    /// What a load button does: places a new item of that entry, if there is one and the room can afford it. A
    /// background takes the place of the present one.
    void Add(const Stare& stare);
    /// Whether that much more fits, counting what is still loading. If not, the player is told.
    bool CheckCost(int cost) const;
    /// Absent when it could not be placed.
    Task<Item> Load(Stare stare, StareOptions staresOption, StageData stageData);
    /// Loads the selected member again, in that costume.
    Routine ChangeCostume(int costumeId);
    /// With `moveActive`, the selection goes on to the next item.
    void Delete(Handle<BaseController> bc, bool moveActive);
    void ChangeTarget();
    /// Locking an item lets go of it.
    void SwitchLock();

    /// The room as it is now; its picture is encoded in the background.
    std::future<Bytes> CreateSaveData(bool isThumbnail, bool isFullSize) const;
    /// A JPEG of what the camera sees.
    std::future<Bytes> CreateThumbnail(bool isFullSize) const;
    /// Into the backup record, or into the slot. False when nothing was written.
    bool Save(bool isAuto);
    /// Shows the window, and posts its text with a picture of the room. It stays until a post has succeeded.
    void Share(const Handle<DioramaShareWindow>& window, int roomId, int voteCharaId = 0);
    /// Posts a picture to the social network; `ok` runs when that has succeeded.
    Routine TweetDiorama(std::string text, std::future<Bytes> data, int voteCharaId, Action ok);

    Routine OnClickSave();
    void ScreenShotSave();
    void NonSaveBack();

    void Bind(Fields& f) override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

    void BuildCatalogue();
    void ClearSelection();
    Routine FirstLoad();
    /// Nothing when the file is no room.
    std::optional<std::vector<StageData>> ReadRoom();
    std::vector<StageData> DefaultRoom() const;
    /// Absent in a catalogue without any.
    Stare DefaultBackground() const;
    StareOptions OptionsOf(const StageData& record) const;
    std::optional<int> FreeMemberBank() const;
    int NextBank(dvn::Type type);
    Routine ChangeBackground(Stare stare);
    Routine LoadThen(Stare stare, StareOptions staresOption, StageData stageData, Callback<Item> end);
    Task<Item> LoadBg(Stare stare, StageData record);
    Task<Item> LoadChara(Stare stare, StareOptions staresOption, StageData record);
    Task<Item> LoadUnique(Stare stare, StageData record);
    Task<Item> LoadObject(Stare stare, StageData record);
    Task<Item> Place(Handle<BaseController> object, Stare stare, StageData record);

    Handle<NowLoadingGuage> fullLoading_;
    std::vector<Item> targetData_;
    /// The entries that are on their way.
    std::vector<Stare> loading_;
    std::map<int, RefList<OrsolResponse::MemberModelCostume>> modelCostumeListBackup_;
    int loadUniqueIndex_ = 0;
    float autoSaveTimer_ = 0;
    bool firstLoad_ = true, charaLoading_ = false, redressing_ = false;
};

}  // namespace Diorama
