// A drop-down list: a choice that opens at a tap and closes at the next one, wherever it falls.
#pragma once

#include "engine/core/event.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

#include <string>
#include <vector>

namespace engine
{

class DropDown : public Control
{
    COMPONENT(DropDown)

public:
    std::vector<std::string> options;
    int value = 0;    // as it begins; from then on SetValue
    Ref<Text> label;  // shows the choice
    Ref<Object> list; // hidden, below the control; the Toggle in it is copied for each option, its Text shows
                      // the option
    Event<int> changed;

    int Value() const { return value; }
    void SetValue(int index);
    void SetSilently(int index);
    void SetOptions(std::vector<std::string> texts);
    void ClearOptions() { SetOptions({}); }
    void Open();
    void Close();
    bool IsOpen() const { return opened != nullptr; }

private:
    void OnEnable() override { SetSilently(value); }
    void OnDisable() override;
    void FillList(Object& shown);
    void OnPointerClick(const Pointer&) override;
    void Show();

    Ref<Object> opened; // the list with what catches taps beside it
};

}
