#include "platform/desktop/drawn_dialogs.h"

#include "engine/core/log.h"
#include "engine/core/object.h"
#include "engine/core/time.h"
#include "engine/ui/button.h"
#include "engine/ui/key_binding.h"
#include "engine/ui/text.h"
#include "platform/later.h"

namespace platform
{

using engine::Object;

namespace
{
Object* Make(std::string_view path)
{
    const Object* original = resources::Load<Object>(path);
    if (!original) return nullptr;
    Object& made = Instantiate(*original);
    KeepAcrossScenes(made);
    return &made;
}

void Write(Object& inside, std::string_view path, std::string_view text)
{
    inside.Find(path)->GetInChildren<Text>()->SetText(text);
}
}

void DrawnDialogs::ShowAlert(std::string_view title, std::string_view message, const std::vector<std::string>& buttons,
                             std::function<void(int)> done)
{
    log::Info("{}: {}", title, message);
    if (!resources::Load<Object>("Platform/Alert")) return AnswerLater(done, 0);
    waiting.push_back({std::string(title), std::string(message), buttons, std::move(done)});
    if (!open) OpenNext();
}

void DrawnDialogs::OpenNext()
{
    if (waiting.empty()) return;
    const Alert& alert = waiting.front();
    open = Make("Platform/Alert");
    time::Hold(*open, 0);
    Write(*open, "Window/Title", alert.title);
    Write(*open, "Window/Message", alert.message);
    Object& buttons = *open->Find("Window/Buttons");
    while (buttons.Children().size() < alert.buttons.size()) Instantiate(*buttons.Children().front(), &buttons);
    for (size_t i = 0; i < alert.buttons.size(); ++i)
    {
        Object& button = *buttons.Children()[i];
        button.name = alert.buttons[i];
        Write(button, ".", alert.buttons[i]);
        auto& keys = button.Get<KeyBinding>()->keys; // the last one agrees
        if (i == 0) keys.push_back("Escape");
        if (i + 1 == alert.buttons.size()) keys.push_back("Return");
        button.Get<Button>()->clicked.Add(open.Get(), [this, alert = open, i] {
            if (alert == open) Answer(static_cast<int>(i)); // two fingers give one answer
        });
    }
}

void DrawnDialogs::Answer(int button)
{
    Destroy(open.Get());
    open = nullptr;
    AnswerLater(waiting.front().done, button);
    waiting.pop_front();
    OpenNext();
}

void DrawnDialogs::ShowToast(std::string_view text)
{
    log::Info("{}", text);
    Destroy(toast.Get());
    toast = Make("Platform/Toast");
    if (!toast) return;
    Write(*toast, "Line", text);
    Later([line = toast] { Destroy(line.Get()); }, 3);
}

void DrawnDialogs::AskForPermission(std::string_view, std::function<void(bool)> done) { AnswerLater(done, true); }

}
