#include "ui/promotion/feedback_script.h"

#include "core/state/device.h"
#include "core/state/progress.h"
#include "core/state/run.h"
#include "engine/net/http.h"
#include "framework/localisation/global_localisation.h"
#include "platform/device_info.h"
#include "platform/settings.h"
#include "platform/system_dialogs.h"
#include "services/ad_helper.h"
#include "services/firebase_events_manager.h"

SCENE_FIELDS(FeedbackScript_TMP, feedbackText, submitButton, age, gender)
SCENE_NEEDS(FeedbackScript_TMP, feedbackText, submitButton, age, gender)
SCENE_OPERATIONS(FeedbackScript_TMP, feedback, HideFeedBackPanel)
SCENE_FIELDS(FeedbackLink)

using namespace KRVGameConstants;
using KRVFirebaseEventsManager::LevelEvent;

namespace
{

constexpr const char* FeedbackId = "yvb_android";
constexpr const char* Ages[]{"NONE", "Below13", "13-16", "17-20", "Above21"};
constexpr const char* Genders[]{"X", "F", "M"};

std::string Word(const char* key) { return GlobalLocalisation::GetText(key).value_or(""); }

}

bool FeedbackScript_TMP::IsOffered() { return !platform::Settings().feedback.empty(); }

void FeedbackScript_TMP::OnStart()
{
    const std::string choose = Word("Feedback.Chose.Text");
    gender->SetOptions({choose, Word("Feedback.Girl.Text"), Word("Feedback.Boy.Text")});
    age->SetOptions(
        {choose, Word("Feedback.Below.Text") + " 13", "13 - 16", "17 - 20", Word("Feedback.Above.Text") + " 21"});
    feedbackText->changed.Add(this, &FeedbackScript_TMP::AllowSending);
    Clear();
}

void FeedbackScript_TMP::OnEnable() { KRVAdHelper::ToggleBanner(false); }
void FeedbackScript_TMP::OnDisable() { KRVAdHelper::ToggleBanner(true); }

void FeedbackScript_TMP::AllowSending(const std::string& text)
{
    submitButton->SetInteractable(text.find_first_not_of(" \n") != std::string::npos);
}

void FeedbackScript_TMP::Clear()
{
    feedbackText->SetText("");
    AllowSending("");
    age->SetValue(0);
    gender->SetValue(0);
}

void FeedbackScript_TMP::feedback()
{
    if (!net::IsOnline()) return ShowNoInternetPopup();
    Count("submit");
    submitButton->SetInteractable(false); // it is sent once
    StartRoutine(Send());
}

std::vector<std::pair<std::string, std::string>> FeedbackScript_TMP::Form() const
{
    return {{"game_id", FeedbackId},
            {"feedback", feedbackText->text},
            {"age_group", Ages[age->Value()]},
            {"gender", Genders[gender->Value()]},
            {"v", fmt::format("{}", ApplicationVersion())},
            {"device", platform::Device().model}};
}

Routine FeedbackScript_TMP::Send()
{
    constexpr float Patience = 20; // seconds
    const net::Response answer =
        co_await net::Post(platform::Settings().feedback + "/feedback/submit", Form(), Patience);
    if (!answer)
    {
        AllowSending(feedbackText->text);
        co_return ShowNoInternetPopup();
    }
    Clear();
    platform::SystemDialogs().ShowAlert(Word("Feedback.Sent.Title"), Word("Feedback.Sent.Text"), {Word("Button.Ok")});
    Owner().SetActive(false);
}

void FeedbackScript_TMP::HideFeedBackPanel()
{
    Count("later");
    Hide();
}

void FeedbackScript_TMP::Hide()
{
    Clear();
    Owner().SetActive(false);
}

void FeedbackScript_TMP::Count(const char* button) const { LevelEvent("display_feedback").With(button, "tap").Send(); }

void FeedbackLink::OnStart()
{
    if (!FeedbackScript_TMP::IsOffered()) Owner().SetActive(false);
}
