/*
 * Carries out "#script download": Boot checks the line and sets up the load, and Update polls it
 * until the fetched text can replace the line or an error is set.
 */
#include "stage/dvn/commands/script_download.h"

#include "stage/dvn/adv_info.h"
#include "stage/dvn/dvn_main.h"

namespace dvn {

Script::Script(DvnMain& script) : Command(Type::Download), script_(script) {}

void Script::Boot(const Words& fields) {
    path_ = fields[2];
    key_ = AdvInfo::GetDownloadFilePath(path_);
    if (fields[1] != "download" || key_.empty()) throw ScriptError("#script cannot {0} {1}", fields[1], path_);
    pack_.emplace(AdvInfo::PackPath(key_));
}

void Script::Update(float) {
    if (!pack_->IsDone()) return;
    auto& variables = Variables();
    const auto& pack = pack_->Result().GetAsset();
    if (!pack) return variables.SetError("6000", key_);
    // Counts on key_ being the start of the path: with key "a/b" and path "a/b/c", the + 1 skips
    // the slash and leaves "c".
    const auto file = path_.substr(key_.size() + 1);
    const auto text = AdvInfo::ReadScriptAsset(*pack, file);
    if (!text) return variables.SetError("6500", file);

    (*variables.DownloadScriptDic)[key_] = pack;
    // Index must still be at this command's line, as ReplaceLine writes there.
    script_->ReplaceLine(AdvInfo::ConvertScript(*text, variables.Args, path_));
    Wait = false;
}

}  // namespace dvn
