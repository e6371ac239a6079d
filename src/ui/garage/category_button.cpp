#include "ui/garage/category_button.h"

#include "engine/core/field_types.h"
#include "ui/garage/base_garage.h"

SCENE_FIELDS(CategoryButton, CarCategory, SelectedImage)
SCENE_OPERATIONS(CategoryButton, SelectCategory)

void CategoryButton::OnCreate()
{
    if (const auto garage = BaseGarage::Instance()) garage->_categoryChanged.Add(this, &CategoryButton::Mark);
}

void CategoryButton::SelectCategory()
{
    if (const auto garage = BaseGarage::Instance()) garage->SetCarCategory(CarCategory);
}

void CategoryButton::Mark(VehicleCategory open)
{
    if (SelectedImage) SelectedImage->SetActive(open == CarCategory);
}
