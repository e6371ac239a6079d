/*
 * Turns what the window sends at any moment into the input of one frame. The Send functions fill
 * queues, OnInput empties them into the state of the frame, and the query functions read that
 * state. A finger takes one phase a frame and a key one change; what comes too early goes back to
 * the front of its queue, in order. The position of the mouse and the acceleration skip the queues
 * and count at once.
 */
#include "engine/input/input.h"

#include "engine/app/screen.h"
#include "engine/core/runtime.h"
#include "engine/core/time.h"

#include <algorithm>
#include <map>

namespace engine::input
{

namespace
{

constexpr float MostTilt = 0.5f;   // of gravity: 30 degrees, as far as a device is turned
constexpr float TiltSpeed = 1.5f;  // gravities in a second
constexpr float ScreenHeight = 54; // in units of the pointer's axes

class InputSystem final : public System
{
public:
    struct Key
    {
        bool down = false;
        bool changed = false; // in this frame
        bool typed = false;
    };

    void OnInput() override
    {
        TakeTouches();
        TakeKeys();
        text = std::exchange(sentText, {});
        wheel = std::exchange(sentWheel, Vector2(0));
        // After TakeKeys, because Axis reads the keys of this frame. From level to the full 0.5 at
        // 1.5 a second takes a third of a second.
        keyTilt = MoveToward(keyTilt, Axis("Horizontal") * MostTilt, TiltSpeed * time::RealDelta());
    }

    const Key& Get(std::string_view name) const
    {
        // Get returns a reference, so this must outlive the call; asking for a key doesn't add it
        // to the map.
        static const Key untouched;
        auto found = keys.find(name);
        return found == keys.end() ? untouched : found->second;
    }

    std::vector<Touch> touches, sentTouches;
    std::map<std::string, Key, std::less<>> keys;
    std::vector<std::pair<std::string, bool>> sentKeys;
    std::string text, sentText;
    Vector2 wheel{0}, sentWheel{0};
    std::optional<Vector2> mouse;
    Vector3 acceleration{0};
    float keyTilt = 0;
    bool several = true;

private:
    void TakeTouches()
    {
        std::erase_if(touches, [](const Touch& t) { return t.phase == Phase::Ended; });
        for (Touch& touch : touches)
        {
            touch.phase = Phase::Resting;
            touch.delta = {0, 0};
        }
        // Once an event of a finger waits, its later ones wait too, or an Ended could overtake a
        // Moved. Began, Moved and Ended sent together, with a real movement, show in three
        // successive frames.
        std::vector<Touch> later;
        for (const Touch& sent : std::exchange(sentTouches, {}))
        {
            const bool waits = std::ranges::find(later, sent.finger, &Touch::finger) != later.end();
            if (waits || !Take(sent)) later.push_back(sent);
        }
        sentTouches.insert(sentTouches.begin(), later.begin(), later.end());
    }

    // False when the finger has to finish another phase first.
    bool Take(const Touch& sent)
    {
        auto touch = std::ranges::find(touches, sent.finger, &Touch::finger);
        if (touch == touches.end())
        {
            // With `several` off, a finger counts only if all others have ended. The later events
            // of a refused finger find no touch and are dropped here: true means dealt with.
            bool alone = std::ranges::all_of(touches, [](const Touch& t) { return t.phase == Phase::Ended; });
            if (sent.phase == Phase::Began && (several || alone)) touches.push_back(sent);
            return true;
        }
        // Moves within a frame add up: from 10 by way of 14 to 20 gives a delta of 4 + 6 = 10. The
        // delta is taken first, as it needs the old position.
        bool further = touch->phase == Phase::Moved && sent.phase == Phase::Moved;
        if (touch->phase != Phase::Resting && !further) return false;
        touch->delta += sent.position - touch->position;
        touch->position = sent.position;
        if (sent.phase == Phase::Ended)
            touch->phase = Phase::Ended;
        else if (touch->delta != Vector2(0))
            touch->phase = Phase::Moved;
        return true;
    }

    void TakeKeys()
    {
        for (auto& [name, key] : keys) key.changed = key.typed = false;
        std::vector<std::pair<std::string, bool>> later;
        for (auto& [name, down] : std::exchange(sentKeys, {}))
        {
            Key& key = keys[name];
            // A key pressed and released between two frames shows as pressed now and as released
            // in the next frame.
            if (key.changed)
            {
                later.emplace_back(name, down);
                continue;
            }
            // Compared before `down` is overwritten. The repeat of a held key is typed, but not
            // changed.
            key.changed = key.down != down;
            key.typed = down;
            key.down = down;
        }
        sentKeys.insert(sentKeys.begin(), later.begin(), later.end());
    }
};

// Before the interface, which hands the fingers to its elements.
ENGINE_SYSTEM(InputSystem, -100)

InputSystem& Get() { return Runtime::Get().GetSystem<InputSystem>(); }

}

const std::vector<Touch>& Touches() { return Get().touches; }
void SetMultiTouch(bool several) { Get().several = several; }

std::optional<Vector2> MousePosition() { return Get().mouse; }
Vector2 Wheel() { return Get().wheel; }

bool IsKeyDown(std::string_view key) { return Get().Get(key).down; }
bool WasKeyPressed(std::string_view key) { return Get().Get(key).changed && IsKeyDown(key); }
bool WasKeyReleased(std::string_view key) { return Get().Get(key).changed && !IsKeyDown(key); }
bool WasKeyTyped(std::string_view key) { return Get().Get(key).typed; }
const std::string& TypedText() { return Get().text; }
bool WasBackPressed() { return WasKeyPressed("Escape"); }

float Axis(std::string_view name)
{
    if (name.starts_with("Mouse "))
    {
        const Vector2 way = Touches().empty() ? Vector2(0) : Touches().front().delta;
        // Both axes divide by the height, so a distance counts the same either way: 108 pixels on
        // a screen 1080 high give 108 * 54 / 1080 = 5.4.
        return (name.ends_with('X') ? way.x : way.y) * ScreenHeight / static_cast<float>(screen::Height());
    }
    const bool horizontal = name == "Horizontal";
    if (!horizontal && name != "Vertical") return 0;
    const bool more = horizontal ? IsKeyDown("Right") || IsKeyDown("D") : IsKeyDown("Up") || IsKeyDown("W");
    const bool less = horizontal ? IsKeyDown("Left") || IsKeyDown("A") : IsKeyDown("Down") || IsKeyDown("S");
    // Opposite keys held together cancel to 0.
    return static_cast<float>(more) - static_cast<float>(less);
}

Vector3 Acceleration() { return Get().acceleration + Vector3(Get().keyTilt, 0, 0); }

void SendTouch(int finger, Phase phase, Vector2 position)
{
    Get().sentTouches.push_back({finger, position, {0, 0}, phase});
}
void SendMouse(std::optional<Vector2> position) { Get().mouse = position; }
void SendWheel(Vector2 notches) { Get().sentWheel += notches; }
void SendKey(std::string_view key, bool down) { Get().sentKeys.emplace_back(key, down); }
void SendText(std::string_view text) { Get().sentText += text; }
void SendAcceleration(Vector3 acceleration) { Get().acceleration = acceleration; }

}
