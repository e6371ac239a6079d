// A crate that the player may open: the free one, and the one for VIPs. What was in it is paid before it opens.
#pragma once

#include "economy/crates/crate_prizes.h"
#include "engine/audio/audio.h"
#include "engine/storage/stored.h"
#include "ui/helpers/displays.h"
#include "ui/rewards/prize_reveal.h"

class CrateManager : public Component
{
public:
    Ref<Object> claimNowButton;     // while there is one
    Ref<Object> watch_video_button; // else; may be none
    Ref<Text> watch_vido_text;      // on it: how many are still to be watched
    Ref<PrizeReveal> rewardsPanel;

    static inline Event<Crate> opening;
    static inline Event<Crate, const Amount&> opened;                // and paid; without an amount it was a car
    static inline Event<Crate, int, bool, const char*> videoCounted; // so many; the last one; and its placement

    void OnclickReward();
    void WatchVideoToResetRewardTimer();

protected:
    explicit CrateManager(Crate crate) : crate(crate) {}

    virtual void Arrange() = 0; // shows how things stand
    virtual bool IsThere() const = 0;
    virtual void Unlock() = 0; // all videos are watched
    virtual void Take() = 0;
    virtual Amount Draw() { return crates::Draw(crate); }
    virtual void Reveal(const Amount& prize) { rewardsPanel->Show(prize); }

    void OnFrame() override;
    void ShowButtons(bool isThere);

private:
    bool IsForVideos() const;
    void CountVideo();

    const Crate crate;
};

// Shares its wait with the free gift: taking the one begins the wait for both.
class FreeCrateManager : public CrateManager
{
    COMPONENT(FreeCrateManager)

public:
    FreeCrateManager() : CrateManager(Crate::Free) {}

    Ref<Object> TimeRemainingPanel;
    Ref<Text> TimerText;

private:
    void OnCreate() override;
    void OnStart() override { Arrange(); }
    void OnFrame() override;
    void Arrange() override;
    bool IsThere() const override;
    void Unlock() override;
    void Take() override;
};

// For ten new stars, or for videos. Some hold a car.
class VIPCrateManager : public CrateManager
{
    COMPONENT(VIPCrateManager)

public:
    VIPCrateManager() : CrateManager(Crate::VIP) {}

    std::vector<std::string> Rewardedcars{"ts_sed_004", "sq_suv_001", "kv_trk_001", "ts_trk_009",
                                          "kv_suv_003", "ts_cup_001", "kv015",      "ts_mus_003"};
    Ref<Object> driveButton;  // another way to it; may be none
    Ref<Object> carPromise;   // said while there is one to win; may be none
    Ref<BarPanel> starsPanel; // ten stars; may be none
    Ref<Text> stars_count_text;
    Ref<AudioSource> starSound;
    float starsBegin = 1; // seconds until new ones come

private:
    void OnCreate() override;
    void OnStart() override { Arrange(); }
    void Arrange() override;
    bool IsThere() const override;
    void Unlock() override;
    void Take() override;
    Amount Draw() override;
    void Reveal(const Amount& prize) override;
    std::string ChooseCar() const; // empty: all are owned
    Routine FillStars();
    void ShowStars(int count) const;

    std::string carToSelect; // that was in the last one
};

// On the text that tells what brings it.
class StarCrateTask : public Component
{
    COMPONENT(StarCrateTask)

private:
    void OnStart() override;
    void Write();
};
