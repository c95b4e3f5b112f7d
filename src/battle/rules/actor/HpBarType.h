#pragma once

#include <cstdint>

namespace engine {
struct EnumType;
}

namespace game {

/// How an actor's health is shown. A big boss has a gauge of the screen's own.
enum class HpBarType : int32_t { None, Auto, Large, Small, Boss, BigBoss };
const engine::EnumType* EnumNames(const HpBarType*);

}  // namespace game
