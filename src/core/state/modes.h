// The enumerations that all rooms of the game share. GameMode and Group stand in framework/items/level.h.
#pragma once

#include "engine/core/enum_names.h"
#include "framework/items/level.h"

#include <string_view>

enum class ChapterMode { Career, FreeDrive, Challenge }; // in the order of the worlds
enum class CAMPUSDIFFICULTY { NOVICE, SKILLED, SEASONED, PROFICIENT, ADVANCED, EXPERT };
enum class MENUSTATE { MoreGames_Menu, Shop_Menu, FreeDrive_Menu, Challenge_Menu, Campus_Menu, Rewards = 7 };
enum class FreeDriveModes { Day, Night };
enum class RaceModes { SKILLED, SEASONED };

enum class ControlType { STEERING, TOUCHBUTTONS, TILTACCELEROMETER };
enum class DrivingType { LEFTHAND, RIGHTHAND }; // the side of the road

enum class Mood { Happy, Stern, Calm }; // of the instructor who speaks

enum class VehicleCategory { Economy, Executive, HeavyDuty, Hypercars, Sport };
enum class PriceOptions { VIDEO, KEYS, COINS, BLUEPRINTS }; // ways to pay
enum class StorePreference { CARPACKS, COINS, KEYS, BLUEPRINTS, FREE };

// Each title is worn above the experience level that it stands for.
enum class SkillLevel { ROOKIE = 0, TALENTED = 5, SKILLED = 10, SENIOR = 15, EXPERIENCED = 20 };

namespace EnumHelper
{

// For names from saves and from outside: only a member's whole name counts, in its own letter case.
template <class T>
T ToEnum(std::string_view strEnumValue, T defaultValue)
{
    return ParseEnum<T>(strEnumValue).value_or(defaultValue);
}

}
