// On a lesson about who goes first: whenever the player comes to a junction where others do, somebody comes.
#pragma once

#include "city/road_graph.h"
#include "engine/core/component.h"

class SomebodyComes : public Component
{
    COMPONENT(SomebodyComes)

private:
    void OnFixedStep() override;
    static void Bring(const city::Lane& before, float seconds);

    int lane = city::None; // before whose end that has been seen to
};
