#include "framework/dialogs/game_feedback.h"

#include "engine/app/app.h"
#include "framework/dialogs/dialog_manager.h"
#include "framework/game/game_manager.h"

namespace framework
{

SCENE_OPERATIONS(ShowGameFeedback, GameFeedbackAssumeTheyLike, GameFeedbackUnsureIfTheyLike)

namespace
{

void Ask(std::string_view dialog, std::string_view titleKey, std::string_view textKey, DialogButtonsType buttons,
         void (*answered)(DialogInstance&))
{
    const GameManager* game = GameManager::Instance();
    const std::string text = GlobalLocalisation::FormatText(textKey, {game ? game->GameName : ""});
    if (DialogManager::Show(
            dialog, {.TitleKey = std::string(titleKey), .Text = text, .DoneCallback = answered, .Buttons = buttons}))
        GameFeedback::HasAskedToRate = true;
}

void LikeCallback(DialogInstance& dialog)
{
    if (dialog.DialogResult == DialogResultType::Yes)
        GameFeedback::OpenRatingPage();
    else if (dialog.DialogResult == DialogResultType::No)
        DialogManager::Show("", {.TitleKey = "GameFeedback.FeedbackTitle", .Text2Key = "GameFeedback.Unsure.No"});
}

void RateCallback(DialogInstance& dialog)
{
    GameManager* game = GameManager::Instance();
    switch (dialog.DialogResult)
    {
    case DialogResultType::Ok:
    case DialogResultType::Yes: return GameFeedback::OpenRatingPage();
    case DialogResultType::Custom:
        if (game) game->TimesPlayedForRatingPrompt = 0;
        break;
    default: break;
    }
}

}

void GameFeedback::GameFeedbackAssumeTheyLike()
{
    Ask("", "GameFeedback.RateTitle", "GameFeedback.AssumeLike", DialogButtonsType::Ok, RateCallback);
}

void GameFeedback::GameFeedbackAssumeTheyLikeOptional()
{
    Ask("GameFeedbackDialog", "GameFeedback.RateTitle", "GameFeedback.AssumeLikeOptionalAndroid",
        DialogButtonsType::Custom, RateCallback);
}

void GameFeedback::GameFeedbackUnsureIfTheyLike()
{
    Ask("GameFeedbackDialog", "GameFeedback.FeedbackTitle", "GameFeedback.AssumeLike", DialogButtonsType::YesNo,
        LikeCallback);
}

void GameFeedback::OpenRatingPage()
{
    if (const GameManager* game = GameManager::Instance()) app::OpenWebPage(game->PlayMarketUrl);
    HasRated = true;
}

void GameFeedback::Reset()
{
    HasRated = false;
    HasAskedToRate = false;
}

}
