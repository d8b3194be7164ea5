#pragma once

#include "data/game_data.h"
#include "engine/ui/ui.h"

/// The button that shows while a member has a date or a sudden event waiting. Its node has a `DrawCanvasGroupAlpha`.
class HomeHappyChara : public Component {
public:
    /// Offers the first owned member with a date, or else the first with a sudden event.
    void Init(const List<int>& happyChara, const List<int>& suddenChara, Callback<Ref<HomeCharaData>> tapCallBack);
    /// Absent while nobody is offered.
    const Ref<HomeCharaData>& CharaData() const { return charaData_; }

protected:
    void OnCreate() override;

private:
    Callback<Ref<HomeCharaData>> tapCallBack_;
    Ref<HomeCharaData> charaData_;
};

/// The button that points a new player to the next thing to try. Its node has a `DrawCanvasGroupAlpha`.
class HomeBeginner : public Component {
public:
    ENGINE_MEMBER_ENUM(Step, None, Vr, Challenge)

    /// Any number but that of a step hides it.
    void Init(int step);
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    void OnClick();

    /// By step.
    std::vector<Ref<Sprite>> beginnerSprites_;
    std::vector<std::string> captions_;
    Handle<Text> caption_;
    Step step_ = Step::None;
};
