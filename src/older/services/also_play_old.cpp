#include "older/services/also_play_old.h"

#include "core/state/device.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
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
    const Json json = answer ? net::ParseUntrustedJson(answer.body).value_or(nullptr) : nullptr;
    static const Json::json_pointer place("/result/more_games");
    if (json.is_object() && json.contains(place)) co_await promotion::FetchMoreGames(json[place]);
}
