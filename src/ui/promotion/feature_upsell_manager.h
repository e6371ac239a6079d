// Tells of what may not have been found yet: on the second day of play of the free drive's passengers, on the third
// of the rare blueprints. Each leads straight there, once the free drive is open.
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
