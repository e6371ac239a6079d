#include "rules/collectible_text.h"

#include "core/state/progress.h"
#include "core/state/remote_values.h"
#include "framework/localisation/global_localisation.h"
#include "races/race_outcome.h"

SCENE_FIELDS(CollectibleText, myAnimator, myText, PointTextColor)
SCENE_NEEDS(CollectibleText, myAnimator, myText)
SCENE_OPERATIONS(CollectibleText, PlayPointAnimation, PlayCoinAnimation, playBPAnimation)

void CollectibleText::PlayPointAnimation(int pointGiven)
{
    if (!drive::IsRace()) return;
    CollectedAnimation(fmt::format("+{}%", ScorePercent(pointGiven)), PointTextColor); // as the score beside it counts
}

void CollectibleText::PlayCoinAnimation()
{
    CollectedAnimation(fmt::format("+{} <sprite=UI/Icons/Coin>", KRVGameConstants::FreeDriveCoinValue.Get()),
                       myText->color);
}

void CollectibleText::playBPAnimation() { CollectedAnimation("+1 <sprite=UI/Icons/Blueprint>", myText->color); }

void CollectibleText::PlayCostAnimation(int coins)
{
    const std::string what = GlobalLocalisation::GetTextOrKey("Ride.Bump");
    CollectedAnimation(fmt::format("{} <color=red>−{}</color> <sprite=UI/Icons/Coin>", what, coins), myText->color);
}

void CollectibleText::CollectedAnimation(const std::string& text, Color color)
{
    myText->SetText(text);
    myText->color = color;
    myAnimator->SetTrigger("FreeDriveCoinTake");
}
