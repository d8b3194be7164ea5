#pragma once

#include "data/records/gift.h"
#include "engine/engine.h"
#include "engine/ui/ui.h"

/// The player's free and paid gems, with those that will expire and those that have.
class MenuPurchaseInfo : public Component {
public:
    ENGINE_MEMBER_ENUM(ContentType, Schedule, LostInfo)

    /// The dated amounts, or `otherwise` when there are none.
    static std::string Describe(const RefList<OrsolResponse::UserGemsInfo>& entries, const std::string& otherwise);

    void Bind(Fields& f) override;

protected:
    void OnStart() override;

private:
    Routine GetGemLostInfo();
    void ShowContent(ContentType type);
    void OnSwitchButtonClicked();
    void OnClickGemInfoButton();

    Handle<Text> freeGemsText_, paidGemsText_, label_, content_;
    ContentType contentType_ = ContentType::Schedule;
    std::string contentSchedule_, contentLostInfo_;
};
