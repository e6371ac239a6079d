#include "framework/item_display/show_game_item.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "engine/ui/sprite_renderer.h"
#include "engine/ui/text.h"

namespace framework
{

SCENE_FIELDS(ShowLevelInfo)
SCENE_FIELDS(ShowGameItemInfo, Text, Key)
SCENE_FIELDS(SetImageToSprite, SpriteType, Name, HideWithoutSprite)
SCENE_FIELDS(SetSpriteRendererToSprite)
SCENE_FIELDS(ShowPrefab, PrefabType, Name, Parent, WorldPositionStays, GameObjectToGameObjectAnimation)

void ShowGameItemInfo::OnCreate()
{
    GameItemContextBaseRunnable::OnCreate();
    if (Key.empty()) return;
    log::Warning(
        "The Key property on the ShowXxxInfo component on {} is deprecated and will be removed. Copy the value over "
        "to the Text property instead and set Key to empty.",
        Owner().name);
    Text.Data = Key;
}

void ShowGameItemInfo::RunMethod(bool)
{
    const framework::GameItem* item = GameItem();
    auto* shown = Get<engine::Text>();
    if (!item || !shown) return;
    const std::string name = text::ToUpper(item->Name(), GlobalLocalisation::LanguageCode());
    std::string text = Text.FormatValue({item->Number, name, item->Description(), item->ValueToUnlock});
    for (size_t at; (at = text.find("\\n")) != text.npos;) text.replace(at, 2, "\n");
    shown->SetText(text);
}

void SetImageToSprite::RunMethod(bool)
{
    framework::GameItem* item = GameItem();
    if (!item) return;
    Sprite* sprite = item->GetSprite(SpriteType, Name);
    if (!sprite) sprite = item->Sprite();
    if (!sprite && HideWithoutSprite) return Owner().SetActive(false);
    if (auto* image = Get<Image>()) image->SetSprite(sprite);
    if (auto* renderer = Get<SpriteRenderer>()) renderer->SetSprite(sprite);
}

void ShowPrefab::RunMethod(bool)
{
    const framework::GameItem* item = GameItem();
    if (!item) return;
    Ref<Object>& copy = copies[item->Number];
    if (!copy) copy = item->InstantiatePrefab(PrefabType, Name, Parent ? Parent.Get() : &Owner(), WorldPositionStays);
    if (copy == shown) return;
    GameObjectToGameObjectAnimation.SwapImmediately(shown, copy);
    shown = copy;
}

}
