#include "ui/garage/ui_panel_display_handler.h"

#include "core/open_screens.h"
#include "engine/core/field_types.h"
#include "engine/core/time.h"
#include "ui/garage/customise/car_customisation_ui.h"

SCENE_FIELDS(UIPanelDisplayHandler, panels)
SCENE_NEEDS(UIPanelDisplayHandler, panels)
SCENE_OPERATIONS(UIPanelDisplayHandler, Show, CloseVisiblePanels)

void UIPanelDisplayHandler::Show(bool toShow)
{
    areShown = toShow;
    if (const auto shop = CarCustomisationUI::Instance()) toShow ? shop->RevertBackCam() : shop->EnableFreeCam();
}

void UIPanelDisplayHandler::CloseVisiblePanels() const
{
    const auto shop = CarCustomisationUI::Instance();
    if (shop && !OpenScreens::Has(GameScreen::GameOver)) shop->pricing->Hide(); // there they are the offer itself
}

void UIPanelDisplayHandler::OnFrame()
{
    constexpr float Gone = 0.01f; // what has no opacity at all can't be touched
    panels->opacity = Lerp(panels->opacity, areShown ? 1 : Gone, 1 - std::exp(-8 * time::Delta()));
}
