/*
 * Keeps two displays of the same route, one on the road and one on the minimap, each with its own
 * model, view and controller. Lead is the usual way in: it makes the manager if there is none,
 * stops the old guidance, sets both ends and starts the searches. Calls for the start, the goal
 * and the search go to both displays, and do nothing before Init.
 */
#include "guidance/dynamic_arrow_manager.h"

#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "guidance/tracker_view.h"

SCENE_FIELDS(DynamicArrowManager)

DynamicArrowManager& DynamicArrowManager::Instance()
{
    // The reference is empty again once the object has gone with its scene, so the next use makes
    // a new manager with new displays.
    if (!instance) instance = CreateObject("DynamicArrowManager").Add<DynamicArrowManager>();
    return *instance;
}

void DynamicArrowManager::Lead(Object& car, Object& goal, bool includeStartPosition, const Object* next)
{
    DynamicArrowManager& guide = Instance();
    guide.Init(includeStartPosition);
    // The old searches must end before the points change, or their answers could still bring back
    // the way to the former goal.
    guide.StopTracking();
    guide.SetStartPoint(&car);
    guide.SetEndPoint(&goal);
    // Set before the search, whose callback reads it to find the way on. Without a next goal it is
    // emptied, or the last drive's would still count.
    for (const Display* each : {&guide.road, &guide.minimap})
        each->model->goesOnTo = next ? std::optional(next->Position()) : std::nullopt;
    guide.FindNavigationPath();
}

void DynamicArrowManager::Stop()
{
    if (instance) instance->StopTracking();
}

DynamicArrowManager::Display DynamicArrowManager::MakeDisplay(const char* settings, const char* look,
                                                              bool includeStartPosition)
{
    Display display{CopyOf(*resources::Load<DynamicArrowModel>(settings)),
                    Instantiate(*resources::Load<Object>(look), &Owner()).Get<DynamicArrowView>()};
    // Init clears the model's events, so it has to run before a controller adds its listeners;
    // later it would cut them off.
    display.model->Init(includeStartPosition);
    display.view->SetNavigatorModel(display.model.get());
    return display;
}

void DynamicArrowManager::Init(bool includeStartPosition, bool TrackerView)
{
    // The first call decides: a later one changes neither includeStartPosition nor the tracker
    // view.
    if (arrowController) return;
    road = MakeDisplay(DynamicArrowModel::ResourcePath, "Arrows", includeStartPosition);
    minimap = MakeDisplay(DynamicArrowModel::ResourcePath_minimap, "Arrows_minimap", includeStartPosition);
    if (TrackerView)
        Instantiate(*resources::Load<Object>("TrackerView"), &Owner()).Get<Tracker::TrackerView>()->Init(*road.model);
    // The controllers keep references to the models and views, so both displays must be in their
    // final place by now. Being declared after the displays, the controllers are also destroyed
    // before the models they refer to.
    arrowController = std::make_unique<DynamicArrowController>(*road.model, *road.view);
    arrowController_minimap = std::make_unique<DynamicArrowController>(*minimap.model, *minimap.view);
    log::Debug("DYNAMIC ARROW:--Initialised");
}

void DynamicArrowManager::SetStartPoint(Object* point)
{
    if (!arrowController) return;
    for (const Display* each : {&road, &minimap}) each->view->SetStartPoint(point);
    log::Debug("DYNAMIC ARROW:--Start Point Set:{}", point->name);
}

void DynamicArrowManager::SetEndPoint(Object* point)
{
    if (!arrowController) return;
    for (const Display* each : {&road, &minimap}) each->view->SetEndPoint(point);
    log::Debug("DYNAMIC ARROW:--End Point Set:{}", point->name);
}

void DynamicArrowManager::FindNavigationPath()
{
    if (!arrowController) return;
    arrowController->FindNavigationPath();
    arrowController_minimap->FindNavigationPath();
}

void DynamicArrowManager::StopTracking()
{
    if (!arrowController) return;
    arrowController->StopTracking();
    arrowController_minimap->StopTracking();
}

const LineRenderer* DynamicArrowManager::MinimapLine() const
{
    return minimap.view ? minimap.view->arrowRenderer.Get() : nullptr;
}

Vector3 DynamicArrowManager::EndOfWay() const { return minimap.model->navigationPath.back(); }
