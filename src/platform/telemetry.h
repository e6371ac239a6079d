// How smoothly the game runs on players' devices: the length of frames, and of loading times.
#pragma once

#include "engine/core/event.h"

#include <string>
#include <string_view>

namespace platform
{

class TelemetryService
{
public:
    virtual ~TelemetryService() = default;

    // Measures every frame from now on. Answers with what is wrong, or with an empty text.
    virtual std::string Start() = 0;
    // What is measured belongs to this scene.
    virtual void SetScene(int scene) = 0;
    virtual void BeginLoading(std::string_view scene) = 0;
    virtual void EndLoading() = 0;

    Event<std::string> uploaded; // the name of the report
};

TelemetryService& Telemetry();

}
