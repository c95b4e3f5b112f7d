/*
 * Carries out HTTP requests on one background thread that drives libcurl's multi interface.
 * SendHttp queues a request and hands back a transfer shared with that thread. The thread takes
 * queued jobs over, lets libcurl move bytes, and fills the transfer from the header and body
 * callbacks. Results, refusals, timeouts and aborts all come together in End, which sets the done
 * flag last. Other threads only queue, set the aborted flag and wake the thread, so libcurl's
 * handles and the list of running jobs need no lock.
 */
#include "engine/net/Http.h"

#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/base/Guard.h"
#include "engine/base/LetterCase.h"

namespace engine {
namespace {

using Clock = std::chrono::steady_clock;

std::string_view Trim(std::string_view s) {
    while (!s.empty() && (s.front() == ' ' || s.front() == '\t')) s.remove_prefix(1);
    while (!s.empty() && (s.back() == '\r' || s.back() == '\n' || s.back() == ' ')) s.remove_suffix(1);
    return s;
}

}  // namespace

/// One thread that serves all transfers.
class HttpWorker {
public:
    // Built at the first use, which also starts the thread; destroyed at program exit, where the
    // destructor waits for the thread.
    static HttpWorker& Instance() {
        static HttpWorker worker;
        return worker;
    }

    void Send(HttpRequest&& request, std::shared_ptr<HttpTransfer> transfer) {
        {
            const std::lock_guard guard(lock);
            arriving.push_back(std::make_unique<Job>(Job{std::move(request), std::move(transfer), nullptr, nullptr, {}, {}, {}}));
        }
        // A wakeup that comes before the thread reaches curl_multi_poll isn't lost: the next poll
        // returns at once. So a job queued just after Run emptied the queue doesn't wait out the
        // poll.
        curl_multi_wakeup(multi);
    }
    void Wake() { curl_multi_wakeup(multi); }

private:
    struct Job {
        HttpRequest request;
        std::shared_ptr<HttpTransfer> transfer;
        CURL* easy;
        curl_slist* headers;
        // Until the final head is in, the limit for its arrival; from then on, the limit for the
        // whole body.
        Clock::time_point deadline;
        Clock::time_point lastByte;
        HttpFailure refused;  // why we ended it ourselves
        // Set by OnHeader at the head that counts. Before that, body bytes are dropped and the
        // idle timeout doesn't apply.
        bool answering = false;
    };

    HttpWorker() {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = curl_multi_init();
        curl_multi_setopt(multi, CURLMOPT_MAXCONNECTS, 32L);  // else it keeps few while little is running
        // Started last, because Run uses the multi handle and the other members from its first
        // moment.
        thread = std::thread([this] { Run(); });
    }
    ~HttpWorker() {
        stopping = true;
        curl_multi_wakeup(multi);
        // The join must come before the cleanup: on its way out, Run still ends the running jobs,
        // and End takes their handles off the multi handle.
        thread.join();
        curl_multi_cleanup(multi);
    }

    // One round takes in new jobs, moves bytes, reports what finished, ends what is overdue, then
    // sleeps until a socket, a wakeup or the next deadline. After the last round the jobs still
    // running end as aborted; End shortens the list, so that loop comes to its end.
    void Run() {
        while (!stopping) {
            std::vector<std::unique_ptr<Job>> fresh;
            {
                // Held for the swap alone. Receivers are called without it, so one of them may
                // send a further request from its callback without locking itself out.
                const std::lock_guard guard(lock);
                fresh.swap(arriving);
            }
            for (auto& job : fresh) Begin(std::move(job));

            int running = 0;
            curl_multi_perform(multi, &running);
            int left = 0;
            // The message is no longer valid once its handle leaves the multi handle, which
            // happens inside Finish; so its values are passed on rather than the message.
            while (CURLMsg* message = curl_multi_info_read(multi, &left))
                if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
            const int wait = EndOverdue();
            curl_multi_poll(multi, nullptr, 0, wait, nullptr);
        }
        while (!jobs.empty()) End(*jobs.back(), HttpFailure::Aborted, "the program ends");
    }

