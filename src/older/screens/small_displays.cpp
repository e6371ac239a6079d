#include "older/screens/small_displays.h"

#include "core/state/game_constants.h"
#include "engine/core/field_types.h"
#include "engine/core/log.h"
#include "engine/core/random.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh_renderer.h"
#include "engine/storage/stored.h"

SCENE_FIELDS(OnEnablePlayAudioClip, playOnenable, audio)
SCENE_OPERATIONS(OnEnablePlayAudioClip, PlayAudio, StopAudio)
SCENE_FIELDS(DisableAnimator)
SCENE_OPERATIONS(DisableAnimator, DisableAnimatorComponant)
SCENE_FIELDS(DisableObject)
SCENE_OPERATIONS(DisableObject, DisableThisObject)
SCENE_FIELDS(MaterialHack, m)
SCENE_FIELDS(IcloudText, text)
SCENE_FIELDS(SetRandomImages, _imageToChange, _imageList)
SCENE_FIELDS(ParticleAttractor, systems, radius, power, maxPower, speed)
SCENE_FIELDS(ParticleSpawner, _particleSystems, spawnedParticle)
SCENE_FIELDS(PlayStopStarAnim, StarAnim)
SCENE_NEEDS(PlayStopStarAnim, StarAnim)
SCENE_OPERATIONS(PlayStopStarAnim, PlayAnim, StopAnim)
SCENE_FIELDS(Tiled_Texture_Animation, _uvTieX, _uvTieY, _fps, mWaitBeforeStart, mLoopStartFrame)
SCENE_FIELDS(Snap, scroller, snapPoints, distances, toSnapPoint, minValue, minIndex, index, snapSpeed)
SCENE_NEEDS(Snap, scroller)
SCENE_FIELDS(ColorPicker, picker, pickerObj, isDraggable, colorPallette, disableHorizontalMotion, disableVerticalMotion,
             alphaTolerancy, pickedColor, shown, onColorPicked)
SCENE_NEEDS(ColorPicker, colorPallette)
SCENE_OPERATIONS(ColorPicker, OnEnter, OnExit)
SCENE_FIELDS(PaletteMananger, allPalettes)
SCENE_FIELDS(TitleBar, coinsText, reviveText)
SCENE_OPERATIONS(TitleBar, RefreshTitleBar)

// ---- Sound and animation

void OnEnablePlayAudioClip::OnEnable()
{
    if (!audio) audio = Get<AudioSource>();
    if (playOnenable) PlayAudio();
}

void OnEnablePlayAudioClip::PlayAudio()
{
    if (audio && audio->clip) audio->Play();
}

void OnEnablePlayAudioClip::StopAudio()
{
    if (audio && audio->clip) audio->Stop();
}

void DisableAnimator::DisableAnimatorComponant()
{
    if (auto* animator = Get<Animator>()) animator->SetEnabled(false);
}

void PlayStopStarAnim::PlayAnim()
{
    StarAnim->SetEnabled(true);
    StarAnim->speed = 1;
    StarAnim->Play("Progress_Bar_Star_01");
}

void PlayStopStarAnim::StopAnim() { StarAnim->speed = 0; }

// ---- Pictures and surfaces

void MaterialHack::OnStart()
{
    auto* thrown = Get<Effect>();
    auto* shown = Get<MeshRenderer>();
    if (thrown && m)
    {
        thrown->texture = m->texture;
        thrown->color = m->color;
    }
    if (shown) shown->materials = {m};
    if (!thrown) log::Warning("No projector found. Error: {} has none", Owner().Path());
    if (!shown) log::Warning("No mesh renderer found. Error: {} has none", Owner().Path());
}

void IcloudText::OnStart()
{
    if (!text) text = Get<Text>();
    if (text) text->Owner().SetActive(false);
}

void SetRandomImages::OnStart()
{
    if (_imageToChange && !_imageList.empty()) _imageToChange->SetSprite(random::Pick(_imageList));
}

void Tiled_Texture_Animation::OnStart()
{
    auto* shown = Get<MeshRenderer>();
    _uvTieX = std::max(_uvTieX, 1);
    _uvTieY = std::max(_uvTieY, 1);
    if (!shown || shown->MaterialCount() == 0) return SetEnabled(false);
    Material& sheet = shown->OwnMaterial();
    sheet.textureScale = {1.0f / _uvTieX, 1.0f / _uvTieY};
    sheet.textureOffset = {0, 1 - sheet.textureScale.y};
    if (mLoopStartFrame < _uvTieX * _uvTieY) return;
    log::Info("mLoopStartFrame error!!");
    mLoopStartFrame = 0;
}

