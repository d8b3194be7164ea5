#pragma once

#include <stdexcept>

#include "engine/core/text.h"

namespace Kp {

/// Bytes that are not what they claim to be: bad base64, a wrong key, a damaged stream, malformed JSON.
class DataError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

enum class PaddingMode { None, PKCS7 };

/// AES-256-CBC with a key of 32 and an IV of 16 bytes, and digests. Failures throw `DataError`.
class Crypt {
public:
    enum class CalculateHashType { MD5, SHA256 };

    /// The body cipher's pair, from the settings.
    static const std::string& AesKey();
    static const std::string& AesIV();

    static engine::Bytes EnCrypt(std::string_view bytes, PaddingMode padding, std::string_view key,
                                 std::string_view iv);
    /// As long as the cipher text: zero bytes stand where the padding was.
    static engine::Bytes Decrypt(std::string_view bytes, PaddingMode padding, std::string_view key,
                                 std::string_view iv);
    /// The same two with the cipher text in base64.
    static std::string EnCryptText(std::string_view text, PaddingMode padding, std::string_view key,
                                   std::string_view iv);
    static std::string DecryptText(std::string_view text, PaddingMode padding, std::string_view key,
                                   std::string_view iv);

    /// Lower-case hexadecimal, or with `rawOutput` the digest's bytes.
    static std::string CalculateMD5(CalculateHashType hashType, std::string_view text, bool rawOutput = false);
};

std::string ToBase64(std::string_view bytes);
/// White space is skipped; anything else outside the standard alphabet throws `DataError`.
engine::Bytes FromBase64(std::string_view text);
/// Lower case.
std::string ToHex(std::string_view bytes);
engine::Bytes HmacSha1(std::string_view key, std::string_view message);
engine::Bytes Pbkdf2Sha1(std::string_view password, std::string_view salt, int iterations, int length);
/// Fit for secrets.
engine::Bytes SecureRandomBytes(int count);

}  // namespace Kp

/// The password-based cipher of the local records. Failures are logged and throw `Kp::DataError`.
class Crypt {
public:
    struct Rijndael {
        engine::Bytes key, iv;
    };

    static Rijndael getRijndael(std::string_view password);
    static engine::Bytes encrypt(std::string_view data, const Rijndael& cipher);
    /// Exactly the plain bytes.
    static engine::Bytes decrypt(std::string_view data, const Rijndael& cipher);
};
