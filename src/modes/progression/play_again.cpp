#include "modes/progression/play_again.h"

#include "modes/progression/level_data_manager.h"

SCENE_FIELDS(PlayAgain)

void PlayAgain::OnClick() { LevelDataManager::Instance()->RestartLevel(); }
