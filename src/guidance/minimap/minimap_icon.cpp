#include "guidance/minimap/minimap_icon.h"

#include "core/state/progress.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "guidance/minimap/minimap_ui_handler.h"

#include <algorithm>

SCENE_FIELDS(MiniMapItem, buildingName, picture, color, size, reach, isAtKerb)
SCENE_FIELDS(MinimapIcon, TargetGraphic, textAreaBackground, InfoText, infoAlpha, CircleAreaRect, DeathIcon, DestroyIn)
SCENE_NEEDS(MinimapIcon, TargetGraphic, textAreaBackground, InfoText, infoAlpha)
SCENE_OPERATIONS(MinimapIcon, ShowText, HideText)

void MiniMapItem::OnDestroy()
{
    if (icon) icon->DestroyIcon(true);
    Newest::OnDestroy();
}

void MinimapIcon::OnCreate()
{
    textAreaBackground->SetActive(false);
    HideCircleArea();
}

// The map was closed, or has moved on.
void MinimapIcon::OnDisable()
{
    StopRoutines();
    isTextOpen = false;
    textAreaBackground->SetActive(false);
}

void MinimapIcon::Init(MiniMapItem& item)
{
    WorldPosition = item.Owner();
    reach = item.reach;
    isAtKerb = item.isAtKerb;
    if (item.picture) SetIcon(item.picture);
    Get<Image>()->color = item.color;
    Get<Box>()->Resize(Vector2(item.size));
    SetText(item.buildingName.Data);
}

void MinimapIcon::SetText(const std::string& info)
{
    infoKey = info;
    InfoText->text = text::ToUpper(GlobalLocalisation::GetTextOrKey(info), GlobalLocalisation::LanguageCode());
}

void MinimapIcon::SetCircleArea(float size, Color AreaColor)
{
    if (!CircleAreaRect) return;
    CircleAreaRect->Owner().SetActive(true);
    CircleAreaRect->Get<Box>()->Resize(Vector2(size));
    CircleAreaRect->color = AreaColor;
}

void MinimapIcon::HideCircleArea()
{
    if (CircleAreaRect) CircleAreaRect->Owner().SetActive(false);
}

void MinimapIcon::DestroyIcon(bool inmediate, Sprite* death)
{
    if (inmediate) return Owner().Destroy();
    if (Sprite* picture = death ? death : DeathIcon.Get()) SetIcon(picture);
    DestroyLater(&Owner(), DestroyIn);
}

void MinimapIcon::OnInteract(bool open)
{
    isTextOpen = open;
    fading.Stop();
    fading = StartRoutine(Fade(open));
}

Routine MinimapIcon::Fade(bool open)
{
    constexpr float Speed = 4; // in a second
    textAreaBackground->SetActive(true);
    for (float t = 0; t < 1; co_await NextFrame())
    {
        t = std::min(t + Speed * time::RealDelta(), 1.0f);
        infoAlpha->opacity = open ? t : 1 - t;
    }
    textAreaBackground->SetActive(open);
}

void MinimapIcon::ShowText()
{
    if (const auto map = MinimapUIHandler::Instance()) map->ChooseDestination(*this);
    Owner().SetSiblingIndex(static_cast<int>(Owner().Parent()->Children().size()) - 1);
    SetText(infoKey); // the player may have chosen another language
    StopRoutines();
    OnInteract(true);
    StartRoutine(HideSoon());
}

// The road stands still meanwhile.
Routine MinimapIcon::HideSoon()
{
    co_await RealSeconds(3);
    HideText();
}
