// Rich text: takes the tags out of a text. What is left is letters, each with the look that the tags around it gave it.
#pragma once

#include "engine/core/math.h"
#include "engine/ui/sprite.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

struct RichText
{
    static constexpr char32_t SpriteLetter = 0xfffc; // stands for a picture

    struct Look
    {
        bool bold = false, italic = false;
        std::optional<Color> color;
        float size = 0;  // units; 0: the text's own
        float share = 1; // of the text's own size
        Ref<Sprite> sprite;

        bool operator==(const Look& other) const;
    };

    std::u32string letters;
    std::vector<Look> looks;
    std::vector<uint16_t> lookOf; // by letter

    static RichText Parse(std::string_view text, bool withTags);
};

}
