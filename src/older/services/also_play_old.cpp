#include "older/services/also_play_old.h"

#include "core/state/device.h"
#include "engine/core/log.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
#include "services/promotion/promotion.h"
#include "services/promotion/promotion_fetchers.h"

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
    co_await promotion::FetchMoreGames(offers);

    bool* const loaded[]{&AlsoPlay_1_Loaded, &AlsoPlay_2_Loaded, &AlsoPlay_3_Loaded,
                         &AlsoPlay_4_Loaded, &AlsoPlay_5_Loaded, &AlsoPlay_6_Loaded};
    for (int i = 0; i < promotion::MoreGamesCount; ++i)
    {
        const auto offer = offers.find(promotion::NamesOfMoreGames[i]);
        *loaded[i] = offer == offers.end() || !offer->is_object() ||
                     offer->value("/image_url"_json_pointer, Json()) == promotion::MoreGames.Image(i + 1).Get();
    }
}
