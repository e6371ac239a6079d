// A ribbon that stays behind where its object has been, and fades: a tyre's mark, the tail of a comet.
#pragma once

#include "engine/render/effect.h"

#include <deque>

namespace engine
{

class TrailRenderer : public Effect
{
    COMPONENT(TrailRenderer)

public:
    bool emits = true;         // goes on with the trail; after a pause a new piece begins
    float life = 2;            // seconds until a place has faded
    float width = 0.2f;        // metres
    std::vector<float> widths; // shares of it, from a fresh place to a faded one
    std::vector<Color> colors; // likewise; without them it only gets fainter
    float step = 0.25f;        // metres between two places that it keeps
    bool flat = false;         // lies across the object's up axis; else it turns to the camera
    float pictureLength = 1;   // metres that the picture covers before it repeats

    // Each place keeps the colour that the trail had there.
    void SetEmits(bool on) { emits = on; }
    void Clear() { places.clear(); }

    std::optional<Bounds> Extent() const override;
    void Draw(Billboards& billboards, const CameraView& view) const override;

protected:
    void OnLateFrame() override;
    void OnDisable() override;

private:
    struct Place
    {
        Vector3 position, up;
        Color color;
        double born; // game time
        float along; // metres since the piece began
        bool isLast; // of its piece
    };
    std::deque<Place> places;
};

}
