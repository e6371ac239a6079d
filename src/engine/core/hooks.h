// The calls that the engine makes into a component. A frame visits only the components that override one.
#pragma once

#include <cstdint>

// clang-format off
#define ENGINE_HOOKS(X)                                                                                                \
    X(OnCreate) X(OnEnable) X(OnStart) X(OnFrame) X(OnLateFrame) X(OnFixedStep) X(OnDisable) X(OnDestroy) X(OnPause)   \
    X(OnFocus) X(OnQuit) X(OnTriggerEnter) X(OnTriggerStay) X(OnTriggerExit) X(OnCollisionEnter) X(OnCollisionStay)    \
    X(OnCollisionExit) X(OnVisible) X(OnInvisible) X(OnPointerEnter) X(OnPointerExit) X(OnPointerDown) X(OnPointerUp)  \
    X(OnPointerClick) X(OnDragBegin) X(OnDrag) X(OnDragEnd)
// clang-format on

namespace engine
{

enum class Hook : uint8_t {
#define X(name) name,
    ENGINE_HOOKS(X)
#undef X
};

// One bit for each hook.
using HookSet = uint64_t;
constexpr HookSet HookBit(Hook hook) { return HookSet(1) << static_cast<int>(hook); }

}
