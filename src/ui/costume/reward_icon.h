#pragma once

#include "data/const.h"
#include "data/records/quest.h"
#include "engine/ui/graphic.h"

class CostumeIconA;

/// For a tile with one image: the item icon, or a costume's large picture. Other types leave it blank.
void LoadRewardPicture(Const::RewardType type, int id, const Handle<engine::Image>& image);

/// Shows a reward as its item icon or, for a costume, as a costume icon, which it makes on first need. Its node is
/// the container of that icon. The widget `RewardSlot` supplies the fields.
class RewardIconView : public Component {
public:
    /// An absent reward shows nothing.
    void Show(const Ref<OrsolResponse::QuestRewardIcon>& reward);

    void Bind(Fields& f) override;

private:
    Handle<engine::Image> itemImage_;
    float costumeScale_ = 1;
    Handle<CostumeIconA> costumeIcon_;
};
