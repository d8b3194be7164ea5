/*
 * Encrypts, hashes and encodes byte strings on top of OpenSSL. The cipher class inside the
 * namespace and the global one for records both end in the same one-shot AES helper; they differ
 * in where the key and IV come from and in what decryption gives back. A failed library call or
 * malformed input goes through one check that throws, so results come back without a status to
 * test. No state is kept here between calls; keys and salt are read from the settings or passed
 * in.
 */
#include "kp/crypt.h"

#include <openssl/err.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <climits>

#include "engine/engine.h"
#include "kp/settings.h"

namespace Kp {
namespace {

constexpr int kKeySize = 32;
constexpr int kBlockSize = 16;
// Part of the record format: another count derives another key, and records written before could
// no longer be decrypted.
constexpr int kRecordIterations = 100;

enum class Direction { Decrypt, Encrypt };

// An empty view may hold a null pointer, so the library gets a real address to go with the length
// of zero.
const unsigned char* In(std::string_view bytes) {
    return reinterpret_cast<const unsigned char*>(bytes.empty() ? "" : bytes.data());
}
unsigned char* Out(Bytes& bytes) { return reinterpret_cast<unsigned char*>(bytes.data()); }

void Require(bool success, const char* problem) {
    if (success) return;
    // A left-over entry would be blamed on the next TLS call of this thread.
    ERR_clear_error();
    throw DataError(problem);
}

// The library takes lengths as int. Half the range leaves room for results that outgrow their
// input, such as base64 at four thirds of it.
int SizeOf(std::string_view bytes) {
    Require(bytes.size() < INT_MAX / 2, "the data is too large");
    return static_cast<int>(bytes.size());
}

Bytes Aes(Direction direction, std::string_view input, PaddingMode padding, std::string_view key, std::string_view iv) {
    // The library reads 32 and 16 bytes from these pointers without being told a length, so a
    // shorter string would be read past its end.
    Require(key.size() == kKeySize && iv.size() == kBlockSize, "the key or the IV has the wrong length");
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    Require(cipher && EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, In(key), In(iv),
                                        direction == Direction::Encrypt),
            "the cipher is not available");
    // Padding is on by default. With it off, input that is not a multiple of 16 bytes fails in the
    // final step.
    EVP_CIPHER_CTX_set_padding(cipher.get(), padding == PaddingMode::PKCS7);

    // One spare block, because padding adds 1 to 16 bytes: 16 bytes of input encrypt to 32.
    Bytes output(input.size() + kBlockSize, '\0');
    int body = 0, tail = 0;
    // The update writes the whole blocks and the final step appends the rest behind them.
    // Encrypting 20 bytes with padding gives a body of 16 and a tail of 16.
    Require(EVP_CipherUpdate(cipher.get(), Out(output), &body, In(input), SizeOf(input)) &&
                EVP_CipherFinal_ex(cipher.get(), Out(output) + body, &tail),
            "the length or the padding is wrong");
    output.resize(body + tail);
    return output;
}

// Logs which direction failed, then rethrows the same exception. The leading colons pick the
// global class, since this namespace has a Crypt of its own.
Bytes RecordAes(Direction direction, std::string_view data, const ::Crypt::Rijndael& cipher) {
    try {
        return Aes(direction, data, PaddingMode::PKCS7, cipher.key, cipher.iv);
    } catch (const DataError& error) {
        Log::Error("{0} error {1}", direction == Direction::Encrypt ? "encrypt" : "decrypt", error.what());
        throw;
    }
}

}  // namespace

const std::string& Crypt::AesKey() { return Settings::Current().bodyKey; }
const std::string& Crypt::AesIV() { return Settings::Current().bodyIv; }

Bytes Crypt::EnCrypt(std::string_view bytes, PaddingMode padding, std::string_view key, std::string_view iv) {
    return Aes(Direction::Encrypt, bytes, padding, key, iv);
}

Bytes Crypt::Decrypt(std::string_view bytes, PaddingMode padding, std::string_view key, std::string_view iv) {
    auto plain = Aes(Direction::Decrypt, bytes, padding, key, iv);
    // With PKCS7 the library strips the padding, so zeros restore the length: 32 bytes of cipher
    // text that hold 20 of data give those 20 and 12 zeros.
    plain.resize(bytes.size(), '\0');
    return plain;
}

std::string Crypt::EnCryptText(std::string_view text, PaddingMode padding, std::string_view key, std::string_view iv) {
    return ToBase64(EnCrypt(text, padding, key, iv));
}