void Tiled_Texture_Animation::OnFrame()
{
    if (mWaitBeforeStart > 0)
    {
        mWaitBeforeStart -= time::Delta();
        if (mWaitBeforeStart > 0) return;
    }
    const int count = _uvTieX * _uvTieY, tick = static_cast<int>(time::SinceSceneLoad() * _fps) % count;
    if (tick == std::exchange(mLastCntr, tick)) return;
    Material& sheet = Get<MeshRenderer>()->OwnMaterial();
    const int column = mFrameCntr % _uvTieX, row = (mFrameCntr / _uvTieX + 1) % _uvTieY;
    sheet.textureOffset = {sheet.textureScale.x * column, 1 - sheet.textureScale.y * row};
    if (++mFrameCntr == count) mFrameCntr = mLoopStartFrame;
}

// ---- Particles

void ParticleAttractor::OnFrame()
{
    constexpr float Arrives = 20; // metres
    for (const auto& system : systems)
        for (Particle& particle : system->Particles())
        {
            const Vector3 way = Owner().Position() - particle.position;
            const float distance = glm::length(way);
            if (distance < Arrives) particle.life = particle.age;
            if (distance == 0) continue;
            const float pull = power * (1 - distance / radius) / maxPower * time::Delta();
            particle.velocity = Lerp(particle.velocity, way / distance * speed, Clamp01(pull));
        }
}

void ParticleSpawner::OnStart()
{
    static Stored<int> turn{"pindex", 0};
    const int count = static_cast<int>(_particleSystems.size());
    if (count == 0) return;
    const int now = std::clamp<int>(turn, 0, count - 1); // there may have been more of them
    spawnedParticle = Instantiate(*_particleSystems[now], &Owner());
    turn = (now + 1) % count;
}

// ---- Fingers

void Snap::OnStart()
{
    distances.resize(snapPoints.size());
    log::Info("{} {}", GameConstants::fromScreen, GameConstants::themeNumber);
}

void Snap::OnFrame()
{
    const auto& touches = input::Touches();
    float& x = scroller->position.x;
    if (!touches.empty() && touches.front().phase == input::Phase::Ended && !distances.empty())
    {
        std::ranges::transform(snapPoints, distances.begin(), [&](float point) { return std::abs(x - point); });
        const auto nearest = std::ranges::min_element(distances);
        index = static_cast<int>(nearest - distances.begin());
        minValue = std::min(minValue, *nearest);
        toSnapPoint = snapPoints[index];
    }
    else if (index >= 0 && touches.empty())
        x = Lerp(x, toSnapPoint, std::min(snapSpeed * time::Delta(), 1.0f));
}

void ColorPicker::OnStart()
{
    if (!picker) picker = pickerObj;
    if (const auto* box = Get<Box>(); box && !colorPallette->pixels.empty())
        TakeColor(box->Area(), picker->LocalPosition());
}

void ColorPicker::Pick(Vector2 pixel)
{
    const auto* box = Get<Box>();
    if (!box || !isDraggable || colorPallette->pixels.empty()) return;
    const Rect area = box->Area();
    Vector3 place = picker->LocalPosition();
    const Vector2 finger = box->FromScreen(pixel);
    if (!disableHorizontalMotion) place.x = Clamp(finger.x, area.x, area.x + area.width);
    if (!disableVerticalMotion) place.y = Clamp(finger.y, area.y, area.y + area.height);
    if (TakeColor(area, place)) SetPickerLocalPosition(place);
}

// False for a pixel that is too clear: all stays as it was.
bool ColorPicker::TakeColor(const Rect& area, Vector3 place)
{
    const auto at = [](float share, int size) { return std::clamp(static_cast<int>(share * size), 0, size - 1); };
    const int column = at((place.x - area.x) / area.width, colorPallette->width);
    const int row = at(1 - (place.y - area.y) / area.height, colorPallette->height);
    const uint8_t* color = &colorPallette->pixels[(row * colorPallette->width + column) * 4];
    if (color[3] + alphaTolerancy < 255) return false;
    pickedColor = {color[0] / 255.0f, color[1] / 255.0f, color[2] / 255.0f, color[3] / 255.0f};
    if (shown) shown->color = pickedColor;
    onColorPicked(pickedColor);
    return true;
}
