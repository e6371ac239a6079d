// Show one object while a condition is met and another while it is not.
//
//     class EnableIfNight : public EnableDisableGameObject
//     {
//         COMPONENT(EnableIfNight)
//         bool IsConditionMet() override { return IsNight(); }
//     };
#pragma once

#include "engine/core/object.h"
#include "framework/messaging/run_on_message.h"
#include "framework/utilities/run_on_state.h"

#include <string>

namespace framework
{

struct ConditionalObjects
{
    Ref<Object> ConditionMetGameObject, ConditionNotMetGameObject; // each may be none

    void Show(bool isMet) const
    {
        if (ConditionMetGameObject) ConditionMetGameObject->SetActive(isMet);
        if (ConditionNotMetGameObject) ConditionNotMetGameObject->SetActive(!isMet);
    }
};

// Looks at the condition when its Run says.
class EnableDisableGameObject : public RunOnState, public ConditionalObjects
{
    COMPONENT(EnableDisableGameObject)

protected:
    virtual bool IsConditionMet() = 0;
    void RunMethod() final { Show(IsConditionMet()); }
};

// Looks at the condition whenever a message comes, also while it is hidden itself. Derived classes list both
// objects among their own fields.
template <class M>
class EnableDisableGameObjectMessaging : public RunOnMessage<M>, public ConditionalObjects
{
protected:
    EnableDisableGameObjectMessaging() { this->SubscribeType = RunOnMessage<M>::SubscribeTypeOptions::StartDestroy; }
    virtual bool IsConditionMet(const M& message) = 0;
    bool RunMethod(const M& message) final
    {
        Show(IsConditionMet(message));
        return true;
    }
};

// Met while a flag is set; see PreferencesFactory.
class EnableBasedUponFlag : public EnableDisableGameObject
{
    COMPONENT(EnableBasedUponFlag)

public:
    std::string Key;
    void SetFlag();
    void ClearFlag();

private:
    bool IsConditionMet() override;
};

}
