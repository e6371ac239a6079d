// Fills the city with cars that drive by themselves. All of them drive all the time, so that a car that comes round a corner
// has been on its way for long; only those in sight of the player have objects.
#pragma once

#include "traffic/driving/city_drivers.h"

#include <span>

class Traffic : public Component
{
    COMPONENT(Traffic)

public:
    int cars = 250;      // in the whole city
    int seed = 1;        // the same one gives the same traffic; 0: another each time
    float horizon = 340; // metres from the player, within which they are seen
    // Templates of cars; those named several times come more often. Each has a BoxCollider as large as it is.
    std::vector<Ref<Object>> bodies;

    // Cars so near to one of these places are elsewhere from now on: the player is put there.
    static void MakeRoom(std::span<const Vector3> places, float metres);
    // One that nobody sees drives there from now on, in metres per second; none where there is no room.
    static void Bring(const city::LanePlace& place, float speed);

private:
    void OnFixedStep() override;
    void OnDisable() override;
    void Begin();
    bool Put(int body, float away);
    void ShowNear();
    void SendPolice();
    bool CouldMakeWay() const; // the player
    void SendAway(std::span<const Vector3> places, float metres);
    void LetTurnBack();
    void PutElsewhere(size_t which); // of the members
    void Show(int number, int body);
    void Hide(int number, int body);

    struct Member
    {
        int number, body; // of the driver; in `bodies`
        bool isShown = false;
    };
    std::vector<Member> members;
    std::vector<std::vector<Ref<Object>>> idle; // objects, by body
    std::vector<traffic::CarForm> forms;
    std::vector<bool> isPolice;
    Ref<Object> group;
    traffic::Drivers* drivers = nullptr; // of the city that it has filled
    uint64_t steps = 0;
    int onDuty = city::None; // a police car with its blue light on
    float blocked = 0;       // seconds for which it has stood behind a player who could make way
    bool hasFined = false;   // the player's car, which stands in its way
    Vector3 player{0};
    bool isPlayerThere = false;
};
