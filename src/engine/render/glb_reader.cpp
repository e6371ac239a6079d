#include "engine/render/glb_reader.h"

#include "engine/render/color_space.h"

#include <cstring>
#include <nlohmann/json.hpp>
#include <numeric>
#include <stdexcept>

namespace engine
{

namespace
{
enum ComponentKind { Byte = 5120, UnsignedByte, Short, UnsignedShort, UnsignedInt = 5125, Float };

int SizeOf(int kind)
{
    switch (kind)
    {
    case Byte:
    case UnsignedByte: return 1;
    case Short:
    case UnsignedShort: return 2;
    case UnsignedInt:
    case Float: return 4;
    default: throw std::runtime_error(fmt::format("unknown kind of number {}", kind));
    }
}

int ComponentsOf(const std::string& type)
{
    if (type == "SCALAR") return 1;
    if (type.size() == 4 && type.starts_with("VEC") && type[3] >= '2' && type[3] <= '4') return type[3] - '0';
    throw std::runtime_error("no use for values of type " + type);
}

template <class T>
T Load(const uint8_t* from)
{
    T value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

template <class T>
float LoadNumber(const uint8_t* from, bool normalized)
{
    const auto value = static_cast<float>(Load<T>(from));
    return normalized ? std::max(value / static_cast<float>(std::numeric_limits<T>::max()), -1.0f) : value;
}

// The file's x axis points the other way.
Vector3 Turned(Vector3 v) { return {-v.x, v.y, v.z}; }

template <int N>
glm::vec<N, float> ReadVector(const nlohmann::json& owner, const char* name, glm::vec<N, float> fallback)
{
    auto found = owner.find(name);
    if (found == owner.end()) return fallback;
    for (int i = 0; i < N; ++i) fallback[i] = found->at(i).template get<float>();
    return fallback;
}

void AddFlatNormals(Mesh& mesh)
{
    // Corners can't be shared between faces that look different ways.
    std::vector<Vertex> corners;
    for (uint32_t index : mesh.indices) corners.push_back(mesh.vertices[index]);
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
    {
        const Vector3 a = corners[i].position, b = corners[i + 1].position, c = corners[i + 2].position;
        for (int k = 0; k < 3; ++k) corners[i + k].normal = Normalized(glm::cross(b - a, c - a));
    }
    mesh.vertices = std::move(corners);
    for (size_t i = 0; i < mesh.indices.size(); ++i) mesh.indices[i] = static_cast<uint32_t>(i);
}

// Panes have no picture: in its place they say, from 0 to 1, when the lights of their room go out. Those side by side have one room.
void NumberRooms(Mesh& mesh)
{
    constexpr float Frame = 0.3f, Golden = 0.618034f; // metres between two panes; spreads the numbers evenly
    std::vector<size_t> room(mesh.vertices.size());
    std::iota(room.begin(), room.end(), 0);
    const auto roomOf = [&](size_t corner) {
        while (room[corner] != corner) corner = room[corner] = room[room[corner]];
        return corner;
    };
    for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3)
        for (const size_t k : {i + 1, i + 2}) room[roomOf(mesh.indices[k])] = roomOf(mesh.indices[i]);
    for (size_t a = 0; a < room.size(); ++a)
        for (size_t b = 0; b < a; ++b)
            if (glm::distance(mesh.vertices[a].position, mesh.vertices[b].position) < Frame)
                room[roomOf(a)] = roomOf(b);
    for (size_t i = 0; i < room.size(); ++i)
        mesh.vertices[i].uv = {glm::fract(static_cast<float>(roomOf(i)) * Golden), 0};
}
}

float GlbReader::Values::At(size_t index, int component) const
{
    const uint8_t* from = data + index * stride + static_cast<size_t>(component) * SizeOf(kind);
    switch (kind)
    {
    case Byte: return LoadNumber<int8_t>(from, normalized);
    case UnsignedByte: return LoadNumber<uint8_t>(from, normalized);
    case Short: return LoadNumber<int16_t>(from, normalized);
    case UnsignedShort: return LoadNumber<uint16_t>(from, normalized);
    case UnsignedInt: return LoadNumber<uint32_t>(from, normalized);
    default: return Load<float>(from);
    }
}

uint32_t GlbReader::Values::Index(size_t index) const
{
    const uint8_t* from = data + index * stride;
    switch (kind)
    {
    case UnsignedByte: return *from;
    case UnsignedShort: return Load<uint16_t>(from);
    case UnsignedInt: return Load<uint32_t>(from);
    default: throw std::runtime_error("indices must be whole numbers");
    }
}

GlbReader::GlbReader(std::string_view file, Model& model) : model(model)
{
    Split(file);
    ReadImages();
    ReadMaterials();
    ReadNodes();
}

// A header of 12 bytes, then chunks: their length, their kind, their bytes.
void GlbReader::Split(std::string_view file)
{
    auto number = [&](size_t at) { return Load<uint32_t>(reinterpret_cast<const uint8_t*>(file.data()) + at); };
    if (file.size() < 20 || !file.starts_with("glTF")) throw std::runtime_error("this is no binary glTF file");
    if (number(4) != 2) throw std::runtime_error("only glTF 2 is understood");
    for (size_t at = 12; at + 8 <= file.size();)
    {
        const size_t length = number(at);
        if (length > file.size() - at - 8) throw std::runtime_error("the file is cut short");
        const std::string_view kind = file.substr(at + 4, 4), bytes = file.substr(at + 8, length);
        if (kind == "JSON") json = Json::parse(bytes);
        if (kind == std::string_view("BIN\0", 4)) binary = bytes;
        at += 8 + length;
    }
    if (!json.is_object()) throw std::runtime_error("the file has no description");
}

const GlbReader::Json& GlbReader::Get(const char* list, const Json& index) const
{
    return json.at(list).at(index.get<size_t>());
}

std::string_view GlbReader::View(const Json& index) const
{
    const Json& view = Get("bufferViews", index);
    const size_t offset = view.value("byteOffset", size_t(0)), length = view.at("byteLength");
    if (view.at("buffer") != 0 || offset > binary.size() || length > binary.size() - offset)
        throw std::runtime_error("data lies outside of the file");
    return binary.substr(offset, length);
}

GlbReader::Values GlbReader::Read(const Json& index) const
{
    const Json& accessor = Get("accessors", index);
    if (accessor.contains("sparse") || !accessor.contains("bufferView"))
        throw std::runtime_error("sparse data is not understood");
    Values values;
    values.count = accessor.at("count");
    values.kind = accessor.at("componentType");
    values.components = ComponentsOf(accessor.at("type"));
    values.normalized = accessor.value("normalized", false);
    const size_t size = static_cast<size_t>(SizeOf(values.kind)) * values.components;
    values.stride = Get("bufferViews", accessor["bufferView"]).value("byteStride", size);
    const std::string_view view = View(accessor["bufferView"]);
    const size_t offset = accessor.value("byteOffset", size_t(0));
    if (values.count > 0 &&
        (offset > view.size() || values.stride < size || (view.size() - offset) / values.stride + 1 < values.count ||
         offset + (values.count - 1) * values.stride + size > view.size()))
        throw std::runtime_error("data lies outside of the file");
    values.data = reinterpret_cast<const uint8_t*>(view.data()) + offset;
    return values;
}

// Parts may share their data, so that a small file could ask for any amount of memory.
void GlbReader::CheckCorners(size_t more)
{
    constexpr size_t AlwaysFine = 200'000;
    if ((corners += more) > AlwaysFine + binary.size() / 2)
        throw std::runtime_error(fmt::format("{} corners are far too many for a file of this size", corners));
}

void GlbReader::ReadImages()
{
    size_t pixels = 0;
    for (const Json& image : json.value("images", Json::array()))
    {
        if (!image.contains("bufferView")) throw std::runtime_error("a picture is not embedded");
        const std::string_view bytes = View(image["bufferView"]);
        images.push_back(model.Keep(Texture::Decode(bytes.data(), bytes.size())));
        pixels += static_cast<size_t>(images.back()->width) * images.back()->height;
        Texture::CheckPixels(pixels, binary.size());
    }
}

void GlbReader::ReadMaterials()
{
    for (const Json& from : json.value("materials", Json::array()))
    {
        auto material = std::make_unique<Material>();
        material->name = from.value("name", "");
        material->glowsAtNightOnly = material->name.starts_with("Night");
        material->isOfHouse = material->name == "NightWindow";
        material->glowsThrough = material->isOfHouse || material->name == "NightCabin";
        material->doubleSided = from.value("doubleSided", false);
        const std::string blend = from.value("alphaMode", "OPAQUE");
        material->blend = blend == "BLEND"  ? Material::Blend::Transparent
                          : blend == "MASK" ? Material::Blend::Cutout
                                            : Material::Blend::Opaque;

        const Json surface = from.value("pbrMetallicRoughness", Json::object());
        material->color = ToScreen(ReadVector(surface, "baseColorFactor", Vector4(1)));
        material->roughness = surface.value("roughnessFactor", 1.0f);
        material->metal = surface.value("metallicFactor", 1.0f);
        if (auto found = surface.find("baseColorTexture"); found != surface.end())
            material->texture = images.at(Get("textures", found->at("index")).at("source").get<size_t>());

        const Json extensions = from.value("extensions", Json::object());
        const float strength =
            extensions.value("KHR_materials_emissive_strength", Json::object()).value("emissiveStrength", 1.0f);
        material->glow = ToScreen(Vector4(ReadVector(from, "emissiveFactor", Vector3(0)) * strength, 1));
        model.materials.push_back(model.Keep(std::move(material)));
    }
    if (model.materials.empty()) model.materials.push_back(model.Keep(std::make_unique<Material>()));
}

void GlbReader::ReadNodes()
{
    const Json scene = json.contains("scenes") ? Get("scenes", json.value("scene", Json(0))) : Json::object();
    for (const Json& node : scene.value("nodes", Json::array())) ReadNode(node, -1, 0);
}

void GlbReader::ReadNode(int index, int parent, int depth)
{
    if (!nodes.insert(index).second) throw std::runtime_error("a part of the model stands in two places");
    if (depth > 100) throw std::runtime_error("the parts of the model are nested too deeply");
    const Json& node = Get("nodes", index);
    ModelPart part;
    part.name = node.value("name", "");
    part.parent = parent;
    if (node.contains("matrix")) throw std::runtime_error("part \"" + part.name + "\" is placed by a matrix");
    part.position = Turned(ReadVector(node, "translation", Vector3(0)));
    part.scale = ReadVector(node, "scale", Vector3(1));
    const Vector4 turn = ReadVector(node, "rotation", Vector4(0, 0, 0, 1));
    part.rotation = glm::normalize(Quaternion(turn.w, turn.x, -turn.y, -turn.z));
    if (node.contains("mesh"))
        for (const Json& primitive : Get("meshes", node["mesh"]).at("primitives"))
            if (primitive.value("mode", 4) == 4) part.meshes.push_back(ReadMesh(primitive)); // triangles

    const int place = static_cast<int>(model.parts.size());
    model.parts.push_back(std::move(part));
    for (const Json& child : node.value("children", Json::array())) ReadNode(child, place, depth + 1);
}

Mesh GlbReader::ReadMesh(const Json& primitive)
{
    const Json& attributes = primitive.at("attributes");
    Mesh mesh;
    mesh.material = primitive.value("material", 0);
    if (mesh.material < 0 || mesh.material >= static_cast<int>(model.materials.size()))
        throw std::runtime_error("a mesh has a material that is not there");

    const Values positions = Read(attributes.at("POSITION"));
    const Values indices =
        primitive.contains("indices") ? Read(primitive["indices"]) : Values{.count = positions.count};
    CheckCorners(positions.count + indices.count);
    mesh.vertices.resize(positions.count);
    // Calls f with every vertex and a way to its value, for an attribute that is there.
    auto each = [&](const char* name, int components, auto&& f) {
        if (!attributes.contains(name)) return false;
        const Values values = Read(attributes[name]);
        if (values.count != positions.count || values.components < components)
            throw std::runtime_error(fmt::format("{} does not fit its mesh", name));
        for (size_t i = 0; i < values.count; ++i)
            f(mesh.vertices[i], [&](int c) { return c < values.components ? values.At(i, c) : 1.0f; });
        return true;
    };
    each("POSITION", 3, [](Vertex& v, auto at) { v.position = Turned({at(0), at(1), at(2)}); });
    const bool hasNormals = each("NORMAL", 3, [](Vertex& v, auto at) { v.normal = Turned({at(0), at(1), at(2)}); });
    each("TEXCOORD_0", 2, [](Vertex& v, auto at) { v.uv = {at(0), at(1)}; });
    each("COLOR_0", 3, [](Vertex& v, auto at) { v.color = ToScreen({at(0), at(1), at(2), at(3)}); });

    for (size_t i = 0; i < indices.count / 3 * 3; ++i)
        mesh.indices.push_back(indices.data ? indices.Index(i) : static_cast<uint32_t>(i));
    for (uint32_t index : mesh.indices)
        if (index >= mesh.vertices.size()) throw std::runtime_error("a mesh lacks some of its corners");
    // The turned axis turned the faces inside out.
    for (size_t i = 0; i < mesh.indices.size(); i += 3) std::swap(mesh.indices[i + 1], mesh.indices[i + 2]);
    if (!hasNormals) AddFlatNormals(mesh);
    if (model.materials[mesh.material]->isOfHouse) NumberRooms(mesh);
    return mesh;
}

}
