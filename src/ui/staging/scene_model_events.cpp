/*
 * Gives scenes their start-up step: two components start a stage script, and the third prepares
 * clock, saved data and options.
 */
#include "ui/staging/scene_model_events.h"

#include "app/local_save_data.h"
#include "app/option_util.h"
#include "data/local_date_time.h"
#include "stage/dvn/dvn.h"

ENGINE_COMPONENT(CommonSceneModelEvent);
ENGINE_COMPONENT(FadeSceneModelEvent);
ENGINE_COMPONENT(Talk);

void CommonSceneModelEvent::OnStart() {
    if (dvn::Stage().CommonData().IsDone) StartScript(kEmptyStage);
}

void FadeSceneModelEvent::OnStart() { StartScript("Init/init_fade"); }

void Talk::OnCreate() {
    LocalDateTime::SetTime(0);
    // The store is initialized before it is read, and the options load last.
    LocalDataManager::Initialize();
    LocalDataManager::Read(LocalSaveData::DATA_NAME);
    OptionUtil::Load();
}
