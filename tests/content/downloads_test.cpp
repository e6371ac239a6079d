// Files from a server on this machine, which does what servers do.

#include "content/cache/cache_index.h"
#include "content/transfer/download_manager.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"
#include "support/http_server.h"

#include <csignal>
#include <sys/wait.h>

namespace
{

class DownloadsTest : public AssetTest
{
protected:
    DownloadsTest()
    {
        net::SetOnline(true);
        Write("resources/Configs/DownloadConfig.asset.json",
              R"({"type": "DownloadConfig", "requestProvider": "WEBREQUEST",
            "progressCheckInterval": 1, "requestTimeout": 3, "retryCount": 1})");
        Begin();
    }

    void Begin()
    {
        ASSERT_TRUE(Downloads().Initialize());
        Downloads().SetRemoteBaseUrl(server.Address("/cars"));
    }
    static DownloadManager& Downloads() { return DownloadManager::Instance(); }

    // How it ended: "got" and what is in the file, or the reason.
    std::string Fetch(const std::string& name)
    {
        std::string end;
        const auto process = Downloads().Download(name);
        process->OnCompleted.Add(nullptr, [&](const std::string& file) { end += "got " + files::Read(file).value(); });
        process->OnFailed.Add(nullptr, [&](const std::string& reason) { end += reason; });
        process->Send();
        for (int i = 0; i < 1000 && end.empty(); ++i) Frames(1);
        Frames(10); // nobody hears twice
        return end;
    }
    int Gets()
    {
        return static_cast<int>(std::ranges::count_if(server.Requests(), [](auto& r) { return r[0] == 'G'; }));
    }
    std::vector<std::string> Kept() const
    {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(files::DataFolder() / "KRV"))
            names.push_back(entry.path().filename());
        return names;
    }

    HttpServer server;
};

}

TEST_F(DownloadsTest, EachFailureHasItsReasonAndLeavesNothingAndARetryIsWhole)
{
    using enum HttpServer::Ends;
    struct Case
    {
        HttpServer::Answer answer;
        std::string reason;
        int attempts;
    };
    for (const Case& each : {Case{{.status = 403}, "NoConnectionToServer", 1},
                             Case{{.body = "half a car", .ends = BrokenOff}, "NetworkError", 1},
                             Case{{.body = "half a car", .ends = Never}, "ProgressStuck", 2},
                             Case{{.body = "a", .announced = int64_t(1) << 60}, "LowMemory", 0}})
    {
        server.answers["/cars/van"] = each.answer;
        const int before = Gets();
        EXPECT_EQ(Fetch("van"), each.reason);
        EXPECT_EQ(Gets() - before, each.attempts) << each.reason;
        EXPECT_EQ(Kept(), std::vector<std::string>());
        EXPECT_FALSE(Downloads().IsFileDownloaded("van"));

        server.answers["/cars/van"] = {.body = "a whole car"};
        EXPECT_EQ(Fetch("van"), "got a whole car") << "after " << each.reason;
        Downloads().DeleteFile("van");
    }
}

TEST_F(DownloadsTest, ASlowServerIsGivenItsTime)
{
    server.answers["/cars/van"] = {.body = "a whole car", .ends = HttpServer::Ends::Slowly};
    EXPECT_EQ(Fetch("van"), "got a whole car"); // a little within each second
    EXPECT_EQ(Gets(), 1);
}

TEST_F(DownloadsTest, OnlySafeAddressesAndNamesAreAsked)
{
    files::Write(files::DataFolder() / "secret", "x");
    for (const char* name : {"../secret", "a/../../secret", "/", ""}) EXPECT_EQ(Fetch(name), "Error") << name;
    Downloads().SetRemoteBaseUrl("http://example.com");
    EXPECT_EQ(Fetch("van"), "Error");
    Downloads().SetRemoteBaseUrl("http://127.0.0.1@example.com");
    EXPECT_EQ(Fetch("van"), "Error");
    EXPECT_TRUE(net::IsSafe("https://example.com/x"));
    net::SetOnline(false);
    EXPECT_EQ(Fetch("van"), "NetworkError");
    EXPECT_EQ(server.Requests().size(), 0);
    EXPECT_EQ(files::Read(files::DataFolder() / "secret"), "x");
}

