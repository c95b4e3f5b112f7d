#pragma once

#include <atomic>
#include <exception>

#include "data/BalanceManager.h"

namespace game {

/// Keeps the game's data files on the device and takes in new ones.
///
/// An archive must decode as a whole set before anything is written. Its files are then written to a folder beside the old one, which is
/// swapped in when all of them stand: whatever goes wrong, and whenever the program ends, one whole set that works is there. Each file ends
/// with its SHA-256; one that no longer fits it counts as missing, and the next sign-in brings all anew.
class BalanceDataUpdateHelper {
public:
    struct UpdateRequest {
        std::atomic<bool> isDone = false;
        bool result = false;
        std::exception_ptr failure;  // why the files can't be written
    };
    static String extractPath();  // set from the persistent folder; see SetFolder
    static void SetFolder(const String& path);

    static Ptr<UpdateRequest> UpdateBalanceData(List<uint8_t> archive);
    /// Null when the file can't be read.
    static List<uint8_t> LoadFile(const String& path);
    /// All files of the folder that a sign-in loads. False, with its name, when one is missing, damaged or no data file.
    static bool LoadStoredFiles(RawBalanceData& files, String& wrong);

    /// Runs what writes files, again where a failure may pass. Everything that it is given can be repeated. Null: once.
    static inline Func<void(const Func<void()>& work)> fileWork;

private:
    static bool Install(const List<uint8_t>& archive);
    static bool IsFit(const RawBalanceData& files);
    static void Replace(const RawBalanceData& files);
};

}  // namespace game
