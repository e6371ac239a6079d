// The page of the settings that is about the player: the name, and the stars collected so far.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/input_field.h"

class SetPlayername : public Component
{
    COMPONENT(SetPlayername)

public:
    Ref<InputField> playerName;
    Ref<Text> DisplayName, starsCount;
    Ref<Button> SaveButton; // each of these three may be missing

    void PlayernameChanged(const std::string& name);
    void Save();                                // what stands in the field
    void CheckifValid(const std::string& name); // whether it can be saved: something that begins with no blank

private:
    void OnEnable() override;
    void Show();
};
