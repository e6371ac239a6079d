#include "older/services/dynamic.h"

#include "core/state/remote_values.h"
#include "support/engine_test.h"
#include "support/http_server.h"
#include "support/scripted_services.h"

class DynamicTest : public EngineTest
{
protected:
    ScriptedServices services;
    HttpServer server;
};

TEST_F(DynamicTest, TakesTheTimeThatFetchedValuesStayFresh)
{
    services.settings.gameInit = server.Address("");
    auto& dynamic = CreateObject("Services").Add<KRVDynamic>();
    auto& answer = server.answers["/games/init?game_id=yvb_android"];
    const std::string before = R"({"result": {"extras": )", after = "}}";
    for (const auto& [extras, seconds] :
         {std::pair<std::string, int>{R"({"remote_config_cache_seconds": "3600"})", 3600},
          {R"({"remote_config_cache_seconds": 60})", 60},
          {R"({"remote_config_cache_seconds": 1.5})", 60},
          {R"({"remote_config_cache_seconds": null})", 60},
          {"[]", 60},
          {"no JSON", 60}})
    {
        answer.body = before + extras + after;
        const RoutineHandle load = dynamic.StartRoutine(dynamic.LoadDynamicData());
        while (load.IsRunning()) Frames(1);
        EXPECT_EQ(KRVGameConstants::RemoteConfigCacheSeconds, seconds) << extras;
    }
}
