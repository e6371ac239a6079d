// A text in the 3D world: a street's name, a shop's sign. Its middle is its object's place, and it is read looking
// along the object's forward axis.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/render/draw_list.h"
#include "engine/ui/text/text_layout.h"

#include <string>

namespace engine
{

class WorldText : public Component
{
    COMPONENT(WorldText)

public:
    std::string text; // with the tags of Text
    float size = 1;   // metres, of the font
    float width = 0;  // metres in which it wraps; 0: never
    Color color;
    Ref<Typeface> font;
    bool bold = true;
    bool facesCamera = false;

    void SetText(std::string_view value) { text = value; }

    // For the engine: shows it in this frame.
    void Submit();

private:
    void OnEnable() override;
    void OnDisable() override;
    void Build();

    // All that the triangles depend on.
    struct Look
    {
        std::string text;
        float size = 0, width = 0;
        Color color;
        Ref<Typeface> font;
        bool bold = false;
        unsigned atlas = 0;

        bool operator==(const Look&) const = default;
    };
    Look built;
    DrawList list;
};

}
