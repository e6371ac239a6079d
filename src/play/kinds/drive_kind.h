// What is special about a lesson, a race and a free drive. Here, and in lesson.cpp, stands how a lesson goes; race.cpp and
// free_drive.cpp say what is different there. What holds for every drive stands where it happens, such as in GamePlayManager.
//
//     ThisDrive().Wreck(*this);
//
// The rules, the traffic and the car are below this; what little they do otherwise hangs on drive::IsRace and drive::IsFree.
#pragma once

#include <optional>
#include <string>
#include <vector>

class AnalyticsEvent;
class GamePlayManager;
class UIManager;
struct Mistake;
namespace judge
{
struct Deed;
}
enum class AllGameStates;
enum class MENUSTATE;

class DriveKind
{
public:
    DriveKind();
    virtual ~DriveKind() = default;

    // ---- What it has

    bool isLesson = true;           // a number, stars, and a next one
    bool isEndless = false;         // nothing to reach or to fail: it is over when the player leaves
    bool waitsForBelt = true;       // the driver sees that it is open before the car moves
    std::optional<MENUSTATE> menu;  // where it is chosen; none: the tab from which the player came
    const char* menuName = nullptr; // the key of the text that leads back there

    // ---- On the way

    virtual void Begin() {} // the level is there, but not the car. Nothing of the last drive counts
    virtual void Dress(UIManager&) const {}
    virtual void Describe(AnalyticsEvent& begins) const;
    virtual void Introduced(GamePlayManager& level); // its card has been read
    virtual void Drive() {}                          // in each frame
    // What is said to a driver who is put back onto the road; none: he gets on by himself.
    virtual const char* Help(GamePlayManager& level);
    virtual bool CostsStar(const judge::Deed& deed) const; // or a point
    virtual void Pause(UIManager& hud);
    virtual void PlayerLooks(bool isHere);         // or at another window
    virtual const char* AsksBeforeLeaving() const; // the question; none: the pause leads out at once

    // ---- How it ends: what is paid and saved, and which screen follows

    AllGameStates atGoal;                       // until the next frame calls Win
    virtual void Win(GamePlayManager& level);   // or only the goal was reached
    virtual void Wreck(GamePlayManager& level); // or somebody was hit
    virtual void Left() {}                      // for a menu, or for the last screen
    virtual std::pair<int, int> Earned() const; // coins and blueprints, though it was lost
    virtual bool LeadsOn() const;               // to the next lesson, else to the menu

    // ---- What the result tells of it

    virtual std::vector<Mistake> Mistakes(size_t most) const; // the worst first
    virtual std::string Price(int cost) const;                // of one of them
};

DriveKind& ThisDrive(); // the one that is played, or was last
