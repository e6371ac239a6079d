#include "services/promotion/promotion_fetchers.h"

#include "core/state/device.h"
#include "core/state/run.h"
#include "engine/net/http.h"
#include "engine/net/untrusted_json.h"
#include "services/firebase_remote_config.h"
#include "services/promotion/promotion.h"

SCENE_OPERATIONS(DynamicAlsoPlay, FetchAlsoPlay)
SCENE_OPERATIONS(KRVPoGocaching, CheckForPoGo)

using namespace KRVGameConstants;

namespace
{

template <class T>
void OnceValuesAreThere(T* component, void (T::*then)())
{
    if (KRVFirebaseRemoteConfig::isFirebaseRemoteDataFetched) return (component->*then)();
    KRVFirebaseRemoteConfig::OnFirebaseRemoteConfigDataFetched.Add(component, then);
}

Json Parsed(const std::string& text) { return net::ParseUntrustedJson(text).value_or(nullptr); }
Json Member(const Json& object, const std::string& name)
{
    return object.is_object() && object.contains(name) ? object[name] : Json();
}

Routine FetchMoreGames(Json offers)
{
    for (int i = 0; i < promotion::MoreGamesCount; ++i)
        co_await promotion::Fetch(promotion::MoreGames, i + 1, Member(offers, promotion::NamesOfMoreGames[i]));
}

Routine FetchInGame(Json offers)
{
    const int count = offers.is_object() ? static_cast<int>(offers.size()) : 0;
    for (int i = 0; i < count; ++i)
    {
        co_await promotion::Fetch(promotion::InGame, i, Member(offers, std::to_string(i + 1)));
        if (promotion::InGame.Has(i)) promotion::InGameCount = count;
    }
}

}

void DynamicAlsoPlay::GameSetup()
{
    SingletonPersistant::GameSetup();
    OnceValuesAreThere(this, &DynamicAlsoPlay::FetchAlsoPlay);
}

void DynamicAlsoPlay::FetchAlsoPlay()
{
    if (net::IsOnline()) StartRoutine(FetchMoreGames(Parsed(More_games.Get())));
}

void KRVPoGocaching::GameSetup()
{
    SingletonPersistant::GameSetup();
    OnceValuesAreThere(this, &KRVPoGocaching::CheckForPoGo);
}

void KRVPoGocaching::CheckForPoGo()
{
    if (net::IsOnline()) StartRoutine(FetchInGame(Parsed(Ingame_multi_promo.Get())));
}
