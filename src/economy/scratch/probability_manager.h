// What scratch cards hold. Three places of a card show what it has won; no other prize is seen three times.
//
//     const ProbabilityManager prizes;
//     const PrizeItem& won = prizes.GeneratePrize();
//     for (const PrizeItem* prize : prizes.GenerateFill(won)) ...
#pragma once

#include "economy/currency.h"

struct PrizeItem
{
    std::string prizeName; // says what it is: "Coins2", "blueprint1", "FreeScratch", "Void"
    int prizeProb = 0;     // its weight
    int prizeValue = 0;
    std::string label;
    bool hasPicture = false;

    Amount Pays() const;     // 0 for all that is no money
    bool IsFreeCard() const; // one more card
    bool IsNothing() const;
};

class ProbabilityManager
{
public:
    ProbabilityManager(); // with the studio's table, or the packaged one where nothing can be drawn from that

    const PrizeItem& GeneratePrize() const;
    const PrizeItem* Find(const std::string& name) const;
    std::vector<const PrizeItem*> GenerateFill(const PrizeItem& won) const; // one for each place

private:
    bool Load(const std::string& json);
    bool CanFill() const;

    std::vector<PrizeItem> allPrizes;
    int numberOfPrizesDisplay = 0; // places on a card
};
