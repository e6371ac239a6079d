// For parts of a button that its template may leave out.
#pragma once

#include "engine/core/object.h"

inline void Show(const Ref<Object>& part, bool show)
{
    if (part) part->SetActive(show);
}
