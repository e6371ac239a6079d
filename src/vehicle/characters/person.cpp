#include "vehicle/characters/person.h"

#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/line_renderer.h"

SCENE_FIELDS(Person, model, farFigure, detail)
SCENE_NEEDS(Person, model)
SCENE_FIELDS(Striding, speed)

void Person::OnCreate()
{
    for (auto* part : Owner().GetAllInChildren<MeshRenderer>(true))
    {
        if (!part->model) part->model = model;
        if (part == farFigure) continue;
        nearParts.emplace_back(part);
        part->detail = detail;
        if (!middle) middle = part;
    }
    for (auto* shadow : Owner().GetAllInChildren<LineRenderer>(true)) nearParts.emplace_back(shadow);
    if (farFigure) farFigure->SetEnabled(false);
}

// Coats are worn in the snow, which by now is there.
void Person::OnStart()
{
    const bool isDressed = !model || model->path.ends_with("InSnow");
    const Ref<Model> inCoat =
        !isDressed && SnowCover::IsThere() ? resources::Load<Model>(model->path + "InSnow") : nullptr;
    if (inCoat) LookLike(inCoat);
}

void Person::LookLike(const Ref<Model>& other)
{
    for (auto* part : Owner().GetAllInChildren<MeshRenderer>(true))
        if (const Ref<Model>& shown = part->model; shown == model) part->model = other;
    model = other;
}

void Person::OnFrame()
{
    constexpr float Far = 40, Margin = 2; // metres; within the margin a person stays as it is
    const auto* camera = Camera::Main();
    if (!farFigure || !camera) return;
    const float distance = glm::distance(camera->Owner().Position(), Owner().Position());
    const bool shallBeNear = distance < (isNear ? Far + Margin : Far);
    if (shallBeNear != isNear) ShowNear(shallBeNear);
    if (!isNear) return StepFar();
    if (auto* animator = Get<Animator>()) animator->moves = middle && middle->IsVisible();
}

void Person::ShowNear(bool on)
{
    isNear = on;
    for (const auto& part : nearParts)
        if (part) part->SetEnabled(on);
    farFigure->SetEnabled(!on);
    if (auto* animator = Get<Animator>()) animator->moves = on;
    last = Owner().Position();
}

// One of the figures of a step, by the way that was walked.
void Person::StepFar()
{
    constexpr int Figures = 6;
    constexpr float TwoSteps = 1.352f, Standing = 0.001f; // metres; the second one in a frame
    const Vector3 now = Owner().Position();
    const float way = glm::distance(now, std::exchange(last, now));
    const auto* animator = Get<Animator>();
    const std::string_view state = animator ? animator->State() : "";
    walked = std::fmod(walked + way / Owner().Scale().y, TwoSteps);
    farFigure->part = state == "Sit"   ? "FarSit"
                      : way < Standing ? "FarStand"
                                       : fmt::format("FarWalk{}", static_cast<int>(walked / TwoSteps * Figures));
}

float StrideOf(const Animator& person, float speed)
{
    return speed * person.speed * person.Owner().Scale().y * time::Delta();
}

void Striding::OnUpdate(Animator& person)
{
    Object& walker = person.Owner();
    if (const auto* looks = walker.Get<Person>(); looks && looks->isLed) return;
    walker.SetPosition(walker.Position() + walker.Forward() * StrideOf(person, speed));
}
