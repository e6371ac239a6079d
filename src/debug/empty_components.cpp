// Helpers of developers who have long had their answers: the scenes that hold them find nothing to show.

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/core/object.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace
{
// Stands in for developers' helpers that scenes still name, without showing anything. Classes made
// by HIDDEN_READOUT switch off the object that holds them whenever they are enabled, and
// ToggleNavigationDebug does so at its start. Those made by NO_LONGER_USED leave their object as
// it is.
class HiddenReadout : public engine::Component
{
    void OnEnable() override { Owner().SetActive(false); }
};
}

#define HIDDEN_READOUT(name)                                                                                           \
    class name : public HiddenReadout                                                                                  \
    {                                                                                                                  \
        COMPONENT(name)                                                                                                \
    };                                                                                                                 \
    SCENE_FIELDS(name)
// Derives from Component directly: the object may carry other things that have to stay visible, so
// it must not be switched off.
#define NO_LONGER_USED(name)                                                                                           \
    class name : public engine::Component                                                                              \
    {                                                                                                                  \
        COMPONENT(name)                                                                                                \
    };                                                                                                                 \
    SCENE_FIELDS(name)

// The name in brackets becomes the name of the class, the one scenes know it by. Renaming it here
// would part it from them.
HIDDEN_READOUT(MissionPointDebug)
HIDDEN_READOUT(MissionTargetChangeDebug)
HIDDEN_READOUT(MissionDropDebug)
NO_LONGER_USED(CheckIOSLanguage)
NO_LONGER_USED(TestCompression)
NO_LONGER_USED(MessengerConstants)

class ToggleNavigationDebug : public engine::Component
{
    COMPONENT(ToggleNavigationDebug)

public:
    engine::Ref<engine::Button> ToggleButton;
    bool DebugNavigation = true;

private:
    void OnStart() override { Owner().SetActive(false); }
};
SCENE_FIELDS(ToggleNavigationDebug, ToggleButton, DebugNavigation)
