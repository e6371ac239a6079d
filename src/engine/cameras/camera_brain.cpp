#include "engine/cameras/camera_brain.h"

#include "engine/core/runtime.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"
#include "engine/render/running.h"

namespace engine
{

SCENE_FIELDS(CameraBrain, blendTime, narrowest)

namespace
{

class CameraSystem final : public System
{
public:
    void OnFrameDone() override
    {
        const std::vector<CameraBrain*>& brains = Running<CameraBrain>::All();
        if (brains.empty()) return;
        for (VirtualCamera* camera : Running<VirtualCamera>::All()) camera->Follow(time::Delta());
        for (CameraBrain* brain : brains) brain->Update();
    }
};
// Before the interface, whose elements in the world turn to the camera.
ENGINE_SYSTEM(CameraSystem, -60)

// So that one still sees what comes from the sides.
float FieldIn(float aspect, float narrowest, float fieldOfView)
{
    if (aspect >= narrowest) return fieldOfView;
    return glm::degrees(2 * std::atan(std::tan(glm::radians(fieldOfView) / 2) * narrowest / aspect));
}

}

void CameraBrain::OnEnable() { Running<CameraBrain>::Add(*this); }

void CameraBrain::OnDisable()
{
    Running<CameraBrain>::Remove(*this);
    shots.clear();
}

VirtualCamera* CameraBrain::Foremost()
{
    VirtualCamera* best = nullptr;
    for (VirtualCamera* camera : Running<VirtualCamera>::All())
        if (!best || camera->priority >= best->priority) best = camera;
    return best;
}

VirtualCamera* CameraBrain::Shown() const { return shots.empty() ? nullptr : shots.back().camera.Get(); }

bool CameraBrain::IsLive(const VirtualCamera& camera) const
{
    return std::ranges::any_of(shots, [&](const Shot& shot) { return shot.camera.Get() == &camera; });
}

void CameraBrain::Update()
{
    VirtualCamera* next = Foremost();
    if (next && next != Shown())
    {
        const VirtualCamera* shown = Shown();
        const bool jumps = shots.empty() || next->isMounted || (shown && shown->isMounted);
        shots.push_back({next, jumps ? 0 : next->blendTime.value_or(blendTime)});
    }
    if (shots.empty()) return;

    CameraPose view;
    size_t finished = 0; // what lies before it is covered
    for (size_t i = 0; i < shots.size(); ++i)
    {
        Shot& shot = shots[i];
        if (shot.camera)
        {
            if (!shot.camera->IsRunning()) shot.camera->Follow(time::Delta()); // switched off, and still in the picture
            shot.last = shot.camera->View();
        }
        const float share = shot.duration > 0 ? Clamp01(shot.elapsed / shot.duration) : 1;
        view = share < 1 ? CameraPose::Between(view, shot.last, share * share * (3 - 2 * share)) : shot.last;
        if (share >= 1) finished = i;
        shot.elapsed += time::RealDelta();
    }
    shots.erase(shots.begin(), shots.begin() + static_cast<std::ptrdiff_t>(finished));

    Owner().SetPlace(view.position, view.rotation);
    Camera* camera = Get<Camera>();
    if (!camera) return;
    camera->fieldOfView = FieldIn(camera->Aspect(), narrowest, view.fieldOfView);
    camera->nearDistance = view.nearDistance;
    camera->farDistance = view.farDistance;
}

}
