// Starts a level. A level is several scenes: a part of the city, the level's own, and further parts.
//
//     LoadingMultipleScenes::LoadScenes(KRVGameConstants::CityPartsToLoad());
//
// The scene with the progress bar comes first; its LoadingVisualiser then takes the names and loads them.
#pragma once

#include <string>
#include <vector>

namespace LoadingMultipleScenes
{

void LoadScenes(std::vector<std::string> sceneNames); // in place of what was asked for and has not begun
std::vector<std::string> TakePending();
bool IsPending();

}
