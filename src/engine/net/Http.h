// What goes to a web server and what comes back.
#pragma once

#include "engine/time/Clocks.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Purrfold {

struct HttpHeader {
    std::string name, value;
};

// One field of a form; a part with a file name is a file.
struct HttpPart {
    std::string name, content;
    std::string fileName = {}, contentType = {};
};

struct HttpRequest {
    std::string method = "GET";
    std::string url;
    std::vector<HttpHeader> headers = {};
    std::string body = {};
    RealSeconds timeLimit = {}; // from start to end; 0 is none

    static HttpRequest Get(std::string url) { return {.url = std::move(url)}; }
    static HttpRequest Head(std::string url) { return {.method = "HEAD", .url = std::move(url)}; }
    static HttpRequest Post(std::string url, std::string body, std::string contentType);
    static HttpRequest PostForm(std::string url, const std::vector<HttpHeader>& fields); // URL-encoded
    static HttpRequest PostParts(std::string url, const std::vector<HttpPart>& parts);   // multipart

    HttpRequest& With(std::string name, std::string value) {
        headers.push_back({std::move(name), std::move(value)});
        return *this;
    }
};

enum class HttpOutcome {
    Success,
    ConnectionError,     // nothing arrived: no way there, no trust in the certificate, too late, or aborted
    ProtocolError,       // the server answered with an error status
    DataProcessingError, // an answer began to arrive but cannot be used
};

struct HttpResponse {
    HttpOutcome outcome = HttpOutcome::ConnectionError;
    int status = 0;
    std::string text;
    std::vector<HttpHeader> headers;
    std::string error; // in words, for the log; empty after a success

    // Letter case does not matter. Empty when there is none.
    std::string Header(std::string_view name) const { return FindHeader(headers, name); }
    static std::string WhyRefused(int status); // empty below 400
    static std::string FindHeader(const std::vector<HttpHeader>& headers, std::string_view name);
};

// Nobody on the way can read what is sent there, or change what comes back: https, or this machine itself.
bool IsSafeFromOthers(const std::string& url);

// "Wed, 21 Oct 2026 07:28:00 GMT", in Unix seconds.
std::optional<std::int64_t> ReadHttpDate(const std::string& header);

std::string UrlEncode(std::string_view text);
std::string UrlDecode(std::string_view text);

} // namespace Purrfold
