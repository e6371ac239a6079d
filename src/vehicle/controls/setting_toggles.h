// Toggles for what the player decides about driving. Each stands on the object of a Toggle, shows the stored choice, and
// stores what the player makes of it.
#pragma once

#include "core/state/settings.h"
#include "engine/core/component.h"

class SettingToggle : public Component
{
    COMPONENT(SettingToggle)

public:
    std::string Screenname; // for statistics

protected:
    virtual Stored<bool>& Setting() const = 0;
    virtual const char* Name() const = 0; // for statistics

    void OnEnable() override;
    void OnDisable() override;

private:
    void Change(bool on);
};

class ABSToggle : public SettingToggle
{
    COMPONENT(ABSToggle)
    Stored<bool>& Setting() const override { return KRVGameConstants::ABSOn; }
    const char* Name() const override { return "abs"; }
};

class AutoParkingToggle : public SettingToggle
{
    COMPONENT(AutoParkingToggle)
    Stored<bool>& Setting() const override { return KRVGameConstants::AutoParkingOn; }
    const char* Name() const override { return "autoparking"; }
};
