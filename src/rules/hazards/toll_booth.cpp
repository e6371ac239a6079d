#include "rules/hazards/toll_booth.h"

#include "core/state/drive_result.h"
#include "economy/currency.h"
#include "engine/core/time.h"
#include "rules/hazards/hazard_dialog.h"
#include "rules/player_car.h"
#include "rules/zones/judge.h"
#include "traffic/driving/city_drivers.h"

SCENE_FIELDS(TollBooth_Trigger, allTollBoothAnimators, toll, isTollPaid, pays)
SCENE_OPERATIONS(TollBooth_Trigger, LetGo)

// A car that none of the city's drivers drives.
static bool IsMovedByScene(const Collider& other) { return other.Owner().HasTag("TrafficCar"); }

void TollBooth_Trigger::OnFrame()
{
    AskToTheWindow();
    const bool isPlayerFree = isTollPaid && !IsCallPending("LetGo");
    const bool opens = isPlayerFree || LetsOthersThrough();
    if (std::exchange(isOpen, opens) == opens) return;
    for (const auto& gate : allTollBoothAnimators)
        if (gate) gate->SetTrigger(opens ? "OpenGate" : "CloseGate");
}

// Whoever stops too early waits for something to happen.
void TollBooth_Trigger::AskToTheWindow()
{
    constexpr float Patience = 1.5f, Again = 8, Near = 14, Aside = 2,
                    Still = 0.4f; // seconds, metres, metres per second
    const auto isTooEarly = [this] {
        const Object* car = isTollPaid || popup ? nullptr : PlayerCar();
        const Vector3 place = car ? Owner().ToLocal(car->Position()) : Vector3(0);
        return car && place.z < 0 && place.z > -Near && std::abs(place.x) < Aside &&
               glm::dot(car->Forward(), Owner().Forward()) > 0 && !CityDrivers::Get().HasCarAhead(*car);
    };
    const float before = waits;
    waits = PlayerVelocity() < Still && isTooEarly() ? waits + time::Delta() : 0;
    if (before < Patience && waits >= Patience)
        judge::Instruct(Mood::Calm, Notice::Of("Rules.Park.Forward").While(this, isTooEarly));
    if (waits > Again) waits = 0;
}

// Of the city's drivers: from the window on, where they pay by themselves.
bool TollBooth_Trigger::LetsOthersThrough()
{
    constexpr float Stops = -1, IsOut = 12; // metres from there to the middle of a car
    const traffic::Drivers* drivers = CityDrivers::Get().Drivers();
    if (!drivers) return false;
    if (!window) window = drivers->facts.roads.NearestLane(Owner().Position(), Owner().Forward());
    return std::ranges::any_of(drivers->cars, [&](const traffic::Driver& car) {
        const float past = car.at - window.distance;
        return window && car.lane == window.lane && past > Stops && past < IsOut;
    });
}

void TollBooth_Trigger::OnTriggerEnter(Collider& other)
{
    const bool backsIn = IsPlayerCar(other) && IsThrough() && glm::dot(PlayerCar()->Forward(), Owner().Forward()) > 0;
    isTollPaid |= IsMovedByScene(other) || backsIn; // from behind the barrier, where he has paid
}

void TollBooth_Trigger::OnTriggerStay(Collider& other)
{
    constexpr float Along = 0.8f; // cosine: others only pass by
    if (!IsPlayerCar(other) || isTollPaid || popup || !PlayerCar()) return;
    if (glm::dot(PlayerCar()->Forward(), Owner().Forward()) < Along) return;
    if (!LevelController::Instance()->IsUndecided()) return; // a wreck pays once it drives on
    LevelController::Instance()->myCar->StopVehicle();
    popup = Explain(*this, "PayTollPopup", "PayTollPopup.Text", &TollBooth_Trigger::Paid, {toll});
}

void TollBooth_Trigger::Paid()
{
    constexpr float CoinsFly = 1.1f; // seconds
    popup = nullptr;
    isTollPaid = true;
    if (!Spend({PriceOptions::COINS, toll})) return LetGo();
    drive::Paid(toll);
    pays();
    CallLater("LetGo", CoinsFly);
}

void TollBooth_Trigger::LetGo()
{
    if (PlayerCar()) LevelController::Instance()->myCar->StartVehicle();
}

bool TollBooth_Trigger::IsThrough() const
{
    const Vector3 middle = Get<BoxCollider>()->center;
    return PlayerCar() && Owner().ToLocal(PlayerCar()->Position()).z >= middle.z;
}

void TollBooth_Trigger::OnTriggerExit(Collider& other)
{
    if (IsMovedByScene(other)) isTollPaid = false;
    if (!IsPlayerCar(other)) return;
    if (PlayerCar() && !IsThrough()) return; // one that backs up has still paid
    isTollPaid = false;
    if (popup) popup->DoneCancel();
}
