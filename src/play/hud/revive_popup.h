// A lost drive may go on: for a video the car is as good as new. It lies over the road while the car comes to rest. With
// a passenger there is another one with words of its own, from which the player may also drive on alone.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/dialogs/dialog_instance.h"
#include "framework/game/newest.h"

class ShowRevivePopup : public Newest<ShowRevivePopup>
{
    COMPONENT(ShowRevivePopup)

public:
    Ref<Text> reviveTitle, reviveMessage, reviveNowButtonText;
    Ref<Text> cost; // what a passenger pays, if it goes on
    // What they say after a crash, and after a person was hit.
    LocalisableText genericReviveTitle, pedestrianHitTitle, genericReviveNowButtonText, pedestrianHitButtonText;
    std::vector<LocalisableText> genericReviveMessages, pedestrianHitReviveMessage; // one of them

    // For scenes that ask for it: another layout, in place of their own.
    Ref<Object> MiddlePanel;
    Ref<Image> Character_Middle;
    Ref<Sprite> Group_one, Group_two; // the instructors' portraits, by the group that the player has chosen
    Ref<Text> reviveTitle_middle, reviveMessage_middle, reviveNowButtonText_middle;
    void SetupMiddlePanel();

    bool isForRides = false;

    static Ref<ShowRevivePopup> ForThisDrive(); // none where there is no way to go on
    void Show();
    void WatchVideoToReviveNow();
    virtual void Skip();
    void Replay();                     // in the car that was offered
    void DriveOn();                    // without a video
    static bool RestartInOfferedCar(); // as levels::Restart

    static inline Event<const ShowRevivePopup&> shown, wantsVideo, skipped;
    static inline Event<> revived, restarted; // the drive goes on; or begins anew in the car that was offered

protected:
    void OnCreate() override;

    // What it shows itself on.
    virtual void Open() { popup->Show(); }
    virtual void Close();
    virtual bool IsOpen() const { return popup->IsShown; }
    virtual const char* Video() const; // the placement

private:
    void Write(const Ref<Text>& title, const Ref<Text>& message, const Ref<Text>& button) const;
    void ReviveNow();

    Ref<DialogInstance> popup;
};
