#include "engine/ui/canvas_drawing.h"

#include "engine/render/renderer.h"
#include "engine/ui/painter.h"

namespace engine
{

namespace
{
constexpr float WorldSharpness = 2; // pixels for one unit of a canvas in the world

Matrix4 ScaleAbout(Vector2 point, float scale)
{
    Matrix4 matrix(scale);
    matrix[3] = Vector4(point * (1 - scale), 0, 1);
    return matrix;
}

// None where something can't say whether it has changed.
std::optional<uint64_t> FingerprintOf(const Canvas& canvas, const std::vector<Element>& elements, unsigned atlas)
{
    Fingerprint print;
    print.Add(atlas, canvas.ScaleFactor());
    if (canvas.where == Canvas::Where::Screen) print.Add(canvas.Owner().Position());
    for (const Element& element : elements)
    {
        const Object& object = *element.object;
        print.Add(element.parent, element.area, element.opacity);
        if (element.parent >= 0) print.Add(object.LocalPosition(), object.LocalRotation(), object.LocalScale());
        if (const Control* control = element.control)
            print.Add(control->ShownColor(), control->ShownScale(), control->ShownPaleness());
        if (element.mask) print.Add(element.mask->softness);
        for (const Graphic* graphic : element.graphics)
            if (!graphic->Describe(print)) return std::nullopt;
        for (const DrawEffect* effect : element.effects)
            if (!effect->Describe(print)) return std::nullopt;
    }
    return print.Value();
}

DrawList Draw(const Canvas& canvas, const std::vector<Element>& elements)
{
    const bool inWorld = canvas.where == Canvas::Where::World;
    DrawList list;
    if (canvas.drawn.list) // it will be about as long as before
    {
        list.vertices.reserve(canvas.drawn.list->vertices.size() * 5 / 4);
        list.indices.reserve(canvas.drawn.list->indices.size() * 5 / 4);
    }
    Painter painter(list, inWorld ? TextureAtlas::OfWorld() : TextureAtlas::OfScreen(), inWorld ? WorldSharpness : 1,
                    inWorld ? WorldSharpness : canvas.ScaleFactor());
    std::vector<Painter::Branch> branches(elements.size());
    for (size_t i = 0; i < elements.size(); ++i)
    {
        const Element& element = elements[i];
        Painter::Branch& branch = branches[i];
        if (element.parent < 0)
            branch.place = inWorld ? Matrix4(1) : canvas.Owner().WorldMatrix();
        else
        {
            branch = branches[element.parent];
            const Object& object = *element.object;
            branch.place *= PlaceOf(object.LocalPosition(), object.LocalRotation(), object.LocalScale());
        }
        if (element.control)
        {
            branch.tint = branch.tint * element.control->ShownColor();
            branch.paleness = std::max(branch.paleness, element.control->ShownPaleness());
            branch.place *= ScaleAbout(element.area.Center(), element.control->ShownScale());
        }
        painter.branch = branch;
        painter.branch.tint.a *= element.opacity;
        if (painter.branch.tint.a > 0)
            for (Graphic* graphic : element.graphics)
            {
                graphic->Draw(painter, element.area);
                painter.Flush(element.effects);
            }
        if (element.mask)
        {
            painter.CutOff(element.area, element.mask->softness);
            branch.edges = painter.branch.edges;
        }
    }
    return list;
}
}

void ShowCanvas(Canvas& canvas, const std::vector<Element>& elements)
{
    const bool inWorld = canvas.where == Canvas::Where::World;
    const TextureAtlas& atlas = inWorld ? TextureAtlas::OfWorld() : TextureAtlas::OfScreen();
    const std::optional<uint64_t> fingerprint = FingerprintOf(canvas, elements, atlas.Generation());
    auto isGone = [](const DrawCommand& command) { return !command.texture; };
    Canvas::Drawn& drawn = canvas.drawn;
    if (!drawn.list || drawn.fingerprint != fingerprint || std::ranges::any_of(drawn.list->commands, isGone))
        drawn = {fingerprint.value_or(0), std::make_shared<const DrawList>(Draw(canvas, elements))};
    if (drawn.list->indices.empty()) return;
    if (inWorld)
        render::SubmitToWorld(*drawn.list, canvas.Owner().WorldMatrix(), canvas.Owner().layer);
    else
        render::SubmitToScreen(drawn.list, canvas.order);
}

}
