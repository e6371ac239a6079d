// Marks that older scenes carry, and that do nothing any more.

#include "engine/core/component.h"
#include "engine/core/field_types.h"

#define EMPTY_COMPONENT_AS(T, name)                                                                                    \
    class T : public engine::Component                                                                                 \
    {                                                                                                                  \
        COMPONENT_AS(T, name)                                                                                          \
    };                                                                                                                 \
    SCENE_FIELDS(T)
#define EMPTY_COMPONENT(name) EMPTY_COMPONENT_AS(name, #name)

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
EMPTY_COMPONENT(ControlMusic)
EMPTY_COMPONENT(ControlSFX)
EMPTY_COMPONENT(CreateBanner)
EMPTY_COMPONENT_AS(CarUpsellMark, "CarUpsellSystem")
