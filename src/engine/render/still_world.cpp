/*
 * Decides whether the last picture of the world can be shown again, by comparing a fingerprint of
 * what the cameras see with that of the frame before. Show has to come first in a frame, and Keep
 * follows if the world was drawn.
 */
#include "engine/render/still_world.h"

#include "engine/core/fingerprint.h"
#include "engine/core/time.h"
#include "engine/render/culling_list.h"
#include "engine/render/effect.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/running.h"

namespace engine
{

namespace
{

// All that can change while time stands still: the player turns a car, paints it, chooses another language or quality.
uint64_t LooksOfTheWorld(const std::vector<WorldList>& lists)
{
    // A change that isn't added here goes unnoticed during a pause, and the old picture stays.
    // Addresses are added as well, so that another object with equal values counts as a change.
    Fingerprint looks;
    looks.Add(render::Quality(), CullingList::Changes(), WetGround::Current(), SnowCover::IsThere());
    for (const Camera* camera : Running<Camera>::All())
    {
        looks.Add(camera, camera->ViewMatrix(), camera->ProjectionMatrix(), camera->clear, camera->background);
        looks.Add(camera->depth, camera->view, camera->layers.bits, camera->target.Get(), camera->mirrored,
                  camera->quality);
    }
    for (const Light* light : Running<Light>::All())
        looks.Add(light, light->Owner().WorldMatrix(), light->color, light->intensity, light->range, light->angle);
    if (const Daylight* day = Daylight::Current())
        looks.Add(day->hour, day->direction, day->cloudiness, day->fog, day->fogColor, day->fogDistance);
    for (const Effect* effect : Running<Effect>::All())
        if (const std::optional<Bounds> extent = effect->Extent())
            looks.Add(effect, extent->center, extent->extents, effect->texture.Get(), effect->color);
    for (const WorldList& each : lists)
    {
        looks.Add(each.place);
        for (const DrawVertex& vertex : each.list.vertices) looks.Add(vertex);
    }
    return looks.Value();
}

}

bool StillWorld::Show(const gl::Target& picture, float sharpness, const std::vector<WorldList>& lists)
{
    const std::optional<uint64_t> before = looks;
    // While time passes there is no fingerprint, so Keep copies nothing. The first frame of a
    // pause differs from that and is drawn and kept; the second can reuse it.
    looks.reset();
    if (time::Scale() > 0) return false;
    Fingerprint now;
    now.Add(LooksOfTheWorld(lists), picture.Width(), picture.Height(), sharpness);
    looks = now.Value();
    if (looks != before) return false;
    kept.CopyTo(picture);
    return true;
}

void StillWorld::Keep(const gl::Target& picture)
{
    if (!looks) return;
    kept.Resize(picture.Width(), picture.Height(), {.color = GL_RGBA8});
    picture.CopyTo(kept);
}

}
