#pragma once

#include "data/records/event.h"
#include "screens/quest/quest_widgets.h"
#include "ui/costume/icons.h"
#include "ui/costume/max_param_costumes.h"

/// Stages the event's featured costume.
class EventQuestModelEvent : public ScriptDriver {
public:
    void CharaLoad(int charaId, int costumeId, Const::EventQuestType type);
    void MainCharaLoad(Const::EventQuestType type);

protected:
    void OnStart() override;
};

/// The front page of the event whose quest `QuestArgments` names. Its buttons do nothing until it has its data.
class EventQuest : public Component {
public:
    ENGINE_MEMBER_ENUM(MainEventType, Exchange = 1, Gacha, Normal)

    void SetData(Ref<OrsolResponse::VozudEventInfo> info);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine GetVozudEventInfo(int questId);
    bool Is(MainEventType type) const { return MainEventType(eventInfo_->mainEventType) == type; }
    void ShowItems();
    void ShowPoints();
    /// Below 0 picks one at random.
    void SetDisplayModelInfo(int index);

    void OnClickGachaBanner();
    void OnClickEventDetailButton();
    void OnClickConfirmRewardButton();
    void OnClickQuestButton();
    void OnClickSceneTransitionButton();
    void OnClickSpecificCostumeButton();
    void OnClickChangeDisplayCostume();
    void OnClickCostumeInfoButton();
    void OnClickChallengeButton();

    Handle<Image> eventPanel_, displayCostumeRarityIcon_;
    Handle<Text> eventEndDate_, possessionEventPoint_, nextRewardEventPoint_, destinationSceneName_,
        displayCostumeName_;
    Handle<Node> goPointPlate_, goSpecificCostumeButton_, endPlate_, goDisplayCostume_, goRaid_, goEventItem_,
        goChallengeButton_, gachaBanner_, destinationButton_;
    std::vector<Handle<ItemIcon>> eventItemList_;
    Handle<ButtonSpriteSwap> eventItemIconPlate_;
    /// By rarity, from 1.
    std::vector<Ref<Sprite>> rarityIcons_;
    Handle<Button> questButton_;
    Handle<EventQuestModelEvent> modelEvent_;

    Ref<OrsolResponse::VozudEventInfo> eventInfo_;
    int currentDisplayCostumeIndex_ = 0;
    /// The costumes at their maximum that this visit has fetched, and their members, by id.
    MaxParamCostumes maxParamCostumes_;
};
