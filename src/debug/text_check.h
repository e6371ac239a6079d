// What ./play --check finds in the table of texts and in the keys that name its rows. It is told as warnings in the log.
#pragma once

#include "framework/localisation/localisation_data.h"

namespace text_check
{

// Languages that don't exist, translations that are missing or that the game couldn't fill in.
void CompareLanguages(const framework::LocalisationData& table);

// Labels show the text whose key they hold.
void ReadLabel(const framework::LocalisationData& table, const std::string& label, const std::string& place);

// In the code of the game, where it is at hand: keys that nearly are one of the table.
void ReadCode(const framework::LocalisationData& table, const std::filesystem::path& folder);

}
