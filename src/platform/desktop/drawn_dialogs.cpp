#include "platform/desktop/drawn_dialogs.h"

#include "engine/core/log.h"
#include "platform/later.h"

namespace platform
{

void DrawnDialogs::ShowAlert(std::string_view title, std::string_view message, const std::vector<std::string>&,
                             std::function<void(int)> done)
{
    engine::log::Info("{}: {}", title, message);
    AnswerLater(done, 0);
}

void DrawnDialogs::ShowToast(std::string_view text) { engine::log::Info("{}", text); }

void DrawnDialogs::AskForPermission(std::string_view, std::function<void(bool)> done) { AnswerLater(done, true); }

}
