#include "platform/desktop/local_consent.h"

#include "engine/storage/stored.h"
#include "platform/later.h"
#include "platform/system_dialogs.h"

namespace platform
{

namespace
{
Stored<TrackingPermission> answer{"TrackingPermission", TrackingPermission::NotAsked};
}

TrackingPermission LocalConsent::Tracking() const { return answer; }

void LocalConsent::AskForTracking(std::function<void(TrackingPermission)> done)
{
    if (answer != TrackingPermission::NotAsked) return AnswerLater(done, answer.Get());
    asking.push_back(std::move(done));
    if (asking.size() > 1) return; // the player looks at the question already
    SystemDialogs().ShowAlert(
        "May advertisers follow you?",
        "They would see what you play, and choose adverts by it. The game is the same either way.", {"No", "Allow"},
        [this](int button) {
            answer = button == 1 ? TrackingPermission::Allowed : TrackingPermission::Denied;
            for (const auto& done : std::exchange(asking, {}))
                if (done) done(answer);
        });
}

}
