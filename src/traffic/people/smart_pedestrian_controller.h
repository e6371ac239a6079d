// Brings people into a level. Single ones with a way of their own stand in slots; and where the city is, as many as `number`
// says fill the pavements around the player.
#pragma once

#include "traffic/people/bustle.h"
#include "traffic/people/smart_pedestrian.h"

class SmartPedestrianController : public Component
{
    COMPONENT(SmartPedestrianController)

public:
    std::vector<Ref<Object>> pedestrianPrefabs; // templates of people
    // Each object below it is a slot for one person, who walks the round of the WaypointsContainer in there.
    Ref<Object> pedestrianParent;
    std::vector<Ref<Object>> pedestrians; // the slots
    Ref<Object> umbrella;                 // a template, for most of them while it rains
    int number = 0;                       // of people on the city's pavements; late at night a few of them
    int seed = 1;                         // the same one brings the same people

    // Slots near the player's car are switched on, and stay so.
    void UpdatePedestrians();

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override { Empty(); }

    void FillSlot(Object& slot);
    void FillCity(const city::RoadGraph* city);
    void Empty();
    SmartPedestrian& AddPerson(int which);

    engine::random::Stream chance{1};
    const city::RoadGraph* roads = nullptr; // of the city that is filled
    std::unique_ptr<traffic::Bustle> bustle;
    std::vector<Ref<SmartPedestrian>> crowd;
};
