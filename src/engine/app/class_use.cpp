#include "engine/app/class_use.h"

#include "engine/core/assets.h"
#include "engine/core/object.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <regex>

namespace engine
{

namespace
{

// Scenes called "…Gallery" show authors what there is; no player comes there.
struct MadeByData
{
    std::set<std::string> game;
    std::map<std::string, std::string> galleries; // class, scene
};
const MadeByData& Made()
{
    static const MadeByData made = [] {
        MadeByData all;
        static const std::regex type("\"type\": *\"([A-Za-z0-9_:]+)\"");
        for (auto& file : std::filesystem::recursive_directory_iterator(resources::AssetFolder()))
        {
            if (file.path().extension() != ".json") continue;
            const std::string scene = file.path().stem().stem();
            std::ifstream stream(file.path());
            const std::string text(std::istreambuf_iterator<char>(stream), {});
            for (std::sregex_iterator found(text.begin(), text.end(), type), end; found != end; ++found)
                scene.ends_with("Gallery") ? void(all.galleries[(*found)[1]] = scene)
                                           : void(all.game.insert((*found)[1]));
        }
        return all;
    }();
    return made;
}

const nlohmann::json& OlderClasses()
{
    static const auto list = [] {
        std::ifstream file(resources::AssetFolder() / "settings" / "older_classes.json");
        const auto read = nlohmann::json::parse(file, nullptr, false, true);
        return read.is_object() ? read : nlohmann::json::object();
    }();
    return list;
}

}

std::set<std::string> ClassesInUse()
{
    // Objects, and what stands in files of its own: models, pictures, a city's plan.
    std::set<std::string> files;
    for (const std::string& name : classes::Names())
        if (const FieldList* fields = classes::Find(name)->fields)
            for (const Field& field : *fields)
                if (field.type->files) files.insert(field.type->name());
    const auto isMadeOtherwise = [&files](const ClassInfo& info) {
        if (!info.create) return files.contains(info.name);
        const std::unique_ptr<Tracked> sample = info.create();
        return dynamic_cast<Object*>(sample.get()) ||
               (dynamic_cast<Asset*>(sample.get()) && !dynamic_cast<DataAsset*>(sample.get()));
    };
    std::set<std::string> used;
    for (const std::string& name : classes::Names())
        if (const ClassInfo* info = classes::Find(name);
            info->isAddedByCode || Made().game.contains(name) || isMadeOtherwise(*info))
            for (; info; info = info->Base()) used.insert(info->name);
    std::erase_if(used,
                  [](const std::string& name) { return OlderClasses().contains(name); }); // only templates have it
    return used;
}

std::string WhyUnused(const ClassInfo& info)
{
    if (OlderClasses().contains(info.name)) return "for older scenes: " + OlderClasses()[info.name].get<std::string>();
    if (const auto shown = Made().galleries.find(info.name); shown != Made().galleries.end())
        return "for authors: ./play --scene " + shown->second + " shows it";
    const std::string_view type = info.type->name(); // begins with its namespace
    if (type.starts_with("N6engine") || type.starts_with("N9framework"))
        return "for authors: no scene of this game needs one";
    return "forgotten: no scene has one, and no class makes one";
}

}
