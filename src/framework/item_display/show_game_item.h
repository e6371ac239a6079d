// Show what a game item is: texts about it, its picture, an object of its own.
//
// Each is the base of a component for every kind of item; see item_kinds.cpp. In a scene:
//
//     { "type": "ShowLevelInfo", "Text": "Level {0}" }                     // the selected level
//     { "type": "SetImageToWorldSprite", "Context": { "ContextMode": "ByNumber", "Number": 2 } }
#pragma once

#include "framework/components/game_object_to_game_object_animation.h"
#include "framework/items/game_item_context.h"

#include <map>
#include <string>

namespace framework
{

// Writes into the Text of its object. {0} is the number of the item, {1} its name in capitals, {2} its
// description, {3} its price; the two characters \n begin a new line.
class ShowGameItemInfo : public GameItemContextBaseRunnable
{
    COMPONENT(ShowGameItemInfo)

public:
    LocalisableText Text;
    std::string Key; // of the text, in old scenes

protected:
    void OnCreate() override;
    void RunMethod(bool isStart) override;
};

// Here and not in item_kinds.cpp, for the game to build on.
class ShowLevelInfo : public ShowGameItemInfo
{
    COMPONENT(ShowLevelInfo)

public:
    IBaseGameItemManager* GetIBaseGameItemManager() const override { return ManagerOf<Level>(); }
};

// Gives the Image or the SpriteRenderer of its object the item's picture of a type, or the usual one.
class SetImageToSprite : public GameItemContextBaseRunnable
{
    COMPONENT(SetImageToSprite)

public:
    framework::GameItem::LocalisableType SpriteType = framework::GameItem::LocalisableType::Custom;
    std::string Name; // of a custom one
    bool HideWithoutSprite = false;

protected:
    void RunMethod(bool isStart) override;
};

class SetSpriteRendererToSprite : public SetImageToSprite
{
    COMPONENT(SetSpriteRendererToSprite)
};

// Shows the item's template of a type. Each item gets one copy, which is kept for the next time.
class ShowPrefab : public GameItemContextBaseRunnable
{
    COMPONENT(ShowPrefab)

public:
    framework::GameItem::LocalisableType PrefabType = framework::GameItem::LocalisableType::Custom;
    std::string Name;   // of a custom one
    Ref<Object> Parent; // none: its own object
    bool WorldPositionStays = false;
    framework::GameObjectToGameObjectAnimation GameObjectToGameObjectAnimation; // from one item's to the next

protected:
    void RunMethod(bool isStart) override;

private:
    std::map<int, Ref<Object>> copies; // by number of the item
    Ref<Object> shown;
};

}
