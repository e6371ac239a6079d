// What a button says about a game item that can be bought: before, afterwards, or why not.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "framework/items/game_item.h"

#include <functional>

namespace framework
{

struct ItemDialog
{
    enum class DialogSpriteType {
        None,
        FromGameItem, // its picture for this, else its usual one
        Custom,
    };

    // {0} is the item's name, {1} its description, {2} its price. A key that begins with a dot goes on after
    // the kind of the item: ".Unlock.Title" is "Level.Unlock.Title" for a level.
    LocalisableText TitleText, Text1, Text2;
    DialogSpriteType SpriteType = DialogSpriteType::FromGameItem;
    LocalisableSprite Sprite; // the custom one
    Ref<Object> ContentPrefab;
    Ref<AnimatorController> ContentAnimatorController;
    bool ContentShowsButtons = false; // in place of those that the dialog has

    // With an Ok button. What follows comes however the player closes it, as long as the owner is there; at once where no
    // dialog can open.
    void Tell(GameItem& item, Tracked* owner = nullptr, std::function<void()> then = {}) const;
    // With Ok and Cancel. What follows comes only after Ok.
    void Ask(GameItem& item, Tracked* owner, std::function<void()> then) const;

private:
    bool Show(GameItem& item, DialogButtonsType buttons, DialogCallback done) const;
};

}
