// Where the buttons of all result screens lead.
#pragma once

#include "engine/core/object.h"

namespace results
{

void OpenMenu();                          // at the tab from which the player came
void OpenLevelSelect();                   // the menu of the chapter in play
void OpenFreeGifts(const char* openedOn); // the name of the screen, for statistics
void OpenMoreGames();
void OpenFeedback(engine::Object& form);
void CheckForInterstitial(); // asks for a page of adverts, which opens on the way on
void FreeMemory();           // the road has gone, and all that stood on it

}
