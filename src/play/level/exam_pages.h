// What the examiner looks at: before a driving test, a page for each situation that lies on its way. Other levels do without.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "rules/instructor/tutorials.h"

class ExamPages : public Component
{
    COMPONENT(ExamPages)

public:
    Ref<Tutorials> pages;
    Ref<Object> page; // is copied for each of them, with these two:
    Ref<Image> sign;
    Ref<Text> sentence;

private:
    void OnCreate() override;
};
