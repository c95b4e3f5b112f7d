#pragma once

#include <memory>

namespace engine {

/// A shared record or resource; may be absent. Objects of a scene are held by Ref instead.
template <class T>
using Ptr = std::shared_ptr<T>;

}  // namespace engine
