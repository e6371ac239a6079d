// The places of the city on the minimap.
#pragma once

#include "engine/ui/group.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "framework/game/newest.h"
#include "framework/localisation/localisable.h"

class MinimapIcon;

// A place that the map shows, with its name. The map makes an icon for it.
class MiniMapItem : public Newest<MiniMapItem>
{
    COMPONENT(MiniMapItem)

public:
    LocalisableText buildingName;
    Ref<Sprite> picture;   // none: the icon's own
    Color color;           // of the disc below it
    float size = 48;       // of that disc, units
    float reach = 50;      // metres from the end of the way there, at which one has arrived
    bool isAtKerb = false; // one has to come on its side of the street, and to stop
    Ref<MinimapIcon> icon;

    static const std::vector<Ref<MiniMapItem>>& All() { return alive; }

private:
    void OnDestroy() override;
};

// The player taps it to see its name, and in free drive to be led there.
class MinimapIcon : public Component
{
    COMPONENT(MinimapIcon)

public:
    Ref<Image> TargetGraphic;
    Ref<Object> textAreaBackground; // the bubble with the name
    Ref<Text> InfoText;
    Ref<engine::Group> infoAlpha;
    Ref<Image> CircleAreaRect; // around the place; may be none
    Ref<Sprite> DeathIcon;
    float DestroyIn = 5; // seconds that a dying icon stays

    Ref<Object> WorldPosition; // the place
    std::string infoKey;       // of its name
    float reach = 50;          // as the place has it, like the next one
    bool isAtKerb = false;

    void Init(MiniMapItem& item);
    void SetText(const std::string& info);
    void SetIcon(Sprite* picture) { TargetGraphic->sprite = picture; }
    void SetCircleArea(float size, Color AreaColor); // units
    void HideCircleArea();
    void DestroyIcon(bool inmediate, Sprite* death = nullptr);
    void OnInteract() { OnInteract(!isTextOpen); }
    void OnInteract(bool open); // its name fades in or out
    void ShowText();            // it was tapped
    void HideText() { OnInteract(false); }

private:
    void OnCreate() override;
    void OnDisable() override;
    Routine Fade(bool open);

    bool isTextOpen = false;
    Routine HideSoon();

    RoutineHandle fading;
};
