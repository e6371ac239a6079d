// What a menu shows for a chapter that is open, or not yet.
#pragma once

#include "core/state/modes.h"
#include "engine/ui/text.h"
#include "framework/localisation/localisable.h"
#include "framework/utilities/enable_disable_game_object.h"
#include "ui/helpers/language_layout.h"

// Met while the player is in this mode.
class EnableOnChapterSelected : public EnableDisableGameObject
{
    COMPONENT(EnableOnChapterSelected)

public:
    GameMode gameModeToCheck = GameMode::Campus;

private:
    bool IsConditionMet() override;
};

// Says in the text beside it what opens a chapter.
class ChapterCondition : public FollowsLanguage
{
    COMPONENT(ChapterCondition)

public:
    ChapterMode chapter = ChapterMode::FreeDrive;
    LocalisableText format; // {0} the chapter in which a level must be won, {1} its number there

private:
    void Apply() override;
};
