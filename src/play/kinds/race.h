// A race against the computer's driver: points for rules that are kept, for a car without dents, and for who is first.
#pragma once

#include "framework/dialogs/dialog_instance.h"
#include "play/kinds/drive_kind.h"
#include "races/race_outcome.h"

class Race : public DriveKind
{
public:
    Race();
    static Race* Current(); // none while another kind is driven

    static int CupWon(); // coins that a race pays beside its own prize, where the player has paid for it
    std::pair<RaceDriver, RaceDriver> Drivers() const; // the player and the opponent, as they are now

private:
    void Begin() override;
    void Dress(UIManager& hud) const override;
    void Introduced(GamePlayManager& level) override;
    void Describe(AnalyticsEvent& begins) const override;
    void Drive() override;
    bool CostsStar(const judge::Deed& deed) const override;
    void Pause(UIManager& hud) override;
    void PlayerLooks(bool isHere) override;
    void Win(GamePlayManager& level) override;
    void Wreck(GamePlayManager& level) override;
    const char* AsksBeforeLeaving() const override { return nullptr; } // Pause has asked
    bool LeadsOn() const override;
    std::vector<Mistake> Mistakes(size_t most) const override;
    std::string Price(int cost) const override;

    void ForgiveDebt();
    void MakeGood();
    RaceOutcome Decide() const;
    void Close(GamePlayManager& level);
    void Answered(const DialogInstance& dialog);

    bool hasSetOff = false;             // its countdown is over
    int forgiven = 0;                   // mistakes that have found no point to take
    int madeGood = 0, pointsBefore = 0; // signs that were missed, and others kept later; in the last frame
    Ref<DialogInstance> question;       // whether to leave it
};
