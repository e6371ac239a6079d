#include "garage/customise/option_kinds.h"

#include "core/state/run.h"
#include "engine/core/text.h"
#include "services/rewarded_ad_placements.h"

using namespace KRVGameConstants;
using namespace RewardedAdPlacements;

const std::array<OptionKind, 5> OptionKinds{{
    {CustomiseOptions::COLORS, "color", "Color Number", 0, Color_Video, Color_Video_Levelend, isColor,
     TotalColorsUnlcoked, AppliedColorNumber},
    {CustomiseOptions::DECALS, "decal", "Decal Number", -1, Decals_Video, Decals_Video_LevelEnd, isDecal,
     TotalDecalsUnlcoked, AppliedDecalNumber},
    {CustomiseOptions::RIMS, "rim", "Rim Number", -1, Rims_Video, Rims_Video_LevelEnd, isRim, TotalRimUnlcoked,
     AppliedRimNumber},
    {CustomiseOptions::SPOILERS, "spoiler", "Spoiler Number", -1, Spoiler_Video, Spoiler_Video_LevelEnd, isSpoiler,
     TotalSpoilersUnlcoked, AppliedSpoilerNumber},
    {CustomiseOptions::NEONS, "neon", "Neon Number", -1, Neonlight_Video, Neonlight_Video_LevelEnd, isNeon,
     TotalNeonsUnlcoked, AppliedNeonNumber},
}};

std::string OptionKind::Name() const { return text::ToLower(std::string(EnumName(kind))); }

std::string OptionKind::FirstName() const
{
    return kind == CustomiseOptions::COLORS ? "color" : kind == CustomiseOptions::NEONS ? "neonlight" : Name();
}

std::string OptionKind::OfferName() const
{
    return kind == CustomiseOptions::NEONS ? "neonlight" : kind == CustomiseOptions::SPOILERS ? "spoiler" : Name();
}

const OptionKind& KindOf(CustomiseOptions kind) { return *std::ranges::find(OptionKinds, kind, &OptionKind::kind); }
