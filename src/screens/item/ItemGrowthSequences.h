#pragma once

#include "data/RewardRecords.h"
#include "screens/parts/flow/RequestSequence.h"

// How one thing grows: by what it is fed, by costs, or by another of its kind.

namespace game {

/// A flow about one thing and, where it needs one, another that is used up for it.
class ItemSequence : public RequestSequence {
public:
    explicit ItemSequence(const Ptr<ItemSchema>& item, const Ptr<ItemSchema>& mat = nullptr) : _item(item), _mat(mat) {}

protected:
    static String IdOf(const Ptr<ItemSchema>& item) { return item ? item->_id : String(); }
    /// Every hero to whom the thing is matched has to suit the material, too.
    bool SuitsSameHeroes() const;

    Ptr<ItemSchema> _item, _mat;
};

/// Feeds it. Of a stack that is used several times there are as many copies, each of one piece.
class EnchantItemSequence : public ItemSequence {
public:
    static void Run(const Ptr<ItemSchema>& itemSchema, const List<Ptr<ItemSchema>>& materialSchemas, ResultCallback callback);
    EnchantItemSequence(const Ptr<ItemSchema>& item, const List<Ptr<ItemSchema>>& materials)
        : ItemSequence(item), _materialSchemas(materials) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    List<Ptr<ItemSchema>> _materialSchemas;
};

/// One rarity more, and level 1 again.
class UpgradeItemSequence : public ItemSequence {
public:
    static void Run(const Ptr<ItemSchema>& matItem, ResultCallback callback);
    using ItemSequence::ItemSequence;

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;
};

class LevelUpItemAwakeningLevelSequence : public ItemSequence {
public:
    static void Run(const Ptr<ItemSchema>& item, const Ptr<ItemSchema>& mat, ResultCallback callback);
    using ItemSequence::ItemSequence;

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;
};

/// Tries to make one option stronger.
class EnchantItemPotentialSequence : public ItemSequence {
public:
    enum class ResultType : int32_t { Error, Success, Failed };  // Failed: the option stayed as it was
    using PotentialCallback = OwnedCallback<ResultType>;
    static void Run(const Ptr<ItemSchema>& item, const Ptr<ItemSchema>& mat, int32_t targetIdx, PotentialCallback callback);
    EnchantItemPotentialSequence(const Ptr<ItemSchema>& item, const Ptr<ItemSchema>& mat, int32_t targetIdx)
        : ItemSequence(item, mat), _targetIdx(targetIdx) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _targetIdx;
    bool _success = false;
};

/// Offers another option in the place of one. The player then keeps the new or the old.
class TryItemOpChangeSpecialSequence : public ItemSequence {
public:
    static void Run(const Ptr<ItemSchema>& item, int32_t changeIdx, ResultCallback callback);
    TryItemOpChangeSpecialSequence(const Ptr<ItemSchema>& item, int32_t changeIdx) : ItemSequence(item), _changeIdx(changeIdx) {}

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    int32_t _changeIdx;
};
class ConfirmItemOpSequence : public ItemSequence {
public:
    static void Run(const Ptr<ItemSchema>& item, bool changeToNewOp, ResultCallback callback);
    ConfirmItemOpSequence(const Ptr<ItemSchema>& item, bool changeToNewOp) : ItemSequence(item), _changeToNewOp(changeToNewOp) {}

protected:
    void PreCheck(ResultCallback report) override;
    /// The first new option that is kept leaves all other groups as they are, for good.
    void Ask(ResultCallback report) override;
    void Execute(ResultCallback report) override;

private:
    bool _changeToNewOp;
};

/// Mends what tries have worn out: of changing options, or of making one stronger.
class ChargeItemOpDurSequence : public ItemSequence {
public:
    static void Run(const Ptr<ItemSchema>& item, ResultCallback callback);
    using ItemSequence::ItemSequence;

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;
};
class ChargeItemPotenEncDurSequence : public ItemSequence {
public:
    static void Run(const Ptr<ItemSchema>& item, ResultCallback callback);
    using ItemSequence::ItemSequence;

protected:
    void PreCheck(ResultCallback report) override;
    void Execute(ResultCallback report) override;
};

}  // namespace game
