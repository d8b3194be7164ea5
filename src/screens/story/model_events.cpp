/*
 * Starts the stage script that suits each screen, as its component is created or started. The
 * drivers differ mainly in the script and arguments they choose, and some look at the scene the
 * player came from to avoid staging a member twice. The gacha and vote drivers also take later
 * calls from their screens, while the last component prepares local data instead of a stage.
 */
#include "screens/story/model_events.h"

#include "app/local_save_data.h"
#include "app/option_util.h"
#include "app/scene_control_helper.h"
#include "data/chara_util.h"
#include "data/game_data.h"
#include "data/local_date_time.h"
#include "stage/controller/performer.h"
#include "stage/dvn/dvn.h"
#include "stage/dvn/utility.h"

using Kp::SceneID;

ENGINE_COMPONENT(CommonSceneModelEvent);
ENGINE_COMPONENT(FadeSceneModelEvent);
ENGINE_COMPONENT(TitleSceneModelEvent);
ENGINE_COMPONENT(GachaTopModelEvent);
ENGINE_COMPONENT(VoteTopModelEvent);
ENGINE_COMPONENT(DioramaTopModelEvent);
ENGINE_COMPONENT(MemberDetailsModelEvent);
ENGINE_COMPONENT(MemberCommonModelEvent);
ENGINE_COMPONENT(Talk);

namespace {

constexpr const char* kEmptyStage = "Init/init_common_scene";

// Reads the user's own record of the member, so the costume is the one she has equipped. The
// record is used unchecked: `charaDetailsCharaId` must name a member it can find.
dvn::Arguments DetailsArguments() {
    const auto chara = CharaUtil::GetUserChara(GameData::charaDetailsCharaId);
    return dvn::Args(chara->charaId, chara->equippedCostumeId, StagedMember::kChosenBank);
}

}  // namespace

void CommonSceneModelEvent::OnStart() {
    // Asked once, at the start; if the flag is not set by then, this driver starts nothing later.
    if (dvn::Stage().CommonData().IsDone) StartScript(kEmptyStage);
}

void FadeSceneModelEvent::OnStart() { StartScript("Init/init_fade"); }

void TitleSceneModelEvent::OnStart() {
    constexpr float kFadeSeconds = 0.3f;
    // The stage is emptied before the fade uncovers the screen, so nothing left over from it comes
    // into view.
    dvn::DvnManager::Instance()->RemoveAll();
    dvn::Utility::FadeIn(nullptr, kFadeSeconds);
}

// Begins with an empty stage; the later calls replace whatever script is current, so the partner
// and a costume can follow each other in either order.
void GachaTopModelEvent::OnCreate() { StartScript(kEmptyStage); }

void GachaTopModelEvent::StartTopScript() { ReplaceScript("Gacha/top", StagedMember::Partner()); }

void GachaTopModelEvent::StartDetailScript(int charaId, int costumeId) {
    ReplaceScript("Gacha/detail", dvn::Args(StagedMember::kChosenBank, charaId, costumeId));
}

void VoteTopModelEvent::OnCreate() {
    const SceneID from = SceneControlHelper::GetOldSceneID();
    const bool alreadyStaged = from == SceneID::VOTETOP || from == SceneID::VOTERANKING;
    // Only for a fresh entry, since a player moving between the vote's screens already has the
    // stage in view.
    if (!alreadyStaged) dvn::Utility::Fade(1);
    StartScript("Event/VotePopularity2018s/top",
                dvn::Args(StagedMember::kPartnerBank, StagedMember::PartnerId(), alreadyStaged));
}

void VoteTopModelEvent::VoteTop() { dvn::Stage().SetVisible(StagedMember::kPartnerBank, dvn::Type::Chara, true); }

void VoteTopModelEvent::VoteSelect(int voteCharaId) {
    const auto partner =
        dvn::Stage().GetComponent<orsol::controller::Performer>(StagedMember::kPartnerBank, dvn::Type::Chara);
    if (partner->ID() != voteCharaId) partner->Enable(false);
}

void DioramaTopModelEvent::OnCreate() {
    const bool alreadyStaged = SceneControlHelper::GetOldSceneID() == SceneID::VOTETOP;
    if (!alreadyStaged) dvn::Utility::Fade(1);
    auto args = StagedMember::Partner();
    // The flag must stay last, behind the partner's own arguments, because the script receives
    // them by position.
    args.push_back(engine::ToString(alreadyStaged));
    StartScript("IncDiorama/top", std::move(args));
}

void MemberDetailsModelEvent::OnStart() { StartScript("Member/Details/details_start", DetailsArguments()); }

void MemberCommonModelEvent::OnStart() {
    // A scene recorded here means that the player came back by a pop, so the full staging runs
    // again. Otherwise the second script is enough.
    if (SceneControlHelper::GetPopBeforeSceneID() != SceneID::NON_SCENE) return MemberDetailsModelEvent::OnStart();
    StartScript("Member/Details/details_start2", DetailsArguments());
}

void Talk::OnCreate() {
    // Keep this order: the local data is set up, then read, and only then are the options loaded.
    LocalDateTime::SetTime(0);
    LocalDataManager::Initialize();
    LocalDataManager::Read(LocalSaveData::DATA_NAME);
    OptionUtil::Load();
}
