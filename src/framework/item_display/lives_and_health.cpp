#include "framework/item_display/lives_and_health.h"

#include "engine/ui/image.h"
#include "framework/display/color_hsv.h"

namespace framework
{

SCENE_FIELDS(DecreaseLivesWhenHealthIsZero)
SCENE_FIELDS(EnableBasedUponNumberOfLives, Lives, ConditionMetGameObject, ConditionNotMetGameObject)
SCENE_FIELDS(CreateLivesIcons, Prefab, UseGlobalLifeCount, Lives)
SCENE_NEEDS(CreateLivesIcons, Prefab)
SCENE_FIELDS(SetLives, UseGlobalLifeCount, Lives)
SCENE_FIELDS(SetHealth, Health)
SCENE_FIELDS(OnLifeLostEnableGameobject, Target, DisableDelay)
SCENE_NEEDS(OnLifeLostEnableGameobject, Target)
SCENE_FIELDS(ShowHealthImage, HealthTintFull, HealthTintEmpty)

namespace
{
Player* CurrentPlayer() { return GameManager::IsActive() ? GameManager::Instance()->GetPlayer() : nullptr; }

int DefaultLives() { return GameManager::IsActive() ? GameManager::Instance()->DefaultLives() : 0; }
}

void EnableBasedUponNumberOfLives::OnStart()
{
    if (const Player* player = CurrentPlayer()) RunMethod(LivesChangedMessage(player->Lives(), player->Lives()));
    EnableDisableGameObjectMessaging::OnStart();
}

void CreateLivesIcons::OnCreate()
{
    if (!Prefab) return;
    const int count = UseGlobalLifeCount ? DefaultLives() : Lives;
    for (int life = 1; life <= count; ++life)
        Instantiate(*Prefab, &Owner(), [life](Object& icon) {
            if (auto* shown = icon.GetInChildren<EnableBasedUponNumberOfLives>(true)) shown->Lives = life;
        });
}

void SetLives::OnStart()
{
    if (Player* player = CurrentPlayer()) player->SetLives(UseGlobalLifeCount ? DefaultLives() : Lives);
}

void SetHealth::OnStart()
{
    if (Player* player = CurrentPlayer()) player->SetHealth(static_cast<float>(Health));
}

bool DecreaseLivesWhenHealthIsZero::RunMethod(const HealthChangedMessage& message)
{
    Player* player = CurrentPlayer();
    if (message.New > 0 || !player) return true;
    player->SetLives(player->Lives() - 1);
    if (player->Lives() > 0) player->SetHealth(1);
    return true;
}

bool OnLifeLostEnableGameobject::RunMethod(const LivesChangedMessage&)
{
    if (!Target) return true;
    Target->SetActive(true);
    if (DisableDelay > 0) StartRoutine(HideLater());
    return true;
}

Routine OnLifeLostEnableGameobject::HideLater()
{
    co_await Seconds(DisableDelay);
    if (Target) Target->SetActive(false);
}

void ShowHealthImage::OnStart()
{
    if (const Player* player = CurrentPlayer()) RunMethod(HealthChangedMessage(player->Health(), player->Health()));
    RunOnMessage::OnStart();
}

bool ShowHealthImage::RunMethod(const HealthChangedMessage& message)
{
    if (auto* image = Get<Image>())
    {
        image->SetFillAmount(message.New);
        image->color = ColorHelper::LerpHSV(HealthTintEmpty, HealthTintFull, message.New);
    }
    return true;
}

}
