// While it is on, the city's drivers take other ways than into its street, where there are any: so the player comes first, and sees
// what happens there. Stands where the driver comes from.
#pragma once

#include "engine/core/component.h"

#include <vector>

class QuietStreet : public engine::Component
{
    COMPONENT(QuietStreet)

public:
    float length = 45; // metres ahead, as far as it has to be free

    static std::vector<int> Lanes(); // of all of them

private:
    void OnEnable() override { all.emplace_back(this); }
    void OnDisable() override { std::erase(all, this); }
    void FindLanes();

    static inline std::vector<QuietStreet*> all;
    std::vector<int> lanes; // once it has been asked for them
};
