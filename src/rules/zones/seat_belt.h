// The belt has to be on before the car moves. That is settled once in each drive.
#pragma once

class DrivingHud;

class SeatBelt
{
public:
    bool IsOn() const { return isOn; }
    bool IsSettled() const { return isSettled; }

    // Once on, it stays on. True: in time, which pays.
    bool PutOn();
    // Without the belt this breaks a rule. The very first lesson only reminds.
    void DriveOff(DrivingHud& hud);

private:
    bool isOn = false, isSettled = false;
};
