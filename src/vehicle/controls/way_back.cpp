#include "vehicle/controls/way_back.h"

#include "core/state/settings.h"
#include "vehicle/controls/fading_controls.h"

Notice WithWayBack(const LocalisableText& text)
{
    const char* how = KRVGameConstants::IsManualTransmission ? "Rules.BackUp.Gear"
                      : FadingControls::usesKeys             ? "Rules.BackUp.Key"
                                                             : "Rules.BackUp.Pedal";
    const auto press = LocalisableText::CreateLocalised(how);
    return {
        text.FormatValue() + " " + press.FormatValue(), text.GetValue("English") + " " + press.GetValue("English"), {}};
}

bool IsWayBackShown(const Object& car)
{
    constexpr float Steep = 0.04f; // its sine
    return KRVGameConstants::ReverseHintsLeft > 0 && std::abs(car.Forward().y) <= Steep;
}
