#include "rules/instructor/notification_collider.h"

#include "engine/core/random.h"
#include "rules/player_car.h"
#include "vehicle/drive/driving_hud.h"

SCENE_FIELDS(NotificationCollider, message, about, DisableAfterUse)
SCENE_FIELDS(MultipleNotificationCollider, message, DisableAfterUse)

namespace
{

void Say(const std::string& message, const LocalisableText& text, const Ref<Object>& about = {})
{
    const auto hud = DrivingHud::Instance();
    const auto level = LevelController::Instance();
    if (!hud) return;
    Notice notice{message, text.GetValue("English"), text};
    if (level) notice = level->UntilNextGoal(notice);
    if (about)
        notice = notice.While(about, [about] { return PlayerCar() && PlayerCar()->ToLocal(about->Position()).z > 0; });
    hud->ShowNotificationPanel(Mood::Calm, notice);
}

}

void NotificationCollider::OnCreate()
{
    message.IsLocalised = !message.Data.empty() && GlobalLocalisation::Exists(message.Data);
    Message = message.GetValue();
}

void NotificationCollider::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || message.Data.empty()) return;
    Say(Message = message.GetValue(), message, about); // the player may have chosen another language
    if (DisableAfterUse) Get<Collider>()->SetEnabled(false);
}

void MultipleNotificationCollider::OnCreate()
{
    for (const LocalisableText& text : message) Messages.push_back(text.GetValue());
}

void MultipleNotificationCollider::OnTriggerEnter(Collider& other)
{
    if (!IsPlayerCar(other) || message.empty()) return;
    const int index = random::Int(0, static_cast<int>(message.size()) - 1);
    Say(Messages[index] = message[index].GetValue(), message[index]);
    if (DisableAfterUse) Get<Collider>()->SetEnabled(false);
}
