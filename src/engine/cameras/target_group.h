// Stands in the middle of several objects, for a camera to look at.
#pragma once

#include "engine/core/component.h"
#include "engine/core/field_types.h"

#include <vector>

namespace engine
{

class TargetGroup : public Component
{
    COMPONENT(TargetGroup)

public:
    struct Member
    {
        Ref<Object> object;
        float weight = 1; // how far it draws the middle towards itself
    };
    std::vector<Member> members;

    void Add(Object& object, float weight = 1) { members.push_back({object, weight}); }
    void Clear() { members.clear(); }

private:
    void OnLateFrame() override;
};

}
