// Tells a player of something that he may not have found yet: on his second day of the free drive's passengers, on his third
// of the rare blueprints. Each leads straight there.
#pragma once

#include "framework/game/newest.h"

class FeatureUpsellManager : public Newest<FeatureUpsellManager>
{
    COMPONENT(FeatureUpsellManager)

public:
    std::vector<Ref<Object>> popups; // passengers, blueprints

    void LoadOpenWorld();
    void Close();

private:
    void OnStart() override;
    void Count(const char* event, const char* action, const char* button = nullptr) const;

    int shown = -1;
};