    void Begin(std::unique_ptr<Job> owned) {
        Job& job = *owned;
        // The list may move its pointers as it grows, but the Job stays where it is, so the
        // reference here and the addresses given to libcurl hold until End.
        jobs.push_back(std::move(owned));
        const HttpRequest& request = job.request;
        CURL* easy = job.easy = curl_easy_init();
        const auto set = [easy](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };

        set(CURLOPT_URL, request.url.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_PROXY, "");
        set(CURLOPT_BUFFERSIZE, 65536L);
        set(CURLOPT_FOLLOWLOCATION, request.followRedirects ? 1L : 0L);
        set(CURLOPT_CONNECTTIMEOUT_MS, long(request.connectTimeout * 1000) + 1000);
        set(CURLOPT_PRIVATE, &job);
        if (HasSlept()) set(CURLOPT_FRESH_CONNECT, 1L);
        if (request.method == HttpRequest::Method::Head) set(CURLOPT_NOBODY, 1L);
        // libcurl doesn't copy these bytes, it reads them from the request, which must therefore
        // stay unchanged in the Job until End. With the size given, the body may contain zero
        // bytes.
        if (request.method == HttpRequest::Method::Post) {
            set(CURLOPT_POST, 1L);
            set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
            set(CURLOPT_POSTFIELDS, request.body.data());
        }
        job.headers = curl_slist_append(job.headers, "Expect:");  // no waiting for leave to send
        // curl_slist_append copies the text, so the joined string may be a temporary.
        for (const auto& [name, value] : request.headers) job.headers = curl_slist_append(job.headers, (name + ": " + value).c_str());
        set(CURLOPT_HTTPHEADER, job.headers);
        set(CURLOPT_HEADERFUNCTION, &OnHeader);
        set(CURLOPT_HEADERDATA, &job);
        set(CURLOPT_WRITEFUNCTION, &OnBody);
        set(CURLOPT_WRITEDATA, &job);

        // Covers name lookup, connecting, redirects and the wait for the final head together.
        // libcurl's own connect timeout is set a second later, so with 5 seconds this one strikes
        // at 5 and libcurl's at 6.
        job.deadline = Clock::now() + Span(request.connectTimeout);
        curl_multi_add_handle(multi, easy);
    }

    /// Lines that stood before the device slept may be dead on the way, and nobody says so: a request would wait for its whole patience.
    /// So for as long as idle ones are kept, each takes a new one.
    bool HasSlept() {
        // Relies on a steady clock that stands still during sleep while the date runs on. If the
        // last request was 10 seconds ago by the one and 600 by the other, the gap of 590 exceeds
        // 30, and requests of the next 120 seconds get new connections. Setting the date forward
        // that far has the same effect. Both stored times must be renewed on each call, or old
        // gaps would count again.
        constexpr std::chrono::seconds Noticed{30}, Kept{120};
        const auto now = Clock::now();
        const auto date = std::chrono::system_clock::now();
        if ((date - std::exchange(lastDate, date)) - (now - std::exchange(lastTime, now)) > Noticed) awake = now;
        return now - awake < Kept;
    }

    // Negative values become zero and huge ones stop at a million seconds, so the conversion and
    // the sum with a time point can't overflow. 2.5 gives 2500 milliseconds.
    static Clock::duration Span(float seconds) { return std::chrono::milliseconds(int64_t(std::clamp(seconds, 0.0f, 1e6f) * 1000)); }

    // True when libcurl will go on to another address by itself. A 304 without a Location is an
    // answer like others, and so is a 302 when redirects aren't followed.
    static bool IsPassedOn(const Job& job, long status) {
        return job.request.followRedirects && status >= 300 && status < 400 && !job.transfer->Header("Location").empty();
    }

