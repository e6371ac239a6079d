#include "engine/animation/animator.h"

#include "engine/animation/animated_field.h"
#include "engine/core/log.h"
#include "engine/core/time.h"

namespace engine
{

SCENE_FIELDS(Animator, controller, speed, realTime, entered, left)
SCENE_OPERATIONS(Animator, SetTrigger, Play, Rewind)

Animator::Animator() = default;
Animator::~Animator() = default;

void Animator::SetFloat(std::string_view name, float value) { parameters[std::string(name)] = value; }

void Animator::SetTrigger(std::string_view name)
{
    SetFloat(name, 1);
    triggers.emplace(name);
}

float Animator::GetFloat(std::string_view name) const
{
    if (auto set = parameters.find(name); set != parameters.end()) return set->second;
    if (!controller) return 0;
    auto begins = controller->parameters.find(std::string(name));
    return begins == controller->parameters.end() ? 0 : begins->second;
}

void Animator::OnDisable()
{
    state = nullptr; // without a word: it has not come to its end
    ++entries;
}

void Animator::Rewind()
{
    state = nullptr;
    Bind();
    if (bound && !bound->states.empty()) Enter(bound->states.front(), 0);
}

void Animator::Play(std::string_view name)
{
    if (!IsRunning()) return;
    Bind();
    const int index = bound ? bound->Find(name) : -1;
    if (index >= 0)
        Enter(bound->states[index], 0);
    else
        log::Warning("{}: its animator has no state \"{}\"", Owner().Path(), name);
}

// Finds what the tracks of the controller change.
void Animator::Bind()
{
    if (bound.Get() == controller.Get()) return;
    for (size_t i = 0; i < fields.size(); ++i) fields[i].Set(rest[i]);
    bound = controller;
    state = nullptr;
    ++entries;
    fields.clear();
    rest.clear();
    tracks.clear();
    if (!bound) return;
    FieldReader reader(bound->path);
    reader.object = &Owner();
    std::map<std::string, size_t> known;
    for (const AnimatorState& each : bound->states)
    {
        std::vector<Track>& own = tracks.emplace_back();
        for (const auto& [path, keys] : each.tracks)
        {
            FieldReader::Inside inside(reader, std::string_view(path));
            try
            {
                auto [found, isNewField] = known.try_emplace(path, fields.size());
                if (isNewField)
                {
                    fields.emplace_back(Owner(), path);
                    rest.push_back(fields.back().Get());
                }
                Track& track = own.emplace_back(Track{found->second, {}});
                for (const AnimationKey& key : keys)
                    track.keys.push_back({key.time, fields[track.field].Parse(reader, *key.value), key.ease});
            }
            catch (const std::invalid_argument& error)
            {
                known.erase(path);
                reader.Problem(error.what());
            }
        }
    }
}

void Animator::Enter(const AnimatorState& next, float blendTime)
{
    const int entry = ++entries;
    if (const AnimatorState* last = std::exchange(state, nullptr); last && !isNew)
    {
        for (const auto& behaviour : last->behaviours) behaviour->OnExit(*this);
        left(last->name);
        if (entries != entry) return;
    }
    state = &next;
    isNew = true;
    ended = false;
    elapsed = time = blended = 0;
    blend = blendTime;
    from.clear();
    for (const AnimatedField& field : fields) from.push_back(field.Get());
    Pose();
}

void Animator::OnFrame()
{
    if (bound.Get() != controller.Get()) Rewind();
    if (!state) return;
    const int entry = entries;
    if (std::exchange(isNew, false))
    {
        for (const auto& behaviour : state->behaviours) behaviour->OnEnter(*this);
        if (entries == entry) entered(state->name);
        if (entries != entry) return;
    }
    const bool wasStill = ended && blended >= blend;
    const float delta = (realTime ? time::RealDelta() : time::Delta()) * speed;
    blended += delta;
    Advance(delta * state->speed * (state->speedParameter.empty() ? 1 : GetFloat(state->speedParameter)));
    if (entries != entry) return;
    for (const auto& behaviour : state->behaviours) behaviour->OnUpdate(*this);
    if (entries != entry) return;
    if (!wasStill || !posed) Pose();
    if (entries == entry) TakeWay(); // an animation may switch off its own object
}

void Animator::Advance(float delta)
{
    const int entry = entries;
    elapsed += delta;
    if (ended) return;
    float before = std::exchange(time, time + delta);
    while (time >= state->length && !ended)
    {
        Notify(before, state->length, true);
        if (entries != entry) return;
        before = 0;
        if (state->loop && state->length > 0)
            time -= state->length;
        else
        {
            time = state->length;
            ended = true;
        }
    }
    if (!ended) Notify(before, time, false);
}

void Animator::Notify(float begin, float end, bool toEnd)
{
    const int entry = entries;
    for (const AnimationNotice& notice : state->notices)
    {
        if (notice.at < begin || notice.at > end || (notice.at == end && !toEnd)) continue;
        Object* target = notice.target.empty() ? &Owner() : Owner().Find(notice.target);
        Event<> call;
        call.wires.push_back({target, "", notice.call, notice.with, true});
        if (target)
            call();
        else
            log::Error("{}: its animation calls {} of \"{}\", which is not there", Owner().Path(), notice.call,
                       notice.target);
        if (entries != entry) return;
    }
}

void Animator::TakeWay()
{
    auto holds = [&](const AnimationCondition::Test& test) {
        const float value = GetFloat(test.parameter);
        return test.relation == '>'   ? value > test.number
               : test.relation == '<' ? value < test.number
                                      : (value == test.number) == (test.relation == '=');
    };
    for (const auto* ways : {&std::as_const(bound->always), &state->next})
        for (const AnimatorTransition& way : *ways)
        {
            const int next = bound->Find(way.to);
            if (next < 0 || (ways == &bound->always && &bound->states[next] == state)) continue;
            if (elapsed < way.after.value_or(way.when.tests.empty() ? state->length : 0)) continue;
            if (!std::ranges::all_of(way.when.tests, holds)) continue;
            for (const AnimationCondition::Test& test : way.when.tests)
                if (triggers.erase(test.parameter)) parameters[test.parameter] = 0;
            return Enter(bound->states[next], way.blend);
        }
}

void Animator::Pose()
{
    posed = moves;
    if (!moves) return;
    std::vector<Vector4> values = rest;
    for (const Track& track : tracks[state - bound->states.data()])
    {
        const auto next = std::ranges::upper_bound(track.keys, time, {}, &Key::time);
        Vector4& value = values[track.field];
        if (next == track.keys.begin())
            value = next == track.keys.end() ? value : next->value;
        else if (next == track.keys.end())
            value = track.keys.back().value;
        else
        {
            const Key& last = *std::prev(next);
            const float share = Eased(next->ease, (time - last.time) / (next->time - last.time));
            value = fields[track.field].IsSwitch() ? last.value : last.value + (next->value - last.value) * share;
        }
    }
    const float share = blended < blend ? blended / blend : 1;
    for (size_t i = 0; i < fields.size(); ++i)
        fields[i].Set(share < 1 ? fields[i].Between(from[i], values[i], share) : values[i]);
}

}
