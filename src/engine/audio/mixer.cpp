#include "engine/audio/audio_system.h"
#include "engine/core/log.h"

#include <fstream>
#include <nlohmann/json.hpp>

namespace engine
{

SCENE_FIELDS(MixerGroup, name, below, parameter, level)

namespace
{
constexpr float Silence = -80; // decibels
}

std::vector<MixerGroup>& AudioSystem::Groups()
{
    if (std::exchange(areGroupsLoaded, true)) return groups;
    std::ifstream file(resources::AssetFolder() / "settings" / "mixer.json");
    if (!file) return groups;
    try
    {
        FieldReader("mixer.json").Read(Json::parse(file, nullptr, true, true), groups);
    }
    catch (const Json::exception& error)
    {
        log::Error("mixer.json is broken: {}", error.what());
    }
    return groups;
}

// From the last group to the first: what one lies below stands before it.
float AudioSystem::GroupGain(std::string_view name)
{
    float level = 0;
    for (auto group = Groups().rbegin(); group != groups.rend(); ++group)
        if (group->name == name)
        {
            if (group->level <= Silence) return 0;
            level += group->level;
            name = group->below;
        }
    return std::pow(10.0f, level / 20);
}

namespace
{
MixerGroup* FindParameter(std::string_view parameter)
{
    auto& groups = Runtime::Get().GetSystem<AudioSystem>().Groups();
    auto found = std::ranges::find(groups, parameter, &MixerGroup::parameter);
    return parameter.empty() || found == groups.end() ? nullptr : &*found;
}
}

bool mixer::SetLevel(std::string_view parameter, float decibels)
{
    MixerGroup* group = FindParameter(parameter);
    if (group) group->level = decibels;
    return group != nullptr;
}

float mixer::Level(std::string_view parameter)
{
    const MixerGroup* group = FindParameter(parameter);
    return group ? group->level : 0;
}

}
