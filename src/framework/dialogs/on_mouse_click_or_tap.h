// Base of components that act when the player taps anywhere, as long as no dialog is open.
#pragma once

#include "engine/core/component.h"
#include "engine/core/object.h"

#include <vector>

namespace framework
{

class OnMouseClickOrTap : public Component
{
    COMPONENT(OnMouseClickOrTap)

public:
    std::vector<Ref<Object>> BlockingGameObjects; // interface elements on which a tap does not count

protected:
    virtual void RunMethod() = 0;
    virtual bool IsListening() const; // while no dialog is open; for those that act on a dialog, something else

private:
    void OnFrame() override;
    bool IsBlocked(Vector2 pixel) const;
};

}
