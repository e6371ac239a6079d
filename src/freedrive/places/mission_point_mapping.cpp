#include "freedrive/places/mission_point.h"

#include "engine/core/enum_names.h"

#include <array>
#include <fmt/format.h>

namespace
{

struct District
{
    PointName name;
    const char* prefix;                // of its texts' keys
    std::array<const char*, 9> places; // from 1
};

constexpr District Districts[] = {
    {PointName::WinfieldStadium,
     "Winfieldstadium",
     {"TheMegaMall", "BlueFishDiner", "CitySportsClub", "RupertHome", "IronStandTower", "KaraokePub", "TheRanch"}},
    {PointName::StarlightLounge,
     "StarlightLounge",
     {"BrightonComples", "GrandResidency", "TropicanaComplex", "MillionDollarHealthClub", "MichiganScienceCenter",
      "FormoorMall", "GoldenMelody", "PrincetownTower"}},
    {PointName::BagelLove,
     "BagelLove",
     {"SynergyHouse", "CapitalGateTower", "IdealHomes", "SchoolOfHappyValley", "LilliMidtownFlats", "JunesFurniture",
      "MillionDollarStore", "TheRockClub"}},
    {PointName::JazzfunkTheatre,
     "JazzfunkTheatre",
     {"MegaMallSquare", "TheOperaTheatre", "CentralLibrary", "BlacklightClothing", "RichardsResidency",
      "ParkviewBuilding", "PrimroseBridalBoutique"}},
    {PointName::KaraokeOne,
     "KaraokeOne",
     {"HillsideFruits", "WillowHouse", "JackSwingPub", "SlowMoonNight", "TwintuilpHospital", "Haven265",
      "MorningWoodStreet"}},
    {PointName::Garden,
     "Garden",
     {"BluebillOpenMall", "Stonehurst", "TytheBarn", "Pembroke", "Fairlawn", "PaddockHouse", "CatherineHouse"}},
    {PointName::HotelSkyline,
     "HotelSkyline",
     {"RetroCoffee", "FreelightDen", "LensQueen", "CrimsonBay", "FreeCitizenBank", "EastMountainTower",
      "FormoorMallBack", "Lake"}},
    {PointName::Apartment,
     "Apartment",
     {"CentralCityBank", "SouthBankApartment", "CountryPub", "HauteFashion", "RichardsResidency2", "LePetitChambre",
      "WestTradeCentre"}},
    {PointName::Block,
     "Block",
     {"WisdomHeights", "TolltowardsCityA", "SuncrestPlace", "NeptunesCorner", "LakeRight", "TolltowardsCityB"}},
    {PointName::Address,
     "Address",
     {"FreddsHouse", "JohnResidency", "Port", "DiamondLayouts", "RedInks", "HistoricalArt", "DiamondLayoutsWest",
      "DiamondLayoutsEast"}},
    {PointName::Residence,
     "Residency",
     {"StJosephChurch", "YewTreeCottage", "TheGables", "Greenacres", "46thStreet", "44thStreet", "MileEnd",
      "LittleAcron", "GeanRise"}},
    {PointName::RegularBuilding, "RegularBuilding", {"SeaEco", "GreyBarn", "HistoricalArtWest", "LightHouse"}},
};

const District* Find(PointName name)
{
    const auto* found = std::ranges::find(Districts, name, &District::name);
    return found == std::end(Districts) ? nullptr : found;
}

std::string KeyOf(const District& district, int index)
{
    const bool exists = index >= 1 && index <= std::ssize(district.places) && district.places[index - 1];
    return exists ? fmt::format("Mission.{}.{}", district.prefix, district.places[index - 1]) : "";
}

}

std::string MissionPointMapping::GetPointLocalisationRef(PointName district, int index)
{
    if (const District* places = Find(district)) return KeyOf(*places, index);
    return district == PointName::None ? "" : fmt::format("Mission.Destination.{}", EnumName(district));
}

std::string MissionPointMapping::GetPointMappingName(PointName district, int index)
{
    if (const District* places = Find(district)) return KeyOf(*places, index);
    return district == PointName::None ? "" : std::string(EnumName(district));
}
