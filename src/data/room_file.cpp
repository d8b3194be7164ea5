/*
 * Turns a room into one sealed run of bytes and back. Writing joins the header's and the items'
 * JSON, appends both lengths, compresses, encrypts and appends the cipher text's length; a picture
 * may stand in front. Reading takes the lengths from the end, since each one follows what it
 * measures, and brings the parsed values within limits. Bytes that break this layout raise
 * `DataError`, which `IsReadable` turns into false.
 */
#include "data/room_file.h"

#include <charconv>
#include <cstring>

#include "data/chara_util.h"
#include "data/game_data.h"
#include "kp/gzip_api.h"

namespace Diorama {
namespace {

using Kp::DataError;
using Kp::Json;

// 1 MiB, the bound on the cipher text and, separately, on the text it inflates to, as a short
// cipher text can unpack to a very long one.
constexpr std::size_t kMaxTextBytes = 1 << 20;
constexpr int kMaxNameLength = 64;
// `kMaxFov` stays below 180 degrees, where a perspective view has no finite width. `kLeastScale`
// stays above 0 so that an item keeps some size.
constexpr float kFarthest = 1000, kLeastScale = 0.001f, kMaxScale = 100, kMaxSpeed = 10, kMaxFov = 170;

// Limits each axis on its own, so (2500, 0, -3) becomes (1000, 0, -3).
Vec3 Place(const Json& json) { return glm::clamp(json.AsVector3(), -kFarthest, kFarthest); }

// The remainder keeps its sign and the direction stays the same: 725 becomes 5 and -370 becomes
// -10.
Vec3 Angles(const Json& json) {
    const Vec3 angles = json.AsVector3();
    return {std::fmod(angles.x, 360.f), std::fmod(angles.y, 360.f), std::fmod(angles.z, 360.f)};
}

// Drops the control characters before it cuts, so they take up none of the allowed length.
std::string ShortText(const Json& json, int length = kMaxNameLength) {
    return engine::Substring(engine::WithoutControls(json.AsString()), 0, length);
}

// A refused name becomes empty instead of raising an error, so the rest of the item still loads. A
// slash inside is allowed: "a/b" passes, "/a" and "a/../b" do not.
std::string AssetName(const Json& json) {
    const std::string name = json.AsString();
    // Takes the character as unsigned, for as a signed one each byte of a non-ASCII UTF-8 letter
    // would be negative and count as a control character.
    const auto isUnsafe = [](unsigned char c) { return c < ' ' || c == 0x7f || std::strchr("\\?#%", c); };
    const bool unsafe = name.size() > kMaxNameLength || name.starts_with('/') || engine::Contains(name, "..") ||
                        std::ranges::any_of(name, isUnsafe);
    return unsafe ? "" : name;
}

/// Null for an entry that the array lacks.
const Json& Entry(const Json& array, std::size_t index) {
    // Static, because the caller gets a reference that has to outlive this call.
    static const Json missing;
    return !array.IsNull() && index < array.AsArray().size() ? array.AsArray()[index] : missing;
}

/// Takes "," and a decimal number off the end of the text.
std::size_t TakeLength(std::string_view& text) {
    // The last comma counts, so commas earlier in the JSON or the cipher text do not matter.
    const auto comma = text.rfind(',');
    if (comma == text.npos) throw DataError("a room file lacks a length");
    std::size_t length = 0;
    const auto [end, error] = std::from_chars(text.data() + comma + 1, text.data() + text.size(), length);
    // Both checks are needed: the error covers an empty, signed or overflowing number, the end
    // pointer a number with something after it, such as "12x".
    if (error != std::errc() || end != text.data() + text.size()) throw DataError("a room file's length is no number");
    text = text.substr(0, comma);
    return length;
}

/// Takes so many UTF-16 units off the front of the text.
std::string_view TakeUnits(std::string_view& text, std::size_t units) {
    // `end` counts bytes and `taken` counts UTF-16 units, in which a character above 0xffff is a
    // pair and counts as 2.
    std::size_t end = 0, taken = 0;
    while (taken < units && end < text.size()) taken += engine::NextCharacter(text, end) > 0xffff ? 2 : 1;
    // Also fails where the length would split a pair: asked for 1 unit at such a character, the
    // loop takes 2.
    if (taken != units) throw DataError("a room file's text is not as long as it says");
    const auto front = text.substr(0, end);
    text.remove_prefix(end);
    return front;
}

}  // namespace

// The keys have to match those in `FromJson`, or a value is written and not found again.
Json RoomHeader::ToJson() const {
    return Json::Object{{"InvitationId", InvitationId},
                        {"Ver", Ver},
                        {"ProductId", ProductId},
                        {"Title", Title},
                        {"Time", Time},
                        {"Name", Name},
                        {"CameraPos", CameraPos},
                        {"CameraTargetPos", CameraTargetPos},
                        {"CameraFov", CameraFov}};
}

RoomHeader RoomHeader::FromJson(const Json& json) {
    return {.InvitationId = ShortText(json["InvitationId"]),
            .Ver = json["Ver"].AsInt(),
            .ProductId = json["ProductId"].AsInt(),
            .Title = ShortText(json["Title"], kMaxTitleLength),
            .Time = json["Time"].AsInt64(),
            .Name = ShortText(json["Name"]),
            .CameraPos = Place(json["CameraPos"]),
            .CameraTargetPos = Place(json["CameraTargetPos"]),
            .CameraFov = std::min(json["CameraFov"].AsFloat(), kMaxFov)};
}

// Half the index, rounded down, gives the step and its parity the side: 0 and 1 point straight
// ahead, 2 gives 20 degrees, 3 gives -20, 4 gives 40 and 5 gives -40.
Vec3 StageData::GetLoadPos(int loadIndex) {
    const float degrees = (loadIndex % 2 == 0 ? 20.f : -20.f) * static_cast<float>(loadIndex / 2);
    return engine::AngleAxis(degrees, engine::kUp) * engine::kForward;
}

StageData StageData::Create(int loadIndex, StaresListType type, int staresNo) {
    using enum StaresListType;
    // The scale, and below it the motion speed, are set because their defaults of 0 would leave an
    // item without size or its motion standing still.
    StageData data{.No = staresNo, .type = type, .Scale = 1};
    if (type == Unique || type == Object || type == Chara) data.Pos = GetLoadPos(loadIndex);
    if (type == Unique || type == Chara) data.MotionSpeed = 1;
    if (type == Unique) data.MotionName = "ene_wait";
    if (type == Chara) {
        // The list can be null, and the lookup can find no one; either way the motion is
        // "m_standup_idle_1".
        const auto member = GameData::userCharaList ? CharaUtil::GetUserChara(staresNo) : nullptr;
        data.Accessory = true;
        data.FacialName = "normal";
        data.MotionName = Format("m_standup_idle_{0}", member ? member->idle : 1);
    }
    return data;
}

// The type goes out as its number, so renumbering `StaresListType` would change what saved rooms
// mean.
Json StageData::ToJson() const {
    return Json::Object{{"No", No},
                        {"type", static_cast<int>(type)},
                        {"Bank", Bank},
                        {"Holds", Json::Array{Holds[0], Holds[1]}},
                        {"HoldPos", Json::Array{HoldPos[0], HoldPos[1]}},
                        {"CostumeId", CostumeId},
                        {"Accessory", Accessory},
                        {"FacialNo", FacialNo},
                        {"MotionNo", MotionNo},
                        {"FacialName", FacialName},
                        {"MotionName", MotionName},
                        {"MotionNormalize", MotionNormalize},
                        {"MotionSpeed", MotionSpeed},
                        {"Pos", Pos},
                        {"Rotation", Rotation},
                        {"Scale", Scale},
                        {"Lock", Lock}};
}

// Numbers out of range move to the nearest limit: a speed of 15 becomes 10, a negative one 0. The
// scale loses its sign first, so -2 becomes 2, and 0 becomes 0.001. `Entry` keeps a short `Holds`
// or `HoldPos` from being read past its end.
StageData StageData::FromJson(const Json& json) {
    return {.No = json["No"].AsInt(),
            .type = static_cast<StaresListType>(json["type"].AsInt()),
            .Bank = json["Bank"].AsInt(),
            .Holds = {Entry(json["Holds"], 0).AsBool(), Entry(json["Holds"], 1).AsBool()},
            .HoldPos = {Place(Entry(json["HoldPos"], 0)), Place(Entry(json["HoldPos"], 1))},
            .CostumeId = json["CostumeId"].AsInt(),
            .Accessory = json["Accessory"].AsBool(),
            .FacialNo = json["FacialNo"].AsInt(),
            .MotionNo = json["MotionNo"].AsInt(),
            .FacialName = AssetName(json["FacialName"]),
            .MotionName = AssetName(json["MotionName"]),
            .MotionNormalize = engine::Clamp01(json["MotionNormalize"].AsFloat()),
            .MotionSpeed = engine::Clamp(json["MotionSpeed"].AsFloat(), 0, kMaxSpeed),
            .Pos = Place(json["Pos"]),
            .Rotation = Angles(json["Rotation"]),
            .Scale = engine::Clamp(std::abs(json["Scale"].AsFloat()), kLeastScale, kMaxScale),
            .Lock = json["Lock"].AsBool()};
}

Bytes RoomFile::Seal(std::string_view headerJson, std::string_view itemsJson, const Kp::Settings& keys) {
    // The header's length comes before the items': `{"a":1}` and `[]` give `{"a":1}[],7,2`.
    const auto text = Format("{0}{1},{2},{3}", headerJson, itemsJson, engine::Utf16Length(headerJson),
                             engine::Utf16Length(itemsJson));
    // Compresses first, because encrypted bytes hardly shrink.
    const auto cipher =
        Kp::Crypt::EnCrypt(Kp::GZipApi::Compress(text), Kp::PaddingMode::PKCS7, keys.bodyKey, keys.bodyIv);
    // The size is taken after padding, so it is exactly what `Read` has to cut off.
    return cipher + "," + std::to_string(cipher.size());
}

// The picture's length is not stored, as `Read` finds the cipher text from the end.
Bytes RoomFile::Write(std::string_view picture, const Kp::Settings& keys) const {
    return Bytes(picture) + Seal(JsonHelper::ToJson(header), JsonHelper::ToJson(items), keys);
}

RoomFile RoomFile::Read(std::string_view bytes, const Kp::Settings& keys) {
    const auto cipherLength = TakeLength(bytes);
    // Has to come before the cut below, where a length greater than the bytes left would wrap the
    // unsigned subtraction around.
    if (cipherLength > std::min(bytes.size(), kMaxTextBytes)) throw DataError("a room file's cipher text is too long");
    const auto packed = Kp::Crypt::Decrypt(bytes.substr(bytes.size() - cipherLength), Kp::PaddingMode::PKCS7,
                                           keys.bodyKey, keys.bodyIv);
    const auto plain = Kp::GZipApi::Decompress(packed, kMaxTextBytes);

    // A view into `plain`, which has to live until both texts are parsed.
    std::string_view text = plain;
    // The lengths come off the end, so the items' is first; the texts come off the front, so the
    // header is first.
    const auto itemsLength = TakeLength(text);
    const auto headerLength = TakeLength(text);
    RoomFile room{.header = JsonHelper::FromJson<RoomHeader>(TakeUnits(text, headerLength))};
    room.items = JsonHelper::ListFromJson<StageData>(TakeUnits(text, itemsLength), kMaxItems);
    return room;
}

// Does the whole work of `Read` and drops the room. Exceptions of other types pass through.
bool RoomFile::IsReadable(std::string_view bytes, const Kp::Settings& keys) {
    try {
        Read(bytes, keys);
        return true;
    } catch (const DataError&) {
        return false;
    }
}

}  // namespace Diorama
