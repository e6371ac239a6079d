// A scratch card: a picture that fingers rub off what lies beneath. It catches no fingers, so that the elements beneath
// hear of them too; a dialog above it keeps them away.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/graphic.h"
#include "engine/ui/sprite.h"

#include <map>
#include <vector>

namespace engine
{

class Box;

class ScratchCover : public Graphic
{
    COMPONENT(ScratchCover)

public:
    ScratchCover() { catchesPointer = false; }

    Ref<Sprite> sprite;      // none: a plain colour
    float brushSize = 90;    // units across
    Ref<Texture> brush;      // its opacity is the shape; none: round, with a soft edge
    Event<float> progressed; // how much is rubbed off, 0..1

    float Progress() const;
    float ProgressAbove(const Box& element) const; // how much of the part that covers it
    void Rub(Vector2 from, Vector2 to);            // in its own space
    void Restore();

    void Draw(Painter& painter, const Rect& area) override;
    bool Describe(Fingerprint& print) const override;

private:
    void OnFrame() override;
    float ProgressOf(Vector2 low, Vector2 high) const; // of a part, whose corners are shares of the whole
    bool IsFree(Vector2 pixel) const;
    void RubAt(Vector2 point, const Rect& area);
    float BrushAt(Vector2 share) const; // 0..1 over the brush

    // Opacity at the corners of a grid over the cover, row by row from the lower left corner.
    int columns = 0, rows = 0;
    std::vector<float> left;
    uint32_t changes = 0;
    std::map<int, Vector2> fingers; // where they were in the last frame
};

// Messages by name, each with a text. What a card shows sends them, and its screen listens.
//
//     ScratchMessage("PrizeReveal").Add(this, &Screen::CheckPrizeReveal);
Event<std::string>& ScratchMessage(const std::string& name);

}
