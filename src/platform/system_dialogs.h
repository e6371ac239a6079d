// What the operating system shows in its own name, above everything of the game.
//
// Answers come in a later frame, never within the call.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace platform
{

class SystemDialogService
{
public:
    virtual ~SystemDialogService() = default;

    // Answers with the number of the button. An alert that comes while another is open waits for its turn.
    virtual void ShowAlert(std::string_view title, std::string_view message,
                           const std::vector<std::string>& buttons = {"OK"},
                           std::function<void(int button)> done = {}) = 0;
    // A line that goes by itself.
    virtual void ShowToast(std::string_view text) = 0;

    // By their name on the device: "android.permission.ACCESS_COARSE_LOCATION".
    virtual bool HasPermission(std::string_view permission) const = 0;
    // The player has refused before, and may be asked again.
    virtual bool ShouldExplainPermission(std::string_view permission) const = 0;
    virtual void AskForPermission(std::string_view permission, std::function<void(bool granted)> done = {}) = 0;
};

SystemDialogService& SystemDialogs();

}
