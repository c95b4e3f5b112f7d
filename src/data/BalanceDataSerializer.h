#pragma once

#include <span>

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace engine {
struct RecordType;
}

namespace game {

/// The front of a data file: how its body is coded, then the root record's class.
///
/// "***Lib:Compiled*" + length-prefixed class name + compiled record. A file without the front, or with coding Binary, holds no container:
/// only the story's own file is kept so, and it has a reader of its own.
struct BalanceDataSerializer {
    enum class Lib : int32_t { Binary, Compiled };

    static bool IsStartingWithCodingHeader(std::span<const uint8_t> bytes);
    static List<uint8_t> AddCodingHeaderToBytes(std::span<const uint8_t> bytes, Lib lib);
    /// Leaves `bytes` at the body's first byte. Throws for a broken front.
    static Lib GetCodingAndSkipHeader(std::span<const uint8_t>& bytes);

    /// The classes whose records can be a file's root: the containers and the world's map. Null for all others: text from a file never
    /// chooses among all classes.
    static const RecordType* FindRootType(std::string_view name);
    /// A container from its body. Null, with the reason logged, when the class is none of the known ones or the data are damaged.
    static Ptr<void> ReadCompiled(std::span<const uint8_t> body, const RecordType** type);
    static Ptr<void> Read(std::span<const uint8_t> file, const RecordType** type);
    static List<uint8_t> WriteCompiled(const RecordType& type, const void* record);
};

}  // namespace game
