#include "engine/net/LoopbackServer.h"

#include "engine/base/Log.h"

#include <arpa/inet.h>
#include <charconv>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace Purrfold {

namespace {

template <auto Free> struct FreedBy {
    template <class T> void operator()(T* part) const { Free(part); }
};
template <class T, auto Free> using Freed = std::unique_ptr<T, FreedBy<Free>>;

template <class Write> std::string PemText(Write write) {
    const Freed<BIO, BIO_free_all> bio(BIO_new(BIO_s_mem()));
    if (!bio || write(bio.get()) != 1)
        throw std::runtime_error("[LoopbackServer] no identity can be written");
    // The pointer leads into the BIO's own memory, so the string is copied out before bio is freed
    // on return.
    char* text = nullptr;
    const long size = BIO_get_mem_data(bio.get(), &text);
    return {text, std::size_t(size)};
}

void AddExtension(X509& certificate, int kind, const char* value) {
    const Freed<X509_EXTENSION, X509_EXTENSION_free> extension(
        X509V3_EXT_conf_nid(nullptr, nullptr, kind, value));
    X509_add_ext(&certificate, extension.get(), -1);
}

SSL_CTX* OpenTls(const LoopbackIdentity& identity) {
    SSL_CTX* tls = SSL_CTX_new(TLS_server_method());
    const auto read = [](const std::string& text) {
        return Freed<BIO, BIO_free_all>(BIO_new_mem_buf(text.data(), int(text.size())));
    };
    const Freed<X509, X509_free> certificate(
        PEM_read_bio_X509(read(identity.certificate).get(), nullptr, nullptr, nullptr));
    const Freed<EVP_PKEY, EVP_PKEY_free> key(
        PEM_read_bio_PrivateKey(read(identity.privateKey).get(), nullptr, nullptr, nullptr));
    // The certificate goes in first: SSL_CTX_use_PrivateKey then also refuses a key that doesn't
    // belong to it. The context holds its own references, so both locals may free theirs.
    if (!certificate || !key || SSL_CTX_use_certificate(tls, certificate.get()) != 1 ||
        SSL_CTX_use_PrivateKey(tls, key.get()) != 1)
        throw std::runtime_error("[LoopbackServer] this is no identity");
    return tls;
}

// ---- What arrives, from whoever likes to connect

constexpr std::size_t LargestHead = std::size_t(64) << 10, LargestBody = std::size_t(256) << 20;

// Each line ends with its break. Gives the size of the body; nothing when this is no request.
std::optional<std::size_t> ReadHead(std::string_view head, HttpRequest& request) {
    const auto takeLine = [&head] {
        const std::string_view line = head.substr(0, head.find("\r\n"));
        head.remove_prefix(line.size() + 2);
        return line;
    };
    const std::string_view first = takeLine();
    // In "GET /a HTTP/1.1" method is 3 and version is 6, so the url is the 2 characters from 4. In
    // "GET HTTP/1.1" both are 3, and the line is refused for want of a url.
    const auto method = first.find(' '), version = first.find(" HTTP/1.");
    if (method == first.npos || version == first.npos || version <= method) return std::nullopt;
    request.method = first.substr(0, method);
    request.url = first.substr(method + 1, version - method - 1);
    while (!head.empty()) {
        const std::string_view line = takeLine();
        const auto colon = line.find(':'), value = line.find_first_not_of(" \t", colon + 1);
        if (colon == line.npos) return std::nullopt;
        request.headers.push_back(
            {std::string(line.substr(0, colon)), std::string(value == line.npos ? "" : line.substr(value))});
    }
    std::size_t size = 0;
    const std::string length = HttpResponse::FindHeader(request.headers, "Content-Length");
    const char* const end = length.data() + length.size();
    // The whole value must be a number that fits: "12x" stops before the end, and too many digits
    // give an error code. Without a length the size stays 0.
    if (!length.empty() && std::from_chars(length.data(), end, size) != std::from_chars_result{end, {}})
        return std::nullopt;
    return size;
}

} // namespace

LoopbackIdentity LoopbackIdentity::Make() {
    const Freed<EVP_PKEY, EVP_PKEY_free> key(EVP_EC_gen("P-256"));
    const Freed<X509, X509_free> certificate(X509_new());
    constexpr long tenYears = 10L * 365 * 86400;
    // Versions count from zero, so 2 is X.509 version 3, the one that has extensions.
    X509_set_version(certificate.get(), 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), ::time(nullptr));
    X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -86400);
    X509_gmtime_adj(X509_getm_notAfter(certificate.get()), tenYears);
    X509_set_pubkey(certificate.get(), key.get());
    X509_NAME* name = X509_get_subject_name(certificate.get());
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"),
                               -1, -1, 0);
    X509_set_issuer_name(certificate.get(), name);
    AddExtension(*certificate, NID_subject_alt_name, "DNS:localhost,IP:127.0.0.1");
    AddExtension(*certificate, NID_basic_constraints, "critical,CA:TRUE");
    // The signature covers the fields set above, so it comes last; a change after it would make it
    // invalid.
    if (X509_sign(certificate.get(), key.get(), EVP_sha256()) == 0)
        throw std::runtime_error("[LoopbackServer] no identity can be made");
    return {PemText([&](BIO* bio) { return PEM_write_bio_X509(bio, certificate.get()); }),
            PemText([&](BIO* bio) {
                return PEM_write_bio_PrivateKey(bio, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
            })};
}

