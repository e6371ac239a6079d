// Brings people into a level. Single ones with a way of their own stand in slots; and where the city is, as many as `number`
// says fill the pavements around the player.
#pragma once

#include "engine/core/random.h"
#include "traffic/people/smart_pedestrian.h"

class SmartPedestrianController : public Component
{
    COMPONENT(SmartPedestrianController)

public:
    std::vector<Ref<Object>> pedestrianPrefabs; // templates of people
    // Each object below it is a slot for one of them, who walks the round of the WaypointsContainer in there.
    Ref<Object> pedestrianParent;
    std::vector<Ref<Object>> pedestrians; // the slots
    Ref<Object> umbrella;                 // a template, for most of them while it rains
    int number = 0;                       // of people on the city's pavements
    int seed = 1;                         // the same one brings the same people

    // Slots near the player's car are switched on, and stay so.
    void UpdatePedestrians();

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    void FillSlot(Object& slot);
    void FillCity(const city::RoadGraph* roads);
    SmartPedestrian& AddPerson(int which);
    bool PutSomewhere(traffic::Walker& walker, float nearest, float farthest, Vector3 heading = Vector3(0));
    void FindWays();
    float Bustle(Vector3 place) const;
    bool IsCrowded() const;

    engine::random::Stream chance{1};
    traffic::Walkways ways; // of the city
    std::vector<Ref<SmartPedestrian>> crowd;
    std::vector<std::pair<float, int>> around; // the ways near the player, with the metres up to the end of each
    Vector3 focus{0}, searched{0};             // where the player is, and was when they were found
    size_t turn = 0;
};
