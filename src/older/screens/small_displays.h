// Small things that show, hide, turn and animate what scenes put them on.
#pragma once

#include "engine/animation/animator.h"
#include "engine/audio/audio.h"
#include "engine/input/pointer.h"
#include "engine/render/material.h"
#include "engine/render/particle_emitter.h"
#include "engine/ui/box.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"

class OnEnablePlayAudioClip : public Component
{
    COMPONENT(OnEnablePlayAudioClip)

public:
    bool playOnenable = true;
    Ref<AudioSource> audio;

    void PlayAudio();
    void StopAudio();

private:
    void OnEnable() override;
};

// For the last moment of an animation.
class DisableAnimator : public Component
{
    COMPONENT(DisableAnimator)

public:
    void DisableAnimatorComponant();
};

class DisableObject : public Component
{
    COMPONENT(DisableObject)

public:
    void DisableThisObject() { Owner().SetActive(false); }
};

// Wants both beside it: a model, and an effect that lies on the ground.
class MaterialHack : public Component
{
    COMPONENT(MaterialHack)

public:
    Ref<Material> m; // in place of those that they came with

private:
    void OnStart() override;
};

class IcloudText : public Component
{
    COMPONENT(IcloudText)

public:
    Ref<Text> text; // hidden: there is no such store here

private:
    void OnStart() override;
};

class SetRandomImages : public Component
{
    COMPONENT(SetRandomImages)

public:
    Ref<Image> _imageToChange;
    std::vector<Ref<Sprite>> _imageList;

private:
    void OnStart() override;
};

// Pulls the particles of others towards itself, and ends those that arrive.
class ParticleAttractor : public Component
{
    COMPONENT(ParticleAttractor)

public:
    std::vector<Ref<ParticleEmitter>> systems;
    float radius = 10, power = 1, maxPower = 100, speed = 5;

private:
    void OnFrame() override;
};

// Another effect in each run of the game.
class ParticleSpawner : public Component
{
    COMPONENT(ParticleSpawner)

public:
    std::vector<Ref<Object>> _particleSystems; // templates
    Ref<Object> spawnedParticle;

private:
    void OnStart() override;
};

class PlayStopStarAnim : public Component
{
    COMPONENT(PlayStopStarAnim)

public:
    Ref<Animator> StarAnim;

    void PlayAnim();
    void StopAnim();
};

// Plays the pictures of a sheet on the surface of its object: all of them once, then from `mLoopStartFrame` on.
class Tiled_Texture_Animation : public Component
{
    COMPONENT(Tiled_Texture_Animation)

public:
    int _uvTieX = 1, _uvTieY = 1; // columns and rows of the sheet
    float _fps = 10;
    float mWaitBeforeStart = 0; // seconds
    int mLoopStartFrame = 3;

private:
    void OnStart() override;
    void OnFrame() override;

    int mFrameCntr = 0, mLastCntr = -1;
};

// Moves a list on to the nearest of some places when the finger lets it go.
class Snap : public Component
{
    COMPONENT(Snap)

public:
    Ref<Box> scroller;             // the content
    std::vector<float> snapPoints; // its places
    float snapSpeed = 10;          // parts of the way in a second

    // Of the last finger that let go.
    std::vector<float> distances;                       // to each place
    float minValue = std::numeric_limits<float>::max(); // the least of all so far
    float toSnapPoint = 0;                              // where the list goes
    int index = -1;                                     // the place; none before the first finger
    int minIndex = -1;                                  // older scenes set it

private:
    void OnStart() override;
    void OnFrame() override;
};

// Picks a colour from a picture, where that isn't clear.
class ColorPicker : public Component
{
    COMPONENT(ColorPicker)

public:
    Ref<Object> picker, pickerObj; // the marker, by either name
    Ref<Texture> colorPallette;
    bool isDraggable = true; // off: fingers do nothing
    bool disableHorizontalMotion = false, disableVerticalMotion = false;
    int alphaTolerancy = 0; // how far from opaque a pixel may be: 0..255
    Color pickedColor{1, 1, 1, 1};
    Ref<Image> shown; // in that colour; may be missing
    Event<Color> onColorPicked;

    void SetPickerLocalPosition(Vector3 position) { picker->SetLocalPosition(position); }
    void OnEnter() { isDraggable = true; }
    void OnExit() { isDraggable = false; }

private:
    void OnStart() override; // begins with what lies below the marker
    void OnPointerDown(const Pointer& pointer) override { Pick(pointer.position); }
    void OnDrag(const Pointer& pointer) override { Pick(pointer.position); }
    void Pick(Vector2 pixel);
    bool TakeColor(const Rect& area, Vector3 place);
};

class PaletteMananger : public Newest<PaletteMananger>
{
    COMPONENT(PaletteMananger)

public:
    std::vector<Ref<Texture>> allPalettes;
};

class TitleBar : public Newest<TitleBar>
{
    COMPONENT(TitleBar)

public:
    Ref<Text> coinsText, reviveText;

    void RefreshTitleBar() {} // the texts of older scenes follow the purse themselves
};