    // libcurl calls this once per header line. Returning anything but the size given makes it
    // break the transfer off.
    static size_t OnHeader(char* data, size_t, size_t size, void* user) {
        Job& job = *static_cast<Job*>(user);
        HttpTransfer& transfer = *job.transfer;
        const std::string_view line = Trim({data, size});
        if (line.starts_with("HTTP/")) transfer.answerHeaders.clear();  // an earlier head was a redirect's
        if (const size_t colon = line.find(':'); colon != line.npos)
            transfer.answerHeaders.emplace_back(line.substr(0, colon), Trim(line.substr(colon + 1)));
        // The empty line closes a head; only then are the headers complete enough to judge it.
        // Interim heads such as 100 are passed over, and the next status line clears what they
        // left.
        if (!line.empty()) return size;
        long status = 0;
        curl_easy_getinfo(job.easy, CURLINFO_RESPONSE_CODE, &status);
        if (status >= 200 && !IsPassedOn(job, status)) {
            curl_off_t length = -1;
            curl_easy_getinfo(job.easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
            transfer.length.store(length, std::memory_order_relaxed);
            transfer.status = int(status);
            const char* address = nullptr;
            if (curl_easy_getinfo(job.easy, CURLINFO_EFFECTIVE_URL, &address) == CURLE_OK && address) transfer.finalUrl = address;
            job.answering = true;
            job.lastByte = Clock::now();
            job.deadline = job.lastByte + Span(job.request.readTimeout);
            // An unknown length is -1 and passes here; OnBody then counts what really comes.
            if (job.request.maxLength > 0 && length > job.request.maxLength) {
                job.refused = HttpFailure::TooLong;
                return 0;
            }
            if (job.request.receiver && !Told(job, [&] { return job.request.receiver->OnHead(transfer); })) return 0;
        }
        return size;
    }

    /// What a receiver says; one that fails refuses.
    template <class F>
    static bool Told(Job& job, F&& call) {
        // Starts as false, so a call that fails before it returns a value counts as a refusal.
        bool goOn = false;
        Guarded("taking an answer", [&] { goOn = call(); });
        if (!goOn) job.refused = HttpFailure::Refused;
        return goOn;
    }

    static size_t OnBody(char* data, size_t, size_t size, void* user) {
        Job& job = *static_cast<Job*>(user);
        if (!job.answering) return size;  // of a redirect
        const int64_t received = job.transfer->Received() + int64_t(size);
        if (job.request.maxLength > 0 && received > job.request.maxLength) {
            job.refused = HttpFailure::TooLong;
            return 0;
        }
        // Stops at the next piece of body; Finish then reports the abort instead of libcurl's
        // write error.
        if (job.transfer->aborted) return 0;
        job.lastByte = Clock::now();
        if (job.request.receiver) {
            if (!Told(job, [&] { return job.request.receiver->OnBody({data, size}); })) return 0;
        } else {
            std::string& body = job.transfer->body;
            // An unknown length reserves nothing, and an announced one at most 64 MiB, so a server
            // can't claim huge memory by a header alone. Longer bodies still grow as they arrive.
            if (body.empty()) body.reserve(size_t(std::clamp<int64_t>(job.transfer->Length(), 0, 64 << 20)));
            body.append(data, size);
        }
        // Counted only after the piece was taken. This thread is the only writer, so a plain store
        // will do. Being relaxed, it shows progress but gives another thread no right to read the
        // body.
        job.transfer->received.store(received, std::memory_order_relaxed);
        return size;
    }

    void Finish(CURL* easy, CURLcode code) {
        Job* job = nullptr;
        curl_easy_getinfo(easy, CURLINFO_PRIVATE, &job);
        HttpFailure failure = HttpFailure::Broken;
        switch (code) {
            case CURLE_OK:
                failure = HttpFailure::None;
                break;
            case CURLE_URL_MALFORMAT:
            case CURLE_UNSUPPORTED_PROTOCOL:
                failure = HttpFailure::BadRequest;
                break;
            case CURLE_COULDNT_RESOLVE_HOST:
                failure = HttpFailure::UnknownHost;
                break;
            case CURLE_SSL_CONNECT_ERROR:
            case CURLE_PEER_FAILED_VERIFICATION:
            case CURLE_SSL_CERTPROBLEM:
            case CURLE_SSL_CACERT_BADFILE:
                failure = HttpFailure::NotTrusted;
                break;
            case CURLE_COULDNT_CONNECT:
                failure = HttpFailure::NoConnection;
                break;
            case CURLE_OPERATION_TIMEDOUT:
                failure = HttpFailure::TimedOut;
                break;
            case CURLE_PARTIAL_FILE:
                failure = HttpFailure::ShortBody;
                break;
            default:
                break;
        }
        // When a callback refused, libcurl knows only that writing failed, so the reason kept in
        // the job replaces its code. An abort outranks both, even if the transfer had just
        // completed.
        if (job->refused != HttpFailure::None) failure = job->refused;
        if (job->transfer->aborted) failure = HttpFailure::Aborted;
        End(*job, failure,
            failure == HttpFailure::TooLong   ? "the answer is longer than allowed"
            : failure == HttpFailure::Refused ? "the answer was refused"
            : failure == HttpFailure::Aborted ? "aborted"
                                              : curl_easy_strerror(code));
    }

    /// Milliseconds until something must be looked at again.
    int EndOverdue() {
        const auto now = Clock::now();
        auto next = now + std::chrono::hours(1);
        // Runs backwards because End erases the job from the list: what lies before the index
        // stays in place.
        for (size_t i = jobs.size(); i-- > 0;) {
            Job& job = *jobs[i];
            auto deadline = job.deadline;
            if (job.answering && job.request.idleTimeout > 0) deadline = std::min(deadline, job.lastByte + Span(job.request.idleTimeout));
            if (job.transfer->aborted) End(job, HttpFailure::Aborted, "aborted");
            else if (now >= deadline) End(job, HttpFailure::TimedOut, job.answering ? "the answer stopped arriving" : "no answer in time");
            else next = std::min(next, deadline);
        }
        // The cast rounds down, so one is added: with 0.4 milliseconds left, a wait of 0 would
        // spin until the deadline. With no jobs it sleeps about an hour, unless woken.
        return int(std::chrono::duration_cast<std::chrono::milliseconds>(next - now).count()) + 1;
    }

    // The one way out for a running job. The status is read before the handle goes, and the header
    // list is freed after the handle that used it. The job is destroyed here, so callers mustn't
    // touch it afterwards.
    void End(Job& job, HttpFailure failure, const char* why) {
        HttpTransfer& transfer = *job.transfer;
        long status = 0;
        curl_easy_getinfo(job.easy, CURLINFO_RESPONSE_CODE, &status);
        transfer.status = int(status);
        transfer.failure = failure;
        if (failure != HttpFailure::None) transfer.error = why;
        curl_multi_remove_handle(multi, job.easy);
        curl_easy_cleanup(job.easy);
        curl_slist_free_all(job.headers);
        if (job.request.receiver) Guarded("ending an answer", [&] { job.request.receiver->OnEnd(transfer); });
        // Comes after OnEnd and all writes to the transfer. The release lets a thread that sees
        // the flag with an acquiring read also see status, headers and body.
        transfer.done.store(true, std::memory_order_release);
        std::erase_if(jobs, [&](const auto& j) { return j.get() == &job; });
    }

    CURLM* multi;
    std::mutex lock;
    std::vector<std::unique_ptr<Job>> arriving;  // under the lock
    std::vector<std::unique_ptr<Job>> jobs;      // the thread's own
    Clock::time_point lastTime = Clock::now(), awake = lastTime - std::chrono::hours(1);  // long ago
    std::chrono::system_clock::time_point lastDate = std::chrono::system_clock::now();
    std::atomic<bool> stopping{false};
    std::thread thread;
};

// Searches from the back, so the last of several equal names wins. A missing header and an empty
// one look the same. The view points into the transfer and lives no longer than its headers.
std::string_view HttpTransfer::Header(std::string_view name) const {
    for (size_t i = answerHeaders.size(); i-- > 0;)
        if (SameIgnoringCase(answerHeaders[i].first, name)) return answerHeaders[i].second;
    return {};
}

// Only asks: the worker ends the job on its own thread, so the transfer may not be done yet on
// return. The flag is set before the wakeup, so the woken thread finds it.
void HttpTransfer::Abort() {
    aborted = true;
    if (!IsDone()) HttpWorker::Instance().Wake();
}

std::shared_ptr<HttpTransfer> SendHttp(HttpRequest request) {
    const auto transfer = std::make_shared<HttpTransfer>();
    // Copied before the request is moved away. The final address stays the requested one until a
    // final head brings another.
    transfer->url = transfer->finalUrl = request.url;
    HttpWorker::Instance().Send(std::move(request), transfer);
    return transfer;
}

String HttpStatusName(int status) {
    static constexpr std::pair<int, const char*> names[] = {
        {200, "OK"},
        {204, "NoContent"},
        {206, "PartialContent"},
        {301, "MovedPermanently"},
        {302, "Found"},
        {303, "SeeOther"},
        {304, "NotModified"},
        {307, "TemporaryRedirect"},
        {308, "PermanentRedirect"},
        {400, "BadRequest"},
        {401, "Unauthorized"},
        {403, "Forbidden"},
        {404, "NotFound"},
        {405, "MethodNotAllowed"},
        {408, "RequestTimeout"},
        {410, "Gone"},
        {413, "RequestEntityTooLarge"},
        {429, "TooManyRequests"},
        {500, "InternalServerError"},
        {501, "NotImplemented"},
        {502, "BadGateway"},
        {503, "ServiceUnavailable"},
        {504, "GatewayTimeout"},
    };
    for (const auto& [number, name] : names)
        if (number == status) return name;
    // Numbers not in the table come back as digits: 418 gives "418".
    return std::to_string(status);
}

// Works byte by byte, so a letter of several UTF-8 bytes becomes several escapes: C3 A4 gives
// "%C3%A4". A slash turns into "%2F" and a percent sign into "%25", so pass single parts of an
// address, and only once.
String EscapeForUrl(std::string_view text) {
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string out;
    for (const unsigned char c : text) {
        // Setting bit 0x20 folds capitals onto small letters, so one range serves both: 'A' is
        // 0x41 and becomes 0x61.
        if ((c | 0x20) >= 'a' && (c | 0x20) <= 'z' && c < 0x80) out += char(c);
        else if ((c >= '0' && c <= '9') || c == '-' || c == '.' || c == '_' || c == '~') out += char(c);
        else {
            out += '%';
            out += digits[c >> 4];
            out += digits[c & 15];
        }
    }
    return String(std::move(out));
}

}  // namespace engine
