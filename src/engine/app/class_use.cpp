#include "engine/app/class_use.h"

#include "engine/core/assets.h"
#include "engine/core/object.h"

#include <fstream>
#include <regex>

namespace engine
{

std::set<std::string> ClassesInUse()
{
    std::set<std::string> made;
    static const std::regex type("\"type\": *\"([A-Za-z0-9_]+)\"");
    for (auto& file : std::filesystem::recursive_directory_iterator(resources::AssetFolder()))
    {
        if (file.path().extension() != ".json") continue;
        std::ifstream stream(file.path());
        const std::string text(std::istreambuf_iterator<char>(stream), {});
        for (std::sregex_iterator found(text.begin(), text.end(), type), end; found != end; ++found)
            made.insert((*found)[1]);
    }
    // Objects, and what stands in files of its own: models, pictures.
    const auto isMadeOtherwise = [](const ClassInfo& info) {
        const std::unique_ptr<Tracked> sample = info.create ? info.create() : nullptr;
        return dynamic_cast<Object*>(sample.get()) ||
               (dynamic_cast<Asset*>(sample.get()) && !dynamic_cast<DataAsset*>(sample.get()));
    };
    std::set<std::string> used;
    for (const std::string& name : classes::Names())
        if (const ClassInfo* info = classes::Find(name);
            info->isAddedByCode || made.contains(name) || isMadeOtherwise(*info))
            for (; info; info = info->Base()) used.insert(info->name);
    return used;
}

}
