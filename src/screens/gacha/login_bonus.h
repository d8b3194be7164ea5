#pragma once

#include "app/sound_helper.h"
#include "data/records/login.h"
#include "data/records/player.h"
#include "engine/ui/ui.h"

class CostumeIconA;
class ItemIcon;

/// One day of a calendar.
class LoginBonusIcon : public Component {
public:
    void SetData(const OrsolResponse::LoginBonusReward& reward, int day, bool isGet);
    void StartGetMarkAnimation(orsol::SoundHelper::SeID sound);
    void Bind(Fields& f) override;

private:
    Handle<Text> dayText_;
    Handle<CostumeIconA> costumeIcon_;
    Handle<ItemIcon> itemIcon_;
    Handle<Node> goGetMark_;
    Handle<engine::Tweener> getMarkAnimation_;
};

/// Shows the calendars of `LoginBonusArgument` one after another, then goes home. The server has already given the
/// rewards.
class LoginBonus : public Component {
public:
    ENGINE_MEMBER_ENUM(BonusType, Normal = 1, Special, New, ComeBack, Special20)

    /// The names and amounts in a day's reward, run together.
    static std::string RewardText(const OrsolResponse::LoginBonusReward& reward);

    /// Ignored while a calendar slides.
    void OnClickOkButton();
    void Bind(Fields& f) override;

protected:
    void OnCreate() override;

private:
    /// The shape of the day grid.
    struct Grid {
        float width = 0, spacing = 0;
        int columns = 0;
        void Bind(Fields& f);
    };

    void SetLoginBonusData();
    void PlaceDays(const OrsolResponse::LoginBonusData& calendar, orsol::SoundHelper::SeID stampSound);
    void Slide(float fromX, float toX, Action then);
    void FinishSlideInAnimation();
    Routine LeaveAtOnce();

    Handle<Image> banner_;
    Handle<Node> period_, goAnimation_;
    Handle<Text> periodText_, getBonusText_;
    Handle<engine::GridLayout> listParent_;
    Grid narrowGrid_, wideGrid_;
    RefList<OrsolResponse::LoginBonusData> calendars_;
    int bonusNumber_ = 0;
    bool isAnimation_ = true;
};
