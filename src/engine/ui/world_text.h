// A text in the 3D world: a street's name, a shop's sign. It is read looking along the object's forward axis.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/ui/text_layout.h"

#include <memory>
#include <string>

namespace engine
{

class WorldText : public Component
{
    COMPONENT(WorldText)

public:
    WorldText();
    ~WorldText() override;

    std::string text;
    float size = 1;  // metres, the height of a line
    float width = 0; // metres in which it wraps; 0: never
    Color color;
    Ref<Typeface> font;
    bool bold = true;
    bool facesCamera = false;

    void SetText(std::string_view value) { text = value; }

private:
    std::unique_ptr<TextLayout> layout;
};

}
