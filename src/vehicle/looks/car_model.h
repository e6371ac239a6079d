// Dresses a car's template in a model of Models/Cars, so that a new car is a model and a few figures.
//
// Whatever below it shows a part of a car gets the model and stands where the model has that part; an object named after a
// part, such as "Eyes", stands there too. What the model lacks goes: a bus has no doors. Lights below a lamp shine from the
// side of it that their position names: [1, 0, 0] is its right. Objects between the car and its parts stand at [0, 0, 0].
#pragma once

#include "engine/core/component.h"
#include "engine/render/mesh_renderer.h"

class CarModel : public Component // comes before the components that use what it fits
{
    COMPONENT(CarModel)

public:
    Ref<Model> model;
    Color paint, rims;
    Ref<Texture> pattern;  // lies on any paint, for a car of two colours
    float wheelSize = 1;   // in parts of the model's
    float lift = 0;        // metres that all but the wheels stands higher than in the model
    Ref<Object> exhaust;   // goes to the lower edge of the back
    bool isFitted = false; // as in the copy of a car that stands already

    // What all its parts show from now on. The car's pattern stays, and the decal lies on both.
    Ref<Material> Repaint(Color color, const Texture* decal = nullptr);

private:
    void OnCreate() override;
    void Dress(MeshRenderer& renderer);
    void Paint(MeshRenderer& renderer, std::string_view material, Color color, Texture* surface = nullptr);
    void FitWheels();

    std::map<std::string, Ref<Material>> looks; // by the names of the model's materials
    std::unique_ptr<Texture> picture;           // of the paint, where it isn't plain
};
