// The three stars that whoever drives a lesson can still bring home.
#pragma once

#include "engine/core/component.h"

class LessonStars : public Component
{
    COMPONENT(LessonStars)

public:
    std::vector<Ref<Object>> stars; // one for each, dark once it is lost

private:
    void OnStart() override;
    void Show() const;
};
