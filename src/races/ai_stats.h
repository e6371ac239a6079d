// The car of the opponent in a race: which one it is, and what it still bears. Its name floats above it.
#pragma once

#include "engine/ui/box.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "vehicle/driving/vehicle_control.h"

class OpponentDriver;

class AIStats : public Newest<AIStats>
{
    COMPONENT(AIStats)

public:
    std::string CarName; // its id in the catalogue
    int MaxHealth = 2;   // a race may set another

    int CurrentHealth() const { return currentHealth; }
    void SetCurrentHealth(int health); // with none left, the car stands

    Ref<Object> AITextPrefab; // a template with a Text
    Ref<Text> AIText;
    float YOffset = 2;                       // metres above the car
    Color alphaColor{1, 1, 1, 200.0f / 255}; // of the text, once the player has seen it
    Ref<OpponentDriver> myCar;

    void ReduceTextAlpha();
    void PlaceLabel(); // in every frame

private:
    void OnCreate() override;
    void OnStart() override;

    Ref<Object> label;
    Ref<Box> board;  // what is written on it
    Vector3 size{1}; // of the label, from nearby
    int currentHealth = 0;
    bool isIntroduced = false; // until then the race's card would cover half of the name
};
