#pragma once

#include "data/GotchaRecords.h"
#include "screens/parts/flow/RequestSequence.h"

// What players draw, and what draws need.

namespace game {

/// One draw: free when that is due. Its cards are turned in the gacha pick view.
class GotchaSequence : public RequestSequence {
public:
    static void Run(const GotchaData* gotchaData, ResultCallback callback);
    explicit GotchaSequence(const GotchaData* gotchaData) : _gotchaData(gotchaData) {}
    /// Room for the most that could come. Says so where the player can do something about it.
    static bool CheckBag(const GotchaData& gotcha);

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    const GotchaData* _gotchaData;
};

/// Several draws of a festival's box.
class EventGotchaSequence : public RequestSequence {
public:
    static void Run(const GotchaData* gotchaData, int32_t cnt, ResultCallback callback);
    EventGotchaSequence(const GotchaData* gotchaData, int32_t cnt) : _gotchaData(gotchaData), _cnt(cnt) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    const GotchaData* _gotchaData;
    int32_t _cnt;
};

/// Draws with tickets. Where the player chooses what comes, the next ticket asks at once, until he has none or has had enough.
class UseGotchaTicketSequence : public RequestSequence {
public:
    static void Run(int32_t itemType, int32_t cnt, ResultCallback callback);
    /// The ticket comes with another request. Only what the player chooses is settled now.
    static void RunDeffered(int32_t itemType, int32_t cnt, DefferedExecutionResultCallback callback);
    UseGotchaTicketSequence(int32_t itemType, int32_t cnt) : _itemType(itemType), _cnt(cnt) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    void Choose(const ResultCallback& report);
    void Present(const ResultCallback& report, const GameResources& rewards, const GameResources& bonusRewards, int32_t bonusCnt);

    int32_t _itemType, _cnt;
    int32_t _packIdx = -1, _groupIdx = -1, _unitIdx = -1, _selectedRace = -1;
    const GotchaData* _gotchaData = nullptr;
};

/// What is to be bought takes more Amber than there is: asks whether to go where some can be got. The callback then hears false.
void OfferAmber(const char* question, RequestSequence::ResultCallback callback);

/// Star pins for Amber. Whoever starts it has asked already.
class ChargeGotchaCoinSequence : public RequestSequence {
public:
    static void Run(int32_t amount, ResultCallback callback);
    explicit ChargeGotchaCoinSequence(int32_t amount) : _amount(amount) {}
    GameResources Resources() const;

protected:
    void PreCheck(ResultCallback report) override { CheckResources(report, Resources()); }
    void Execute(ResultCallback report) override;

private:
    int32_t _amount;
};

/// Titbits for Amber, as many as are lacking.
class ChargePetCoinSequence : public RequestSequence {
public:
    static void RunFor(int32_t lacking, ResultCallback callback);
    explicit ChargePetCoinSequence(int32_t count) : _count(count) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _count;
};

/// What the player wishes for in his own deck.
class SetGotchaItemPickUnitSequence : public RequestSequence {
public:
    using Units = List<Ptr<GotchaItemPickUnitSchema>>;
    static void Run(int32_t gotchaId, const Units& units, ResultCallback callback);
    SetGotchaItemPickUnitSequence(int32_t gotchaId, const Units& units) : _gotchaId(gotchaId), _units(units) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _gotchaId;
    Units _units;
};

}  // namespace game
