#include "framework/placeholders/ad_mob.h"

#include "engine/core/field_types.h"

#include <cstdio>

// As "1985-01-31".
template <>
struct engine::FieldTraits<std::chrono::year_month_day> : engine::detail::PlainCopy<std::chrono::year_month_day>
{
    static void Read(FieldReader& reader, std::chrono::year_month_day& value)
    {
        const std::string* text = detail::TextIn(reader);
        int year = 0;
        unsigned month = 0, day = 0;
        if (text && std::sscanf(text->c_str(), "%d-%u-%u", &year, &month, &day) == 3)
            if (const auto read = std::chrono::year(year) / static_cast<int>(month) / static_cast<int>(day); read.ok())
                return void(value = read);
        reader.Problem("expected a date as \"1985-01-31\"");
    }
    static std::string Name() { return "date"; }
    static std::string Write(std::chrono::year_month_day value)
    {
        return fmt::format("\"{:04}-{:02}-{:02}\"", static_cast<int>(value.year()),
                           static_cast<unsigned>(value.month()), static_cast<unsigned>(value.day()));
    }
};

namespace framework
{

SCENE_FIELDS(AdMob, TagForChildDirectedTreatment, IsDesignedForFamilies, KeyWords, TestDevices, Birthday,
             BackgroundColor)
SCENE_FIELDS(AdMobManager, AdmobUnitIdAndroid, AdmobUnitIdIos, Adverts)
SCENE_OPERATIONS(AdMobManager, ShowBanner, HideBanner, ShowInterstitialBanner)
SCENE_FIELDS(ShowHideAdvert, ShowOnStart, HideOnDestroy)

}
