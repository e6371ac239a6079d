#include "core/services/heap_memory_allocation.h"

#include <malloc.h>

SCENE_OPERATIONS(HeapMemoryAllocation, GCCollect)

void HeapMemoryAllocation::GCCollect() { malloc_trim(0); }
