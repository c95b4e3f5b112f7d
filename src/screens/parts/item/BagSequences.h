#pragma once

#include "data/RewardRecords.h"
#include "screens/parts/flow/RequestSequence.h"

// What players do with what lies in their bags.

namespace game {

/// Sells some of one stack, or one piece. Whoever starts it has asked already.
class SellItemInBagSequence : public RequestSequence {
public:
    static void Run(const Ptr<ItemSchema>& itemSchema, int32_t amount, ResultCallback callback);
    SellItemInBagSequence(const Ptr<ItemSchema>& itemSchema, int32_t amount) : _itemSchema(itemSchema), _amount(amount) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    Ptr<ItemSchema> _itemSchema;
    int32_t _amount;
};

/// A flow after which things are gone. Before the pet that walks with the company goes with them, the player is asked.
class PartingSequence : public RequestSequence {
public:
    explicit PartingSequence(const List<Ptr<ItemSchema>>& items) : _items(items) {}

protected:
    void PostCheck(ResultCallback report) override;

    List<Ptr<ItemSchema>> _items;
};

/// Sells several pieces at once.
class SellItemInEquipSequence : public PartingSequence {
public:
    static void Run(const List<Ptr<ItemSchema>>& items, ResultCallback callback);
    using PartingSequence::PartingSequence;

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;
};

/// One more step for one bag. `contextName` is the tab by which the player knows it.
class ExtendBagSizeSequence : public RequestSequence {
public:
    static void Run(int32_t bagId, const String& contextName, ResultCallback callback);
    ExtendBagSizeSequence(int32_t bagId, const String& contextName) : _bagId(bagId), _contextName(contextName) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void PostCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _bagId;
    String _contextName;
};

/// What is locked can't be sold, fed or taken apart.
class LockItemSeqeunce : public RequestSequence {
public:
    static void Run(const String& itemId, bool locked, ResultCallback callback);
    LockItemSeqeunce(const String& itemId, bool locked) : _itemId(itemId), _locked(locked) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    String _itemId;
    bool _locked;
    Ptr<ItemSchema> _itemSchema;
};

}  // namespace game
