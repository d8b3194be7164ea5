/*
 * Sends notices to the connected port, or to the log as warnings.
 */
#include "app/ports.h"

void Notices::Show(const std::string& title, const std::string& message) {
    if (auto* notices = Find())
        notices->ShowOkDialog(title, message);
    else
        Log::Warning("{0}: {1}", title, message);
}

void Notices::ShowNotAvailable() { Show("お知らせ", "この機能は現在ご利用いただけません。"); }
