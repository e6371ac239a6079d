#include "play/hud/driving_layout.h"

SCENE_FIELDS(DrivingLayout, brakeButton, accButton, engineButton, seatBeltButton, manualGearButton, gearOn, gearReverse,
             brakeReverses, ControlPanel, TiltPanel, steering, touchButtons, headlightButtonImage, speedText, speedRing,
             tutorialPanel, steeringHints, blinkersNotificationPanel)
SCENE_NEEDS(DrivingLayout, brakeButton, accButton, engineButton, seatBeltButton, manualGearButton, gearOn, gearReverse,
            brakeReverses, ControlPanel, TiltPanel, steering, touchButtons, headlightButtonImage, speedText, speedRing)
