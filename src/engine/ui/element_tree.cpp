/*
 * Gather walks the active objects depth first and writes one Element for each, handing down area,
 * direction and the sums of the groups. LayOut then goes over that flat list once per axis. Both
 * depend on parents standing before their children, since a child reads its parent's finished
 * entry by index.
 */
#include "engine/ui/element_tree.h"

namespace engine
{

namespace
{
template <class T>
bool Take(Component* component, T*& into)
{
    T* found = CastTo<T>(component);
    if (found) into = found;
    return found;
}

template <class T>
bool Take(Component* component, std::vector<T*>& into)
{
    T* found = CastTo<T>(component);
    if (found) into.push_back(found);
    return found;
}

void Gather(Object& object, int parent, std::vector<Element>& elements)
{
    const auto index = static_cast<int>(elements.size());
    Element& element = elements.emplace_back(Element{&object, parent});
    if (parent >= 0)
    {
        // Looked up only after emplace_back, which may move the whole list.
        const Element& above = elements[parent];
        element.opacity = above.opacity;
        element.interactable = above.interactable;
        element.blocksPointer = above.blocksPointer;
        element.area = above.area;
        element.isTurned = above.isTurned;
    }
    else if (const Box* canvas = object.Get<Canvas>())
        element.isTurned = canvas->StartsTurned();
    for (const auto& component : object.Components())
    {
        Component* part = component.get();
        // A box counts even when it is not running, as it still gives the place; other parts must
        // run. Of several parts of one kind the last wins, while graphics and effects are
        // collected.
        if (Take(part, element.box) || !part->IsRunning()) continue;
        Take(part, element.graphics) || Take(part, element.control) || Take(part, element.group) ||
            Take(part, element.mask) || Take(part, element.layout) || Take(part, element.fit) ||
            Take(part, element.effects);
    }
    if (element.box)
    {
        element.box->SetTurned(element.isTurned);
        element.area = element.box->PlaceIn(element.area);
        element.isTurned = element.box->TurnsContent();
    }
    if (const Group* group = element.group)
    {
        const bool alone = group->ignoresParents;
        // A group of 0.8 below a total of 0.5 gives 0.4, or 0.8 if it ignores its parents.
        element.opacity = (alone ? 1 : element.opacity) * group->opacity;
        element.interactable = (alone || element.interactable) && group->interactable;
        element.blocksPointer = (alone || element.blocksPointer) && group->blocksPointer;
    }
    // The recursion can move the list, so element must not be used from here on.
    for (Object* child : object.Children())
        if (child->IsActive()) Gather(*child, index, elements);
}
}

std::vector<Element> GatherElements(Canvas& canvas)
{
    static size_t most = 0; // large screens would spend half of their time on letting the list grow
    std::vector<Element> elements;
    elements.reserve(most);
    Gather(canvas.Owner(), -1, elements);
    most = std::max(most, elements.size());
    return elements;
}

// Widths first: how high a text is depends on how wide it may be.
void LayOut(std::vector<Element>& elements)
{
    for (int axis : {0, 1})
        for (Element& element : elements)
        {
            const Rect above = element.parent < 0 ? Rect() : elements[element.parent].area;
            element.area = above;
            if (!element.box) continue;
            // Fitting changes the size that PlaceIn reads, so it comes first. The layout needs the
            // finished area and arranges the children before the loop reaches them.
            if (element.fit) element.fit->Apply(axis);
            element.area = element.box->PlaceIn(above);
            if (element.layout) element.layout->Arrange(axis);
        }
}

}
