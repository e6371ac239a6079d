// What a screen after a drive may do with the car that it offers: let the player try it for some videos, sell it, or start
// a drive in it once it is owned.
//
//     CarOffer offer({"levelend", RewardedAdPlacements::Test_Drive_Video_Levelend}, CarUpsellSystem::NextOffer());
//     offer.GetPanel();       // what to show
#pragma once

#include "garage/catalogue/car_record.h"

#include <memory>

class CarOffer
{
public:
    struct Place
    {
        std::string source;         // the screen, for statistics
        std::string testDriveVideo; // where the adverts come from: rewarded_ad_placements.h
    };
    CarOffer(Place place, std::shared_ptr<DynamicCarProperties> car) : place(std::move(place)), car(std::move(car)) {}

    const DynamicCarProperties& Car() const { return *car; }

    enum class Panel { TestDrive, Locked, Unlocked };
    Panel GetPanel() const;
    bool IsForVideos() const; // beside the price
    bool IsTestDriveEarned() const;
    int VideosToTry() const;
    int VideosToOwn() const;

    // A video was watched to its end. That for a test drive counts towards owning the car as well.
    void CountTestDriveVideo();
    void CountVideo();
    // Also where it is too dear: then the player hears of it.
    void Buy();

    void Try();         // for the next drive; the own car comes back afterwards
    void Drive() const; // it is owned, and chosen

    // For statistics.
    void Count(const char* action) const;                            // "shown", "tap"
    void CountDrive(const char* parameter, const char* value) const; // the player drives on in it

private:
    void TakeIfOwned() const;

    Place place;
    std::shared_ptr<DynamicCarProperties> car;
};
