#pragma once

#include "data/records/gift.h"
#include "ui/costume/costume_icon.h"
#include "ui/widgets/button_effects.h"

/// The icon of what a gift holds: an item, a costume, an outfit, or nothing that can be shown.
class PresentIcon : public Component {
public:
    ENGINE_MEMBER_ENUM(GiftType, None, Item, Costume, ModelCostume)

    static GiftType TypeOf(const Ref<OrsolResponse::Present>& present);
    /// The gift's name with its count or, in type of that size, the member that it is for.
    static std::string NameOf(const OrsolResponse::Gift& gift, int memberSize,
                              std::string OrsolResponse::UserChara::*memberName);

    void Show(const Ref<OrsolResponse::Present>& present);
    void Bind(Fields& f) override;

private:
    Handle<Image> giftIcon_;
    Handle<CostumeIconA> costumeIcon_;
    Handle<ModelCostumeIcon> modelCostumeIcon_;
};

/// A gift that waits, or one that has been received.
class GiftPlate : public Component {
public:
    /// Gets the id of the one gift.
    Callback<std::vector<int>> onClickReceive;

    void SetData(const OrsolResponse::Gift& gift);
    void SetData(const OrsolResponse::GiftHistory& received);
    void Bind(Fields& f) override;

private:
    void Show(OrsolResponse::Gift gift, int memberSize, std::string time);
    void OnClickPlateButton();

    Handle<PresentIcon> presentIcon_;
    Handle<Text> giftName_, giftTitle_, timeText_, buttonLabel_;
    Handle<ButtonSpriteSwap> plateButton_;
    /// A received gift has the id 0.
    OrsolResponse::Gift gift_;
};

class MessagePlate : public Component {
public:
    Callback<Ref<OrsolResponse::Message>> onClickConfirm;

    void SetData(Ref<OrsolResponse::Message> message);
    void Bind(Fields& f) override;

private:
    void OnClickConfirm();

    Handle<Node> goNewBadge_;
    Handle<Text> messageTitle_, endDateText_;
    Ref<OrsolResponse::Message> message_;
};
