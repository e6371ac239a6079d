#include "rules/hazards/toll_booth.h"

#include "core/state/drive_result.h"
#include "economy/currency.h"
#include "rules/hazards/hazard_dialog.h"
#include "rules/player_car.h"

SCENE_FIELDS(TollBooth_Trigger, allTollBoothAnimators, toll, isTollPaid, pays)
SCENE_OPERATIONS(TollBooth_Trigger, LetGo)

namespace
{
bool IsCityCar(const Collider& other) { return other.Owner().HasTag("TrafficCar"); }
}

void TollBooth_Trigger::OnTriggerEnter(Collider& other)
{
    if (!IsCityCar(other)) return;
    isTollPaid = true;
    Turn("OpenGate");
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
    Turn("OpenGate");
}

void TollBooth_Trigger::OnTriggerExit(Collider& other)
{
    const bool isPlayer = IsPlayerCar(other);
    if (!isPlayer && !IsCityCar(other)) return;
    const Vector3 middle = Get<BoxCollider>()->center;
    if (isPlayer && PlayerCar() && Owner().ToLocal(PlayerCar()->Position()).z < middle.z)
        return; // a car that backs up has still paid
    if (std::exchange(isTollPaid, false)) Turn("CloseGate");
    if (popup && isPlayer) popup->DoneCancel();
}

void TollBooth_Trigger::Turn(std::string_view trigger)
{
    for (const auto& gate : allTollBoothAnimators)
        if (gate) gate->SetTrigger(trigger);
}
