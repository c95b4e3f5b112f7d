/*
 * Holds what panels of pieces share, and the panels for the pieces of a duel. ChessPiece answers
 * questions about a race at a level, so a panel can turn its own record into one and pass the
 * layout's questions to Tell. UIChessPieceInfo draws the pictures for whatever source type it is
 * given, and leaves it to the derived class to call ShowPiece from its refresh.
 */
#pragma once

#include "account/modes/ChessDescTool.h"
#include "chess/net/ChessGame.h"
#include "engine/ui/UISprite.h"
#include "ui/UIAsyncTexture.h"
#include "ui/UIInfo.h"
#include "ui/UIList.h"

namespace game {

/// What panels of pieces tell, whatever record they show: the account's, or a duel's.
struct ChessPiece {
    // No copy of the race's data is kept: Name and Tier look it up again when asked and are empty
    // for an unknown race.
    int32_t race = 0, level = 0;
    const ChessRaceData* Data() const;
    String Name() const;
    String Tier() const;
    int32_t Ability(ChessAbilityType type) const;
    ChessStrength Strength() const { return {Ability(ChessAbilityType::Attack), Ability(ChessAbilityType::Hp)}; }

    /// What any panel of a piece answers its layout. The values have the same names in each of them.
    template <class Value>
    FormatValue Tell(Value value) const {
        // Works with any enum that has these names, whatever their numbers; one that lacks a name
        // doesn't compile. Values not listed, such as None, give an empty text.
        switch (value) {
            case Value::Name:
                return Name();
            case Value::Tier:
                return Tier();
            case Value::Level:
                return level;
            case Value::Hp:
                return Ability(ChessAbilityType::Hp);
            case Value::Attack:
                return Ability(ChessAbilityType::Attack);
            case Value::Defense:
                return Ability(ChessAbilityType::Defense);
            case Value::AttackSpeed:
                return Ability(ChessAbilityType::AttackSpeed);
            default:
                return String(Empty);
        }
    }
};

/// Face, tier and element of a piece.
template <class SourceT>
class UIChessPieceInfo : public UIInfo<SourceT> {
    COMPONENT(UIChessPieceInfo, UIInfo<SourceT>)
protected:
    // The three parts are optional. With a tier of 0 the tier's sprite is left as it was.
    void ShowPiece(const ChessRaceData& race, ChessAttr attr) {
        if (sprTier && race.tier > 0) sprTier->SetSprite(ChessDescTool::GetTierSpriteName(race.tier));
        if (sprAttr) sprAttr->SetSprite(ChessDescTool::GetAttrSpriteName(attr));
        if (!texPortrait) return;
        // The base depends on SourceT, so its members are found just through this->, and GetOrAdd
        // needs the word template. An inactive object passes -1 instead of its refresh order.
        const int32_t order = this->Object().IsActive() ? this->refreshOrder : -1;
        this->Object().template GetOrAdd<UIAsyncTexture>().LoadChessPortrait(order, {texPortrait}, race.race, 0);
    }

    Ref<UITexture> texPortrait;
    Ref<UISprite> sprTier, sprAttr;
};
TEMPLATE_MEMBERS((class SourceT), UIChessPieceInfo, (SourceT), texPortrait, sprTier, sprAttr)

/// A piece of a duel, or of its draft.
struct UIChessGameActorInfoParam : UIParam {
    explicit UIChessGameActorInfoParam(bool leads) : isLeader(leads) {}
    // Comes as a parameter, because the panel doesn't take it from the piece's record. Without a
    // parameter nobody leads.
    bool isLeader;
};
// The value names it lists for its layout have to match the cases of ChessPiece::Tell.
class UIChessGameActorInfo : public UIChessPieceInfo<ChessGameActor> {
    COMPONENT(UIChessGameActorInfo, UIChessPieceInfo<ChessGameActor>)
    LAYOUT_ASKS((None, Name = 100, Tier = 105, Level = 110, Hp = 200, Attack = 210, Defense = 220, AttackSpeed = 230),
                (Always, IsLeader = 100, IsEmpty = 110))
protected:
    void OnRefresh() override;
};
class UIChessGameActorListElem : public UIChessGameActorInfo {
    COMPONENT(UIChessGameActorListElem, UIChessGameActorInfo)
protected:
    void OnRefresh() override;

private:
    Ref<GameObject> stateExist, stateEmpty;
};
class UIChessGameActorList : public UIList<UIChessGameActorListElem, ChessGameActor> {
    COMPONENT(UIChessGameActorList, UIList<UIChessGameActorListElem, ChessGameActor>)
};

}  // namespace game
