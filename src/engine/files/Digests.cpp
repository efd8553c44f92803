/*
 * Turns data into hexadecimal digests and to and from Base64 with OpenSSL; FromBase64 checks the
 * text itself first, so malformed input comes back as a Failure.
 */
#include "engine/files/Digests.h"

#include <openssl/evp.h>

namespace Purrfold {

namespace {

const unsigned char* Bytes(std::string_view data) {
    return reinterpret_cast<const unsigned char*>(data.data());
}

std::string Digest(std::string_view data, const EVP_MD* kind) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    // OpenSSL can refuse a kind of digest, as MD5 under a strict policy, so the result has to be
    // checked.
    if (EVP_Digest(data.data(), data.size(), digest, &size, kind, nullptr) != 1)
        throw std::runtime_error("[Digests] this machine refuses the digest");
    std::string text;
    for (unsigned i = 0; i < size; ++i) {
        // The high half of the byte comes first: 0xAF becomes "af".
        text += "0123456789abcdef"[digest[i] >> 4];
        text += "0123456789abcdef"[digest[i] & 15];
    }
    return text;
}

} // namespace

std::string Md5(std::string_view data) {
    return Digest(data, EVP_md5());
}
std::string Sha256(std::string_view data) {
    return Digest(data, EVP_sha256());
}

std::string ToBase64(std::string_view data) {
    // Every three bytes begun take four letters: 5 bytes give 7 / 3 * 4 = 8, plus the zero.
    // EVP_EncodeBlock returns the length without that zero, and the resize cuts it off.
    std::string text((data.size() + 2) / 3 * 4 + 1, '\0'); // one more for the closing zero
    text.resize(std::size_t(
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), Bytes(data), int(data.size()))));
    return text;
}

Result<std::string> FromBase64(std::string_view text) {
    const std::size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    const std::string_view letters = text.substr(0, text.size() - padding);
    if (text.size() % 4 != 0 ||
        letters.find_first_not_of("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/") !=
            text.npos)
        return Failure{"this is no Base64 text"};
    std::string data(text.size() / 4 * 3, '\0');
    // EVP_DecodeBlock gives three bytes for every four letters and counts padding as zero bytes,
    // so these are cut off below: "QQ==" decodes to three bytes, of which only "A" stays.
    EVP_DecodeBlock(reinterpret_cast<unsigned char*>(data.data()), Bytes(text), int(text.size()));
    return data.substr(0, data.size() - padding);
}

} // namespace Purrfold
