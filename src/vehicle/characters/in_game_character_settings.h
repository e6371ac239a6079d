// The people of a lesson: they wait for the car, get in, and out again. Stands on the object that holds them, below the
// root of their group, which is moved as a whole.
//
// While people get in or out, the controls are hidden and the car is held.
#pragma once

#include "engine/animation/animator.h"
#include "framework/game/newest.h"

// Looks to choose from for one place in the group.
struct CharacterGroups
{
    std::vector<Ref<Object>> chars;
};

class InGameCharacterSettings : public Newest<InGameCharacterSettings>
{
    COMPONENT(InGameCharacterSettings)

public:
    std::vector<Ref<Animator>> Characters; // all below this object
    bool isRandomNoCharacters = false;     // from the third one on, some stay at home
    std::vector<Ref<Animator>> staying;    // who drives on where the others get out
    bool isWaitingAtPark = false;          // they look at the car's door
    std::vector<CharacterGroups> charGroups;

    // Raised for each of them that has sat down, for the way to the destination.
    static inline Event<> gotIn;

    Object& Group() const { return *Owner().Parent(); }
    Vector3 GetCharacterPosition() const; // of the first one
    void SetCharacterParent();            // they ride along with the player's car
    int Leaving() const;                  // how many get out at the goal

    void EnableAnimators(bool flag);
    void ResetAnimators(); // each goes back to its place, and waits
    void ToggleMesh(bool show);

    // ---- Where they stand

    void SetStartEntryPositons();                    // beside the car
    void SetEntryPositionFromParking(Vector3 point); // where they wait for it
    Vector3 ExitPositonFromParking() const;          // where they get out, in the car's space
    void SetParkingEndPositions();

    // ---- Getting in and out, for StartRoutine

    Routine VehicleEnter(float delay);
    Routine VehicleExit();
    void GettingIn();  // one of them sits
    void GettingOut(); // the last one begins to

    // ---- Before and after. Delays are seconds

    void StartCharacterCamera();      // without controls
    void StartCarCamera(float delay); // ShowArrow after it
    void ShowArrow();                 // releases the car; the controls follow
    void ShowHUD();
    void ResetCharacterDelayed(float duration);
    void ResetCharacter(); // they ride along unseen
    void LevelEnd(float delay_GameOver);
    void CallGameOver();
    void LoadNextPoints(); // the result's screen

    // ---- Who they are

    void SetRandomChars();
    bool AreCharactersUnique() const;
    bool AreClothesUnique() const;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

    void InitialiseCharacter();
    Routine EnableCharacters();

    struct Place
    {
        Vector3 position;
        Quaternion rotation;
    };
    std::map<const Animator*, Place> places; // as authored
};
