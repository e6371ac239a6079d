/*
 * Flattens a part of a model, with what hangs below it, into one list of vertices and one of
 * indices. Collect finds where each mesh stands, the constructor joins them material by material
 * into sections, and the bounds and the foot are taken from the finished vertices. FarVersion
 * builds the part "Far" through the same constructor and lines its sections up with those of this
 * shape. An unknown part name leaves the shape empty.
 */
#include "engine/render/model_shape.h"

namespace engine
{

namespace
{
struct Placed
{
    const Mesh* mesh;
    Matrix4 place;
};

// The meshes of the part and of what stands below it; parents come first.
std::vector<Placed> Collect(const Model& model, int top)
{
    std::vector<Placed> found;
    std::vector<std::optional<Matrix4>> places(model.parts.size());
    for (size_t i = 0; i < model.parts.size(); ++i)
    {
        const ModelPart& part = model.parts[i];
        // The part's own placement is left out, so that the shape lies around its origin. With top
        // 1, part 0 gets no place, part 1 the identity, and a child of part 1 its own Place(). One
        // pass is enough, as parents come first.
        if (static_cast<int>(i) == top)
            places[i] = Matrix4(1);
        else if (part.parent >= 0 && places[part.parent])
            places[i] = *places[part.parent] * part.Place();
        else if (part.parent < 0 && top < 0)
            places[i] = part.Place();
        if (!places[i]) continue;
        for (const Mesh& mesh : part.meshes) found.push_back({&mesh, *places[i]});
    }
    return found;
}
}

ModelShape::ModelShape(const Model& model, const std::string& part)
{
    const int top = part.empty() ? -1 : model.Find(part);
    if (!part.empty() && top < 0) return;

    const std::vector<Placed> placed = Collect(model, top);
    // One pass for each material puts its indices in a row, so that a single range covers them. A
    // mesh whose material is not in the list is left out.
    for (int material = 0; material < static_cast<int>(model.materials.size()); ++material)
    {
        const auto firstIndex = static_cast<uint32_t>(indices.size());
        for (const auto& [mesh, place] : placed)
        {
            if (mesh->material != material) continue;
            const auto first = static_cast<uint32_t>(vertices.size());
            // The inverse transpose keeps normals square to their surface where the scale is
            // uneven.
            const glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(place)));
            for (Vertex vertex : mesh->vertices)
            {
                vertex.position = Vector3(place * Vector4(vertex.position, 1));
                vertex.normal = Normalized(turn * vertex.normal);
                vertices.push_back(vertex);
            }
            // A mirrored part would show its inside.
            const bool mirrored = glm::determinant(glm::mat3(place)) < 0;
            // Where mirrored, corners 0 1 2 go in as 0 2 1. One or two indices left over at the
            // end make no triangle and are dropped.
            for (size_t i = 0; i + 2 < mesh->indices.size(); i += 3)
                for (int corner : {0, mirrored ? 2 : 1, mirrored ? 1 : 2})
                    indices.push_back(first + mesh->indices[i + corner]);
        }
        if (indices.size() > firstIndex)
            sections.push_back({material, firstIndex, static_cast<uint32_t>(indices.size()) - firstIndex});
    }
    if (vertices.empty()) return;

    Vector3 low = vertices[0].position, high = low;
    for (const Vertex& vertex : vertices)
    {
        low = glm::min(low, vertex.position);
        high = glm::max(high, vertex.position);
    }
    bounds = {(low + high) / 2.0f, (high - low) / 2.0f};
    foot = FindFoot();
    // "Far" lies behind part 0, so building its shape does not come back here.
    if (top == 0 && model.Find("Far") > 0) far = FarVersion(model);
}

std::unique_ptr<ModelShape> ModelShape::FarVersion(const Model& model) const
{
    auto plain = std::make_unique<ModelShape>(model, "Far");
    // Takes over this shape's sections, then puts in its own range for each. With sections for
    // materials 0 and 2 here and only 2 there, the first becomes an empty range. A material that
    // only "Far" uses gets no section.
    const std::vector<Section> own = std::exchange(plain->sections, sections);
    for (Section& section : plain->sections)
    {
        const auto found = std::ranges::find(own, section.material, &Section::material);
        section = found == own.end() ? Section{section.material, 0, 0} : *found;
    }
    return plain;
}

std::optional<Bounds> ModelShape::FindFoot() const
{
    constexpr float Flat = 0.3f, Touching = 0.12f; // metres
    // It stands on the ground if its lowest point is within 5 cm of height 0 and its top reaches
    // 30 cm. The lowest vertex is then below Touching, so the loop finds at least one.
    if (std::abs(bounds.Min().y) > 0.05f || bounds.Max().y < Flat) return {};
    Vector3 low(std::numeric_limits<float>::max()), high = -low;
    for (const Vertex& vertex : vertices)
        if (vertex.position.y < Touching)
        {
            low = glm::min(low, vertex.position);
            high = glm::max(high, vertex.position);
        }
    return Bounds{(low + high) / 2.0f, (high - low) / 2.0f};
}

}
