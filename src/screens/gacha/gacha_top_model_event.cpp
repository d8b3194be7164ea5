/*
 * Chooses the script for the gacha screen's stage, which starts out empty and then shows either
 * the partner or an offered costume.
 */
#include "screens/gacha/gacha_top_model_event.h"

#include "stage/dvn/dvn.h"

ENGINE_COMPONENT(GachaTopModelEvent);

void GachaTopModelEvent::OnCreate() { StartScript(kEmptyStage); }

void GachaTopModelEvent::StartTopScript() { ReplaceScript("Gacha/top", StagedMember::Partner()); }

void GachaTopModelEvent::StartDetailScript(int charaId, int costumeId) {
    ReplaceScript("Gacha/detail", dvn::Args(StagedMember::kChosenBank, charaId, costumeId));
}
