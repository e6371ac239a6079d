#include "engine/core/runtime.h"

#include <malloc.h>

// A level frees what the next one needs again. To ask the system for it page by page takes half as long as building a city, so the
// game keeps it.
static void KeepFreeMemory()
{
    constexpr int Megabyte = 1 << 20;
    mallopt(M_TRIM_THRESHOLD, 512 * Megabyte);
    mallopt(M_TOP_PAD, 64 * Megabyte);
    mallopt(M_MMAP_THRESHOLD, 32 * Megabyte);
}

BEFORE_FIRST_SCENE(KeepFreeMemory)
