// What the driver has done wrong: its sign, and what to do instead. Each row shows one mistake; without any, the object goes.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/localisation/global_localisation.h"

class Mistakes : public Component
{
    COMPONENT(Mistakes)

public:
    std::vector<Ref<Image>> signs; // one in each row, beside its advice
    std::vector<Ref<Text>> advice;
    std::vector<Ref<Text>> costs; // how many stars; none in rows of a lost drive
    Color iconColor;              // of pictures that are no signs
    Ref<Object> insteadOfThem;    // shown where there are none

private:
    void OnCreate() override;
    void Write();
};
