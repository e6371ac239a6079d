// Brings the numbers of all levels into the store, where the running level reads them (core/state/level_tables.h), and gives
// a new player something to start with, once the values from outside are there.
//
// The numbers are authored in Career_level_data_1_1.json and Challenge_level_data_1_1.json: one object for each level.
#pragma once

#include "framework/game/singleton.h"

class LoadDynamicData : public SingletonPersistant<LoadDynamicData>
{
    COMPONENT(LoadDynamicData)

public:
    bool isOnline = false; // takes what has been fetched, once

    void LoadLevelData(); // anew
    static void LoadValuesOffline();
    static void LoadValuesOnline(); // what was fetched before
    // From the content network, for a scene that asks for it. What can't be had there keeps the numbers that ship.
    void LoadValuesOnline_CDN();

private:
    void OnEnable() override;
    void OnStart() override { LoadValuesOffline(); }
    static void populateValues();
    void GetJsonStringOnline(const std::string& url, const char* packaged, std::string& text);
    void GrantStartingBalances();
};
