/*
 * Wraps OpenSSL's digests, keyed signatures and random bytes, and gives their results as
 * hexadecimal text through Hex. SameSecret compares two such texts.
 */
#include "engine/data/Digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>

#include <stdexcept>
#include <vector>

static std::string Hex(const unsigned char* bytes, size_t count) {
    static const char kDigits[] = "0123456789abcdef";
    std::string text;
    for (size_t i = 0; i < count; ++i) {
        // The high half comes first: 0xAF gives "af", two characters for each byte.
        text += kDigits[bytes[i] >> 4];
        text += kDigits[bytes[i] & 15];
    }
    return text;
}

static std::string Digest(const EVP_MD* kind, std::string_view text) {
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned count = 0;
    EVP_Digest(text.data(), text.size(), bytes, &count, kind, nullptr);
    return Hex(bytes, count);
}

std::string Md5(std::string_view text) { return Digest(EVP_md5(), text); }
std::string Sha256(std::string_view text) { return Digest(EVP_sha256(), text); }

std::string Sign(std::string_view secret, std::initializer_list<std::string_view> words) {
    std::string text;
    // The length before each word keeps the borders apart: "ab", "c" becomes "2:ab1:c", but "a",
    // "bc" becomes "1:a2:bc".
    for (std::string_view word : words)
        text.append(std::to_string(word.size())).append(":").append(word);
    unsigned char bytes[EVP_MAX_MD_SIZE];
    unsigned count = 0;
    HMAC(EVP_sha256(), secret.data(), int(secret.size()), reinterpret_cast<const unsigned char*>(text.data()), text.size(),
         bytes, &count);
    return Hex(bytes, count);
}

std::string RandomHex(int bytes) {
    std::vector<unsigned char> random(static_cast<size_t>(bytes));
    // Throws rather than hand out bytes that could be guessed.
    if (RAND_bytes(random.data(), bytes) != 1)
        throw std::runtime_error("the machine gives no random numbers");
    return Hex(random.data(), random.size());
}

bool SameSecret(std::string_view a, std::string_view b) {
    // Texts of different length are told apart at once; for equal lengths the time doesn't depend
    // on the contents.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}
