// A form for the player's opinion of the game, with age and gender for those who like to tell.
#pragma once

#include "engine/ui/button.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "framework/game/newest.h"

class FeedbackScript_TMP : public Newest<FeedbackScript_TMP>
{
    COMPONENT(FeedbackScript_TMP)

public:
    Ref<InputField> feedbackText;
    Ref<Button> submitButton;
    Ref<DropDown> age, gender;

    static bool IsOffered(); // the studio reads it

    void feedback(); // sends it. It stays written until it has arrived
    void HideFeedBackPanel();

protected:
    virtual void Hide(); // without having sent it
    virtual void Count(const char* button) const;

private:
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

    void AllowSending(const std::string& text);
    Routine Send();
    std::vector<std::pair<std::string, std::string>> Form() const;
    void Clear();
};

// What leads to the form is hidden where it would not be read.
class FeedbackLink : public Component
{
    COMPONENT(FeedbackLink)

private:
    void OnStart() override;
};
