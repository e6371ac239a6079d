// Things that open after a number of videos.
//
//     counted::Video(vip_video_counter, [] { IS_VIP_VIDEO_WATCHED = true; });
//     label->SetText(counted::Text(vip_video_counter));
#pragma once

#include "engine/storage/stored.h"

#include <functional>

namespace counted
{

// One video was watched to its end. The last one and what it opens are saved as one. False, and nothing happens, where none
// was owed.
bool Video(engine::Stored<int>& left, const std::function<void()>& open);

// What the studio asks for now may be less than what is still owed, or nothing: one video is the least.
void Limit(engine::Stored<int>& left, int all);

// "Watch 1 video"; for several the text with that key.
std::string Text(int left, std::string_view several = "Videos.Text");

}