TEST_F(DownloadsTest, ADownloadCanBeStoppedAndWhoeverAsksTwiceGetsTheSame)
{
    server.answers["/cars/van"] = {.body = "half a car", .ends = HttpServer::Ends::Never};
    Notes reasons;
    const auto process = Downloads().Download("van");
    process->OnFailed.Add(nullptr, [&](const std::string& reason) { reasons.push_back(reason); });
    process->Send();
    Frames(10);
    EXPECT_EQ(Downloads().Download("van"), process);
    EXPECT_FLOAT_EQ(process->Progress(), 0.5f);
    process->Stop();
    Frames(10);
    EXPECT_EQ(reasons, Notes{"Aborted"});
    EXPECT_NE(Downloads().Download("van"), process);
}

TEST_F(DownloadsTest, ABatchEndsWithItsLastFile)
{
    server.answers["/cars/van"] = server.answers["/cars/bus"] = {.body = "a car"};
    Notes ends;
    Downloads().OnDownloadsCompleted.Add(nullptr, [&](const std::string& how) { ends.push_back(how); });
    const auto fetch = [&](std::vector<std::string> names) {
        for (const std::string& name : names) Downloads().Download(name);
        for (const std::string& name : names) Downloads().Download(name)->Send();
        Seconds(1);
        return std::exchange(ends, {});
    };
    EXPECT_EQ(fetch({"van", "bus"}), Notes{"ALL 2 downloads DONE!!"});
    EXPECT_EQ(fetch({"missing", "van", "lost"}), Notes{"1 downloads DONE 2 FAILED"});
}

TEST_F(DownloadsTest, WhatWasDownloadedStaysAndWhatAKilledGameLeftGoes)
{
    server.answers["/cars/sport/van"] = {.body = "a car"};
    EXPECT_EQ(Fetch("sport/van"), "got a car");
    files::Write(files::DataFolder() / "KRV/bus.part1", "half");
    files::Write(files::DataFolder() / "KRV/bus", "whole, but the index does not know it");
    Restart();
    Begin();
    EXPECT_EQ(Kept(), (std::vector<std::string>{"sport", "van"}));
    net::SetOnline(false);
    EXPECT_EQ(Fetch("sport/van"), "got a car");

    std::filesystem::remove(files::DataFolder() / "KRV/sport/van"); // by somebody else
    EXPECT_EQ(Fetch("sport/van"), "NetworkError");
}

// tools/bundles/kill.py does so more often, and with the whole game.
TEST_F(DownloadsTest, AGameThatIsKilledLeavesOnlyWholeFiles)
{
    const std::string car(3'000'000, 'x');
    server.answers["/cars/van"] = server.answers["/cars/bus"] = {.body = car};
    for (int milliseconds : {5, 20, 60, 150})
    {
        runtime.reset();
        const pid_t game = fork();
        if (game == 0)
        {
            runtime.emplace();
            Begin();
            for (;;)
                for (const char* name : {"van", "bus"})
                {
                    Fetch(name);
                    Downloads().DeleteFile(name);
                }
        }
        usleep(static_cast<useconds_t>(milliseconds) * 1000);
        kill(game, SIGKILL);
        waitpid(game, nullptr, 0);

        runtime.emplace();
        Begin();
        std::error_code isMissing; // killed before it had begun
        for (const auto& file : std::filesystem::directory_iterator(files::DataFolder() / "KRV", isMissing))
            EXPECT_EQ(file.file_size(), car.size()) << file.path();
        EXPECT_TRUE(Fetch("van") == "got " + car);
    }
}

TEST(CacheIndexTest, ADamagedIndexKeepsWhatStandsBefore)
{
    const std::vector<CacheInfo> records{{"https://a.example/van", "van", 5, 5, true},
                                         {"https://a.example/" + std::string(200, 'x'), "bus", 0, -1, false}};
    const std::string whole = WriteCacheIndex(records), first = WriteCacheIndex({records[0]});
    ASSERT_EQ(ReadCacheIndex(whole).size(), 2);
    EXPECT_EQ(ReadCacheIndex(whole)[1].Uri, records[1].Uri);
    EXPECT_EQ(ReadCacheIndex(whole)[1].DownloadLength, -1);
    for (size_t length = 0; length < whole.size(); ++length)
        EXPECT_EQ(ReadCacheIndex(whole.substr(0, length)).size(), length < first.size() ? 0 : 1);

    std::string lies = whole;
    lies.replace(first.size(), 5, "\xff\xff\xff\xff\x7f"); // the length of the second address
    EXPECT_EQ(ReadCacheIndex(lies).size(), 1);
    lies.replace(0, 4, "\xff\xff\xff\x7f"); // the count
    EXPECT_EQ(ReadCacheIndex(lies).size(), 1);
}
