#include "engine/core/ref.h"

#include <stdexcept>
#include <string>

namespace engine
{

void detail::ThrowMissing(const char* user)
{
    std::string name(user); // "... [with T = engine::Light]"
    name.erase(name.find_last_of(";]"));
    name.erase(0, name.find_last_of(" :") + 1);
    throw std::runtime_error("its " + name + " isn't there");
}

Tracked::~Tracked() { Forget(); }

void Tracked::Forget()
{
    if (!life) return;
    life->alive = false;
    if (life->references == 0) delete life;
    life = nullptr;
}

bool Tracked::IsReferenced() const { return life && life->references > 0; }

Tracked::Life* Tracked::Watch()
{
    if (!life) life = new Life;
    return life;
}

}
