// The store. Nothing in it costs money: its shelves show where coins, keys and blueprints come from, and what can be had now.
//
// They stand side by side in one row. A tab leads to each, and follows as the row is moved.
#pragma once

#include "core/state/modes.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/segmented_control.h"
#include "framework/buttons/on_button_click.h"
#include "framework/game/newest.h"

// On a tab.
class StoreCategory : public Component
{
    COMPONENT(StoreCategory)

public:
    StorePreference storePreference = StorePreference::COINS;
    Ref<Box> shelf;
};

class ShopMenu : public Newest<ShopMenu>
{
    COMPONENT(ShopMenu)

public:
    Ref<SegmentedControl> ShopControl; // the tabs
    Ref<ScrollView> storeScrollView;

    void CategoryButtonPressed(StorePreference category); // nothing where there is none
    void SelectTab(int index);
    void CategoryScrollChanged();

private:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

    void FillShelves();
    Routine ShowFirst();
    int TabOf(StorePreference category) const; // -1: it has none, or nothing stands there
    bool IsOpen(const StoreCategory& category) const { return category.Owner().IsSwitchedOn(); }
    float PositionOf(const Box& shelf) const; // of the row, 0..1, where it is seen best

    std::vector<Ref<StoreCategory>> categories; // in the order of the tabs
    std::optional<float> target;                // of the row: it glides there, and stays until it is dragged
    float shown = 0;                            // where it is on that way
};

// On a button of any screen: leads to a tab of the store.
class OpenShop : public OnButtonClick
{
    COMPONENT(OpenShop)

public:
    StorePreference _storepreference = StorePreference::COINS;

    void LoadShopState() const;

private:
    void OnClick() override { LoadShopState(); }
};
