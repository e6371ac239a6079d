#include "platform/remote_values.h"

#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"
#include "support/http_server.h"

using platform::RemoteFetch, platform::RemoteValues;

class RemoteValuesTest : public AssetTest
{
protected:
    RemoteValuesTest()
    {
        Write("settings/services.json", R"({"remoteValues": ")" + server.Address("/values") + "\"}");
        engine::net::SetOnline(true);
    }
    RemoteFetch::Result Fetch(double maxAge = 0)
    {
        engine::RoutineHandle fetch = engine::Detach(RemoteValues().Fetch(maxAge));
        while (fetch.IsRunning()) Frames(1);
        return RemoteValues().LastFetch().result;
    }

    HttpServer server;
};

TEST_F(RemoteValuesTest, FetchedValuesCountOnceActivatedAndAreKept)
{
    server.answers["/values"] = {.body = R"({"coins": 300, "share": "0.5", "cars": {"Version": 2}, "on": true})"};
    EXPECT_EQ(Fetch(), RemoteFetch::Result::Done);
    EXPECT_EQ(RemoteValues().Text("coins"), "");
    RemoteValues().Activate();

    // The next run begins with them, without a connection; a young fetch is not repeated.
    Restart();
    engine::net::SetOnline(false);
    EXPECT_EQ(Fetch(3600), RemoteFetch::Result::Done);
    EXPECT_EQ(Fetch(), RemoteFetch::Result::Failed);
    EXPECT_EQ(RemoteValues().Int("coins"), 300);
    EXPECT_EQ(RemoteValues().Float("share"), 0.5);
    EXPECT_EQ(RemoteValues().Text("cars"), R"({"Version":2})");
    EXPECT_THROW(RemoteValues().Int("share"), std::invalid_argument);
    EXPECT_THROW(RemoteValues().Float("on"), std::invalid_argument);
    EXPECT_THROW(RemoteValues().Int("absent"), std::invalid_argument);
}

TEST_F(RemoteValuesTest, AServiceThatHasHadEnoughIsLeftAlone)
{
    server.answers["/values"] = {.status = 429};
    EXPECT_EQ(Fetch(), RemoteFetch::Result::Throttled);
    EXPECT_EQ(Fetch(), RemoteFetch::Result::Throttled);
    EXPECT_EQ(server.Requests().size(), 1);
}

TEST_F(RemoteValuesTest, AFileWillDoAndABrokenOneChangesNothing)
{
    Write("settings/services.json", R"({"remoteValues": "values.json"})");
    Write("settings/values.json", R"({"coins": 5})");
    EXPECT_EQ(Fetch(), RemoteFetch::Result::Done);
    RemoteValues().Activate();
    for (const std::string& broken : {std::string(R"({"coins": )"), std::string(R"({"coins": 1e999})"),
                                      "{\"coins\": " + std::string(100'000, '[') + std::string(100'000, ']') + "}"})
    {
        Write("settings/values.json", broken);
        EXPECT_EQ(Fetch(), RemoteFetch::Result::Failed);
    }
    RemoteValues().Activate();
    EXPECT_EQ(RemoteValues().Int("coins"), 5);

    engine::files::Write(engine::files::DataFolder() / "remote_values.json",
                         R"({"time": "soon", "fetched": 3, "active": {"coins": 6}})");
    Restart();
    EXPECT_EQ(RemoteValues().Int("coins"), 6);
}
