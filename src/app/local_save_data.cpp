/*
 * Turns the device's save record into JSON and back, makes its defaults and GUIDs, and tells the
 * player when a read or a write has failed. The constructor supplies the defaults, `Deserialize`
 * lays the stored values over them, and `Serialize` has to use the same keys or a value is lost
 * between two runs. Lists cross as JSON text inside a string member. The two failure handlers only
 * show a notice and change no field.
 */
#include "app/local_save_data.h"

#include "app/ports.h"
#include "kp/device.h"

using Kp::Json;
using StoreFault = engine::StoreError::Kind;

namespace {

// A device with 2048 MB falls below this and starts with light type 1; one with 3072 MB starts
// with 0.
constexpr int kLightModeMegabytes = 2050;
constexpr int kLastSortPriority = 3;

/// Lists are stored as JSON text inside the JSON.
template <class T>
std::string ListText(const std::vector<T>& list) {
    return Json(Json::Array(list.begin(), list.end())).Dump();
}

template <class T>
std::vector<T> ReadList(const std::string& text, T (Json::*read)() const) {
    std::vector<T> list;
    // A stored "0" stands for an empty list. Parsed as it is, it would give a number instead of an
    // array.
    const auto items = Json::Parse(text == "0" ? "[]" : text);
    for (const auto& item : items.AsArray()) list.push_back((item.*read)());
    return list;
}

int SortPriority(const Json& stored) {
    const int priority = stored.AsInt();
    // 0 to 3 pass unchanged, while 4 or -1 falls back to 0, so a stray stored value does not reach
    // the sorting.
    return priority >= 0 && priority <= kLastSortPriority ? priority : 0;
}

/// The game never replaces a store that it cannot use, so the player must be told what to do.
std::string Remedy(StoreFault fault) {
    if (fault == StoreFault::Corrupt) return "store.sqlite が壊れています。\n別の場所に移して、起動し直してください。";
    // A fault that is neither `Corrupt` nor `Full` gets the advice about the location and its
    // access rights.
    return fault == StoreFault::Full ? "空き容量と保存先をご確認ください。"
                                     : "保存先とそのアクセス権をご確認ください。";
}

}  // namespace

LocalSaveData::LocalSaveData() {
    dataName = DATA_NAME;
    // Only a default: a stored "light_flag2" replaces it in `Deserialize`.
    LightType = Kp::Device::Current().SystemMemoryMegabytes() < kLightModeMegabytes ? 1 : 0;
}

void LocalSaveData::Init() {
    // The constructor runs again here, so the light type is chosen anew from the device's memory.
    LocalSaveData fresh;
    // Copies the base part alone, so that what `LocalData` holds survives the assignment at the
    // end. The chosen sortie deck is carried over too.
    static_cast<LocalData&>(fresh) = *this;
    fresh.SelectedSortieDeckId = SelectedSortieDeckId;
    fresh.HiddenGachaGroupIds = HiddenGachaGroupIds;
    *this = fresh;
}

std::string LocalSaveData::GenGUID() {
    auto bytes = Kp::SecureRandomBytes(16);
    // The upper half of byte 6 holds the version: 0xAB becomes 0x4B, so the 13th digit is 4.
    bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);
    // The top two bits of byte 8 are set to binary 10, the variant: 0xFF becomes 0xBF and 0x12
    // becomes 0x92.
    bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
    return Kp::ToHex(bytes);
}

std::optional<Json::Object> LocalSaveData::Serialize() {
    // `SelectedSortieDeckId` is left out on purpose, as its declaration says. A new stored field
    // needs an entry here and a read in `Deserialize`.
    return Json::Object{
        {"guid", GUID},
        {"user_id", UserID},
        {"sound_flag", SoundFlag},
        {"bgm_volume", BgmVolume},
        {"se_volume", SeVolume},
        {"voice_volume", VoiceVolume},
        {"other_effects_flag", EffectsFlag},
        {"battle_effects_flag", BattleEffectsFlag},
        {"gacha_effects_flag", GachaEffectsFlag},
        {"light_flag2", LightType},
        {"ss_type", SSType},
        {"notify_flag", NotifyFlag},
        {"selected_deck_id", SelectedDeckId},
        {"invitation_id", InivitationID},
        {"hidden_info_banners", ListText(HiddenInfoBanners)},
        {"selected_mission_tab", SelectedMissionTabId},
        {"selected_member_mission_chara", SelectedMemberMissionCharaId},
        {"hidden_gacha_group_ids", ListText(HiddenGachaGroupIds)},
        {"followlist_sort", FollowListSortPriority},
        {"profile_sort", ProfileListSortPriority},
    };
}

void LocalSaveData::Deserialize(const Json& dic) {
    // Everything is read into a copy that is assigned last, so an exception on the way leaves this
    // record as it was.
    auto read = *this;
    read.GUID = GetString(dic, "guid");
    read.UserID = GetString(dic, "user_id");
    read.SoundFlag = dic["sound_flag"].AsBool();
    read.BgmVolume = dic["bgm_volume"].AsFloat();
    read.SeVolume = dic["se_volume"].AsFloat();
    read.VoiceVolume = dic["voice_volume"].AsFloat();
    read.EffectsFlag = dic["other_effects_flag"].AsBool();
    read.BattleEffectsFlag = dic["battle_effects_flag"].AsBool();
    read.GachaEffectsFlag = dic["gacha_effects_flag"].AsBool();
    read.LightType = dic["light_flag2"].AsInt();
    read.SSType = dic["ss_type"].AsInt();
    read.NotifyFlag = dic["notify_flag"].AsBool();
    // Deck ids start at 1, so a stored 0 becomes 1.
    read.SelectedDeckId = std::max(dic["selected_deck_id"].AsInt(), 1);
    read.InivitationID = GetString(dic, "invitation_id");
    // A stored "0" means that there is no invitation.
    if (read.InivitationID == "0") read.InivitationID.clear();
    read.HiddenInfoBanners = ReadList(GetString(dic, "hidden_info_banners"), &Json::AsString);
    read.SelectedMissionTabId = dic["selected_mission_tab"].AsInt();
    read.SelectedMemberMissionCharaId = dic["selected_member_mission_chara"].AsInt();
    read.HiddenGachaGroupIds = ReadList(GetString(dic, "hidden_gacha_group_ids"), &Json::AsInt);
    read.FollowListSortPriority = SortPriority(dic["followlist_sort"]);
    read.ProfileListSortPriority = SortPriority(dic["profile_sort"]);
    *this = std::move(read);
}

void LocalSaveData::OnReadFailed(std::optional<StoreFault> storeFault) {
    // An account that is still in memory is stored again by the next write.
    if (!UserID.empty()) return;
    Notices::Show("データエラー",
                  "端末のセーブデータを読み込めませんでした。\n" +
                      (storeFault ? Remedy(*storeFault) : "以前のデータで遊ぶには「データ連携」をご利用ください。"));
}

void LocalSaveData::OnWriteFailed(std::optional<StoreFault> storeFault) {
    Notices::Show("データエラー", "端末にデータを保存できませんでした。\n" + (storeFault ? Remedy(*storeFault) : ""));
}
