/*
 * Carries out HTTP requests with curl on one network thread and answers them on the main thread.
 * Get, Head, Post and Download fill a Transfer, and Send hands it to Network::Start, which queues
 * it. The thread's loop in Run gives it a curl handle in Begin and puts it among the answered in
 * End; OnInput then marks it done and calls its callback. The mutex covers the two queues and the
 * count of requests under way, while progress and abort pass through atomics in the Transfer.
 */
#include "engine/net/http.h"

#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "engine/storage/files.h"

#include <atomic>
#include <condition_variable>
#include <curl/curl.h>
#include <fstream>
#include <ifaddrs.h>
#include <map>
#include <mutex>
#include <net/if.h>
#include <sys/socket.h>
#include <thread>

namespace engine
{

// Shared by the Request copies, the queues and the network thread. What describes the request is
// set before Start and stays as it is while the thread works on it.
struct net::Transfer
{
    explicit Transfer(std::string address) : address(std::move(address)) {}

    const std::string address;
    std::optional<std::string> form; // a POST, else a GET
    std::filesystem::path file, partialFile;
    bool onlyHead = false;
    float seconds = 0;

    // Atomic because the main thread reads the progress and sets `aborted` while the network
    // thread is at work.
    std::atomic<int64_t> received = 0, length = 0;
    std::atomic<bool> aborted = false;

    // The network thread's until it hands the transfer back, then the main thread's.
    Response response;
    std::ofstream stream;
    CURL* handle = nullptr;

