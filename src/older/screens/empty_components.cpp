// Marks that older scenes carry, and that do nothing any more.

#include "engine/core/component.h"
#include "engine/core/field_types.h"

#define EMPTY_COMPONENT(name)                                                                                          \
    class name : public engine::Component                                                                              \
    {                                                                                                                  \
        COMPONENT(name)                                                                                                \
    };                                                                                                                 \
    SCENE_FIELDS(name)

EMPTY_COMPONENT(OnEnableLetsPlay)
EMPTY_COMPONENT(DisableChallengeMode)
EMPTY_COMPONENT(CampusSelect)
EMPTY_COMPONENT(Dummy)
EMPTY_COMPONENT(GravityController)
EMPTY_COMPONENT(SceneMode)
EMPTY_COMPONENT(PlayAnim)
EMPTY_COMPONENT(ResetLevelButtonActivator)
EMPTY_COMPONENT(InAppReview)
EMPTY_COMPONENT(SharePanel)
EMPTY_COMPONENT(AppTrackingTransparencyExample)