// One connection, secured or not.
struct LoopbackServer::Talk {
    Talk(int c, void* tls)
        : connection(c)
        , secured(tls ? SSL_new(static_cast<SSL_CTX*>(tls)) : nullptr) {
        // Nobody who says nothing holds the others up.
        const timeval patience{.tv_sec = 5, .tv_usec = 0};
        ::setsockopt(connection, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        if (secured) SSL_set_fd(secured.get(), connection);
    }
    // SSL_set_fd leaves the socket to us, so it is closed here, after the TLS closing message had
    // its chance to go out over it.
    ~Talk() {
        if (secured) SSL_shutdown(secured.get());
        secured.reset();
        ::close(connection);
    }
    Talk(const Talk&) = delete;

    bool Begin() const { return !secured || SSL_accept(secured.get()) == 1; }
    bool Read(std::string& text) const {
        char block[16384];
        const auto count = secured ? SSL_read(secured.get(), block, sizeof block)
                                   : int(::recv(connection, block, sizeof block, 0));
        if (count > 0) text.append(block, std::size_t(count));
        return count > 0;
    }
    // One call may take only part of the text, so the rest is offered again. MSG_NOSIGNAL turns a
    // vanished client into an error of send instead of a SIGPIPE.
    void Write(std::string_view text) const {
        while (!text.empty()) {
            const auto count = secured ? SSL_write(secured.get(), text.data(), int(text.size()))
                                       : int(::send(connection, text.data(), text.size(), MSG_NOSIGNAL));
            if (count <= 0) return;
            text.remove_prefix(std::size_t(count));
        }
    }

    int connection;
    Freed<SSL, SSL_free> secured;
};

LoopbackServer::LoopbackServer(HttpServer server, int port, const LoopbackIdentity* identity)
    : _server(std::move(server))
    , _tls(identity ? OpenTls(*identity) : nullptr) {
    _socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int yes = 1;
    ::setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(std::uint16_t(port));
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    // With port 0 the system chooses at bind, and getsockname then writes the real number into
    // address. Clients can connect once listen has succeeded, even before the thread accepts.
    if (::bind(_socket, plain, size) != 0 || ::listen(_socket, 16) != 0 ||
        ::getsockname(_socket, plain, &size) != 0)
        throw std::runtime_error("[LoopbackServer] no port");
    _port = ntohs(address.sin_port);
    _thread = std::thread([this] { Run(); });
}

LoopbackServer::~LoopbackServer() {
    // An idle Run sees this after one poll of at most 20 ms. The socket and the TLS context are
    // freed after the join, as the thread uses both.
    _ending = true;
    _thread.join();
    ::close(_socket);
    SSL_CTX_free(static_cast<SSL_CTX*>(_tls));
}

std::string LoopbackServer::Url(const std::string& path) const {
    return (_tls ? "https://localhost:" : "http://127.0.0.1:") + std::to_string(_port) + path;
}

void LoopbackServer::Run() {
    while (!_ending) {
        pollfd waiting{_socket, POLLIN, 0};
        if (::poll(&waiting, 1, 20) <= 0) continue;
        const int connection = ::accept(_socket, nullptr, nullptr);
        if (connection < 0) continue;
        Talk talk(connection, _tls);
        if (talk.Begin()) Serve(talk);
    }
}

void LoopbackServer::Serve(Talk& talk) const {
    std::string received;
    while (received.find("\r\n\r\n") == received.npos)
        if (received.size() > LargestHead || !talk.Read(received)) return;
    const std::size_t bodyAt = received.find("\r\n\r\n") + 4;
    HttpRequest request;
    // The cut at bodyAt - 2 keeps the last header's line break and drops the blank line, as
    // ReadHead needs: with the end mark found at 23, bodyAt is 27 and the head has 25 characters.
    const auto bodySize = ReadHead(std::string_view(received).substr(0, bodyAt - 2), request);
    if (!bodySize || *bodySize > LargestBody)
        return talk.Write("HTTP/1.1 400 Answer\r\nConnection: close\r\n\r\n");
    while (received.size() < bodyAt + *bodySize)
        if (!talk.Read(received)) return;
    request.body = received.substr(bodyAt, *bodySize);

    // Stays 500 if _server throws and Guard comes back without an assignment.
    HttpAnswer answer{.status = 500};
    Guard("LoopbackServer", [&] { answer = _server(request); });
    // Sleeps in steps of 10 ms so that the destructor can cut the delay short: 0.025 takes three
    // steps, 30 ms.
    for (double waited = 0; waited < answer.delay.value && !_ending; waited += 0.01)
        ::usleep(10'000);
    // Status 0 hangs up without a word, as Talk closes the connection.
    if (answer.status == 0) return;
    // A length that the handler gave is kept. For HEAD it still tells the size of the text that is
    // left out.
    if (HttpResponse::FindHeader(answer.headers, "Content-Length").empty())
        answer.headers.push_back({"Content-Length", std::to_string(answer.text.size())});
    std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " Answer\r\nConnection: close\r\n";
    for (const auto& [name, value] : answer.headers)
        text += name + ": " + value + "\r\n";
    talk.Write(text + "\r\n" + (request.method == "HEAD" ? "" : answer.text));
}

} // namespace Purrfold