    OnDone onDone;
    // Set and read on the main thread alone; once it is true, the network thread no longer touches
    // the response.
    bool done = false;
};

namespace
{

using net::Outcome;
using net::Transfer;
using TransferPointer = std::shared_ptr<Transfer>;

// In lower case where it is the scheme; empty where the address has none.
std::string PartOf(const std::string& address, CURLUPart which)
{
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> url(curl_url(), curl_url_cleanup);
    char* part = nullptr;
    if (curl_url_set(url.get(), CURLUPART_URL, address.c_str(), 0) != CURLUE_OK ||
        curl_url_get(url.get(), which, &part, 0) != CURLUE_OK)
        return "";
    // The string is built before the temporary pointer frees curl's buffer at the end of the
    // statement.
    return std::unique_ptr<char, decltype(&curl_free)>(part, curl_free).get();
}

int64_t AnnouncedLength(CURL* handle)
{
    curl_off_t length = 0;
    curl_easy_getinfo(handle, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    return std::max<curl_off_t>(length, 0); // below 0 where the server named none
}

// curl calls this for each piece that arrives. Returning less than `size` makes curl end the
// transfer with a write error, which OutcomeOf turns into Failed.
size_t Receive(char* data, size_t, size_t size, void* target)
{
    auto& transfer = *static_cast<Transfer*>(target);
    // Counts the bytes that really came, before they are stored: a body of exactly 16777216 bytes
    // passes, one more byte fails.
    if (transfer.received + static_cast<int64_t>(size) > (transfer.file.empty() ? net::LargestBody : net::LargestFile))
    {
        transfer.response.error = "the answer is too large";
        return 0;
    }
    if (transfer.file.empty())
        transfer.response.body.append(data, size);
    else if (!transfer.stream.write(data, static_cast<std::streamsize>(size)))
        return 0;
    transfer.length = AnnouncedLength(transfer.handle);
    transfer.received += static_cast<int64_t>(size);
    return size;
}

Outcome OutcomeOf(CURLcode code)
{
    switch (code)
    {
    case CURLE_OK: return Outcome::Done;
    case CURLE_HTTP_RETURNED_ERROR: return Outcome::BadStatus;
    case CURLE_OPERATION_TIMEDOUT: return Outcome::TimedOut;
    case CURLE_ABORTED_BY_CALLBACK: return Outcome::Aborted;
    case CURLE_COULDNT_RESOLVE_PROXY:
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT:
    case CURLE_GOT_NOTHING:
    case CURLE_SEND_ERROR:
    case CURLE_RECV_ERROR:
    case CURLE_PARTIAL_FILE: return Outcome::NoConnection;
    default: return Outcome::Failed;
    }
}

// Moves all transfers on a thread of its own: looking up a server's name may take many seconds.
class Network : public System
{
public:
    ~Network() override;

    void Start(TransferPointer transfer);
    // May be called from another thread, unlike the rest of curl's multi functions.
    void Wake() { curl_multi_wakeup(multi); }
    void OnInput() override;

private:
    void Run(std::stop_token stop);
    void Begin(TransferPointer transfer);
    void OpenPartialFile(Transfer& transfer);
    void End(CURL* handle, CURLcode code);

    CURLM* const multi = curl_multi_init();
    // Also keeps each Transfer alive while its handle holds bare pointers to it and to its form.
    std::map<CURL*, TransferPointer> running; // the thread's own

    std::mutex guard; // of what follows
    std::condition_variable allAnswered;
    std::vector<TransferPointer> started, answered;
    // Requests between Start and End; those answered offline are not counted.
    int underWay = 0;

    std::jthread thread; // from the first request on
};
ENGINE_SYSTEM(Network, 0)

std::optional<bool> forcedOnline;

// The stop is requested before the wake, so that the thread sees it as soon as its poll returns.
// The multi handle may go only after the thread, which ends its running transfers first.
Network::~Network()
{
    thread.request_stop();
    Wake();
    if (thread.joinable()) thread.join();
    curl_multi_cleanup(multi);
}

void Network::Start(TransferPointer transfer)
{
    std::lock_guard lock(guard);
    // An unset value is not equal to false, so only a forced offline state refuses here. The
    // refusal goes through `answered` too, so the callback runs in OnInput and not inside the call
    // that sent the request.
    if (forcedOnline == false)
    {
        transfer->response = {Outcome::NoConnection, 0, 0, "", "the game is offline"};
        answered.push_back(std::move(transfer));
        return;
    }
    ++underWay;
    started.push_back(std::move(transfer));
    Wake();
    if (!thread.joinable()) thread = std::jthread([this](std::stop_token stop) { Run(stop); });
}

void Network::OnInput()
{
    std::unique_lock lock(guard);
    // Waits in real time for at most the length of the frame, and less if nothing is under way.
    // The wait releases the lock, so that End can deliver.
    if (time::IsManual())
        allAnswered.wait_for(lock, std::chrono::duration<float>(time::RealDelta()), [this] { return underWay == 0; });
    std::vector<TransferPointer> now;
    // Taken out and unlocked before the callbacks run: one that sends another request locks
    // `guard` again in Start.
    now.swap(answered);
    lock.unlock();
    for (auto& transfer : now)
    {
        transfer->done = true;
        try
        {
            // Emptied before the call, so that a callback which holds its own Request doesn't keep
            // the Transfer alive for ever. An exception is reported for this answer, and the next
            // ones still get theirs.
            if (transfer->onDone) std::exchange(transfer->onDone, {})(transfer->response);
        }
        catch (const std::exception& error)
        {
            ReportException(nullptr, "the answer to " + transfer->address, error.what());
        }
    }
}

void Network::Run(std::stop_token stop)
{
    while (!stop.stop_requested())
    {
        std::vector<TransferPointer> begun;
        std::unique_lock lock(guard);
        begun.swap(started);
        lock.unlock();
        for (auto& transfer : begun) Begin(transfer);

        int count = 0;
        curl_multi_perform(multi, &count);
        while (CURLMsg* message = curl_multi_info_read(multi, &count)) End(message->easy_handle, message->data.result);
        // Over a copy, since End removes the entry from `running`.
        for (auto& [handle, transfer] : std::map(running))
            if (transfer->aborted) End(handle, CURLE_ABORTED_BY_CALLBACK);
        // Sleeps for up to a second, until there is traffic or a Wake. A Wake that comes before
        // the poll makes it return at once, so a request queued since the swap above isn't left
        // waiting.
        curl_multi_poll(multi, nullptr, 0, 1000, nullptr);
    }
    for (auto& [handle, transfer] : std::map(running)) End(handle, CURLE_ABORTED_BY_CALLBACK);
}

void Network::Begin(TransferPointer transfer)
{
    CURL* handle = transfer->handle = curl_easy_init();
    curl_easy_setopt(handle, CURLOPT_URL, transfer->address.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    // An https address may be redirected to https only.
    if (PartOf(transfer->address, CURLUPART_SCHEME) == "https")
        curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
    // From status 400 on curl reports an error, which becomes BadStatus.
    curl_easy_setopt(handle, CURLOPT_FAILONERROR, 1L);
    // Keeps curl from using signals, which don't go well with several threads.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT,
                     1L); // else its end waits for the look-up of the server's name
    // 2.5 seconds become 2500; curl takes 0 as no limit.
    curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, std::lround(transfer->seconds * 1000));
    curl_easy_setopt(handle, CURLOPT_NOBODY, static_cast<long>(transfer->onlyHead));
    // Makes it a POST. curl keeps only the pointer, so the form has to outlive the handle.
    if (transfer->form) curl_easy_setopt(handle, CURLOPT_POSTFIELDS, transfer->form->c_str());
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, Receive);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
    // Before the transfer joins `running`: there it would find its own name taken each time, and
    // the search would never end.
    if (!transfer->file.empty()) OpenPartialFile(*transfer);
    running[handle] = std::move(transfer);
    curl_multi_add_handle(multi, handle);
}

// Each transfer has its own. Names are used again, so that one which a killed game has left is not there for ever.
void Network::OpenPartialFile(Transfer& transfer)
{
    auto isTaken = [&](auto& entry) { return entry.second->partialFile == transfer.partialFile; };
    int number = 0;
    // Two downloads to "cars" at once write to "cars.part1" and "cars.part2".
    do transfer.partialFile = fmt::format("{}.part{}", transfer.file.string(), ++number);
    while (std::ranges::any_of(running, isTaken));
    // The error isn't looked at here: if the file can't be opened, the stream stays in a failed
    // state, which Receive and End notice.
    std::error_code error;
    std::filesystem::create_directories(transfer.file.parent_path(), error);
    transfer.stream.open(transfer.partialFile, std::ios::binary | std::ios::trunc);
}

void Network::End(CURL* handle, CURLcode code)
{
    TransferPointer transfer = std::move(running.extract(handle).mapped());
    net::Response& response = transfer->response;
    response.outcome = OutcomeOf(code);
    // A reason that Receive has given is kept, as it says more than curl's text for a write error.
    if (code != CURLE_OK && response.error.empty()) response.error = curl_easy_strerror(code);
    // Status and length have to be read before the handle is cleaned up.
    long status = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
    response.status = static_cast<int>(status);
    response.length = AnnouncedLength(handle);
    curl_multi_remove_handle(multi, handle);
    curl_easy_cleanup(handle);

    if (!transfer->file.empty())
    {
        // Closing writes out what is still buffered, so only afterwards does the stream tell
        // whether the whole file was written.
        transfer->stream.close();
        std::error_code error;
        if (response && transfer->stream) error = files::Replace(transfer->partialFile, transfer->file);
        if (response && (!transfer->stream || error))
        {
            response.outcome = Outcome::Failed;
            response.error = "the file can't be written";
        }
        // `response` is false by now if the file failed as well, so each failure removes the
        // partial file.
        if (!response) std::filesystem::remove(transfer->partialFile, error);
    }

    // The last step: once the lock is released, the transfer belongs to the main thread.
    std::lock_guard lock(guard);
    answered.push_back(std::move(transfer));
    if (--underWay == 0) allAnswered.notify_all();
}

net::Request Send(std::shared_ptr<Transfer> transfer, float seconds, net::OnDone done)
{
    transfer->seconds = seconds;
    transfer->onDone = std::move(done);
    Runtime::Get().GetSystem<Network>().Start(transfer);
    return net::Request(transfer);
}

std::string Encoded(const std::string& text)
{
    std::unique_ptr<char, decltype(&curl_free)> encoded(curl_easy_escape(nullptr, text.data(), int(text.size())),
                                                        curl_free);
    return encoded.get();
}

}

