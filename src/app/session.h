#pragma once

#include "engine/engine.h"

/// The way from the device's account into the game, for the title and the tutorial. The routines give false when the
/// player has given up on an error.
namespace Session {

/// Gives the API client the ids of the device's account record.
void UseStoredAccount();
/// Makes this the device's account: stores it, and gives it to the API client.
void StoreAccount(const std::string& userId, const std::string& guid, const std::string& invitationId);
/// Whether a new account could be stored now. If not, the player has been told that the device cannot save, or led to
/// the title because another window has made an account meanwhile.
bool CanStoreNewAccount();

Task<bool> Login();
/// Leaves it in `LoginBonusArgument`.
Task<bool> GetLoginBonus();
/// Fills in the loading scene's argument: all that a session needs, then the login bonus if one waits, or else home.
void PrepareLoading();

}  // namespace Session
