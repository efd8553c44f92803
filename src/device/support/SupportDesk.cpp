/*
 * Finds out where bug reports go and stands in for the server when there is none. LocalSupport
 * serves its own Url: Answer takes a request apart as a multipart form, reads a BugReport from it,
 * writes that into a new folder under Reports and then drops the oldest ones. SupportAddress
 * settles which way is used, and an empty address means the local one.
 */
#include "device/support/SupportDesk.h"

#include "data/catalogue/GameConfig.h"
#include "engine/base/Log.h"
#include "engine/files/DataFolder.h"
#include "engine/files/SafeFile.h"
#include "engine/time/LocalTime.h"
#include "online/ServerData.h"

#include <algorithm>
#include <charconv>

namespace Purrfold {

namespace fs = std::filesystem;

namespace {

// Empty when the opening text is missing; when the closing one is missing, all that follows the
// opening. So "boundary=abc" without a ";" gives "abc".
std::string Between(std::string_view text, std::string_view from, std::string_view to) {
    const auto begin = text.find(from);
    if (begin == text.npos) return {};
    text.remove_prefix(begin + from.size());
    return std::string(text.substr(0, text.find(to)));
}

Result<std::vector<HttpPart>> PartsOf(const HttpRequest& request) {
    const Failure broken{"this is no form"};
    const std::string type = HttpResponse::FindHeader(request.headers, "Content-Type");
    const std::string word = Between(type, "boundary=", ";");
    if (!type.starts_with("multipart/form-data") || word.empty()) return broken;
    const std::string boundary = "--" + word;
    const std::string_view body = request.body;
    std::vector<HttpPart> parts;
    for (std::size_t at = body.find(boundary); at != body.npos;) {
        at += boundary.size();
        // Two dashes after a boundary close the form; a body that ends without them is broken.
        if (body.substr(at).starts_with("--")) return parts;
        const auto head = body.find("\r\n\r\n", at), end = body.find("\r\n" + boundary, at);
        // Without the last check the length end - head - 4 would wrap around. Empty content is
        // allowed: then end equals head + 4.
        if (head == body.npos || end == body.npos || end < head + 4) return broken;
        parts.push_back({.name = Between(body.substr(at, head - at), " name=\"", "\""),
                         .content = std::string(body.substr(head + 4, end - head - 4))});
        // Skips only the line break, as the loop itself steps over the boundary.
        at = end + 2;
    }
    return broken;
}

void DropOldest(const fs::path& folder) {
    constexpr std::size_t kept = 10;
    std::vector<fs::path> reports; // their names tell their age
    std::error_code failed;
    for (fs::directory_iterator at(folder, failed), end; !failed && at != end; at.increment(failed))
        reports.push_back(at->path());
    // Newest first, as the names begin with year, month and day; the first ten stay.
    std::ranges::sort(reports, std::greater());
    for (std::size_t i = kept; i < reports.size(); ++i)
        fs::remove_all(reports[i], failed);
}

} // namespace

Result<BugReport> ReadBugReport(const HttpRequest& request) {
    const auto parts = PartsOf(request);
    if (!parts) return Failure{parts.Reason()};
    BugReport report;
    // Unknown names are passed over, and of two parts with the same name the later one wins. A
    // topic that is no number changes nothing, so it stays 0 by default.
    for (const HttpPart& part : *parts) {
        if (part.name == "e-mail") report.email = part.content;
        if (part.name == "message") report.message = part.content;
        if (part.name == "topic")
            std::from_chars(part.content.data(), part.content.data() + part.content.size(), report.topic);
        if (part.name == "snapshot") report.snapshot = part.content;
        if (part.name == "archive") report.archive = part.content;
    }
    if (report.email.empty() || report.message.empty()) return Failure{"an address and a message are needed"};
    return report;
}

Result<fs::path> KeepBugReport(const BugReport& report, const fs::path& folder) {
    const std::string moment = LocalMoment("%Y-%m-%d %H-%M-%S");
    fs::path own = folder / moment;
    std::error_code ignored;
    // A second report within the same second gets " 2" after its moment instead of writing over
    // the first.
    for (int number = 2; fs::exists(own, ignored); ++number)
        own = folder / (moment + " " + std::to_string(number));
    const std::string text =
        "From: " + report.email + "\nTopic: " + std::to_string(report.topic) + "\n\n" + report.message;
    for (const auto& [name, content] :
         {std::pair("message.txt", &text), std::pair("picture.jpg", &report.snapshot),
          std::pair("save.zip", &report.archive)}) {
        if (content->empty()) continue;
        if (const auto written = SafeFile(own / name).Write(*content); !written) {
            fs::remove_all(own, ignored); // half a report helps nobody
            return Failure{written.Reason()};
        }
    }
    return own;
}

std::string SupportAddress() {
    const std::string& chosen = Service<ServerData>().SupportUrl;
    const std::string& address = chosen.empty() ? GameConfig::Instance().SupportUrl : chosen;
    if (address.empty() || IsSafeFromOthers(address)) return address;
    // The empty string returned below makes IsUsed true, so an address refused here counts as no
    // server at all.
    LogError("[Support] reports are only sent over HTTPS, not to " + address);
    return {};
}

// The handler uses this object; _serving is the last member, so status and _latest are set up
// before it is connected.
LocalSupport::LocalSupport()
    : _serving(
          Service<HttpClient>().Serve(Url, [this](const HttpRequest& request) { return Answer(request); })) {}

bool LocalSupport::IsUsed() {
    return SupportAddress().empty();
}

HttpAnswer LocalSupport::Answer(const HttpRequest& request) {
    // Any other status is given back before the request is read, and nothing is kept.
    if (status != 200) return {.status = status};
    const fs::path folder = Service<DataFolder>() / "Reports";
    const auto report = ReadBugReport(request);
    if (!report) return {.status = 400};
    const auto kept = KeepBugReport(*report, folder);
    if (!kept) return LogError("[Support] " + kept.Reason()), HttpAnswer{.status = 507};
    _latest = *kept;
    // Comes after the new report is written, so a failed write costs no older one.
    DropOldest(folder);
    return {};
}

} // namespace Purrfold