net::Request net::Get(std::string address, float seconds, OnDone done)
{
    return Send(std::make_shared<Transfer>(std::move(address)), seconds, std::move(done));
}

net::Request net::Head(std::string address, float seconds, OnDone done)
{
    auto transfer = std::make_shared<Transfer>(std::move(address));
    transfer->onlyHead = true;
    return Send(std::move(transfer), seconds, std::move(done));
}

net::Request net::Post(std::string address, const std::vector<std::pair<std::string, std::string>>& form, float seconds,
                       OnDone done)
{
    auto transfer = std::make_shared<Transfer>(std::move(address));
    // Set even without fields, so that an empty form is still a POST. The fields a = 1 and b = "x
    // y" give "a=1&b=x%20y".
    transfer->form.emplace();
    for (auto& [name, value] : form)
        *transfer->form += (transfer->form->empty() ? "" : "&") + Encoded(name) + "=" + Encoded(value);
    return Send(std::move(transfer), seconds, std::move(done));
}

net::Request net::Download(std::string address, std::filesystem::path file, float seconds, OnDone done)
{
    auto transfer = std::make_shared<Transfer>(std::move(address));
    transfer->file = std::move(file);
    return Send(std::move(transfer), seconds, std::move(done));
}

bool net::Request::IsDone() const { return transfer && transfer->done; }
// Needs a request that was sent; an empty one has no transfer to read from.
const net::Response& net::Request::Answer() const { return transfer->response; }
int64_t net::Request::Received() const { return transfer ? transfer->received.load() : 0; }

