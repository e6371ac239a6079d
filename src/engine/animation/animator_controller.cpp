#include "engine/animation/animator_controller.h"

#include "engine/core/log.h"

#include <nlohmann/json.hpp>
#include <regex>

namespace engine
{

SCENE_FIELDS(AnimationNotice, at, target, call, with)
SCENE_FIELDS(AnimatorTransition, to, when, after, blend)
SCENE_FIELDS(AnimatorState, name, tracks, length, loop, speed, speedParameter, notices, behaviours, next)
SCENE_FIELDS(AnimatorController, states, always, parameters)

int AnimatorController::Find(std::string_view state) const
{
    auto found = std::ranges::find(states, state, &AnimatorState::name);
    return found == states.end() ? -1 : static_cast<int>(found - states.begin());
}

void AnimatorController::OnLoaded()
{
    auto check = [&](const std::vector<AnimatorTransition>& transitions) {
        for (const AnimatorTransition& transition : transitions)
            if (Find(transition.to) < 0) log::Error("{}: there is no state \"{}\"", path, transition.to);
    };
    check(always);
    for (AnimatorState& state : states)
    {
        check(state.next);
        for (const AnimationNotice& notice : state.notices)
            if (!classes::HasOperation(notice.call)) log::Error("{}: there is no operation \"{}\"", path, notice.call);
        if (state.length > 0) continue;
        for (auto& [field, keys] : state.tracks)
            for (const AnimationKey& key : keys) state.length = std::max(state.length, key.time);
        for (const AnimationNotice& notice : state.notices) state.length = std::max(state.length, notice.at);
    }
}

void FieldTraits<AnimationKey>::Read(FieldReader& reader, AnimationKey& key)
{
    const Json& json = reader.Value();
    const bool isKey = json.is_array() && (json.size() == 2 || json.size() == 3);
    key.value = std::make_shared<Json>(isKey ? json[1] : Json());
    if (!isKey) return reader.Problem("expected [seconds, value, \"Ease\"]");
    reader.Read(json[0], key.time);
    if (json.size() == 3) reader.Read(json[2], key.ease);
}

void FieldTraits<AnimationCondition>::Read(FieldReader& reader, AnimationCondition& condition)
{
    condition.tests.clear();
    std::string text;
    reader.Read(reader.Value(), text);
    static const std::regex one(R"(\s*(!?)(\w+)(?:\s*([<>=!])=?\s*(-?\d*\.?\d+))?\s*(?:and\b|$))");
    std::smatch found;
    for (; std::regex_search(text, found, one, std::regex_constants::match_continuous); text = found.suffix())
    {
        const bool compares = found[3].matched;
        condition.tests.push_back({found[2],
                                   compares          ? found[3].str()[0]
                                   : found.length(1) ? '='
                                                     : '!',
                                   compares ? std::stof(found[4]) : 0});
    }
    if (!text.empty()) reader.Problem("expected something like \"Enter and Speed > 0.1 and !Out\"");
}

}
