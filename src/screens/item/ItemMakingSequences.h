#pragma once

#include "data/ForgeRecords.h"
#include "screens/parts/item/BagSequences.h"

// Things that come of other things.

namespace game {

/// Makes `count` pieces by a recipe. Some recipes take one more thing, which the player has chosen.
class CraftItemSequence : public RequestSequence {
public:
    using CraftItemCallback = OwnedCallback<bool, Ptr<GameResourceData>>;  // whether it worked, and what was made
    static void Run(int32_t itemType, int32_t selectedHeroBonusType, int32_t selectedRaceType, const Ptr<ItemSchema>& customItemCost,
                    int32_t count, CraftItemCallback craftItemCallback, ResultCallback callback = {});
    CraftItemSequence(int32_t itemType, const ItemCraftData::Choice& choice, const Ptr<ItemSchema>& customItemCost, int32_t count,
                      CraftItemCallback callback);

protected:
    void PreCheck(ResultCallback report) override;
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _itemType;
    ItemCraftData::Choice choice;
    Ptr<ItemSchema> _customItemCost;
    int32_t _count;
    CraftItemCallback _craftItemCallback;
    const ItemCraftData* recipe;
};

/// Several of one kind and rarity become one that is better.
class MixItemSequence : public PartingSequence {
public:
    enum class MixKindType : int32_t { Talisman, ElStone, Pet };  // whose words are used
    using MixCallback = OwnedCallback<bool, Ptr<GameResourceData>>;
    static void Run(const List<Ptr<ItemSchema>>& items, MixKindType mixKindType, MixCallback callback);
    MixItemSequence(const List<Ptr<ItemSchema>>& items, MixKindType kind) : PartingSequence(items), _mixKindType(kind) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    MixKindType _mixKindType;
    Ptr<GameResourceData> _resultReward;
};

/// Takes things apart into materials.
class DisassembleItemsSequence : public RequestSequence {
public:
    using DisassembleItemCallback = OwnedCallback<bool, GameResources>;
    static void Run(const List<Ptr<ItemSchema>>& materialSchemas, DisassembleItemCallback disassembleItemCallback,
                    ResultCallback callback = {});
    DisassembleItemsSequence(const List<Ptr<ItemSchema>>& items, DisassembleItemCallback callback)
        : _materialSchemas(items), _disassembleItemCallback(std::move(callback)) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    List<Ptr<ItemSchema>> _materialSchemas;
    DisassembleItemCallback _disassembleItemCallback;
};

}  // namespace game
