/*
 * Drives two buttons that stay hidden until the home state gives them something to offer. One
 * presents a member ready for a date or a sudden event and passes that member to the callback on a
 * tap. The other guides a beginner to the scene of the current step.
 */
#include "screens/home/home_widgets.h"

#include "data/screen_arguments.h"
#include "ui/navigation/scene_links.h"
#include "ui/widgets/animations.h"

using Kp::SceneID;

namespace {

// The order of the player's member list decides, not that of the ids: for ids 5 and 2, member 2
// wins if listed first. Null if no owned member matches.
Ref<HomeCharaData> FirstOwnedAmong(const List<int>& ids, HomeCharaData::CharaState state) {
    const auto found = GameData::userCharaList.Find([&](const auto& chara) {
        return chara->possessionFlag == 1 && chara->charaId != 0 && ids.contains(chara->charaId);
    });
    if (!found) return nullptr;
    return MakeRef<HomeCharaData>(HomeCharaData{found, state});
}

void FadeIn(Component& widget) {
    widget.SetActive(true);
    widget.GetComponent<DrawCanvasGroupAlpha>()->Draw();
}

}  // namespace

ENGINE_COMPONENT(HomeHappyChara);
ENGINE_COMPONENT(HomeBeginner);

void HomeHappyChara::OnCreate() {
    // Hidden until Init has set both the member and the callback, so a tap finds them filled.
    GetComponent<Button>()->onClick.Add({this, [this] { tapCallBack_(charaData_); }});
    SetActive(false);
}

void HomeHappyChara::Init(const List<int>& happyChara, const List<int>& suddenChara,
                          Callback<Ref<HomeCharaData>> tapCallBack) {
    charaData_ = FirstOwnedAmong(happyChara, HomeCharaData::CharaState::Happy);
    // A sudden event is offered only when no date is available.
    if (!charaData_) charaData_ = FirstOwnedAmong(suddenChara, HomeCharaData::CharaState::Sudden);
    if (!charaData_) return;
    tapCallBack_ = std::move(tapCallBack);
    FadeIn(*this);
}

void HomeBeginner::Bind(Fields& f) {
    f("beginnerSprites", beginnerSprites_);
    f("captions", captions_);
    f("caption", caption_);
}

void HomeBeginner::OnCreate() {
    GetComponent<Button>()->onClick.Add({this, &HomeBeginner::OnClick});
    SetActive(false);
}

void HomeBeginner::Init(int step) {
    step_ = static_cast<Step>(step);
    if (step_ != Step::Vr && step_ != Step::Challenge) return SetActive(false);
    // The step number is the index, so both lists need an entry at each visible step; at() throws
    // otherwise.
    GetComponent<Image>()->sprite = beginnerSprites_.at(step);
    caption_->text = captions_.at(step);
    FadeIn(*this);
}

void HomeBeginner::OnClick() {
    // Init shows the button for two steps only, so the other branch means Challenge.
    if (step_ == Step::Vr) {
        PushWithOk(SceneID::STORY);
        StoryArgments::Init();
        StoryArgments::listType = StoryArgments::ListType::VR;
    } else {
        PushWithOk(SceneID::CHALLENGE);
        ChallengeArgments::RequestChallengeType = ChallengeArgments::ChallengeType::Beginner;
    }
}
