/*
 * Tests a name against two patterns for paired tags and, on a match, opens a popup and refuses it.
 */
#include "ui/flows/nickname.h"

#include <regex>

#include "ui/popups/confirm_dialog.h"

namespace Nickname {

bool HasMarkup(const std::string& name) {
    // `\1` demands a closing tag of the same name: "<b>x</b>" matches, "<b>x</i>" does not.
    return std::regex_search(name, std::regex(R"((b|i)>.*?</\1>)", std::regex::icase)) ||
           std::regex_search(name, std::regex(R"(<(size|color)=.*?>.*?</\1>)"));
}

bool Check(const std::string& name) {
    if (!HasMarkup(name)) return true;
    Orsol::UI::ConfirmDialog::CreateOkDialog("ニックネーム", "ニックネームに使用できない文字が\n含まれています。")
        ->Show();
    return false;
}

}  // namespace Nickname
