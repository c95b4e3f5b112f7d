#pragma once

#include "account/social/MailSchemaUtil.h"
#include "screens/parts/flow/RequestSequence.h"

namespace game {

/// Takes what lies in letters: in one, or in all that can be taken together. Those with draws are opened one by one.
class ConfirmMailSequence : public RequestSequence {
public:
    static void Run(const Ptr<MailSchema>& mail, ResultCallback callback);
    static void Run(const List<Ptr<MailSchema>>& mails, ResultCallback callback);
    /// The account has more than before.
    static Event<>& MailConfirmed();

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    void TakeOne(const ResultCallback& report);
    void TakeNext(size_t index, const ResultCallback& report);
    template <class Show>
    void Take(const Ptr<MailSchema>& mail, const ResultCallback& report, Show show);

    List<Ptr<MailSchema>> _mails;
    bool _isSingle = false;
    GameResources _received = Empty;
    bool _hasFailed = false;
};

}  // namespace game
