// The garage, a scene of its own: the player leafs through the cars of a category, turns the one on show round, and buys,
// tries or takes it.
//
//     if (const auto garage = BaseGarage::Instance()) garage->_vehicleChanged.Add(this, &Palette::Show);
#pragma once

#include "engine/cameras/virtual_camera.h"
#include "engine/ui/group.h"
#include "garage/catalogue/car_data.h"
#include "ui/garage/showroom_parts.h"
#include "vehicle/cameras/car_showcase.h"
#include "vehicle/looks/cars.h"

namespace KRVGameConstants
{
inline bool isGarageGreeting = false; // whoever comes next is told how to find his way in it
}

class BaseGarage : public CarShowcase
{
    COMPONENT(BaseGarage)

public:
    BaseGarage() : CarShowcase(Place::Garage) {}
    static Ref<BaseGarage> Instance() { return _inst; } // none while no garage is open

    // ---- The car on show

    // Another car is on show, or there is news of it: it has been bought, say. Comes before its first frame.
    Event<const DynamicCarProperties&> _vehicleChanged;
    Event<VehicleCategory> _categoryChanged;
    Event<> sold; // to the player, after that

    // Of whichever garage is open.
    static inline Event<bool, const std::string&> opening; // the first visit or not, and the screen that led to it
    static inline Event<const DynamicCarProperties&, const std::string&> seen; // and the button that led to it

    // None while the car is still to be downloaded: then its picture stands there.
    Object* CurrentVisibleCar() const { return _currentVisibleCar.Get(); }
    Cars* CurrentCarScript() const { return _currentCarScript.Get(); }
    std::shared_ptr<DynamicCarProperties> Car() const; // its record; none for a picture
    int Index() const { return index; }                // its place in the category, from 0
    VehicleCategory Category() const { return category; }
    const CarList& LocalGarageOrder() const; // the cars of the category
    void ReInit();                           // raises its events again

    // ---- Leafing

    // Beyond the last car of a category the next category begins, so that each leads back to where the other came from.
    void _Next() { Leaf(1); }
    void _Previous() { Leaf(-1); }
    void SetCarCategory(VehicleCategory category); // with the player's own car, where it is one of these

    void DownloadCar(); // and those after it

    // ---- What the player does with it: nothing happens for a picture, and a car that is owned is never paid for

    void CoinPurchaseButton() { Buy(PriceOptions::COINS); }
    void BluePrintPurchaseButton() { Buy(PriceOptions::BLUEPRINTS); }
    void KeyPurchaseButton() { Buy(PriceOptions::KEYS); }
    void WatchVideoToUnlockCar();
    void WatchVideoToTestDriveCar(); // which counts towards owning it, too
    void TestDriveCar();
    void SelectCar();
    bool CameFromStreet() const { return cameFromStreet; } // out of a free drive, to which the way back leads
    bool
    BackToStreet() const; // by day or by night, as it was, and with what the drive has earned; false: not from there
    enum class WayOn { Menu, Street, Race };
    WayOn LeadsTo() const; // with a car of one's own: on with what the player was doing
    static int City();     // the free drive that a new one is like: by day or by night, as the last was

    // ---- Set in the scene

    Ref<CarCategoryScrolling> categories; // of CategoryButtons
    Ref<CarChanger> carSpawnPoint;        // turns with the turntable
    Ref<VirtualCamera> camera;            // glides to where cars of this body type are seen best
    Ref<engine::Group> buttons;           // for the car on show; hidden while it is painted
    Ref<Object> GarageGreetingsPopup;     // for whoever was invited; may be missing

    // ---- For scenes that write it so

    float speedbarvalue = 37;                      // of the speedometer, for each bar
    int GetSpeedBars(int speed) const;             // as many as it has begun
    static std::string FormatBytes(int64_t bytes); // "1.5 MB"
    void OpenStore() const;                        // where coins are sold
    // The number of the category beside that of this name; empty ones are passed over, and after the last comes the first.
    static int GetNextCategoryNumber(const std::string& name) { return NextCategory(name, 1); }
    static int GetPrevCategoryNumber(const std::string& name) { return NextCategory(name, -1); }

private:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    Object* CurrentCar() const override { return CurrentVisibleCar(); }
    void TellCategory(VehicleCategory changed) { _categoryChanged(changed); }
    Routine TakeNewCatalogue();
    void OpenAtOwnCar(VehicleCategory wanted);
    void ChooseShelf(int shelf);
    VehicleCategory CategoryAt(int shelf) const;
    int OpenShelf() const;
    void Open(VehicleCategory wanted, int at, const char* button);
    void Leaf(int step);
    void Show(int at, const char* button); // that led there; empty where none did
    static int NextCategory(const std::string& name, int step);
    void PutOnTurntable();
    void PlaceCamera(const DynamicCarProperties& car, float share); // of the way there
    void ShowIfItCame();
    std::shared_ptr<DynamicCarProperties> Record() const;
    void ReadNextCars() const;

    void Buy(PriceOptions currency);
    void TellOfDeal(const DynamicCarProperties& car);
    static void EndVisit(); // the player's own car comes back from a visit to another one

    static inline Ref<BaseGarage> _inst;
    Ref<Object> _currentVisibleCar;
    Ref<Cars> _currentCarScript;
    VehicleCategory category = VehicleCategory::Economy;
    int index = 0;
    int leafing = 0; // 1 or -1 while a step leads into another category
    bool cameFromStreet = false;
    int earnedInStreet = 0; // coins
};
