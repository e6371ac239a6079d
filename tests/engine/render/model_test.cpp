#include "engine/render/mesh_renderer.h"
#include "engine/render/model_shape.h"
#include "engine/storage/files.h"
#include "support/engine_test.h"
#include "support/glb.h"

using namespace engine;

namespace
{
constexpr int Float = 5126, Short = 5123, Byte = 5121;

// One triangle in the plane z = 0 that faces +z, on a part that stands 2 to the file's left of its parent.
GlbWriter TriangleFile()
{
    GlbWriter file;
    const int positions = file.Add<float>({0, 0, 0, 1, 0, 0, 0, 1, 0}, Float, "VEC3", 3);
    const int colors = file.Add<uint8_t>({255, 0, 0, 255, 255, 0, 0, 255, 255, 0, 0, 255}, Byte, "VEC4", 4, true);
    const int indices = file.Add<uint16_t>({0, 1, 2}, Short, "SCALAR", 1);
    file.json["materials"] = {{{"name", "Body"}, {"pbrMetallicRoughness", {{"baseColorFactor", {0.2140411, 1, 1, 1}}}}},
                              {{"name", "Night windows"}, {"emissiveFactor", {1, 1, 0}}, {"alphaMode", "BLEND"}}};
    file.json["meshes"] = {
        {{"primitives",
          {{{"attributes", {{"POSITION", positions}, {"COLOR_0", colors}}}, {"indices", indices}, {"material", 1}}}}}};
    file.json["nodes"] = {{{"name", "Car"}, {"translation", {0, 0, 5}}, {"children", {1}}},
                          {{"name", "Wheel"}, {"translation", {2, 0, 0}}, {"mesh", 0}}};
    file.json["scenes"] = {{{"nodes", {0}}}};
    return file;
}
}

using ModelTest = AssetTest;

TEST_F(ModelTest, AModelIsTurnedIntoTheGamesAxes)
{
    Write("resources/Models/Car.glb", TriangleFile().Bytes());
    Model* model = resources::Load<Model>("Models/Car");
    ASSERT_TRUE(model);
    ASSERT_EQ(model->parts.size(), 2u);
    EXPECT_EQ(model->parts[1].name, "Wheel");
    EXPECT_EQ(model->parts[1].parent, 0);
    EXPECT_EQ(model->parts[1].position, Vector3(-2, 0, 0));
    EXPECT_EQ(model->bounds.Min(), Vector3(-3, 0, 5));
    EXPECT_EQ(model->bounds.Max(), Vector3(-2, 1, 5));

    const Mesh& mesh = model->parts[1].meshes.at(0);
    EXPECT_NEAR(mesh.vertices[0].color.r, 1, 0.001f);
    EXPECT_NEAR(mesh.vertices[0].color.g, 0, 0.001f);
    EXPECT_EQ(mesh.vertices[0].normal, Vector3(0, 0, 1)); // the front still looks along +z
    const Vector3 a = mesh.vertices[mesh.indices[0]].position, b = mesh.vertices[mesh.indices[1]].position,
                  c = mesh.vertices[mesh.indices[2]].position;
    EXPECT_EQ(glm::cross(b - a, c - a), Vector3(0, 0, 1));

    EXPECT_NEAR(model->materials[0]->color.r, 0.5f,
                0.001f); // the file counts light, the game what a screen shows
    EXPECT_FALSE(model->materials[0]->glowsAtNightOnly);
    EXPECT_TRUE(model->materials[1]->glowsAtNightOnly);
    EXPECT_NEAR(model->materials[1]->glow.g, 1, 0.001f);
    EXPECT_EQ(model->materials[1]->blend, Material::Blend::Transparent);
}

TEST_F(ModelTest, APartStandsAtItsRenderersObject)
{
    Write("resources/Car.glb", TriangleFile().Bytes());
    auto& renderer = CreateObject("Wheel").Add<MeshRenderer>();
    renderer.model = resources::Load<Model>("Car");
    renderer.part = "Wheel";
    renderer.Owner().SetPlace({10, 0, 0}, AngleAxis(90, Up));
    const Bounds bounds = renderer.WorldBounds();
    EXPECT_NEAR(bounds.Min().x, 10, 0.001f);
    EXPECT_NEAR(bounds.Max().z, 1, 0.001f);

    log::Capture lines;
    renderer.part = "Spoiler";
    EXPECT_EQ(renderer.MaterialCount(), 0);
    EXPECT_TRUE(lines.Contains("Spoiler"));
}

