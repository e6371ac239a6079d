#include "services/video_countdown.h"

#include "framework/localisation/global_localisation.h"

bool counted::Video(Stored<int>& left, const std::function<void()>& open)
{
    if (left <= 0) return false;
    const preferences::Together video;
    left = left - 1;
    if (left == 0) open();
    return true;
}

void counted::Limit(Stored<int>& left, int all)
{
    if (const int owed = std::clamp<int>(left, 1, std::max(all, 1)); owed != left) left = owed;
}

std::string counted::Text(int left, std::string_view several)
{
    return GlobalLocalisation::FormatText(left < 2 ? "WatchVideo.Singular" : several, {std::max(left, 1)});
}
