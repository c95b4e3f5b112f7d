#pragma once

#include <atomic>

#include "data/BalanceManager.h"

namespace game {

/// Decodes a set of files on threads of its own, the largest first.
class BalanceDataLoader {
public:
    static constexpr const char* AdventureCoreData = "AdventureCoreData";

    /// Asked once a frame, or waited for on another thread than the main one. The others are final once `isDone` is true.
    struct LoadRequest {
        std::atomic<bool> isDone = false;
        String errorFileName;  // null: no file has failed
        Dict<String, Ptr<void>> outDataSet;
        bool IsSuccess() const { return errorFileName.IsNull(); }
        bool IsError() const { return !IsSuccess(); }
    };
    static Ptr<LoadRequest> LoadMulti(RawBalanceData srcDataSet, int workers = 0);  // 0: as many as there are processors

    /// One container from its file's bytes, of exactly the class that its name says. Null when it is damaged or another one.
    static Ptr<void> Load(const String& fileName, const List<uint8_t>& bytes);

    /// Reads the story's file, which has a form of its own. Set by the adventure rules; without them its bytes are kept as they are.
    static inline Func<Ptr<void>(const List<uint8_t>& bytes)> adventureReader;
};

}  // namespace game
