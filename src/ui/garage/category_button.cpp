#include "ui/garage/category_button.h"

#include "engine/core/field_types.h"

SCENE_FIELDS(CategoryButton, CarCategory)
