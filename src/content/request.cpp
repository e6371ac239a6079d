#include "content/request.h"

#include "engine/core/log.h"
#include "engine/core/text.h"

void IRequest::Clear()
{
    OnStarted.Clear();
    OnProgress.Clear();
    OnFailed.Clear();
}

void IRequest::Log(std::string_view message) const
{
    if (isLogOn) log::Info("{}:- {}", text::ToUpper(Name()), message);
}
void IRequest::LogError(std::string_view message) const
{
    if (isLogOn) log::Error("{}:- {}", text::ToUpper(Name()), message);
}

void IRequest::Start()
{
    if (IsInProgress() || HasEnded()) return;
    Status = PROCESSING;
    OnStarted();
}

void IRequest::Advance(const std::string& what, float value)
{
    progress = value;
    OnProgress(what, value);
}

void IRequest::Fail(const std::string& reason, State status)
{
    if (HasEnded()) return;
    const auto self = Self();
    Status = status;
    OnFailed(reason);
    Clear();
}
