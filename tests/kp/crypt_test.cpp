/*
 * Checks the cipher, digest, Base64, gzip and settings code mostly against values fixed in
 * advance, so that agreement with other programs is tested and not just a round trip. FromHex
 * turns the expected hex into bytes. Broken input has to end in DataError, or in SettingsError for
 * settings, whose message may name a member but must not repeat its value. The settings tests get
 * a complete JSON object from SettingsWith, which adds the one member a test is about.
 */
#include "kp/crypt.h"

#include "kp/gzip_api.h"
#include "kp/json.h"
#include "tests/kp/kp_test.h"

using Kp::DataError;
using Kp::GZipApi;
using Kp::PaddingMode;
using Kp::ToHex;
using namespace std::string_literals;

namespace {

// Two digits make one byte, so "1f8b" gives 0x1f and 0x8b. The digits must come in pairs, since a
// lone last digit would become a byte of its own.
Bytes FromHex(std::string_view hex) {
    Bytes bytes;
    for (std::size_t i = 0; i < hex.size(); i += 2)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

using CryptTest = KpTest;

TEST_F(CryptTest, AesMatchesNistSp800_38a) {
    const auto key = FromHex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4");
    const auto iv = FromHex("000102030405060708090a0b0c0d0e0f");
    // Two whole blocks, because PaddingMode::None needs a multiple of 16 bytes. The second block
    // also shows that the blocks are chained.
    const auto plain = FromHex("6bc1bee22e409f96e93d7e117393172aae2d8a571e03ac9c9eb76fac45af8e51");
    const auto cipher = FromHex("f58c4c04d6e5f1ba779eabfb5f7bfbd69cfc4e967edb808d679f777bc6702c7d");
    EXPECT_EQ(Kp::Crypt::EnCrypt(plain, PaddingMode::None, key, iv), cipher);
    EXPECT_EQ(Kp::Crypt::Decrypt(cipher, PaddingMode::None, key, iv), plain);
}

TEST_F(CryptTest, PaddedTextsMatchTheOpensslCommandAndDecryptWithAZeroTail) {
    const auto &key = Kp::Crypt::AesKey(), &iv = Kp::Crypt::AesIV();
    // The pair is copied because the loop resizes text. The five kana take 15 bytes in UTF-8, so
    // PKCS7 adds one byte, and decryption gives back all 16 with that last one as zero.
    for (auto [text, cipher] :
         {std::pair{""s, "LSn8/M/xtJ/0gWc9W1x7vA=="}, {"こんにちは", "4lh/ADydzfcgxvg6+Y2eRQ=="}}) {
        EXPECT_EQ(Kp::Crypt::EnCryptText(text, PaddingMode::PKCS7, key, iv), cipher);
        text.resize(16, '\0');
        EXPECT_EQ(Kp::Crypt::DecryptText(cipher, PaddingMode::PKCS7, key, iv), text);
    }
    // These fail at different stages: "AAAA" decodes to 3 bytes, which is no whole block, the long
    // one is a block that decrypts to bad padding, and the last is not Base64.
    for (const auto* bad : {"", "AAAA", "AAAAAAAAAAAAAAAAAAAAAA==", "not base64!"})
        EXPECT_THROW(Kp::Crypt::DecryptText(bad, PaddingMode::PKCS7, key, iv), DataError) << bad;
    EXPECT_THROW(Kp::Crypt::EnCrypt("x", PaddingMode::PKCS7, "short", iv), DataError);
}

TEST_F(CryptTest, DigestsMatchTheirStandards) {
    using Hash = Kp::Crypt::CalculateHashType;
    EXPECT_EQ(Kp::Crypt::CalculateMD5(Hash::MD5, "abc"), "900150983cd24fb0d6963f7d28e17f72");
    // With true as the third argument the digest comes back as 16 raw bytes, not as 32 hex digits.
    EXPECT_EQ(Kp::Crypt::CalculateMD5(Hash::MD5, "abc", true), FromHex("900150983cd24fb0d6963f7d28e17f72"));
    EXPECT_EQ(Kp::Crypt::CalculateMD5(Hash::SHA256, "abc"),
              "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    // RFC 2202 and RFC 6070.
    EXPECT_EQ(ToHex(Kp::HmacSha1("Jefe", "what do ya want for nothing?")), "effcdf6ae5eb2fa2d27416d5f184df9c259a7c79");
    // 25 bytes exceed one SHA-1 digest of 20, so a second block is derived and 5 of its bytes are
    // used.
    EXPECT_EQ(ToHex(Kp::Pbkdf2Sha1("passwordPASSWORDpassword", "saltSALTsaltSALTsaltSALTsaltSALTsalt", 4096, 25)),
              "3d2eec4fe41c849b80c8d83662c0e44a8b291a964cf2f07038");
}

TEST_F(CryptTest, Base64MatchesRfc4648AndRefusesDamage) {
    for (const auto& [bytes, text] : {std::pair{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}}) {
        EXPECT_EQ(Kp::ToBase64(bytes), text);
        EXPECT_EQ(Kp::FromBase64(text), bytes);
    }
    // In order: a wrong length, too much padding, padding alone, data after the padding, and a
    // character from the URL alphabet.
    for (const auto* bad : {"Zg=", "Z===", "====", "Zg==Zg==", "Zm9-"})
        EXPECT_THROW(Kp::FromBase64(bad), DataError) << bad;
}

TEST_F(CryptTest, GzipReadsTheGzipCommandAndRefusesEveryCutOffStream) {
    const auto stream = Kp::FromBase64("H4sIAAAAAAAAA8tIzcnJV0ivyiwAABlq0t8KAAAA");
    // Zero bytes after the end of the stream are ignored.
    EXPECT_EQ(GZipApi::Decompress(stream + Bytes(7, '\0')), "hello gzip");
    // Shorter cuts lose data, while the last eight lose only part of the trailer, so output that
    // looks complete must be refused too.
    for (std::size_t size = 0; size < stream.size(); ++size)
        EXPECT_THROW(GZipApi::Decompress(stream.substr(0, size)), DataError) << size;
    for (const auto& bytes : {Bytes(), Bytes(1 << 20, 'x')})
        EXPECT_EQ(GZipApi::Decompress(GZipApi::Compress(bytes)), bytes);
    EXPECT_EQ(GZipApi::ConvertByteArrayToString("\x0a\xff"), "\n0x0a, 0xff, ");
}

TEST_F(CryptTest, GzipStopsAtItsOutputLimit) {
    // A header, then one fixed-code block: a zero byte, and 13 bits for every 258 copies of it.
    Bytes bomb = FromHex("1f8b0800000000000003");
    std::size_t bits = bomb.size() * 8;
    // Deflate fills each byte from its lowest bit, so a new byte is added whenever bits reaches a
    // multiple of 8. The first eight bits below, 11000110, become 0x63.
    const auto put = [&](std::string_view code) {
        for (const char bit : code) {
            if (bits % 8 == 0) bomb += '\0';
            bomb.back() = static_cast<char>(bomb.back() | (bit == '1') << bits++ % 8);
        }
    };
    put("11000110000");
    // One copy more than fits, so the output passes the limit. The block has no end code, and
    // matching "limit" in the message tells this error from that of a cut-off stream.
    for (std::size_t size = 0; size <= GZipApi::kMaxOutput; size += 258) put("1100010100000");
    EXPECT_THAT([&] { GZipApi::Decompress(bomb); }, testing::ThrowsMessage<DataError>(testing::HasSubstr("limit")));
}

using SettingsTest = KpTest;

// The member is appended and replaces nothing, so a key such as "body_key" occurs twice. The tests
// for bad values rely on the later one being read.
std::string SettingsWith(const std::string& key, Kp::Json value) {
    Kp::Json::Object members{{"api_url", "https://api.example/"},  {"resource_url", "http://localhost:8/res"},
                             {"body_key", std::string(32, 'k')},   {"body_iv", std::string(16, 'i')},
                             {"script_key", std::string(32, 'K')}, {"script_iv", std::string(16, 'I')}};
    members.emplace_back(key, std::move(value));
    return Kp::Json(members).Dump();
}

TEST_F(SettingsTest, TheRequiredValuesAreEnoughAndAddressesGetTheirForm) {
    const auto settings = Kp::Settings::Parse(SettingsWith("comment", 1));
    EXPECT_EQ(settings.apiUrl, "https://api.example");
    EXPECT_EQ(settings.resourceUrl, "http://localhost:8/res/");
    EXPECT_EQ(settings.webUrl, "http://localhost:8/res");
}

TEST_F(SettingsTest, EachServerHasAFolderButTheSandboxWhichHasTheProgramsOwn) {
    auto settings = Kp::Settings::Sandbox();
    settings.supportMail = "";
    EXPECT_EQ(settings.OwnFolder(), "");

    const auto folder = Kp::Settings::Parse(SettingsWith("support_mail", "a@b.example")).OwnFolder();
    EXPECT_EQ(folder, Kp::Settings::Parse(SettingsWith("comment", 1)).OwnFolder());
    EXPECT_THAT(folder, testing::MatchesRegex("servers/[0-9a-f]+"));
    settings.apiUrl = "https://api.example/other";
    EXPECT_NE(folder, settings.OwnFolder());
}

TEST_F(SettingsTest, ABadValueIsNamedButNotShown) {
    const std::pair<const char*, Kp::Json> cases[] = {{"body_key", "secret"},
                                                      {"script_iv", {}},
                                                      {"record_salt", "secret"},
                                                      {"body_iv", 1234567890123456},
                                                      {"api_url", "http://secret.example"},
                                                      {"api_url", "http://127.0.0.1.secret.example"},
                                                      {"api_url", "http://localhost:1@secret.example"},
                                                      {"resource_url", "file:///secret"}};
    for (const auto& [key, value] : cases) {
        const auto json = SettingsWith(key, value);
        EXPECT_THAT([&] { Kp::Settings::Parse(json); },
                    testing::ThrowsMessage<Kp::SettingsError>(
                        AllOf(testing::HasSubstr(key), testing::Not(testing::HasSubstr("secret")))))
            << json;
    }
    // Valid JSON that is no object, a text cut off inside a value, and nesting so deep that a
    // parser recursing without a bound could exhaust the stack.
    for (const auto& text : {"[]"s, "{\"body_key\": \"secret"s, std::string(100'000, '[')})
        EXPECT_THAT([&] { Kp::Settings::Parse(text); },
                    testing::ThrowsMessage<Kp::SettingsError>(Not(testing::HasSubstr("secret"))));
    EXPECT_THROW(Kp::Settings::Load(folder / "absent.json"), Kp::SettingsError);
}

}  // namespace
