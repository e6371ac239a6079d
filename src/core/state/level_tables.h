// The numbers of the levels of a chapter: rules, stars, multipliers. The level data brings them; some levels may have none.
//
//     LevelTable<float>(ChapterMode::Career, "_multiplier").Of(3, 1)      // of the third level; 1 where there is none
#pragma once

#include "core/state/modes.h"
#include "engine/storage/stored.h"

template <class T>
struct LevelTable
{
    LevelTable(ChapterMode chapter, const char* suffix)
        : stored(std::string(EnumName(chapter)) + suffix, std::vector<T>()), values(stored)
    {
    }

    // Levels are counted from 1.
    bool Has(int level) const { return level >= 1 && level <= static_cast<int>(values.size()); }
    T Of(int level, T otherwise) const { return Has(level) ? values[level - 1] : otherwise; }

    Stored<std::vector<T>> stored;
    const std::vector<T> values;
};
