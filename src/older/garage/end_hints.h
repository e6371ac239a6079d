// What the first level ends of older scenes teach: hands that point, and palettes with a single option. first_offers.h says when
// that is over.
#pragma once

#include "engine/animation/animator.h"
#include "engine/storage/stored.h"
#include "engine/ui/image.h"
#include "engine/ui/layout.h"
#include "framework/game/newest.h"
#include "play/results/game_over_hand_tap.h"

inline Stored<int> interimScreen_FTUE_count{"interim_ftue", 1}; // kept in saves; today's screen asks for nothing

class GameOverTutorial : public GameOverHandTap
{
    COMPONENT(GameOverTutorial)

public:
    GameOverTutorial() { marker = "custTut"; }
};

class GameOverHandTapDrive : public GameOverHandTap
{
    COMPONENT(GameOverHandTapDrive)

public:
    GameOverHandTapDrive() { marker = "custTuthandDrive"; }
};

class GameOverHandTapPrice : public GameOverHandTap
{
    COMPONENT(GameOverHandTapPrice)

public:
    GameOverHandTapPrice() { marker = "custTuthandPrice"; }
};

// Neither seen nor moving until the player knows the offers; it stays so for as long as the screen is open.
class DisableAlpha : public Component
{
    COMPONENT(DisableAlpha)

public:
    Color color{0, 0, 0, 0};
    Ref<Image> image, outline; // its own, where the scene names none; of the second the stroke alone
    Ref<Animator> animator;

private:
    void OnCreate() override;
};

// On a palette, which the first time shows but one option.
class DisableForOnboarding : public Newest<DisableForOnboarding>
{
    COMPONENT(DisableForOnboarding)

public:
    std::string kind;                          // "color": its second option moves up
    std::vector<Ref<Object>> childsCount;      // the options that go
    Ref<VerticalLayout> layoutGroup, vertical; // its own, where the scene names none

    void Onboarding();

private:
    void OnCreate() override;
    void ShowOneOption() const;
};

class DisablePricingPanelOnbording : public Newest<DisablePricingPanelOnbording>
{
    COMPONENT(DisablePricingPanelOnbording)

public:
    Ref<Object> pricingpanel;
};
