#include "framework/buttons/item_dialog.h"

#include "framework/dialogs/dialog_manager.h"

namespace framework
{

SCENE_FIELDS(ItemDialog, TitleText, Text1, Text2, SpriteType, Sprite, ContentPrefab, ContentAnimatorController,
             ContentShowsButtons)

namespace
{
std::string TextFor(LocalisableText text, const GameItem& item)
{
    if (text.IsLocalised && text.Data.starts_with('.')) text.Data.insert(0, item.IdentifierBase());
    return text.FormatValue({item.Name(), item.Description(), item.ValueToUnlock});
}

Sprite* Picture(const ItemDialog& dialog, GameItem& item)
{
    using enum ItemDialog::DialogSpriteType;
    if (dialog.SpriteType == None) return nullptr;
    if (dialog.SpriteType == Custom) return dialog.Sprite.GetObject();
    Sprite* own = item.GetSprite(GameItem::LocalisableType::UnlockWindow);
    return own ? own : item.Sprite();
}
}

void ItemDialog::Tell(GameItem& item, Tracked* owner, std::function<void()> then) const
{
    if (!Show(item, DialogButtonsType::Ok, {owner, [then](DialogInstance&) { then(); }}) && then) then();
}

void ItemDialog::Ask(GameItem& item, Tracked* owner, std::function<void()> then) const
{
    Show(item, DialogButtonsType::OkCancel, {owner, [then = std::move(then)](DialogInstance& dialog) {
                                                 if (dialog.DialogResult == DialogResultType::Ok) then();
                                             }});
}

bool ItemDialog::Show(GameItem& item, DialogButtonsType buttons, DialogCallback done) const
{
    DialogInstance* dialog = DialogManager::Create(
        "", {.Prefab = ContentPrefab, .SiblingIndex = 1, .AnimatorController = ContentAnimatorController});
    if (!dialog) return false;
    dialog->Show({.Title = TextFor(TitleText, item),
                  .Text = TextFor(Text1, item),
                  .Text2 = TextFor(Text2, item),
                  .Sprite = Picture(*this, item),
                  .DoneCallback = std::move(done),
                  .Buttons = ContentShowsButtons ? DialogButtonsType::Custom : buttons});
    return true;
}

}
