// Pictures that lead to other games. What the values from outside list is fetched beside the game and stays for later starts.
//
//     const promotion::Shelf& games = promotion::MoreGames;
//     if (games.Has(3)) picture->sprite = (sprite = games.Picture(3)).get();
#pragma once

#include "engine/core/field_types.h"
#include "engine/core/routine.h"
#include "engine/storage/stored.h"
#include "engine/ui/sprite.h"

#include <filesystem>

namespace promotion
{

// Where pictures stand by number, under the names that saves of all versions know.
struct Shelf
{
    const char *image, *link, *campaign, *file;

    Stored<std::string> Image(int number) const { return {image + std::to_string(number), ""}; } // where it came from
    Stored<std::string> Link(int number) const { return {link + std::to_string(number), ""}; }
    Stored<std::string> Campaign(int number) const { return {campaign + std::to_string(number), ""}; }
    std::filesystem::path File(int number) const;
    bool Has(int number) const { return std::filesystem::exists(File(number)); }
    std::unique_ptr<Sprite> Picture(int number) const; // none where it is missing or broken
};
// Six of them, from 1, in the menu; any number, from 0, after a level.
inline constexpr Shelf MoreGames{"also_play_image_url_", "also_play_click_url_", "also_play_campaign_",
                                 "alsoPlayImg_{}.alsoplay"};
inline constexpr Shelf InGame{"pogo_image_url", "pogo_click_url", "pogo_type", "pogoImg_{}.pogo"};
constexpr int MoreGamesCount = 6;
inline constexpr const char* NamesOfMoreGames[MoreGamesCount]{"one", "two", "three", "four", "five", "six"};
inline Stored<int> InGameCount{"pogoCount", 0};

// An offer is {"image_url": …, "click_url": …, "campaign": …}. One that is there already isn't fetched again, and one that
// fails leaves the old one in place. Films are passed over.
Routine Fetch(const Shelf& shelf, int number, Json offer);

}
