// Sums up the length of frames and of loading times in a journal.
#pragma once

#include "engine/core/routine.h"
#include "platform/desktop/journal.h"
#include "platform/telemetry.h"

#include <chrono>
#include <string>
#include <vector>

namespace platform
{

class FrameTelemetry : public TelemetryService
{
public:
    static constexpr float Period = 300; // seconds between two reports

    std::string Start() override;
    void SetScene(int scene) override;
    void BeginLoading(std::string_view scene) override;
    void EndLoading() override;

private:
    Routine Measure();
    void Report();

    Journal journal{"telemetry"};
    int scene = 0;
    std::vector<float> frames; // seconds, since the last report
    bool measures = false;
    std::string loading;
    std::chrono::steady_clock::time_point loadingSince;
};

}
