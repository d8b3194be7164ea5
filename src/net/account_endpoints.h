/*
 * Declares the requests for the account, the home screen and the master data. Each takes plain
 * values and, as its last argument, the caller's callback; the common parameters are added by the
 * implementation.
 */
#pragma once

#include "net/network_api.h"

namespace NetworkAPI {

// Account and home
void StatusCheck(Finished finished);
void Register(const std::string& name, const std::string& qevId, Finished finished);
void Login(Finished finished);
void GetLoginBonus(Finished finished);
// Also sets the stamina notification from the AP recovery time in the user data.
void GetHome(Finished finished);
void QevCheck(const std::string& qevId, Finished finished);
void DataLink(const std::string& invitationId, const std::string& password, const std::string& qevId, int isConfirm,
              Finished finished);
void SavePassword(const std::string& password, Finished finished);
// Sends both settings each time, so a caller that changes one must pass the present value of the
// other.
void SetSettings(const std::string& userName, int costumeAutoLock, Finished finished);
void SgMigration(const std::string& id, const std::string& pw, Finished finished);
void TutorialSkip(int skip, Finished finished);
void TutorialEnd(int no, Finished finished);
void GetHappyGift(int charaId, Finished finished);
void BeginSuddenEvent(int charaId, Finished finished);
void GetChallenges(Finished finished);
void GetChallengeReward(int id, int scheduleId, Finished finished);

// Master data
void FileList(int offset, int length, Finished finished);
void GetLevelTable(Finished finished);
// The two arguments have to match; the four wrappers below each supply a matching pair.
void GetMaster(NetworkConst::API api, int masterId, Finished finished);
void GetMiruModeMaster(Finished finished);
void GetOptionNamesMaster(Finished finished);
void GetItemMaster(Finished finished);
void GetExchangeItemMaster(Finished finished);

}  // namespace NetworkAPI
