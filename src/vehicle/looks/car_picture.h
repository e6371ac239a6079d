// Shows a car in the Image beside it, as if it stood on a turntable there.
#pragma once

#include "engine/render/texture.h"
#include "engine/ui/sprite.h"
#include "garage/catalogue/car_spawner.h"

class CarPicture : public CarSpawner
{
    COMPONENT(CarPicture)

public:
    Ref<Object> stage; // a template: "Place" for the car, and "Turn/Camera", which goes around it
    float speed = 12;  // degrees a second

    void Show(const std::string& car);
    const std::string& Wanted() const { return wanted; } // the car that it shows, or that is to come
    Object* Car() const { return shown.Get(); }          // none while it comes

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void OnFrame() override;
    void BuildStage();
    void Frame(const Bounds& body, float height) const; // metres

    Ref<Object> built, shown;
    std::string wanted; // car
    std::unique_ptr<RenderTexture> picture;
    std::unique_ptr<Sprite> sprite;
};
