/*
 * Carries requests over the network with curl on a thread of its own. Start puts a Transfer into
 * _fresh under the lock and wakes the thread; Run moves it to _running, drives it and looks for
 * aborted ones. From then on only that thread touches the transfer. Finish turns curl's result
 * into a response and posts it to the scheduler, which completes the call.
 */
#include "engine/net/HttpWorker.h"

#include <curl/curl.h>

#include <cstdlib>

namespace Purrfold {

namespace {

// Counted in bytes after decompression, so a small download that unpacks to more is stopped as
// well.
constexpr std::size_t LargestAnswer = std::size_t(256) << 20;
// Abort only sets a flag and does not wake the thread, so this is about how long a dropped
// transfer may go on.
constexpr int LookForAbortedEvery = 100; // milliseconds

std::string Trimmed(std::string_view text) {
    // Text of nothing but blanks has no first letter to find and gives an empty string. Otherwise
    // a last one exists too, and the size below cannot go wrong.
    const auto first = text.find_first_not_of(" \t\r\n");
    return first == text.npos ? ""
                              : std::string(text.substr(first, text.find_last_not_of(" \t\r\n") - first + 1));
}

// An answer that broke off counts as one that arrived; silence doesn't.
HttpOutcome Classify(CURLcode result, long status) {
    switch (result) {
    case CURLE_OK:
        return status >= 400 ? HttpOutcome::ProtocolError : HttpOutcome::Success;
    case CURLE_PARTIAL_FILE:
    // Also what curl reports when TakeText refuses more data.
    case CURLE_WRITE_ERROR:
    case CURLE_BAD_CONTENT_ENCODING:
    case CURLE_TOO_MANY_REDIRECTS:
    case CURLE_WEIRD_SERVER_REPLY:
        return HttpOutcome::DataProcessingError;
    case CURLE_RECV_ERROR:
    case CURLE_HTTP2:
    case CURLE_HTTP2_STREAM:
        // A status above 0 means that the server had begun to answer before the line broke.
        return status > 0 ? HttpOutcome::DataProcessingError : HttpOutcome::ConnectionError;
    // Running out of time lands here even if part of the answer had arrived.
    default:
        return HttpOutcome::ConnectionError;
    }
}

} // namespace

// One request with all that curl needs for it. curl keeps bare pointers to the error buffer, the
// body, the headers and this object, so it must neither move nor be copied while the handle lives;
// hence it is held by a unique_ptr.
struct HttpClient::Worker::Transfer {
    Transfer(HttpRequest r, HttpCall c)
        : request(std::move(r))
        , call(std::move(c))
        , handle(curl_easy_init()) {
        Set(CURLOPT_URL, request.url.c_str());
        // Plain http is left in for this machine itself, which is all that Send lets through with
        // it.
        Set(CURLOPT_PROTOCOLS_STR, "http,https");
        Set(CURLOPT_REDIR_PROTOCOLS_STR, "https"); // nothing goes on in the clear
        Set(CURLOPT_FOLLOWLOCATION, 1L);
        Set(CURLOPT_MAXREDIRS, 10L);
        // Keeps curl from using signals for its time limits, which would disturb a program with
        // several threads.
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_ACCEPT_ENCODING, "");
        Set(CURLOPT_USERAGENT, "Purrfold");
        // Seconds become milliseconds, 2.5 giving 2500, and 0 means no limit to curl too.
        // Redirects count towards the same limit.
        Set(CURLOPT_TIMEOUT_MS, long(request.timeLimit.value * 1000));
        Set(CURLOPT_ERRORBUFFER, error);
        // Of a server of one's own, in place of those that everybody trusts.
        if (const char* trusted = std::getenv("PURRFOLD_CERTIFICATE"); trusted && *trusted)
            Set(CURLOPT_CAINFO, trusted);
        if (request.method == "HEAD") {
            Set(CURLOPT_NOBODY, 1L);
        } else if (request.method != "GET") {
            // With the size given, curl does not look for a terminating zero, so binary bodies
            // arrive whole. The body of a GET or HEAD is not sent.
            Set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
            Set(CURLOPT_POSTFIELDS, request.body.data());
            // The body alone has already made it a POST; other methods such as PUT only change the
            // word.
            if (request.method != "POST") Set(CURLOPT_CUSTOMREQUEST, request.method.c_str());
        }
        AddHeader("Expect:"); // else large bodies wait a second for leave to be sent
        // To curl, a name with a colon and no value means leaving that header out. The semicolon
        // is its way to send one that is empty.
        for (const auto& [name, value] : request.headers)
            AddHeader(name + (value.empty() ? ";" : ": " + value));
        Set(CURLOPT_HTTPHEADER, headers);
        Set(CURLOPT_HEADERFUNCTION, &Transfer::TakeHeader);
        Set(CURLOPT_HEADERDATA, this);
        Set(CURLOPT_WRITEFUNCTION, &Transfer::TakeText);
        Set(CURLOPT_WRITEDATA, this);
    }
    Transfer(const Transfer&) = delete;
    ~Transfer() {
        // The handle goes first, since it still points to the list of headers.
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
    }

