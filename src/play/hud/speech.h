// What the instructor says, and when: one sentence at a time. speech.cpp begins with the table of what lets what in.
//
//     speech.Say({.mood = Mood::Calm, .notice = Notice::Of("Rules.Astray")}, time::Now());
//     const Speech::Remark* said = speech.At(time::Now());
//
// It knows neither panels nor a clock. How long a sentence stays is up to its panel, which tells when it has gone.
#pragma once

#include "vehicle/drive/notice.h"

#include <limits>
#include <vector>

class Speech
{
public:
    enum class Panel { Notice, Reward, Blinkers };
    struct Remark
    {
        Mood mood = Mood::Calm;
        Notice notice;
        Panel panel = Panel::Notice;
        int coins = 0;                   // on the panel for them
        std::vector<Notice> before = {}; // praised in the same breath

        std::string Words() const; // a line for each praise
    };

    void Say(const Remark& remark, double now); // or later, or never
    const Remark* At(double now);               // none: he is silent
    const Remark* Said() const { return isSaying ? &said : nullptr; }
    int Count() const { return count; } // of what was said so far

    void SetImportant(bool isImportant) { said.notice.isImportant = isImportant; } // what stands there now
    void End() { isSaying = false; }
    void Forget(); // also what waits

private:
    static constexpr double Forever = std::numeric_limits<double>::infinity();
    struct Waiting
    {
        Remark remark;
        bool forSilence = false;
        double until = Forever; // then nobody knows any more what it was about
    };

    double MayFollow(const Remark& next) const;
    void WaitForSilence(const Remark& remark, double now);

    Remark said; // last
    double saidAt = 0;
    bool isSaying = false;
    int count = 0;
    std::vector<Waiting> waiting;
};
