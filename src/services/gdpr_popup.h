// Asks a new player to agree to adverts, once.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "framework/game/newest.h"

// Stands beside the dialog that it shows.
class ShowKRVGDPRPopup : public Newest<ShowKRVGDPRPopup>
{
    COMPONENT(ShowKRVGDPRPopup)

public:
    static void Open(); // that of the scene, or the packaged one
    static bool IsShown();

    void ShowPopUp();
    void ClosePopUp(); // the player agrees
    void TermsOfService();
    void PrivacyPolicy();

    static inline void (*agreed)() = [] {}; // ui/ leads on to the game

    // On the studio's website, where the settings name one; else the text that comes with the game.
    struct Document
    {
        const char *path, *key, *event, *action;
    };
    static const Document Terms, Privacy;
    static void Read(const Document& document);

private:
    void DoneCallback(DialogInstance& dialog);
};