float net::Request::Progress() const
{
    // A finished download counts as 1 even if its length was never announced. Before that, 300 of
    // 1200 bytes give 0.25, and an unknown length gives 0 instead of a division by zero.
    if (IsDone() && Answer()) return 1;
    const auto length = transfer ? transfer->length.load() : 0;
    return length > 0 ? static_cast<float>(transfer->received) / static_cast<float>(length) : 0;
}

void net::Request::Abort() const
{
    if (!transfer || transfer->done) return;
    // Only a mark, which Run acts on in its next round. A transfer that finishes first keeps its
    // own outcome.
    transfer->aborted = true;
    Runtime::Get().GetSystem<Network>().Wake();
}

bool net::IsSafe(const std::string& address)
{
    const std::string scheme = PartOf(address, CURLUPART_SCHEME), host = PartOf(address, CURLUPART_HOST);
    // Whole names are compared, without the port, which curl keeps apart from the host; an IPv6
    // host comes with its brackets.
    const bool isHere = host == "localhost" || host == "127.0.0.1" || host == "[::1]";
    return !host.empty() && (scheme == "https" || (scheme == "http" && isHere));
}

void net::SetOnline(std::optional<bool> online) { forcedOnline = online; }

bool net::IsOnline()
{
    if (forcedOnline) return *forcedOnline;
    if (!needsConnection()) return true;
    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0) return false;
    constexpr unsigned Connected = IFF_UP | IFF_RUNNING;
    bool found = false;
    // Looks for an interface that is up, running and has an IP address. The loopback bit is part
    // of the mask but not of the wanted value, so an interface that has it doesn't match.
    for (ifaddrs* at = interfaces; at; at = at->ifa_next)
        found |= at->ifa_addr && (at->ifa_addr->sa_family == AF_INET || at->ifa_addr->sa_family == AF_INET6) &&
                 (at->ifa_flags & (Connected | IFF_LOOPBACK)) == Connected;
    freeifaddrs(interfaces);
    return found;
}

}
