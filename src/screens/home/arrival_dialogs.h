#pragma once

#include "data/records.h"
#include "ui/popups/base_dialog.h"

/// The popups that may be due on arriving home. They are made but not shown.
namespace ArrivalDialogs {

using Dialog = Handle<Orsol::UI::BaseDialog>;

/// What a date has brought, in the order of showing. Also takes the member's new affection into the member list.
std::vector<Dialog> HappyGiftResult(const OrsolResponse::HappyGiftResult& result,
                                    const OrsolResponse::UserChara& before);
/// The medals earned by supporting other players.
Dialog FriendPoints(int getPoint, int totalPoint, int supporterCount);

}  // namespace ArrivalDialogs
