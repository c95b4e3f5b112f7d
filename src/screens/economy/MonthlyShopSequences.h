#pragma once

#include "data/ShopRecords.h"
#include "screens/parts/flow/RequestSequence.h"

// The monthly shop's shelves: what lies there, and getting something else.

namespace game {

/// One piece from a shelf, for one of its prices.
class BuyMonthlyShopProductSequence : public RequestSequence {
public:
    static void Run(int32_t slotId, int32_t costId, ResultCallback callback);
    BuyMonthlyShopProductSequence(int32_t slotId, int32_t costId) : _slotId(slotId), _costId(costId) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void PostCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    Ptr<GameResourceData> Cost() const;
    int32_t _slotId, _costId;
    Ptr<GameResourceData> _asked;  // the thing that was named
};

/// A new month has begun: what is left stays, with all its pieces.
class RefreshMonthlyShopSequence : public RequestSequence {
public:
    static void Run(ResultCallback callback);

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;
};

/// Something else for a shelf. `onPreExcute` hears right before the server is asked.
class ResetMonthlyShopSlotSequence : public RequestSequence {
public:
    enum class Way : int32_t { Free, Advert, Cost };
    ResetMonthlyShopSlotSequence(int32_t slotId, Way way, Func<void()> onPreExcute)
        : _slotId(slotId), _way(way), _onPreExcute(std::move(onPreExcute)) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void PostCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    template <class R>
    void SendReset(const ResultCallback& report);
    void WatchAdvert(const ResultCallback& report);

    int32_t _slotId;
    Way _way;
    Func<void()> _onPreExcute;
    Ptr<GameResourceData> _asked;  // the thing that was to go
};

#define RESET(Name, way)                                                                                                 \
    struct ResetMonthlyShopSlotBy##Name##Sequence {                                                                      \
        static void Run(int32_t slotId, Func<void()> onPreExcute, RequestSequence::ResultCallback callback) {            \
            StartFlow<ResetMonthlyShopSlotSequence>(std::move(callback), slotId, ResetMonthlyShopSlotSequence::Way::way, \
                                                    std::move(onPreExcute));                                             \
        }                                                                                                                \
    };
RESET(Free, Free)
RESET(Ad, Advert)
RESET(Cost, Cost)
#undef RESET

}  // namespace game
