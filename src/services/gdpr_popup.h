// Asks a new player to agree to adverts, once, and then leads on to the game.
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
    void LoadNextScene(); // from the consent on into the game

    static void BeginGame();
    // ui/: greets a new player, and then begins the game. False where there is nothing to greet with.
    static inline bool (*ShowFTUE)() = [] { return false; };

private:
    void DoneCallback(DialogInstance& dialog);
    // On the studio's website, where the settings name one; else the text that comes with the game.
    struct Document
    {
        const char *path, *key, *event, *action;
    };
    void Open(const Document& document);
};
