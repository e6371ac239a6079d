// Tells a player of something that he may not have found yet: on his second day of the free drive's passengers, on his third
// of the rare blueprints. Each leads straight there, once the free drive is open to him.
#pragma once

#include "framework/game/newest.h"

class FeatureUpsellManager : public Newest<FeatureUpsellManager>
{
    COMPONENT(FeatureUpsellManager)

public:
    std::vector<Ref<Object>> popups; // passengers, blueprints

    void LoadOpenWorld();
    void Close();
    bool IsOpen() const
    {
        return std::ranges::any_of(popups, [](const Ref<Object>& popup) { return popup->IsActive(); });
    }

private:
    void OnStart() override;
    void Count(const char* event, const char* action, const char* button = nullptr) const;

    int shown = -1;
};
