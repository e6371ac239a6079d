/*
 * Remembers the arrow model it is given, and registers the view's class.
 */
#include "debug/debug_arrow_view.h"

#include "guidance/dynamic_arrow_model.h"

SCENE_FIELDS(DebugArrowView)

void DebugArrowView::SetNavigatorModel(DynamicArrowModel* arrows) { model = arrows; }
