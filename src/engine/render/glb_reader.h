// Reads binary glTF files. What the game has no use for (animations, skins, cameras) is passed over.
#pragma once

#include "engine/render/model.h"

#include <cstdint>
#include <nlohmann/json.hpp>
#include <set>
#include <string_view>
#include <vector>

namespace engine
{

class GlbReader
{
public:
    // Throws with a clear text when the file is broken.
    GlbReader(std::string_view file, Model& model);

private:
    using Json = nlohmann::json;

    // One attribute of a mesh: a number of values with one to four components each.
    struct Values
    {
        const uint8_t* data = nullptr;
        size_t count = 0, stride = 0;
        int components = 0, kind = 0;
        bool normalized = false;

        float At(size_t index, int component) const;
        uint32_t Index(size_t index) const;
    };

    void Split(std::string_view file);
    void ReadImages();
    void ReadMaterials();
    void ReadNodes();
    void ReadNode(int node, int parent, int depth);
    Mesh ReadMesh(const Json& primitive);
    Values Read(const Json& accessor) const;
    std::string_view View(const Json& index) const;
    const Json& Get(const char* list, const Json& index) const;
    void CheckCorners(size_t more);

    Json json;
    std::string_view binary;
    Model& model;
    size_t corners = 0;  // of all parts so far
    std::set<int> nodes; // those that were read
    std::vector<Ref<Texture>> images;
};

}
