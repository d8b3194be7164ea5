/*
 * Fills a list of plates from the costumes left in SpecificCostumeArgments, which must be set
 * before the scene starts because OnStart reads them there.
 */
#include "screens/item/specific_costume.h"

#include "data/chara_util.h"
#include "data/screen_arguments.h"

ENGINE_COMPONENT(SpecificCostumePlate);
ENGINE_COMPONENT(SpecificCostume);

void SpecificCostumePlate::Bind(Fields& f) {
    f("costumeIcon", costumeIcon_);
    f("characterName", characterName_);
    f("costumeName", costumeName_);
    f("specificType", specificType_);
    f("specificRate", specificRate_);
}

void SpecificCostumePlate::SetData(const Ref<OrsolResponse::EventCostume>& costume) {
    // The plate shows no stats, so the icon can do without her.
    costumeIcon_->SetData(nullptr, costume, true);
    const auto chara = CharaUtil::GetUserChara(costume->charaId);
    // Without a character record of the user's, the name comes from the costume's own record.
    characterName_->text = chara ? chara->name : costume->charaName;
    costumeName_->text = costume->name;
    const bool forPoints = costume->eventPointRate > 0;
    // The point rate wins when it is positive; otherwise the item rate is used. With 0 and 1.5 the
    // plate shows the item label and 1.5倍, and with neither positive both texts stay empty.
    const float rate = forPoints ? costume->eventPointRate : costume->eventItemRate;
    specificType_->text = rate <= 0 ? "" : forPoints ? "貢献度獲得倍率" : "イベントアイテム獲得倍率";
    specificRate_->text = rate <= 0 ? "" : Format("{0}倍", rate);
}

void SpecificCostume::OnStart() {
    const auto costumes = SpecificCostumeArgments::eventCostumes;
    costumes_->FillWith<SpecificCostumePlate>(
        this, [costumes](SpecificCostumePlate& plate, int index) { plate.SetData(costumes[index]); });
    costumes_->Show(costumes.size());
}
