// Lists that glide to one of their elements. Both stand on a ScrollView.
#pragma once

#include "engine/ui/scroll_view.h"

class ScrollRectSnapElement : public Component
{
    COMPONENT(ScrollRectSnapElement)

public:
    std::vector<Ref<Box>> _arrayOfElements; // empty: all of the content
    bool isHorizontal = true;
    float scrollSpeed = 10;  // older scenes set it
    float snapFactor = 1.5f; // how many elements the chosen one stands from the beginning of the window

    bool CanMove = false; // it glides, until it is there or a finger takes the list
    int currentIndex = 0;
    bool selected = false; // for others

    void GetElements();
    void ScrollToElementByIndex(int index);

protected:
    void OnCreate() override { GetElements(); }
    void OnFrame() override;
};

// To the career's difficulty in play.
class ScrollRectEnsureVisible : public ScrollRectSnapElement
{
    COMPONENT(ScrollRectEnsureVisible)
    void OnStart() override;
};
