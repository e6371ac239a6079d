// Leads the player's car to a goal: with arrows on the road, and with a line on the minimap.
//
//     DynamicArrowManager::Lead(car, goal, false);
//     ...
//     DynamicArrowManager::Stop();
#pragma once

#include "guidance/dynamic_arrow_controller.h"
#include "guidance/dynamic_arrow_view.h"

class DynamicArrowManager : public Component
{
    COMPONENT(DynamicArrowManager)

    struct Display
    {
        std::unique_ptr<DynamicArrowModel> model; // a copy: the state of one drive is not for the next
        Ref<DynamicArrowView> view;
    } road, minimap;

public:
    static inline Ref<DynamicArrowManager> instance; // none before its first use, and when its scene has gone
    static DynamicArrowManager& Instance();          // makes one

    // In place of wherever it has led before. After a goal that one drives through, the way goes on to the next one.
    static void Lead(Object& car, Object& goal, bool includeStartPosition, const Object* next = nullptr);
    static void Stop();

    // Once; until then the others do nothing. includeStartPosition: the line joins a car that stands beside the road.
    void Init(bool includeStartPosition, bool TrackerView = false);
    void SetStartPoint(Object* point);
    void SetEndPoint(Object* point);
    // Both displays.
    void FindNavigationPath();
    void StopTracking();
    bool IsGuiding() const { return arrowController && arrowController->IsGuiding(); }

    std::unique_ptr<DynamicArrowController> arrowController, arrowController_minimap;
    const LineRenderer* MinimapLine() const; // for the map that draws it; none before Init
    Object* Goal() const { return minimap.view ? minimap.view->Goal() : nullptr; }
    Vector3 EndOfWay() const; // at the goal, behind which the line may go on; only while one is shown

private:
    Display MakeDisplay(const char* settings, const char* look, bool includeStartPosition);
};
