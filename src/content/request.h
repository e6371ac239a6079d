// What takes a while and then ends, once: a transfer, a bundle, a pack of them.
//
//     auto car = AssetHandler::Instance().LoadAssetRequest("ts_suv_002");
//     car->OnCompleted.Add(this, [this](const BundlePointer& bundle) { ... });
//     car->OnFailed.Add(this, [this](const std::string& reason) { ... });
//     car->Send();
//
// Requests are shared and sent once. One that is on its way stays alive by itself. When it has ended it lets go of
// its callbacks, so that these may hold whatever they need, and none is called twice.
#pragma once

#include "engine/core/event.h"

#include <memory>
#include <string>
#include <string_view>

// What is the same whatever comes of it.
class IRequest : public std::enable_shared_from_this<IRequest>
{
public:
    enum State : int { READY, PROCESSING, COMPLETED, ERROR, ABORTED, TIMED_OUT };

    virtual ~IRequest() = default;

    State Status = READY;
    Event<> OnStarted;
    Event<const std::string&, float> OnProgress; // what is coming, and how much of it, 0..1
    Event<const std::string&> OnFailed;          // the reason

    bool IsReady() const { return Status == READY; }
    bool IsInProgress() const { return Status == PROCESSING; }
    bool IsCompleted() const { return Status == COMPLETED; }
    bool IsFailed() const { return Status > COMPLETED; }
    virtual float Progress() const { return IsCompleted() ? 1 : progress; }

    void Send()
    {
        if (!std::exchange(isSent, true)) Begin();
    }
    virtual void Stop() {} // it then fails, with a reason that holds "Aborted"
    virtual void Clear();  // its callbacks are no longer called

protected:
    virtual void Begin() = 0;
    virtual std::string_view Name() const = 0; // for the log
    bool isLogOn = true;
    void Log(std::string_view message) const;
    void LogError(std::string_view message) const;

    void Start();
    virtual void Advance(const std::string& what, float value);
    void Fail(const std::string& reason, State status = ERROR);
    bool HasEnded() const { return Status >= COMPLETED; }

    // For closures that must find the request alive: [this, self = Self()].
    std::shared_ptr<IRequest> Self() { return shared_from_this(); }

    // Sends another one that does a part of the work, or all of it. What it tells is told by this one too, but for its result.
    template <class Part, class Completed>
    void SendPart(Part& part, Completed completed)
    {
        const auto self = Self();
        part.OnStarted.Add(nullptr, [this, self] { Start(); });
        part.OnProgress.Add(nullptr, [this, self](const std::string& what, float value) { Advance(what, value); });
        part.OnFailed.Add(nullptr, [this, self, &part](const std::string& reason) { Fail(reason, part.Status); });
        part.OnCompleted.Add(nullptr, [self, completed](const auto& result) { completed(result); });
        part.Send();
    }

private:
    bool isSent = false;
    float progress = 0;
};

template <class T>
class Request : public IRequest
{
public:
    Event<const T&> OnCompleted;

    void Clear() override
    {
        IRequest::Clear();
        OnCompleted.Clear();
    }

protected:
    void Complete(const T& result)
    {
        if (HasEnded()) return;
        const auto self = Self(); // a callback may have held the last reference
        Status = COMPLETED;
        OnCompleted(result);
        Clear();
    }
};
