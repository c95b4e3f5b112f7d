#pragma once

#include <span>

#include "engine/model/StatePlayer.h"

namespace engine {

/// Where all bones are, as matrices from the model's space at rest to its space now; what DrawItem::bones takes.
void PoseBones(const StatePlayer& player, const Costume& costume, std::span<Mat4> bones);

/// Where one bone is in the model's space: the same whether the figure is drawn or not, and cheap when it isn't.
Mat4 BoneAt(const StatePlayer& player, const Costume& costume, int bone);
Mat4 SocketAt(const StatePlayer& player, const Costume& costume, const Socket& socket);

}  // namespace engine
