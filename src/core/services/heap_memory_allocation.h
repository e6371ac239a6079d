// Gives memory back to the device between two levels.
#pragma once

#include "framework/game/singleton.h"

class HeapMemoryAllocation : public SingletonPersistant<HeapMemoryAllocation>
{
    COMPONENT(HeapMemoryAllocation)

public:
    void GCCollect();
};
