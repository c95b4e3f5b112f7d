#pragma once

#include "engine/record/Type.h"

namespace game {

/// Records for whoever looks at a popup that nobody has played for: the first that the account or the rows have, else one made up from
/// what its members are called. Numbers and names differ from one made up to the next, as in a list.
class Samples {
public:
    template <class R>
    static Ptr<R> Of() {
        if (const void* found = Find(R::Type)) return *static_cast<const Ptr<R>*>(found);
        return MadeUp<R>();
    }
    template <class R>
    static Ptr<R> MadeUp() {
        const auto record = std::make_shared<R>();
        Fill(record.get(), R::Type);
        return record;
    }
    /// Of a company that nobody leads, in the language that is read.
    static String CompanyName(size_t which);

private:
    static const void* Find(const RecordType& wanted);  // the Ptr that holds it
    static void Fill(void* record, const RecordType& type, int depth = 0);
};

}  // namespace game
