/*
 * Shows a piece with its level, card count, abilities and what the next level would add. OnRefresh
 * draws the piece and calls RefreshCardNum, which can also be called alone when only the cards
 * have changed. Both hold the level against maxChessActorLevel, and at that level gains are blank
 * and the bar is full.
 */
#include "screens/chess/UIChessActorInfo.h"

#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/MayLack.h"
#include "screens/chess/ChessMgrView.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIChessActorInfo, labelInfoCardNum, labelBarCardNum, progressForeground, labelFormatters, switchers)
MAY_LACK(UIChessActorInfo, labelBarCardNum, progressForeground)
MEMBERS(UIChessActorListElem)
MEMBERS(UIChessActorList)

void UIChessActorInfo::RefreshCardNum() {
    const ChessBalanceData& rows = ChessRows();
    const ChessActorSchema& actor = *Source();
    const int32_t needed = rows.GetReqCardNumByLevel(actor.level);
    const bool canRise = actor.level < rows.maxChessActorLevel;
    Write(labelInfoCardNum, Format("{0:N0}", actor.cardNum));
    Write(labelBarCardNum, canRise ? Format("{0:N0}/{1:N0}", actor.cardNum, needed) : String("MAX"));
    if (!progressForeground) return;
    // With 30 cards of 40 needed the share is 0.75; 50 of 40 is cut to 1. The highest level, or a
    // need of 0, gives 1 and avoids the division.
    const float share = canRise && needed > 0 ? Clamp01(float(actor.cardNum) / float(needed)) : 1;
    // The sprite is chosen by the same share that fills the bar, so both change together.
    progressForeground->SetSprite(ChessDescTool::GetCardProgressForegroundSpriteNmae(share));
    progressForeground->SetFillAmount(share);
}

void UIChessActorInfo::OnRefresh() {
    const ChessPiece piece = Source() ? ChessPiece{Source()->race, Source()->level} : ChessPiece{};
    const ChessRaceData* race = piece.Data();
    if (!race) return;
    ShowPiece(*race, race->attr);
    RefreshCardNum();
    const bool canRise = piece.level < ChessRows().maxChessActorLevel;
    const auto gain = [&](ChessAbilityType type) -> FormatValue {
        // Above the highest level there is nothing to compare with, so the gain stays empty.
        if (!canRise) return String(Empty);
        // The gain is the difference between two whole pieces: 120 at this level and 135 at the
        // next read "+15".
        return Format("+{0:N0}", ChessPiece{piece.race, piece.level + 1}.Ability(type) - piece.Ability(type));
    };
    using Value = LabelFormatterValueType;
    using Condition = LabelFormatterConditionType;
    AnswerLayout([&](Value value) -> FormatValue {
        switch (value) {
            case Value::HpGain:
                return gain(ChessAbilityType::Hp);
            case Value::AttackGain:
                return gain(ChessAbilityType::Attack);
            case Value::DefenseGain:
                return gain(ChessAbilityType::Defense);
            default:
                return piece.Tell(value);
        }
    }, [&](Condition condition) {
        if (condition == Condition::Always) return true;
        const Ptr<ChessActorSchema> own = Team().FindChessActorByRaceType(piece.race);
        // Any condition but Always needs the team to have the piece. For HaveActor that is enough;
        // otherwise ChessMgrView decides whether it can rise.
        return own && (condition == Condition::HaveActor || ChessMgrView::CanLevelUpChessActor(own.get(), false));
    });
}

}  // namespace game
