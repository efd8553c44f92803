/*
 * Makes Ed25519 key pairs, signs texts and checks signatures through OpenSSL. Keys come and go as
 * PEM texts and signatures as Base64; each call parses its key anew, and nothing is kept between
 * calls. MakeSigningKeys throws on failure, Sign returns a Failure, and IsSignedBy answers false.
 */
#include "engine/files/Signatures.h"

#include "engine/files/Digests.h"

#include <openssl/evp.h>
#include <openssl/pem.h>

#include <memory>

namespace Purrfold {

namespace {

// One overload for each type lets a single deleter serve all three pointers with the matching
// OpenSSL call.
struct FreeSigningPart {
    void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
    void operator()(EVP_MD_CTX* context) const { EVP_MD_CTX_free(context); }
    void operator()(BIO* bio) const { BIO_free(bio); }
};
using KeyPointer = std::unique_ptr<EVP_PKEY, FreeSigningPart>;
using DigestPointer = std::unique_ptr<EVP_MD_CTX, FreeSigningPart>;
using BioPointer = std::unique_ptr<BIO, FreeSigningPart>;

const unsigned char* BytesOf(std::string_view text) {
    return reinterpret_cast<const unsigned char*>(text.data());
}

template <class Write> std::string PemOf(Write write) {
    const BioPointer bio(BIO_new(BIO_s_mem()));
    if (!bio || write(bio.get()) != 1) throw std::runtime_error("[Signatures] a key cannot be written");
    char* text = nullptr;
    // The text belongs to the BIO and is not zero-terminated, so it is copied by its size before
    // the BIO goes.
    const long size = BIO_get_mem_data(bio.get(), &text);
    return {text, std::size_t(size)};
}

// The BIO points into the text without copying it, so the text must outlive it.
BioPointer ReadFrom(std::string_view text) {
    return BioPointer(BIO_new_mem_buf(text.data(), int(text.size())));
}

} // namespace

SigningKeys MakeSigningKeys() {
    const KeyPointer key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"));
    if (!key) throw std::runtime_error("[Signatures] this machine makes no keys");
    return {PemOf([&](BIO* bio) {
                // No cipher is given: the private key's text is not encrypted.
                return PEM_write_bio_PrivateKey(bio, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
            }),
            PemOf([&](BIO* bio) { return PEM_write_bio_PUBKEY(bio, key.get()); })};
}

Result<std::string> Sign(std::string_view text, std::string_view privateKey) {
    const KeyPointer key(PEM_read_bio_PrivateKey(ReadFrom(privateKey).get(), nullptr, nullptr, nullptr));
    const DigestPointer digest(EVP_MD_CTX_new());
    std::size_t size = 0;
    // No digest is named, because Ed25519 does its own hashing. The first EVP_DigestSign gets no
    // buffer and only tells the size, 64 bytes for Ed25519; the second one signs.
    if (!key || EVP_DigestSignInit(digest.get(), nullptr, nullptr, nullptr, key.get()) != 1 ||
        EVP_DigestSign(digest.get(), nullptr, &size, BytesOf(text), text.size()) != 1)
        return Failure{"this key signs nothing"};
    std::string signature(size, '\0');
    if (EVP_DigestSign(digest.get(), reinterpret_cast<unsigned char*>(signature.data()), &size, BytesOf(text),
                       text.size()) != 1)
        return Failure{"this key signs nothing"};
    signature.resize(size);
    return ToBase64(signature);
}

bool IsSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature) {
    const KeyPointer key(PEM_read_bio_PUBKEY(ReadFrom(publicKey).get(), nullptr, nullptr, nullptr));
    const DigestPointer digest(EVP_MD_CTX_new());
    const auto bytes = FromBase64(signature);
    // Key and signature must both have been parsed before OpenSSL sees them, so a malformed one
    // gives false just like a wrong signature.
    return key && bytes && EVP_DigestVerifyInit(digest.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
           EVP_DigestVerify(digest.get(), BytesOf(*bytes), bytes->size(), BytesOf(text), text.size()) == 1;
}

} // namespace Purrfold
