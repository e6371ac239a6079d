// What the result tells of how the rules were kept.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"
#include "framework/localisation/localisable.h"

// What the driver has done wrong: its sign, and what to do instead. Each row shows one mistake; without any, the object goes.
class Mistakes : public Component
{
    COMPONENT(Mistakes)

public:
    std::vector<Ref<Image>> signs; // one in each row, beside its advice
    std::vector<Ref<Text>> advice;
    std::vector<Ref<Text>> costs; // how many stars, or how much of a race's score; none in rows of a lost drive
    Color iconColor;              // of pictures that are no signs
    Ref<Object> insteadOfThem;    // shown where there are none

private:
    void OnCreate() override;
    void Write();
    Routine MatchSizes();
};

// The text of its object, once the car has been damaged on the way, or something else was not quite perfect; else it stays as it
// is.
class Dents : public Component
{
    COMPONENT(Dents)

public:
    std::vector<LocalisableText> texts; // for one, two and more of them
    LocalisableText repaired;           // where a video has let a wrecked car go on

private:
    void OnEnable() override;
};

// The text of its object: what the lesson was about, and what the instructor has praised last. Without any praise it stays as it is.
class Praises : public Component
{
    COMPONENT(Praises)

public:
    size_t most = 2;                 // lines
    std::vector<std::string> except; // the keys of what is praised in every lesson
    std::vector<std::string> common; // of what is praised so often that anything else is told in its place

private:
    void OnEnable() override;
};
