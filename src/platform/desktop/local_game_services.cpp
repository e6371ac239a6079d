#include "platform/desktop/local_game_services.h"

#include "engine/core/object.h"
#include "engine/storage/stored.h"
#include "engine/ui/text.h"
#include "platform/later.h"
#include "platform/settings.h"
#include "platform/system_dialogs.h"

namespace platform
{

using engine::Object;

namespace
{
Stored<bool> signedIn{"GameServices.SignedIn", false};

Stored<bool> IsUnlocked(std::string_view achievement)
{
    return {"GameServices.Achievement." + std::string(achievement), false};
}

void Celebrate(const Achievement& achievement)
{
    const Object* original = resources::Load<Object>("Platform/NewAchievement");
    if (!original) return;
    Object& made = Instantiate(*original, nullptr, [&](Object& card) {
        card.Find("Achievement/Name")->Get<Text>()->SetText(achievement.name);
    });
    KeepAcrossScenes(made);
}
}

bool LocalGameServices::IsSignedIn() const { return signedIn; }

void LocalGameServices::SignIn(std::function<void(bool)> done)
{
    Later([done] {
        signedIn = true;
        if (done) done(true);
    });
}

void LocalGameServices::UnlockAchievement(std::string_view id, std::function<void(bool)> done)
{
    if (auto unlocked = IsUnlocked(id); signedIn && !unlocked)
    {
        unlocked = true;
        if (auto known = Settings().achievements.find(std::string(id)); known != Settings().achievements.end())
            Celebrate(known->second);
    }
    AnswerLater(done, signedIn.Get());
}

void LocalGameServices::ShowAchievements()
{
    const Object* screen = resources::Load<Object>("Platform/Achievements");
    const Object* original = resources::Load<Object>("Platform/Achievement");
    if (!screen || !original) return;
    Object& list = *Instantiate(*screen).Find("Window/List");
    for (const auto& [id, achievement] : Settings().achievements)
        Instantiate(*original, &list, [&](Object& entry) {
            entry.Find("Name")->Get<Text>()->SetText(achievement.name);
            entry.Find("Text")->Get<Text>()->SetText(achievement.text);
            entry.Find("Cup/Won")->SetActive(IsUnlocked(id));
        });
}

void LocalGameServices::ShowLeaderboard(std::string_view)
{
    SystemDialogs().ShowAlert("Leaderboard", "You are the only driver here, and the best one.");
}

}