TEST_F(ModelTest, BrokenFilesAreNamedAndReplaced)
{
    const std::string good = TriangleFile().Bytes();
    GlbWriter outside = TriangleFile(), noMaterial = TriangleFile(), circle = TriangleFile(), crowd;
    outside.json["accessors"][0]["count"] = 400;
    noMaterial.json["meshes"][0]["primitives"][0]["material"] = 7;
    circle.json["nodes"][1]["children"] = {0};
    // A thousand parts share their corners: little to read, but much to keep.
    const int many = crowd.Add<float>(std::vector<float>(3000), Float, "VEC3", 3);
    crowd.json["meshes"] = {{{"primitives", {{{"attributes", {{"POSITION", many}}}}}}}};
    for (int i = 0; i < 1000; ++i)
    {
        crowd.json["nodes"].push_back({{"mesh", 0}});
        crowd.json["scenes"][0]["nodes"].push_back(i);
    }
    const std::string files[] = {
        "",           "glTF", good.substr(0, good.size() - 30), outside.Bytes(), noMaterial.Bytes(), circle.Bytes(),
        crowd.Bytes()};
    for (const std::string& bytes : files)
    {
        Write("resources/Broken.glb", bytes);
        resources::UnloadAll();
        log::Capture lines;
        Model* model = resources::Load<Model>("Broken");
        EXPECT_EQ(resources::Load<Model>("Broken"), model);
        ASSERT_TRUE(model);
        EXPECT_GT(model->bounds.extents.x, 0);
        EXPECT_EQ(lines.Count(log::Level::Error), 1);
        EXPECT_TRUE(lines.Contains("Broken.glb"));
    }
}

TEST_F(EngineTest, OwnMaterialsLeaveTheSharedOnesAlone)
{
    auto model = Model::Box(Vector3(1), {1, 0, 0});
    auto& first = CreateObject("First").Add<MeshRenderer>();
    auto& second = CreateObject("Second").Add<MeshRenderer>();
    first.model = second.model = model.get();

    Ref<Material> own = first.OwnMaterial();
    own->color = {0, 0, 1};
    EXPECT_EQ(&first.OwnMaterial(), own.Get());
    EXPECT_EQ(second.SharedMaterial()->color, (Color{1, 0, 0}));

    // A copy of the object looks the same until it gets a paint of its own.
    auto& copy = *Instantiate(first.Owner()).Get<MeshRenderer>();
    EXPECT_EQ(copy.SharedMaterial(), own.Get());
    copy.OwnMaterial().color = {0, 1, 0};
    EXPECT_EQ(first.SharedMaterial()->color, (Color{0, 0, 1}));
}

TEST_F(EngineTest, ForDistancesAModelLosesItsSmallForms)
{
    // A large box with a small knob, joined into one model.
    auto model = Model::Box(Vector3(2), {1, 0, 0}), knob = Model::Box(Vector3(0.04f), {0, 0, 1});
    for (Vertex& vertex : knob->parts[0].meshes[0].vertices) vertex.position.y += 1.02f;
    model->parts[0].meshes.push_back(knob->parts[0].meshes[0]);
    model->Changed();
    const ModelShape& shape = model->ShapeOf("");
    ASSERT_EQ(shape.indices.size(), 72u);
    EXPECT_EQ(&shape.LevelOfDetail(0.01f), &shape);
    const ModelShape& plain = shape.LevelOfDetail(0.1f);
    EXPECT_EQ(plain.indices.size(), 36u);
    EXPECT_EQ(plain.sections.size(), shape.sections.size());
    for (uint32_t index : plain.indices) EXPECT_EQ(glm::abs(plain.vertices[index].position), Vector3(1));
}

TEST_F(EngineTest, AModelsOwnFarVersionStandsForItsFirstPart)
{
    auto model = Model::Box(Vector3(2), {1, 0, 0}), plain = Model::Box(Vector3(1), {0, 0, 1});
    model->parts[0].name = "Car";
    model->materials.push_back(model->materials[0]);
    model->parts[0].meshes.push_back(model->parts[0].meshes[0]);
    model->parts[0].meshes[1].material = 1;
    model->parts.push_back(plain->parts[0]);
    model->parts[1].name = "Far";
    model->parts[1].meshes[0].material = 1;
    model->Changed();

    const ModelShape &car = model->ShapeOf("Car"), &far = car.LevelOfDetail(0.2f);
    EXPECT_EQ(car.LevelOfDetail(0.01f).indices.size(), 72u);
    EXPECT_EQ(far.bounds.extents, Vector3(0.5f));
    ASSERT_EQ(far.sections.size(), 2u); // so that a car's own paint finds its place
    EXPECT_EQ(far.sections[0].indexCount, 0u);
    EXPECT_EQ(far.sections[1].indexCount, 36u);
}

