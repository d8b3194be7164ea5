/*
 * Sends the account, home and master data requests, with a function for each. A request with
 * fields of its own passes them through BeforeCommon or AfterCommon, and the others send the
 * common parameters alone. Send then receives the API value, the parameters and the caller's
 * callback. Its last argument, where given, is either kNoSteps or a step that works on user data.
 */
#include "net/account_endpoints.h"

#include "data/api.h"
#include "data/const.h"
#include "data/records/player.h"
#include "kp/push_manager.h"
#include "net/endpoint.h"

namespace NetworkAPI {
namespace {

// Has the form of a user step, so that GetHome can hand it to Send. Each run passes the current AP
// recovery time on, which keeps the notification in line with the latest home data.
void ArmStaminaReminder(const UserDataRef& from) { PushManager::SetStaminaRecoveryNotification(from->apRecoveryTime); }

}  // namespace

// Account and home

void StatusCheck(Finished finished) { Send(API::Status, GetCommonParam(), finished, kNoSteps); }

void Register(const std::string& name, const std::string& qevId, Finished finished) {
    // kNoSteps takes the place of what Send uses when the last argument is left out, as it is in
    // Login.
    Send(API::Register, BeforeCommon({{"user_name", name}, {"qev_id", qevId}}), finished, kNoSteps);
}

void Login(Finished finished) { Send(API::Login, GetCommonParam(), finished); }

void GetLoginBonus(Finished finished) { Send(API::LoginBonus, GetCommonParam(), finished); }

void GetHome(Finished finished) { Send(API::GetHome, GetCommonParam(), finished, Shared(ArmStaminaReminder)); }

void QevCheck(const std::string& qevId, Finished finished) {
    Send(API::QevCheck, BeforeCommon({{"qev_id", qevId}}), finished, kNoSteps);
}

void DataLink(const std::string& invitationId, const std::string& password, const std::string& qevId, int isConfirm,
              Finished finished) {
    // isConfirm goes out as the number it is given, without a check, so the caller decides which
    // kind of call this is.
    Send(API::DataLink,
         AfterCommon(
             {{"invitation_id", invitationId}, {"password", password}, {"qev_id", qevId}, {"is_confirm", isConfirm}}),
         finished);
}

void SavePassword(const std::string& password, Finished finished) {
    Send(API::SetPassword, AfterCommon({{"password", password}}), finished);
}

void SetSettings(const std::string& userName, int costumeAutoLock, Finished finished) {
    // The second key is auto_lock, which differs from the parameter's name. Both values go out in
    // every call.
    Send(API::SetSettings, BeforeCommon({{"user_name", userName}, {"auto_lock", costumeAutoLock}}), finished);
}

void SgMigration(const std::string& id, const std::string& pw, Finished finished) {
    Send(API::SgMigration, AfterCommon({{"sg_id", id}, {"sg_pw", pw}}), finished);
}

void TutorialSkip(int skip, Finished finished) { Send(API::TutorialSkip, BeforeCommon({{"skip", skip}}), finished); }

void TutorialEnd(int no, Finished finished) { Send(API::TutorialEnd, BeforeCommon({{"no", no}}), finished); }

void GetHappyGift(int charaId, Finished finished) {
    Send(API::GetHappyGift, BeforeCommon({{"chara_id", charaId}}), finished);
}

void BeginSuddenEvent(int charaId, Finished finished) {
    Send(API::BeginSuddenEvent, BeforeCommon({{"chara_id", charaId}}), finished);
}

void GetChallenges(Finished finished) { Send(API::GetChallenges, GetCommonParam(), finished); }

void GetChallengeReward(int id, int scheduleId, Finished finished) {
    // The challenge is named by two numbers, its id and its schedule's; both are integers, so the
    // compiler won't notice if they are swapped.
    Send(API::GetChallengeReward, BeforeCommon({{"id", id}, {"schedule_id", scheduleId}}), finished);
}

// Master data

void FileList(int offset, int length, Finished finished) {
    // One call asks for one range, passed on unchecked. To read on, call again with a later
    // offset, such as 0 and 100, then 100 and 100.
    Send(API::FileList, AfterCommon({{"offset", offset}, {"length", length}}), finished);
}

// Unlike the requests made through GetMaster, this one sends no master_id and keeps Send's default
// steps.
void GetLevelTable(Finished finished) { Send(API::GetLevelTable, GetCommonParam(), finished); }

void GetMaster(NetworkConst::API api, int masterId, Finished finished) {
    // The common path of the wrappers below. The API value and the master_id are independent
    // arguments that nothing compares, so they must belong together; each wrapper fixes one such
    // pair.
    Send(api, BeforeCommon({{"master_id", masterId}}), finished, kNoSteps);
}

void GetMiruModeMaster(Finished finished) {
    // GetMaster takes a plain number, hence the cast of the enum value.
    GetMaster(API::GetMiruModeMaster, int(Const::MasterID::MiruMode), finished);
}

void GetOptionNamesMaster(Finished finished) {
    GetMaster(API::GetOptionNames, int(Const::MasterID::OptionNames), finished);
}

void GetItemMaster(Finished finished) { GetMaster(API::GetItemMaster, int(Const::MasterID::Item), finished); }

void GetExchangeItemMaster(Finished finished) {
    GetMaster(API::GetExchangeItemMaster, int(Const::MasterID::ExchangeItem), finished);
}

}  // namespace NetworkAPI
