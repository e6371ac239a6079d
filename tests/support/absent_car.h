// A game that ships without one of its cars, and a server on this machine that may have it.
#pragma once

#include "core/state/room_settings.h"
#include "engine/net/http.h"
#include "support/bundles.h"
#include "support/engine_test.h"
#include "support/http_server.h"

class AbsentCarTest : public AssetTest
{
protected:
    explicit AbsentCarTest(const std::string& car) : address("/Linux/" + car)
    {
        engine::net::SetOnline(true);
        KRVGameConstants::AssetBundleURL = server.Address("");
        Write(
            "resources/Configs/DownloadConfig.asset.json",
            R"({"type": "DownloadConfig", "requestProvider": "WEBREQUEST", "progressCheckInterval": 1, "retryCount": 0})");
        Write("resources/Linux/Configs/AssetHandlerConfig.asset.json", R"({"type": "AssetHandlerConfig"})");
        Write("resources/Linux/Configs/BundlePackages/Cars.asset.json",
              fmt::format(R"({{"type": "BundlePackageConfig", "packageName": "DLC_CARS", "downloadLocation": "REMOTE",
                  "bundleNames": ["{0}"], "assetNameBundleNamePair": [{{"assetName": "{0}", "bundleName": "{0}"}}]}})",
                          car));
        Write("AssetBundles/Linux/Linux",
              PackBundle({{"AssetBundleManifest.json", fmt::format(R"({{"{}": []}})", car)}}));
    }

    // A server needs time of its own, however fast the game runs: here a second of it takes a fifth of a real one at least.
    void Frames(int count) override
    {
        for (int i = 0; i < count; ++i)
        {
            std::this_thread::sleep_for(std::chrono::milliseconds(4));
            AssetTest::Frames(1);
        }
    }

    template <class Condition>
    bool WaitFor(Condition condition)
    {
        for (int i = 0; i < 1500 && !condition(); ++i) Frames(1);
        return condition();
    }

    const std::string address; // of the car's bundle; the server has none yet
    HttpServer server;
};
