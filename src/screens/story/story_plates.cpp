/*
 * Fills the plates of the story lists and passes presses on to whoever set onClickPlate. SetData
 * keeps the chapter's scenarios or the single scenario, and the click handler later reads that
 * stored data, so SetData must run before a plate can be pressed. The member's plate differs from
 * the scenario plate only in the text UnlockCondition gives for a locked story.
 */
#include "screens/story/story_plates.h"

#include "app/asset_pack_resources.h"
#include "ui/popups/confirm_dialog.h"

ENGINE_COMPONENT(StoryChapterPlate);
ENGINE_COMPONENT(StoryScenarioPlate);
ENGINE_COMPONENT(StoryMemberScenarioPlate);

void StoryChapterPlate::Bind(Fields& f) {
    f("chapterTitle", chapterTitle_);
    f("newBadge", newBadge_);
    f.Optional("costumeIcon", costumeIcon_);
    f.Handler("OnClickPlate", this, &StoryChapterPlate::OnClickPlate);
}

void StoryChapterPlate::SetData(const std::string& chapterTitle, const ScenarioList& scenarios, int costumeIconId) {
    chapterTitle_->text = chapterTitle;
    scenarios_ = scenarios;
    newBadge_->SetActive(std::ranges::any_of(scenarios, [](const auto& scenario) { return scenario->newFlag == 1; }));
    if (!costumeIcon_) return;
    // The slot is emptied before the id is looked at, so a plate filled again with id 0 doesn't
    // keep the earlier costume.
    PictureSlot::Clear(costumeIcon_);
    if (costumeIconId > 0) AssetPackResources::GetModelCostumeIcon(costumeIconId, costumeIcon_);
}

void StoryChapterPlate::OnClickPlate() {
    PlayOk();
    onClickPlate(chapterTitle_->text, scenarios_);
}

void StoryScenarioPlate::Bind(Fields& f) {
    f("chapterTitle", chapterTitle_);
    f("scenarioTitle", scenarioTitle_);
    f("lockText", lockText_);
    f("newBadge", newBadge_);
    f.Optional("vrBadge", vrBadge_);
    f.Handler("OnClickPlate", this, &StoryScenarioPlate::OnClickPlate);
}

void StoryScenarioPlate::SetData(const std::string& chapterTitle, Ref<OrsolResponse::Scenario> scenario) {
    scenario_ = std::move(scenario);
    const bool locked = scenario_->unlocked == 0;
    chapterTitle_->text = chapterTitle;
    scenarioTitle_->text = scenario_->name;
    // A locked story shows no new badge, even with newFlag at 1.
    newBadge_->SetActive(scenario_->newFlag == 1 && !locked);
    if (vrBadge_) vrBadge_->SetActive(scenario_->isVR == 1);
    // The parent is switched, not the text alone, so the cover goes away together with its
    // condition.
    lockText_->GetNode().Parent()->SetActive(locked);
    lockText_->text = locked ? UnlockCondition(scenario_->level) : "";
}

void StoryScenarioPlate::OnClickPlate() {
    // Returns before PlayOk, so a locked plate stays silent when pressed.
    if (scenario_->unlocked == 0) return;
    PlayOk();
    if (scenario_->isR18 == 1)
        Orsol::UI::ConfirmDialog::CreateOkDialog("ストーリー", "この物語は公開されていません。")->Show();
    else
        onClickPlate(scenario_->id);
}

std::string StoryScenarioPlate::UnlockCondition(int level) const {
    // Level 20 reads 戦衣レベル20以上で解放, with the 20 in lime.
    return Format("戦衣レベル<color=lime>{0}</color>以上で解放", level);
}

std::string StoryMemberScenarioPlate::UnlockCondition(int level) const {
    return Format("親愛度レベル<color=#FF00B4FF>{0}</color>以上で解放", level);
}
