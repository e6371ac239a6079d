#include "vehicle/cameras/car_bounds.h"

#include "engine/render/model_shape.h"
#include "vehicle/looks/cars.h"

Bounds BodyBounds(const Cars* car)
{
    const ModelShape* body = car && car->body ? car->body->Shape() : nullptr;
    return body ? body->bounds : Bounds{{0, 0.73f, 0}, {0.87f, 0.73f, 1.94f}};
}
