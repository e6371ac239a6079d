// A difficulty of the career: its stars, or the lock and what opens it. A tap leads to its levels.
#pragma once

#include "core/state/modes.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/buttons/on_button_click.h"
#include "framework/localisation/localisable.h"

class CampusDifficultyButton : public OnButtonClick
{
    COMPONENT(CampusDifficultyButton)

public:
    CAMPUSDIFFICULTY Adifficulty = CAMPUSDIFFICULTY::NOVICE;
    std::string SceneToLoad;
    Ref<Text> DifficultyLabel, starsCollected, LockText;
    Ref<Image> ProgressFill;
    Ref<Object> Lock, Glow;        // Glow marks the difficulty that was chosen last
    LocalisableText LocalLocktext; // {0} the difficulty before it, {1} its last level

private:
    void OnCreate() override;
    void OnStart() override;
    void OnClick() override; // nothing while it is locked
    void SetLocalisedTexts();
};