    template <class T> void Set(CURLoption option, T value) { curl_easy_setopt(handle, option, value); }
    void AddHeader(const std::string& line) { headers = curl_slist_append(headers, line.c_str()); }

    // curl calls this once for each whole header line, which has no terminating zero. Its first
    // size is always 1.
    static std::size_t TakeHeader(char* data, std::size_t, std::size_t size, void* self) {
        auto& response = static_cast<Transfer*>(self)->response;
        const std::string_view line(data, size);
        const auto colon = line.find(':');
        // Each answer on the way begins with a status line, so after redirects only the headers of
        // the last one remain. The empty line at the end has no colon and is passed over.
        if (line.starts_with("HTTP/"))
            response.headers.clear(); // of the page that led here
        else if (colon != line.npos)
            response.headers.push_back({std::string(line.substr(0, colon)), Trimmed(line.substr(colon + 1))});
        return size;
    }
    static std::size_t TakeText(char* data, std::size_t, std::size_t size, void* self) {
        auto& transfer = *static_cast<Transfer*>(self);
        auto& text = transfer.response.text;
        // Taking less than was offered makes curl end the transfer with a write error, which
        // Classify turns into a DataProcessingError.
        if (text.size() + size > LargestAnswer) return 0;
        text.append(data, size);
        *transfer.call._received = std::int64_t(text.size());
        return size;
    }

    const HttpRequest request;
    const HttpCall call;
    CURL* const handle;
    curl_slist* headers = nullptr;
    HttpResponse response;
    char error[CURL_ERROR_SIZE] = {};
};

HttpClient::Worker::Worker(Scheduler& scheduler)
    : _scheduler(scheduler) {
    // Once for the whole program, however many workers are made.
    static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    (void)ready;
    _multi = curl_multi_init();
    // Last, because Run uses the multi handle at once.
    _thread = std::thread([this] { Run(); });
}

HttpClient::Worker::~Worker() {
    // Set before the wake-up, or the thread could look, find nothing and sleep on for up to a
    // minute. The multi handle may go only after the join, as Run takes its transfers out of it at
    // the end.
    _ending = true;
    curl_multi_wakeup(_multi);
    _thread.join();
    curl_multi_cleanup(_multi);
}

void HttpClient::Worker::Start(HttpRequest request, HttpCall call) {
    {
        const std::scoped_lock lock(_lock);
        _fresh.push_back(std::make_unique<Transfer>(std::move(request), std::move(call)));
    }
    // One of the few calls that curl allows from another thread while the multi handle is in use;
    // hence transfers are not added to it here.
    curl_multi_wakeup(_multi);
}

void HttpClient::Worker::Run() {
    while (!_ending) {
        TakeFresh();
        // After TakeFresh and before anything is sent, so that a request aborted early never goes
        // out.
        DropAborted();
        int active = 0, left = 0;
        curl_multi_perform(_multi, &active);
        // The message is no longer valid once its handle is removed, so Finish gets copies of its
        // two values.
        while (const CURLMsg* message = curl_multi_info_read(_multi, &left))
            if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
        // With nothing running, only Start or the destructor has news, and both wake the thread.
        curl_multi_poll(_multi, nullptr, 0, _running.empty() ? 60'000 : LookForAbortedEvery, nullptr);
    }
    // Handles must leave the multi handle before their transfers clean them up. The calls of these
    // transfers are not completed.
    for (const auto& transfer : _running)
        curl_multi_remove_handle(_multi, transfer->handle);
    _running.clear();
}

void HttpClient::Worker::TakeFresh() {
    const std::scoped_lock lock(_lock);
    for (auto& transfer : _fresh) {
        curl_multi_add_handle(_multi, transfer->handle);
        _running.push_back(std::move(transfer));
    }
    _fresh.clear();
}

void HttpClient::Worker::DropAborted() {
    std::erase_if(_running, [this](const auto& transfer) {
        // Abort has already completed the call, so nothing is posted for it.
        if (!*transfer->call._aborted) return false;
        curl_multi_remove_handle(_multi, transfer->handle);
        return true;
    });
}

void HttpClient::Worker::Finish(void* handle, int result) {
    const auto found = std::find_if(_running.begin(), _running.end(),
                                    [&](const auto& transfer) { return transfer->handle == handle; });
    if (found == _running.end()) return;
    Transfer& transfer = **found;
    long status = 0;
    // Stays 0 if no status line arrived.
    curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &status);
    const auto code = static_cast<CURLcode>(result);
    transfer.response.status = int(status);
    transfer.response.outcome = Classify(code, status);
    // The error buffer tells more than the general words for the code, but curl does not always
    // fill it.
    transfer.response.error = code == CURLE_OK  ? HttpResponse::WhyRefused(int(status))
                              : *transfer.error ? transfer.error
                                                : curl_easy_strerror(code);
    // Completing it here would resume those who wait on the worker's thread. The call is copied
    // and the response moved out because the transfer is destroyed below.
    _scheduler.Post(
        [call = transfer.call, response = std::move(transfer.response)] { call._answer.Complete(response); });
    curl_multi_remove_handle(_multi, transfer.handle);
    _running.erase(found);
}

} // namespace Purrfold
