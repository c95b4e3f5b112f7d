#pragma once

#include <memory>
#include <vector>

#include "core/Game.h"

namespace game {

/// Lets a collection be walked while callbacks change it: each walk has a copy of its own, and the copies' memory is kept for the next.
template <class T>
class AdventureForEachStack {
public:
    template <class Source>
    std::vector<T>& Push(const Source& source) {
        if (size_t(++stackIndex) == listStack.size()) listStack.push_back(std::make_unique<std::vector<T>>());
        std::vector<T>& list = *listStack[size_t(stackIndex)];
        list.insert(list.end(), std::begin(source), std::end(source));
        return list;
    }
    void Pop() { listStack[size_t(stackIndex--)]->clear(); }
    bool IsWalking() const { return stackIndex >= 0; }

    /// Push, a call for each, Pop.
    template <class Source, class F>
    void ForEach(const Source& source, F&& each) {
        const Walk walk{*this, Push(source)};
        for (const T& item : walk.list) each(item);
    }

private:
    struct Walk {
        AdventureForEachStack& stack;
        const std::vector<T>& list;
        ~Walk() { stack.Pop(); }
    };
    std::vector<std::unique_ptr<std::vector<T>>> listStack;
    int stackIndex = -1;
};

}  // namespace game
