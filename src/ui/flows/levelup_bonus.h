#pragma once

#include "data/records/member.h"
#include "ui/popups/base_dialog.h"

/// A reply lists gems, gold and friend points gift by gift.
int Total(const List<int>& amounts);

/// Appends the unshown popups that tell what a member's new levels bring, for `CharaUtil::ShowWindow`.
void AddLevelupBonus(std::vector<Handle<Orsol::UI::BaseDialog>>& dialogs,
                     const OrsolResponse::MemberLevelupBonus& bonus);
