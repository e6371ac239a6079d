// An image, or a shape of its own: rounded corners, a gradient, a stroke and a drop shadow need no picture at
// all.
//
//     { "type": "Image", "color": "#ffffff", "lowerColor": "#d7e3f4", "radius": 28,
//       "strokeWidth": 4, "strokeColor": "#1b2a41", "shadow": { "color": "#00000060", "offset": [0, -8],
//       "blur": 20 } }
#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/sprite.h"

#include <optional>

namespace engine
{

struct Shadow
{
    Color color{0, 0, 0, 0}; // without opacity there is none
    Vector2 offset{0, -6};
    float blur = 16;  // units over which it fades
    float spread = 0; // units that it is larger than what throws it

    void Describe(Fingerprint& print) const { print.Add(color, offset, blur, spread); }
};

class Image : public Graphic
{
    COMPONENT(Image)

public:
    enum class Fill { Horizontal, Vertical, Radial };

    Ref<Sprite> sprite;          // none: a plain shape
    bool preserveAspect = false; // the picture keeps its proportions within the box
    bool crops = false;          // it keeps them and fills the box: what has no room is left out
    Vector4 border{0};           // left, bottom, right and top, in pixels of the picture: edges that keep their width

    std::optional<Color> lowerColor; // the colour flows into this one downwards
    float radius = 0;                // of the corners; larger than half the height makes a pill
    float strokeWidth = 0;           // along the inner side of the edge
    Color strokeColor;
    Shadow shadow;

    Fill fill = Fill::Horizontal;
    float fillAmount = 1;      // 0..1, the part that is shown; radial: clockwise from the top. A bar without a
                               // picture keeps its round end
    bool fillReversed = false; // from the right, from the top, counter-clockwise

    void SetSprite(Sprite* value) { sprite = value; }
    void SetFillAmount(float amount) { fillAmount = amount; }
    // Makes the box as large as the picture.
    void SetNativeSize();

    void Draw(Painter& painter, const Rect& area) override;
    bool Describe(Fingerprint& print) const override;
    float PreferredWidth() override;
    float PreferredHeight(float width) override;

private:
    void DrawPicture(Painter& painter, const Rect& area, Color lower);
    void DrawSliced(Painter& painter, const Rect& area, Color lower);
    template <class F>
    void DrawFilled(Painter& painter, const Rect& area, F&& draw);
    Rect Bar(const Rect& area) const;
    bool FillsBackwards() const;
};

}
