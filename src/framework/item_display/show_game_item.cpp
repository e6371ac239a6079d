#include "framework/item_display/show_game_item.h"

#include "engine/core/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/utilities/game_object_helper.h"

namespace framework
{

SCENE_FIELDS(ShowLevelInfo)
SCENE_FIELDS(ShowGameItemInfo, Text)
SCENE_FIELDS(SetImageToSprite, SpriteType, Name, HideWithoutSprite)
SCENE_FIELDS(ShowPrefab, PrefabType, Name, Parent, WorldPositionStays)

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
    auto* image = Get<Image>();
    if (!item || !image) return;
    Sprite* sprite = item->GetSprite(SpriteType, Name);
    if (!sprite) sprite = item->Sprite();
    if (sprite || !HideWithoutSprite)
        image->SetSprite(sprite);
    else
        Owner().SetActive(false);
}

void ShowPrefab::RunMethod(bool)
{
    const framework::GameItem* item = GameItem();
    if (!item) return;
    Ref<Object>& copy = copies[item->Number];
    if (!copy) copy = item->InstantiatePrefab(PrefabType, Name, Parent ? Parent.Get() : &Owner(), WorldPositionStays);
    if (copy == shown) return;
    GameObjectHelper::SwapImmediately(shown, copy);
    shown = copy;
}

}
