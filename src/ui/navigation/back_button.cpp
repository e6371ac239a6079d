#include "ui/navigation/back_button.h"

#include "core/open_screens.h"
#include "core/state/neighbours.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/audio/audio.h"
#include "engine/core/assets.h"
#include "engine/core/field_types.h"
#include "engine/core/scene.h"
#include "engine/core/scene_requests.h"
#include "engine/core/text.h"
#include "engine/core/time.h"
#include "engine/input/input.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/game/game_manager.h"
#include "play/results/landing_stars.h"
#include "play/results/race_result_panel.h"
#include "services/ad_helper.h"
#include "services/firebase_helper.h"
#include "ui/menu/menu_bottom_toggle.h"
#include "ui/popups/show_update_popup.h"

SCENE_FIELDS(KRVBackButtonHelper)
SCENE_FIELDS(BackButton)
SCENE_FIELDS(BackButtonFunction, PopupsToDisable, SceneName, rest)
SCENE_FIELDS(MenuBackButtonFunction)
SCENE_FIELDS(CampusLevelSelectBackButtonFunction)
SCENE_FIELDS(SettingsBackButtonFunction)
SCENE_FIELDS(ShopBackButtonFunction)
SCENE_FIELDS(RewardBackButtonFunction)
SCENE_OPERATIONS(RewardBackButtonFunction, CloseRewardInterface)

using namespace KRVGameConstants;
namespace names = KRVGameConstants::SceneName; // the SceneName of a screen is a field: where its back button leads

namespace
{

bool Contains(const std::string& name, std::string_view part) { return name.find(part) != std::string::npos; }

// The scene that lies over the first one.
const Scene* Overlay() { return scenes::All().size() > 1 ? scenes::All()[1] : nullptr; }

constexpr const char* Gifts = "Rewards";

// The end of a level, whose overlays go one by one.
bool IsResult(const std::string& screen)
{
    return Contains(screen, names::GAMEOVER) || Contains(screen, names::INTERIMSCREEN);
}

// The tab that the menu opens with.
void ChooseTab(bool isFreeDrive) { MainMenuState = isFreeDrive ? MENUSTATE::FreeDrive_Menu : MENUSTATE::Campus_Menu; }

// Where the store lies over a tab of the menu; the tab is the one that shows again.
bool CloseStoreOver(bool isFreeDrive)
{
    if (MainMenuState != MENUSTATE::Shop_Menu || !scenes::IsLoaded(names::SHOP_MENU)) return false;
    ChooseTab(isFreeDrive);
    scenes::Unload(names::SHOP_MENU);
    return true;
}

}

void KRVBackButtonHelper::GameSetup()
{
    SingletonPersistant::GameSetup();
    scenes::Loaded().Add(this, &KRVBackButtonHelper::Remember);
}

void KRVBackButtonHelper::OnFrame()
{
    if (!DialogManager::AreKeysFree()) return BackButtonFunction::BeginRest(); // of the screen below
    if (!input::WasBackPressed()) return;
    if (scenes::IsChangeDue() || !BackButtonFunction::HasSettled()) return;
    const auto game = GameManager::Instance();
    if (game && BackButtonFunction::IsAnyOpen()) game->PlayEffect(resources::Load<Sound>("Sounds/ButtonClick"));
    BackButtonPressed();
}

void KRVBackButtonHelper::Remember(Scene& scene)
{
    currentScene = scenes::Active()->name;
    if (scenes::All().size() > 1 || scene.name == CommonCitySceneToLoad()) return;
    PreviousScene = std::exchange(CurrentScene, scene.name);
}

void BackButtonFunction::BeginRest() { lastChange = time::RealNow(); }

void BackButtonFunction::OnEnable()
{
    BeginRest();
    screens.push_back(this);
    KRVBackButtonHelper::BackButtonPressed.Clear();
    KRVBackButtonHelper::BackButtonPressed.Add(&BackButtonFunction::AnswerNewest);
}

void BackButtonFunction::OnDisable()
{
    BeginRest();
    std::erase(screens, this);
}

bool BackButtonFunction::HasSettled()
{
    std::erase(screens, nullptr);
    return time::RealNow() - lastChange >= (screens.empty() ? ui::Rest : screens.back()->rest);
}

bool BackButtonFunction::IsAnyOpen()
{
    return std::ranges::any_of(screens, [](const auto& screen) { return screen != nullptr; });
}

void BackButtonFunction::AnswerNewest()
{
    std::erase(screens, nullptr);
    if (!screens.empty()) screens.back()->GoBack();
}

bool BackButtonFunction::ClosePopup()
{
    for (const Ref<Object>& popup : PopupsToDisable)
        if (popup && popup->IsActive()) return popup->SetActive(false), true;
    return false;
}

void BackButtonFunction::Report(const char* source)
{
    AnalyticsEvent("tap_screen_button").With("button_name", "back_button").With("source", source).Send();
}

