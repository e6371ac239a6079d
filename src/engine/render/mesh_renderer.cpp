/*
 * Keeps a renderer in the culling list while it is enabled, and answers what it shows, where and
 * with which materials. Shape() resolves the model and part to joined geometry and remembers the
 * answer; the material count, the model's own materials and the bounds go through it. Colours are
 * altered through OwnMaterial, which first puts a copy in the slot, so that the shared material
 * stays as it was. Once ShowAt has been called, the bounds come from its places and no longer from
 * the object.
 */
#include "engine/render/mesh_renderer.h"

#include "engine/core/log.h"
#include "engine/core/palette.h"
#include "engine/core/scene.h"
#include "engine/core/text.h"
#include "engine/render/culling_list.h"
#include "engine/render/model_shape.h"
#include "engine/render/visibility.h"

namespace engine
{

SCENE_FIELDS(MeshRenderer, model, part, materials, colors, castsShadow, order)
SCENE_OPERATIONS(MeshRenderer, SetColor, SetGlow)

void MeshRenderer::OnEnable()
{
    CullingList::Add(*this);
    ApplyColors();
}

void MeshRenderer::ApplyColors()
{
    if (colors.empty()) return;
    // A slot that already has the wanted colour is left alone, so no needless copy of its material
    // is made.
    for (int i = 0; i < MaterialCount(); ++i)
        if (auto found = colors.find(SharedMaterial(i)->name);
            found != colors.end() && found->second != SharedMaterial(i)->color)
            OwnMaterial(i).color = found->second;
}

void MeshRenderer::SetColor(std::string_view color)
{
    if (auto parsed = palette::Parse(color)) OwnMaterial().color = *parsed;
}

void MeshRenderer::SetGlow(std::string_view color)
{
    if (auto parsed = palette::Parse(color)) OwnMaterial().glow = *parsed;
}

void MeshRenderer::TellChange()
{
    if (IsRunning()) CullingList::MarkDirty(*this);
}

void MeshRenderer::OnDisable()
{
    CullingList::Remove(*this);
    Visibility::SwitchedOff(*this);
}

bool MeshRenderer::IsVisible() const { return IsRunning() && Visibility::IsInView(*this); }

static void ReportMissingPart(const MeshRenderer& renderer)
{
    const std::string& part = renderer.part;
    std::vector<std::string> parts;
    std::ranges::transform(renderer.model->parts, std::back_inserter(parts), &ModelPart::name);
    const Scene* scene = renderer.Owner().Scene();
    log::Error("{}: {}: MeshRenderer.part: the model {} has no part \"{}\"{}", scene ? scene->name : "a template",
               renderer.Owner().Path(), renderer.model->path, part, text::DidYouMean(text::Nearest(part, parts)));
}

const ModelShape* MeshRenderer::Shape() const
{
    const Ref<Model>& shown = model;
    const Model* now = shown.Get();
    if (!now) return nullptr;
    const std::string& part = this->part;
    // The version is compared as well as the address, since a model can change in place, or a new
    // one can lie where an old one was freed.
    if (known.model != now || known.version != now->Version() || known.part != part)
    {
        known = {.model = now, .version = now->Version(), .part = part, .shape = &now->ShapeOf(part)};
        // The answer is remembered by now, so a missing part is reported once for each lookup and
        // not on each call.
        if (!part.empty() && now->Find(part) < 0) ReportMissingPart(*this);
    }
    return known.shape;
}

void MeshRenderer::ShowAt(const std::vector<Matrix4>& places, float size)
{
    copies = std::make_unique<Copies>();
    copies->size = size;
    const Bounds& one = model->bounds;
    // Begins inside out, so that the first corner replaces both.
    Vector3 low(std::numeric_limits<float>::max()), high = -low;
    for (const Matrix4& place : places)
    {
        // glm keeps columns; transposed, the first three are the rows. The fourth is 0 0 0 1 for a
        // place without perspective, and is left out.
        const Matrix4 rows = glm::transpose(place);
        copies->places.push_back({rows[0], rows[1], rows[2]});
        for (int corner = 0; corner < 8; ++corner)
        {
            // The bits of the number pick the sides: 5 is 101 in binary, so +x, -y, +z. A turned
            // box can reach furthest with any of the eight.
            const Vector3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
            const Vector3 at(place * Vector4(one.center + one.extents * side, 1));
            low = glm::min(low, at);
            high = glm::max(high, at);
        }
    }
    copies->bounds = {(low + high) / 2.0f, (high - low) / 2.0f};
    TellChange();
}

Bounds MeshRenderer::WorldBounds() const
{
    if (copies) return copies->bounds;
    const ModelShape* shape = Shape();
    if (!shape) return {Owner().Position(), Vector3(0)};
    return Transformed(shape->bounds, Owner().WorldMatrix());
}

int MeshRenderer::MaterialCount() const
{
    const ModelShape* shape = Shape();
    return shape ? static_cast<int>(shape->sections.size()) : 0;
}

Material* MeshRenderer::SharedMaterial(int index) const
{
    if (index < 0) return nullptr;
    const std::vector<Ref<Material>>& set = materials;
    // An entry here wins, even at a position past the model's last section; an empty or absent one
    // falls back to the model's material for that section.
    if (index < std::ssize(set) && set[index]) return set[index];
    return index < MaterialCount() ? model->materials[Shape()->sections[index].material].Get() : nullptr;
}

Material& MeshRenderer::OwnMaterial(int index)
{
    index = std::max(index, 0);
    Material* shown = SharedMaterial(index);
    // A copy made earlier is handed out again. It is altered through the reference, which no told
    // field notices, so the change is told here.
    if (shown && std::ranges::find(own, shown, &Ref<Material>::Get) != own.end())
    {
        TellChange(); // the caller is about to
        return *shown;
    }
    std::erase_if(own, [](auto& material) { return !material; });
    own.push_back(shown ? shown->Copy() : Material().Copy());
    SetMaterial(index, own.back());
    return *own.back();
}

void MeshRenderer::SetMaterial(int index, Ref<Material> material)
{
    // The list is altered as a copy and assigned as a whole, so that the change passes through the
    // told field. The index must not be negative. Position 2 in an empty list gives three entries,
    // of which the first two stay empty and show the model's own materials.
    std::vector<Ref<Material>> set = materials;
    set.resize(std::max<size_t>(set.size(), index + 1));
    set[index] = std::move(material);
    materials = std::move(set);
}

}
