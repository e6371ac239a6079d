#include "older/services/also_play_old.h"

#include "core/state/device.h"
#include "engine/core/log.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
#include "engine/storage/files.h"
#include "services/promotion/promotion.h"

SCENE_FIELDS(DynamicAlsoPlayOld)

using namespace KRVGameConstants;

void DynamicAlsoPlayOld::GameSetup()
{
    SingletonPersistant::GameSetup();
    if (net::IsOnline() && !dynamicDataLink().empty()) StartRoutine(Ask());
}

Routine DynamicAlsoPlayOld::Ask()
{
    const net::Response answer = co_await net::Get(dynamicDataLink());
    if (!answer) co_return log::Debug("Error! Error!");
    const Json json = net::ParseUntrustedJson(answer.body).value_or(nullptr);
    static const Json::json_pointer place("/result/more_games");
    if (!json.is_object() || !json.contains(place) || !json[place].is_object()) co_return;
    const Json offers = json[place];

    bool* const loaded[]{&AlsoPlay_1_Loaded, &AlsoPlay_2_Loaded, &AlsoPlay_3_Loaded,
                         &AlsoPlay_4_Loaded, &AlsoPlay_5_Loaded, &AlsoPlay_6_Loaded};
    std::string* const links[]{&imgLink01, &imgLink02, &imgLink03, &imgLink04, &imgLink05, &imgLink06};
    for (int i = 0; i < promotion::MoreGamesCount; ++i)
    {
        const auto offer = offers.find(promotion::NamesOfMoreGames[i]);
        const bool isOffered = offer != offers.end() && offer->is_object();
        const Json image = isOffered ? offer->value("/image_url"_json_pointer, Json()) : Json();
        const auto stored = promotion::MoreGames.Image(i + 1);
        const bool isThere = image == stored.Get() && promotion::MoreGames.Has(i + 1);
        const bool isNew = image.is_string() && !isThere;
        if (isNew)
        {
            *links[i] = image.get<std::string>();
            co_await promotion::Fetch(promotion::MoreGames, i + 1, *offer);
        }
        *loaded[i] = !isOffered || image == stored.Get();
        if (isNew && *loaded[i]) savedAlsoPlays[i + 1] = files::Read(promotion::MoreGames.File(i + 1)).value_or("");
    }
}
