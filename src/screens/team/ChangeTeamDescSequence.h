#pragma once

#include "screens/parts/flow/RequestSequence.h"

namespace game {

/// Changes what others read of the company.
class ChangeTeamDescSequence : public RequestSequence {
public:
    static void Run(const String& desc, ResultCallback callback);
    explicit ChangeTeamDescSequence(const String& text) : desc(text) {}

    /// Chat knows which words nobody wants to read, and says so here. Until then all are welcome.
    static inline Func<bool(const String&)> isBannedWord;

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    String desc;
};

}  // namespace game
