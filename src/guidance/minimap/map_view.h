// A part of the city's street map, turned as one looks at it, with the way that the player is led and the others on the road.
// The picture of the streets is made once, while the drive begins; without a city there is nothing to see.
#pragma once

#include "engine/render/line_renderer.h"
#include "engine/ui/graphic.h"

class MapView : public Graphic
{
    COMPONENT(MapView)

public:
    Vector2 middle{0};     // of what is shown: x and z in the world
    float heading = 0;     // degrees; the way that points up
    float across = 220;    // metres that fit into its height
    float radius = 0;      // of its corners, units
    bool isBright = false; // and without the others on the road, who stand still while one reads it

    struct Car
    {
        Vector3 place, way;
    };
    std::vector<Car> cars; // but for the player's; set from outside in each frame
    Color carColor{1, 0.42f, 0.35f, 1};

    bool HasMap() const { return drawing && drawing->picture; }
    void GetBright();               // begins to draw that picture, which lessons never show
    void ShowAll(const Rect& room); // of the city, in this part of the element
    void Follow(const Object& car); // which then drives upwards
    // Between a place in the world and the element's own space.
    Vector2 ToMap(Vector3 place) const;
    Vector3 ToWorld(Vector2 point) const;
    // The point on it that is nearest to one outside.
    Vector2 Inside(Vector2 point, float margin) const;

    void Draw(Painter& painter, const Rect& area) override;
    bool Describe(Fingerprint& print) const override;

private:
    void OnStart() override;
    void Paint(bool bright) const;
    void DrawRoute(Painter& painter, const LineRenderer& line) const;
    void DrawCars(Painter& painter) const;
    Rect Area() const;

    struct Drawing // for all maps of the same city
    {
        const void* city;
        std::unique_ptr<Texture> picture, bright; // none until they are finished
        bool getsBright = false;
    };
    std::shared_ptr<Drawing> drawing;
    Vector2 low{0}, high{0}; // corners of what its streets take up
};
