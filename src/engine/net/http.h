// HTTP requests. They run beside the game and are answered on the main thread, at the beginning of a frame.
//
//     net::Response response = co_await net::Get(address, 10);                          // in a routine
//     net::Get(address, 10, [](const net::Response& response) { ... });                 // anywhere
//     net::Request request = net::Download(address, files::DataFolder() / "cars", 60);  // then
//     request.Progress()
//
// Only http and https are followed, redirections included; none leads from https to http. With a manual clock frames don't run
// ahead of a request. An answer that is larger than these fails, however much the server announced.
#pragma once

#include "engine/core/routine.h"

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace engine::net
{

constexpr int64_t LargestBody = 16 << 20; // bytes, in memory
constexpr int64_t LargestFile = 1 << 30;

enum class Outcome {
    Done,
    BadStatus,    // the server answered with an error, 400 or above
    TimedOut,     // the whole request took longer than allowed
    NoConnection, // the server can't be reached, or the connection broke off
    Aborted,
    Failed, // anything else: no such protocol, a bad certificate, too large, a file that can't be written
};

struct Response
{
    Outcome outcome = Outcome::Failed;
    int status = 0;     // 0 where no server answered
    int64_t length = 0; // as the server announced it; 0 where it did not
    std::string body;   // empty where it went into a file
    std::string error;  // what went wrong, for the log

    explicit operator bool() const { return outcome == Outcome::Done; }
};

struct Transfer;

// A request that was sent. Copies mean the same one.
class Request
{
public:
    Request() = default;
    explicit Request(std::shared_ptr<Transfer> transfer) : transfer(std::move(transfer)) {}

    bool IsDone() const;
    const Response& Answer() const; // once it is done
    float Progress() const;         // 0..1; 0 for as long as the server has not said how much will come
    int64_t Received() const;       // bytes
    // Ends it with Outcome::Aborted, which is answered like any other outcome.
    void Abort() const;

    auto AwaitIn(Routine::promise_type& routine) const
    {
        struct Answered : Routine::promise_type::Pause
        {
            Request request;
            Response await_resume() const { return request.Answer(); }
        };
        routine.await_transform(Until([request = *this] { return request.IsDone(); }));
        return Answered{{}, *this};
    }

private:
    std::shared_ptr<Transfer> transfer;
};

using OnDone = std::function<void(const Response&)>;

// `seconds` is what the whole request may take; 0 sets no limit.
Request Get(std::string address, float seconds = 0, OnDone done = {});
// Only what the server says about the resource, such as its length.
Request Head(std::string address, float seconds = 0, OnDone done = {});
// The fields of a form, in this order.
Request Post(std::string address, const std::vector<std::pair<std::string, std::string>>& form, float seconds = 0,
             OnDone done = {});
// The file appears when it is whole; until then an older one stays. Several may be on their way to the same file.
Request Download(std::string address, std::filesystem::path file, float seconds = 0, OnDone done = {});

// Whether what goes there can't be read or changed on the way: https, or this computer itself.
bool IsSafe(const std::string& address);

// Whether the device has a connection; that a server answers is another matter. Always, for a game that needs none.
bool IsOnline();
inline bool (*needsConnection)() = [] { return true; }; // false: all that the game asks for is on the device
// In place of the device's own state, for a setting or a test. Offline no request leaves the device. None:
// the device's.
void SetOnline(std::optional<bool> online);

}
