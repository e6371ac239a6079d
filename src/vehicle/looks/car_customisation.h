// How the player has changed this car: shows the chosen options, wherever the car stands, and is there to try on, buy and
// choose others. Stands beside the CarModel. Options are counted from 0; -1 is what the car came with.
#pragma once

#include "engine/render/line_renderer.h"
#include "framework/game/newest.h"
#include "garage/customise/car_options.h"
#include "services/firebase_helper.h"
#include "vehicle/looks/car_model.h"

class CarCustomisation : public Newest<CarCustomisation>
{
    COMPONENT(CarCustomisation)

public:
    // What there is, by its names: the pictures of Pictures/Decals, the templates of Cars/Rims and Cars/Spoilers. The last
    // rims and the last spoiler take the place of those that the car has anyway.
    std::vector<std::string> decals, rims, spoilers;
    std::string ownRim;
    std::vector<Color> neons;
    Ref<Object> SpoilerAnchor;
    std::vector<Ref<Object>> ownSpoilers; // which a bought one takes the place of
    Vector3 spoilerSize{1};               // where it stands on a narrow roof
    Ref<LineRenderer> _glow;              // of the neon, on the road
    std::optional<int> othersColor;       // of a car that isn't the player's: all that it wears

    const CarOptions* Options() const { return options ? &*options : nullptr; } // none for a car without a record

    void Show(CustomiseOptions kind, int option); // tries it on
    void ApplyCustomOptions();                    // shows what was chosen again

    // An option was tapped: the car wears it, and keeps it if it is the player's.
    void OptionClicked(CustomiseOptions kind, int option);
    // A dialog says where there isn't enough.
    void SpendToSetOption(CustomiseOptions kind, int option, PriceOptions currency);
    void WatchVideoToSetOption(CustomiseOptions kind, int option);
    void ResetOptions(CustomiseOptions kind);
    void ResetAll();

    Event<CustomiseOptions> OptionSelected; // and stored
    Event<> VideoCountUpdated;              // one of several was watched

    // On whichever car. It shows the option after that.
    static inline Event<const CarOptions&, CustomiseOptions, int> tapped;
    static inline Event<CustomiseOptions> wantsVideo; // for one of these

    // For palettes: a name in Pictures/Options, empty for plain colours.
    std::string Picture(CustomiseOptions kind, int option) const;
    Color Swatch(CustomiseOptions kind, int option) const;

    void CarSelectAnalyticsEvent(AnalyticsEvent& event) const; // tells it what the car wears

private:
    void OnCreate() override;
    void OnStart() override;
    void Bind();

    void Paint();
    void SetRims(int option);
    void SetSpoiler(int option);
    void PaintSpoilers(const Ref<Material>& paint, bool isOwn);
    void SetNeonLights(int option);
    void Selected(CustomiseOptions kind);

    std::optional<CarOptions> options;
    std::vector<Ref<Object>> shownSpoilers; // of its own
    Ref<Object> _currentSpoiler;
    int color = 0, decal = -1; // which the car shows
};
