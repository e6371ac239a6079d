#include "engine/core/ref.h"

namespace engine
{

Tracked::~Tracked()
{
    if (!life) return;
    life->alive = false;
    if (life->references == 0) delete life;
}

bool Tracked::IsReferenced() const { return life && life->references > 0; }

Tracked::Life* Tracked::Watch()
{
    if (!life) life = new Life;
    return life;
}

}
