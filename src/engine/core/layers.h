// Layers sort objects for physics, rays and cameras. assets/settings/layers.json names them and says which collide.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine
{

namespace layers
{
inline constexpr int Count = 32;
inline constexpr int Default = 0;

// -1 for a name that the settings lack.
int Index(std::string_view name);
bool Collide(int a, int b);
void SetCollide(int a, int b, bool collide);
void LoadSettings();
}

// A set of layers; in authored data a list of names, or "all".
struct LayerMask
{
    uint32_t bits = ~0u;

    bool Has(int layer) const { return bits >> layer & 1; }
    static LayerMask Of(std::initializer_list<std::string_view> names);
    static LayerMask AllBut(std::initializer_list<std::string_view> names);
};

}
