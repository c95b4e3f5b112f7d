#pragma once

namespace engine {

/// The finger of the mouse's other button. The interface doesn't hear of it, only Application::SystemEvent does.
inline constexpr int SecondButton = -2;

}  // namespace engine
