// Addresses, keys and switches of the outside services: assets/settings/services.json, and over it what a
// services.json in the data folder says.
#pragma once

#include <map>
#include <string>

namespace platform
{

struct AdSettings
{
    std::string appKey;
    bool interstitials = true;
    bool rewardedVideos = true;
    bool banners = false;
};

struct AttributionSettings
{
    std::string appToken;
    std::string developerKey;                  // of the second service, for builds that use one
    std::map<std::string, std::string> events; // the token of each event, by its name
};

struct Achievement
{
    std::string name, text;
};

struct ServiceSettings
{
    AdSettings ads;
    AttributionSettings attribution;
    std::map<std::string, Achievement> achievements; // by id

    // A web address that answers with {"key": value, ...}, or the name of such a file in assets/settings.
    std::string remoteValues;

    // Scheme and host; a service without one can't be reached.
    std::string website; // terms and privacy pages; else the game shows its own
    std::string gameInit;
    std::string feedback;
    std::string worldClock;
    std::string content;   // downloaded levels and cars
    std::string storePage; // the whole address of the game's page
};

const ServiceSettings& Settings();

}