TEST_F(EngineTest, AFlatWallFarAwayTakesFewTriangles)
{
    // Eight by eight fields of a metre; the left half is red, the right half blue.
    Mesh wall;
    for (int field = 0; field < 64; ++field)
    {
        const auto first = static_cast<uint32_t>(wall.vertices.size());
        const Vector3 corner(field % 8, field / 8, 0);
        const Color color = field % 8 < 4 ? Color{1, 0, 0} : Color{0, 0, 1};
        for (const Vector3& way : {Vector3(0), Right, Right + Up, Up})
            wall.vertices.push_back({corner + way, -Forward, {}, color});
        for (uint32_t i : {0, 2, 1, 0, 3, 2}) wall.indices.push_back(first + i);
    }
    auto model = Model::Box(Vector3(1), {});
    model->parts[0].meshes = {wall};
    model->Changed();
    const ModelShape& far = model->ShapeOf("").LevelOfDetail(0.1f);
    EXPECT_LE(far.indices.size(), 8 * 3u);
    float red = 0, blue = 0; // square metres
    for (size_t i = 0; i < far.indices.size(); i += 3)
    {
        const Vertex &a = far.vertices[far.indices[i]], &b = far.vertices[far.indices[i + 1]],
                     &c = far.vertices[far.indices[i + 2]];
        (a.color.r > 0.5f ? red : blue) +=
            glm::length(glm::cross(b.position - a.position, c.position - a.position)) / 2;
    }
    EXPECT_NEAR(red, 32, 0.01f);
    EXPECT_NEAR(blue, 32, 0.01f);
}

TEST_F(ModelTest, WhatIsMissingIsNamedAndSeen)
{
    WriteScene("Yard", R"({"name": "Shed", "components": [{"type": "MeshRenderer", "model": "Models/Shed"}]},
        {"name": "Gate", "components": [{"type": "MeshRenderer", "castsShadow": false}]})");
    log::Capture lines;
    LoadScene("Yard");
    EXPECT_TRUE(lines.Contains("/Shed"));
    EXPECT_TRUE(lines.Contains("Models/Shed"));
    auto& shed = *FindObject("Shed")->Get<MeshRenderer>();
    EXPECT_GT(shed.WorldBounds().extents.x, 0);
    EXPECT_TRUE(shed.SharedMaterial()->texture);
    EXPECT_FALSE(FindObject("Gate")->Get<MeshRenderer>()->castsShadow);
}

TEST_F(ModelTest, ScenesPaintARenderersOwnMaterials)
{
    Write("resources/Car.glb", TriangleFile().Bytes());
    WriteScene("Yard", R"({"name": "Mine", "components": [{"type": "MeshRenderer", "model": "Car",
            "colors": {"Night windows": "#00ff00"}}]},
        {"name": "Other", "components": [{"type": "MeshRenderer", "model": "Car"}]})");
    LoadScene("Yard");
    auto& mine = *FindObject("Mine")->Get<MeshRenderer>();
    auto& other = *FindObject("Other")->Get<MeshRenderer>();
    EXPECT_EQ(mine.SharedMaterial()->color, (Color{0, 1, 0}));
    EXPECT_GT(other.SharedMaterial()->color.r, 0.9f);
    other.SetGlow("#0000ff");
    EXPECT_EQ(other.SharedMaterial()->glow, (Color{0, 0, 1}));
    EXPECT_EQ(resources::Load<Model>("Car")->materials[1]->glow.b, 0);
}

TEST_F(ModelTest, SimplerFormsAreKeptForTheNextRun)
{
    const std::filesystem::path file = own / "resources/Models/Props/Tram.glb";
    auto read = [&] {
        Model::areDrawn = true;
        const auto model = Model::Read(file);
        Model::areDrawn = false;
        const ModelShape &whole = model->ShapeOf(""), &form = whole.LevelOfDetail(0.3f);
        EXPECT_LT(form.indices.size(), whole.indices.size());
        std::vector<Vector3> corners;
        for (const uint32_t i : form.indices) corners.push_back(form.vertices[i].position);
        return corners;
    };
    const std::vector<Vector3> made = read();
    const auto kept = std::filesystem::directory_iterator(files::DataFolder() / "model_forms")->path();
    const std::string whole = *files::Read(kept);
    EXPECT_EQ(read(), made);

    std::filesystem::create_directory(kept.parent_path() / "stray");
    std::string changed = whole;
    changed[whole.size() / 2] ^= 1;
    for (const std::string& damaged : {changed, whole.substr(0, whole.size() / 2), std::string()})
    {
        files::Write(kept, damaged);
        EXPECT_EQ(read(), made);
        EXPECT_EQ(files::Read(kept), whole) << "made again";
    }

    // Where they are whole, they are not made again.
    const auto written = std::filesystem::last_write_time(kept);
    read();
    EXPECT_EQ(std::filesystem::last_write_time(kept), written);
}
