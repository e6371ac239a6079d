// Alerts and toasts that the game draws itself. On a desktop it needs no permissions.
#pragma once

#include "engine/core/ref.h"
#include "platform/system_dialogs.h"

#include <deque>

namespace engine
{
class Object;
}

namespace platform
{

class DrawnDialogs : public SystemDialogService
{
public:
    void ShowAlert(std::string_view title, std::string_view message, const std::vector<std::string>& buttons,
                   std::function<void(int)> done) override;
    void ShowToast(std::string_view text) override;
    bool HasPermission(std::string_view) const override { return true; }
    bool ShouldExplainPermission(std::string_view) const override { return false; }
    void AskForPermission(std::string_view, std::function<void(bool)> done) override;

private:
    struct Alert
    {
        std::string title, message;
        std::vector<std::string> buttons;
        std::function<void(int)> done;
    };
    void OpenNext();
    void Answer(int button);

    std::deque<Alert> waiting; // the first is open, and the game stands still behind it
    Ref<Object> open, toast;
};

}
