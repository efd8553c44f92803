/*
 * Builds the bodies of web requests and reads addresses, headers and dates. These are helpers
 * without shared state: PostForm and PostParts each put together a body and pass it to Post, which
 * sets the content type. UrlEncode and UrlDecode turn bytes into percent codes and back.
 */
#include "engine/net/Http.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <curl/curl.h>
#include <memory>
#include <random>
#include <strings.h>

namespace Purrfold {

namespace {

// Names stand in quotes within a line of their own.
std::string Quoted(std::string_view text) {
    // A quote would end the name early and a line break would end the header line, so these are
    // coded. All else, even a percent sign, stays as it is.
    std::string quoted = "\"";
    for (const char letter : text) {
        if (letter == '"')
            quoted += "%22";
        else if (letter == '\r')
            quoted += "%0D";
        else if (letter == '\n')
            quoted += "%0A";
        else
            quoted += letter;
    }
    return quoted + '"';
}

std::string Boundary(const std::vector<HttpPart>& parts) {
    std::random_device random;
    for (;;) {
        // Drawn anew until no content holds it, since a receiver would take it for the end of that
        // part.
        const std::string boundary = "purrfold-" + std::to_string(random()) + std::to_string(random());
        const auto holds = [&](const HttpPart& part) {
            return part.content.find(boundary) != std::string::npos;
        };
        if (std::none_of(parts.begin(), parts.end(), holds)) return boundary;
    }
}

} // namespace

HttpRequest HttpRequest::Post(std::string url, std::string body, std::string contentType) {
    return {.method = "POST",
            .url = std::move(url),
            .headers = {{"Content-Type", std::move(contentType)}},
            .body = std::move(body)};
}

HttpRequest HttpRequest::PostForm(std::string url, const std::vector<HttpHeader>& fields) {
    std::string body;
    for (const auto& [name, value] : fields) {
        // Each field adds at least its equals sign, so the body is empty only before the first
        // one. The fields a: 1 and b: x y become a=1&b=x%20y.
        if (!body.empty()) body += '&';
        body.append(UrlEncode(name)).append("=").append(UrlEncode(value));
    }
    return Post(std::move(url), std::move(body), "application/x-www-form-urlencoded");
}

HttpRequest HttpRequest::PostParts(std::string url, const std::vector<HttpPart>& parts) {
    const std::string boundary = Boundary(parts);
    std::string body;
    for (const auto& part : parts) {
        body += "--" + boundary + "\r\nContent-Disposition: form-data; name=" + Quoted(part.name);
        if (!part.fileName.empty()) body += "; filename=" + Quoted(part.fileName);
        if (!part.contentType.empty()) body += "\r\nContent-Type: " + part.contentType;
        // The empty line ends the headers of the part. The line break after the content belongs to
        // the next boundary, so the receiver does not count it as content.
        body += "\r\n\r\n" + part.content + "\r\n";
    }
    // Two more dashes at the end mark the last boundary; without them the form would seem cut off.
    body += "--" + boundary + "--\r\n";
    return Post(std::move(url), std::move(body), "multipart/form-data; boundary=" + boundary);
}

std::string HttpResponse::WhyRefused(int status) {
    return status < 400 ? "" : "the server answered " + std::to_string(status);
}

std::string HttpResponse::FindHeader(const std::vector<HttpHeader>& headers, std::string_view name) {
    // The first match wins; whoever needs a repeated header must go through the list. Sizes are
    // compared first, or else Content would match Content-Type.
    for (const auto& header : headers)
        if (header.name.size() == name.size() &&
            ::strncasecmp(header.name.data(), name.data(), name.size()) == 0)
            return header.value;
    return {};
}

// Taken apart by those who connect: what they take for the host counts.
bool IsSafeFromOthers(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> parts(curl_url(), &curl_url_cleanup);
    // Without a scheme, curl refuses the text here, as no flag allows it to guess one.
    if (curl_url_set(parts.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return false;
    const auto part = [&](CURLUPart which) {
        // curl allocates the text, so it is copied and given back with curl_free. A part that is
        // missing leaves it null and counts as empty.
        char* text = nullptr;
        curl_url_get(parts.get(), which, &text, 0);
        const std::string copy = text ? text : "";
        curl_free(text);
        return copy;
    };
    if (part(CURLUPART_SCHEME) != "http") return part(CURLUPART_SCHEME) == "https";
    // What stands before an @ is the user and not the host, so a localhost there does not help.
    // curl leaves the brackets around an IPv6 host.
    const std::string host = part(CURLUPART_HOST);
    return host == "localhost" || host == "127.0.0.1" || host == "[::1]";
}

std::optional<std::int64_t> ReadHttpDate(const std::string& header) {
    const std::time_t date = curl_getdate(header.c_str(), nullptr);
    // curl_getdate gives -1 for what it cannot read, so dates before 1970 count as unreadable too.
    return date < 0 ? std::nullopt : std::optional<std::int64_t>(date);
}

std::string UrlEncode(std::string_view text) {
    std::string encoded;
    for (const char letter : text) {
        // A plain char may be negative, which isalnum must not be given and which would spoil the
        // index below. Byte 0xE9 gives digits 14 and 9, thus %E9.
        const auto byte = static_cast<unsigned char>(letter);
        if (byte < 128 &&
            (std::isalnum(byte) || std::string_view("-._~").find(letter) != std::string_view::npos)) {
            encoded += letter;
        } else {
            encoded += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
        }
    }
    return encoded;
}

std::string UrlDecode(std::string_view text) {
    std::string decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        unsigned char byte = 0;
        // Both digits must be there and be read: %41 becomes A, while %4G and a lone % at the end
        // stay as they are.
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(&text[i + 1], &text[i + 1] + 2, byte, 16).ptr == &text[i + 1] + 2) {
            decoded += char(byte);
            // The loop adds the third step, so what was decoded is not decoded again: %2541
            // becomes %41.
            i += 2;
        } else {
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

} // namespace Purrfold