std::string Crypt::DecryptText(std::string_view text, PaddingMode padding, std::string_view key, std::string_view iv) {
    return Decrypt(FromBase64(text), padding, key, iv);
}

std::string Crypt::CalculateMD5(CalculateHashType hashType, std::string_view text, bool rawOutput) {
    Bytes digest(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    // The buffer fits the longest digest and is cut to the real size afterwards: 16 bytes for MD5
    // and 32 for SHA-256, or twice as many characters in hexadecimal.
    const auto* algorithm = hashType == CalculateHashType::MD5 ? EVP_md5() : EVP_sha256();
    Require(EVP_Digest(In(text), text.size(), Out(digest), &size, algorithm, nullptr), "the digest is not available");
    digest.resize(size);
    return rawOutput ? digest : ToHex(digest);
}

std::string ToBase64(std::string_view bytes) {
    // Each started group of three bytes takes four characters, and the encoder also writes a
    // terminating zero. Five bytes need 2 * 4 + 1 = 9; the resize then drops the zero.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(EVP_EncodeBlock(Out(text), In(bytes), SizeOf(bytes)));
    return text;
}

Bytes FromBase64(std::string_view text) {
    std::string digits(text);
    std::erase_if(digits, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
    // The library takes '=' anywhere as a zero digit, and skips some other characters at the ends.
    const auto isDigit = [](unsigned char c) { return (c < 0x80 && std::isalnum(c)) || c == '+' || c == '/'; };
    // Runs from the first character that is no digit to the end, so a stray character anywhere
    // makes it differ from the accepted endings.
    const std::string_view padding(std::ranges::find_if_not(digits, isDigit), digits.end());
    Require(digits.size() % 4 == 0 && (padding.empty() || padding == "=" || padding == "=="), "the text is not base64");

    Bytes bytes(digits.size() / 4 * 3, '\0');
    Require(EVP_DecodeBlock(Out(bytes), In(digits), SizeOf(digits)) >= 0, "the text is not base64");
    // The decoder counts padding as zero bytes: "TWE=" decodes to three bytes, of which the last
    // is dropped.
    bytes.resize(bytes.size() - padding.size());
    return bytes;
}

std::string ToHex(std::string_view bytes) {
    constexpr std::string_view kDigits = "0123456789abcdef";
    std::string text;
    // The unsigned type keeps bytes from 0x80 up from becoming negative indexes.
    for (const unsigned char byte : bytes) text += {kDigits[byte >> 4], kDigits[byte & 15]};
    return text;
}

Bytes HmacSha1(std::string_view key, std::string_view message) {
    Bytes code(EVP_MAX_MD_SIZE, '\0');
    unsigned size = 0;
    Require(HMAC(EVP_sha1(), In(key), SizeOf(key), In(message), message.size(), Out(code), &size),
            "the digest is not available");
    code.resize(size);
    return code;
}

Bytes Pbkdf2Sha1(std::string_view password, std::string_view salt, int iterations, int length) {
    Bytes derived(length, '\0');
    Require(PKCS5_PBKDF2_HMAC_SHA1(password.data(), SizeOf(password), In(salt), SizeOf(salt), iterations, length,
                                   Out(derived)),
            "the key cannot be derived");
    return derived;
}

Bytes SecureRandomBytes(int count) {
    Bytes bytes(count, '\0');
    // Failure can also be reported as -1, which would pass as true without the comparison.
    Require(RAND_bytes(Out(bytes), count) == 1, "the system has no random source");
    return bytes;
}

}  // namespace Kp

Crypt::Rijndael Crypt::getRijndael(std::string_view password) {
    const auto& salt = Kp::Settings::Current().recordSalt;
    Kp::Require(!salt.empty(), "the setting \"record_salt\" is missing");
    // One derivation yields 48 bytes, the first 32 for the key and the last 16 for the IV. The
    // same password and salt give the same pair, which is how a record can be read again later.
    const auto derived = Kp::Pbkdf2Sha1(password, salt, Kp::kRecordIterations, Kp::kKeySize + Kp::kBlockSize);
    return {derived.substr(0, Kp::kKeySize), derived.substr(Kp::kKeySize)};
}

Bytes Crypt::encrypt(std::string_view data, const Rijndael& cipher) {
    return Kp::RecordAes(Kp::Direction::Encrypt, data, cipher);
}

Bytes Crypt::decrypt(std::string_view data, const Rijndael& cipher) {
    return Kp::RecordAes(Kp::Direction::Decrypt, data, cipher);
}