void BackButtonFunction::GoBack()
{
    if (ClosePopup()) return;
    if (LandingStars::FinishAny()) return;
    const std::string& screen = scenes::Active()->name;
    if (IsResult(screen)) return LeaveResult();
    if (CloseStoreOver(drive::IsFree())) return;
    if (const auto race = RaceResultPanel::Instance()) return race->OpenLevelSelect();
    if (screen == "RaceEnd" || screen == "MatchMaking") return neighbours.OpenMenuTab(chapterMode);

    const Scene* over = Overlay();
    if (Contains(screen, "Settings") && scenes::All().size() != 2) Report("settings");
    if (over && over->name == Gifts) Report("rewards");
    if (over && Contains(over->name, "FreeDrive")) Report("openworld_menu");
    if (over && Contains(over->name, "MoreGames")) Report("moregames");
    ChooseTab(drive::IsFree());
    if (PreviousScene == names::GARAGE)
        scenes::Load(PreviousScene);
    else
        scenes::Load(SceneName.empty() ? Main_Menu() : SceneName);
}

// What lies over it goes first.
void BackButtonFunction::LeaveResult()
{
    const auto& open = scenes::All();
    if (open.size() != 2 && open.size() != 3) return neighbours.OpenMenuTab(chapterMode);
    const bool isLevelEnd = Contains(scenes::Active()->name, names::GAMEOVER);
    if (open.back()->name == Gifts)
    {
        scenes::Unload(Gifts);
        Report("rewards");
    }
    if (isLevelEnd) Report("levelend");
    KRVAdHelper::ToggleBanner(true);
}

void MenuBackButtonFunction::GoBack()
{
    if (ClosePopup()) return;
    if (const Scene* tab = Overlay())
    {
        for (auto [part, source] : {std::pair("Campus", "levelselect_career"), std::pair("Challenge", "challenge_menu"),
                                    std::pair("FreeDrive", "openworld_menu")})
            if (Contains(tab->name, part)) Report(source);
        if (const auto update = ShowUpdatePopUp::Instance()) update->ShowPopUp();
        const auto tabs = MenuBottomToggle::Instance();
        if (tabs && tab->name != EnumName(MENUSTATE::Campus_Menu)) return tabs->Career();
    }
    Report("home");
    scenes::Load("Intro");
}

// Over the menu, after a lesson that was left, it leads to that one: by night it is another.
void CampusLevelSelectBackButtonFunction::OnEnable()
{
    BackButtonFunction::OnEnable();
    if (MenuBottomToggle::Instance()) SceneName = Main_Menu();
}

void CampusLevelSelectBackButtonFunction::GoBack()
{
    if (ClosePopup() || CloseStoreOver(false)) return;
    const std::string target = SceneName.empty() ? PreviousScene : SceneName;
    if (target != names::MAIN_SCENE) scenes::Load(target.empty() ? Main_Menu() : target);
}

void SettingsBackButtonFunction::GoBack()
{
    Report("settings");
    if (Overlay())
        scenes::Unload(scenes::All().back()->name);
    else
        scenes::Load(Main_Menu());
}

void ShopBackButtonFunction::GoBack()
{
    Report("store");
    if (ClosePopup()) return;
    const bool isInMenu = MenuBottomToggle::Instance() || scenes::Active()->name == "Profile";
    ChooseTab(drive::IsFree());
    if (!isInMenu && CurrentScene != "Settings") return scenes::Unload(Owner().Scene()->name);
    scenes::Load(isInMenu ? Main_Menu() : CurrentScene);
}

void RewardBackButtonFunction::OnEnable()
{
    BackButtonFunction::OnEnable();
    if (const auto tabs = MenuBottomToggle::Instance()) tabs->Owner().SetActive(false);
    KRVAdHelper::ToggleBanner(false);
    rewardsystemClickedFrom = OpenScreens::Has(GameScreen::Interim)    ? "interim"
                              : OpenScreens::Has(GameScreen::GameOver) ? "level_end"
                              : scenes::IsLoaded("Settings")           ? "settings"
                              : scenes::IsLoaded(names::SHOP_MENU)     ? "shop_menu"
                                                                       : "level_select";
    AnalyticsEvent("display_crate_rewards")
        .With("content_name", text::ToLower(EnumName(chapterMode.Get())))
        .With("content_type", text::ToLower(EnumName(gameMode.Get())))
        .With("level", LastPlayedLevelNo.Get())
        .With("source", rewardsystemClickedFrom)
        .With("action", "shown")
        .Send();
}

void RewardBackButtonFunction::OnDisable()
{
    BackButtonFunction::OnDisable();
    if (const auto tabs = MenuBottomToggle::Instance()) tabs->Owner().SetActive(true);
    if (IsResult(currentScene)) KRVAdHelper::ToggleBanner(true);
}

void RewardBackButtonFunction::GoBack()
{
    const std::string& below = scenes::Active()->name;
    const bool isOverStore = scenes::IsLoaded(names::SHOP_MENU);
    if (below == Gifts || (IsResult(below) && !isOverStore)) return BackButtonFunction::GoBack();
    Report("rewards");
    CloseRewardInterface();
}

// The tab that they covered comes back.
void RewardBackButtonFunction::CloseRewardInterface()
{
    const auto tabs = MenuBottomToggle::Instance();
    tabs ? tabs->LoadMenu(-1) : scenes::Unload(Gifts);
}
