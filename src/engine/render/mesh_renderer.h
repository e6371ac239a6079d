// Shows a model, or one part of it, where its object is.
//
// Raises OnVisible and OnInvisible on the components of its object when it comes into the view of a camera or
// leaves the last one, also where nothing is drawn.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"
#include "engine/core/told_field.h"
#include "engine/render/model.h"

#include <array>

namespace engine
{

// The places of a model that is shown many times.
struct Copies
{
    using Place = std::array<Vector4, 3>; // the rows of its matrix
    std::vector<Place> places;
    Bounds bounds;
    float size;
};

class MeshRenderer : public Component
{
    COMPONENT(MeshRenderer)

public:
    template <class T>
    using Field = ToldField<T, MeshRenderer>; // the culling list hears of a change at once

    Field<Ref<Model>> model{*this, {}};
    Field<std::string> part{*this, {}}; // with what stands below it; empty: the whole model
    // In place of those that the model shows there, by position.
    Field<std::vector<Ref<Material>>> materials{*this, {}};
    // By the name of a material: this renderer then shows a copy of its own in that colour. A car's body is "Paint".
    std::map<std::string, Color> colors;
    Field<bool> castsShadow{*this, true};
    Field<int> order{*this, 0};    // among transparent things: higher ones lie on top, whatever their distance
    Field<float> detail{*this, 1}; // so many times finer than others it is drawn from afar, where small forms matter

    bool IsVisible() const;
    Bounds WorldBounds() const;
    // The shared material, and a copy that only this renderer shows.
    Material* SharedMaterial(int index = 0) const; // none where the model has no such position
    Material& OwnMaterial(int index = 0);
    void SetMaterial(int index, Ref<Material> material);
    int MaterialCount() const;
    // For scene data: the colour and the glow of its first material, as a copy of its own.
    void SetColor(std::string_view color);
    void SetGlow(std::string_view color);
    // After a change to `colors`.
    void ApplyColors();
    // What it shows of its model; none without a model.
    const ModelShape* Shape() const;
    // Shows its model many times, at these places of the world, in place of its object's own; for what never moves.
    // `size`: of one, in metres, which decides to where they can be seen.
    void ShowAt(const std::vector<Matrix4>& places, float size);
    void TellChange();

private:
    friend class Visibility;
    friend class CullingList;
    void OnEnable() override;
    void OnDisable() override;

    bool visible = false; // as its object was told last
    size_t place = 0;     // in the culling list
    std::vector<Ref<Material>> own;
    std::unique_ptr<Copies> copies;

    // Looked up again after a change.
    struct Known
    {
        const Model* model = nullptr;
        unsigned version = 0;
        std::string part;
        const ModelShape* shape = nullptr;
    };
    mutable Known known;
};

}
