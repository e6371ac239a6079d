/*
 * Finds out which mesh renderers the cameras see and tells the components of their objects when
 * that changes. Update first takes a view of each running camera, then compares and stores the
 * visibility of the renderers beside components with a visibility hook, and calls the hooks last.
 * The views stay until the next Update, so IsInView answers from them in between.
 */
#include "engine/render/visibility.h"

#include "engine/core/runtime.h"
#include "engine/render/culling_list.h"
#include "engine/render/running.h"

namespace engine
{

// The frustum is computed from the members view and projection, so both must stay declared before
// it.
CameraView::CameraView(const Camera& camera)
    : position(camera.Owner().Position()),
      forward(camera.Owner().Forward()),
      view(camera.ViewMatrix()),
      projection(camera.ProjectionMatrix()),
      frustum(projection * view),
      mask(camera.layers)
{
    // Layers without a distance above 0 keep no limit; 300 metres at a scale of 0.5 become 150.
    limits.fill(Unlimited);
    for (auto& [name, distance] : camera.layerDistances)
        if (int layer = layers::Index(name); layer >= 0 && distance > 0)
            limits[layer] = distance * camera.layerDistanceScale;
}

namespace
{
std::vector<CameraView> views;
std::vector<Ref<MeshRenderer>> switchedOff; // while they were visible

// An object that was switched off is told that it is out of view.
void Raise(MeshRenderer& renderer, bool visible)
{
    Object& object = renderer.Owner();
    // Size and activity are asked anew each time, because a hook may add or remove components or
    // switch the object off.
    for (size_t i = 0; i < object.Components().size() && (object.IsActive() || !visible); ++i)
    {
        Component& component = *object.Components()[i];
        if (!component.IsCreated()) continue;
        // Caught for each component, so that one failing hook doesn't keep the others from being
        // told.
        try
        {
            visible ? component.OnVisible() : component.OnInvisible();
        }
        catch (const std::exception& error)
        {
            ReportException(&object, component.Class().name, error.what());
        }
    }
}
}

void Visibility::SwitchedOff(MeshRenderer& renderer)
{
    if (renderer.visible) switchedOff.push_back(renderer);
}

bool Visibility::IsInView(const MeshRenderer& renderer)
{
    const CullingBox& box = CullingList::BoxOf(renderer);
    return box.size > 0 &&
           std::ranges::any_of(views, [&](const CameraView& view) { return view.Sees(box.layer, box.bounds); });
}

void Visibility::Update()
{
    views.clear();
    for (const Camera* camera : Running<Camera>::All()) views.emplace_back(*camera);

    std::vector<Ref<MeshRenderer>> changed;
    for (const Ref<MeshRenderer>& renderer : std::exchange(switchedOff, {}))
        if (renderer && !renderer->IsRunning())
        {
            renderer->visible = false;
            changed.push_back(renderer);
        }
    CullingList::Update();
    for (const Hook hook : {Hook::OnVisible, Hook::OnInvisible}) // a city's things are many, and few want to know
        Runtime::Get().ForEach(hook, [&](Component& witness) {
            for (const auto& component : witness.Owner().Components())
                if (auto* renderer = CastTo<MeshRenderer>(component.get()); renderer && renderer->IsRunning())
                    if (const bool isSeen = IsInView(*renderer); std::exchange(renderer->visible, isSeen) != isSeen)
                        changed.push_back(*renderer);
        });
    for (const Ref<MeshRenderer>& renderer : changed) // hooks may switch, create and destroy
        if (renderer) Raise(*renderer, renderer->visible);
}

}
