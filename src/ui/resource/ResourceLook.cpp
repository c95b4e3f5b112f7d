/*
 * Turns a resource or a possible reward into what a tile shows: a sprite or a face, a name, a
 * description, a rarity and an amount. A resource is sorted by its type, and only the fields that
 * belong to this type are read. A reward is first made into an example resource, goes the same
 * way, and then has its chances, condition and range added. ShowPicture finally puts the result on
 * the widgets; fields that a type leaves unset stay empty.
 */
#include "ui/resource/ResourceLook.h"

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/GotchaDescTool.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/economy/RewardGenDescTool.h"
#include "account/economy/RewardPictures.h"
#include "account/guild/GuildDescTool.h"
#include "account/hero/ActorDescTool.h"
#include "account/item/ItemDescTool.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RaceUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "data/tables/TextureTables.h"
#include "engine/ui/UISprite.h"
#include "text/GameResourceDescTool.h"
#include "text/Localizer.h"

namespace game {
namespace {

String Amount(int32_t count) { return GameResourceDescTool::Point(count, GameResourceDescOption::Locale); }

void SetItem(ResourceLook& look, int32_t itemType, int32_t rarity, int32_t count) {
    look.sprite = RewardPictures::OfItem(itemType, rarity);
    // Equipment keeps the rarity that it came with; other items take the highest one of their
    // table row, or the given one where there is no row. The clamp holds both within 1 to 8, so a
    // rarity of 0 counts as 1.
    const ItemData* data = ItemTypeUtil::IsEquipment(itemType) ? nullptr : RowOf::Item(itemType);
    look.rarity = std::clamp(data ? data->maxRarity : rarity, 1, 8);
    look.name = ItemDescTool::GetItemName(itemType);
    look.about = ItemDescTool::BuildItemDesc(itemType);
    // Such a card has a sprite and a face at once, which makes ShowPicture draw the hero small
    // upon the card. The face is that of costume 0.
    if (ItemTypeUtil::IsActorCard(itemType) && itemType != ItemTypeUtil::ActorCard_Wildcard) {
        const int32_t race = ItemTypeUtil::ActorCardTypeToRaceType(itemType);
        look.face = PortraitTable::Instance().GetTexture(race, 0);
    }
    // For what doesn't stack the amount stays empty, and the reward's overload then leaves out the
    // range as well.
    if (ItemTypeUtil::IsStackable(itemType)) look.amount = Amount(count);
}

void SetFace(ResourceLook& look, int32_t race, int32_t costume, const String& name) {
    look.face = PortraitTable::Instance().GetTexture(race, costume);
    look.name = name;
}

// Some sums have a picture of their own, chosen by type and number; an empty name falls back to
// the general one of the type.
String PointPicture(const GameResourceData& resource) {
    const String large = GameResourceDescTool::BuildPointSprName(GameResourceType(resource.type), resource.point);
    return large.empty() ? RewardPictures::OfPoint(GameResourceType(resource.type)) : large;
}

}  // namespace

void ResourceLook::ShowPicture(UISprite* icon, UITexture* portrait) const {
    constexpr float OnCard = 0.6f;
    const bool hasSprite = !sprite.empty();
    if (icon) {
        icon->SetSprite(sprite);
        // The icon gives way only to a face that stands alone. With neither face nor sprite it
        // stays active.
        icon->Object().SetActive(!face || hasSprite);
    }
    if (portrait) {
        portrait->SetPicture(face);
        portrait->Object().SetActive(face != nullptr);
        // Set in both cases, because the same portrait may have shown a card before and would
        // otherwise stay small.
        portrait->Object().SetLocalScale(hasSprite ? OnCard : 1);
    }
}

ResourceLook ResourceLook::Of(const GameResourceData& resource) {
    using enum GameResourceType;
    ResourceLook look;
    switch (GameResourceType(resource.type)) {
        case Item:
            // An item resource without its item record gives an empty look instead of failing; an
            // actor without his record does the same below.
            if (resource.item)  // a gift without a number is one; a cost may be nothing
                SetItem(look, resource.item->type, resource.item->rarity,
                        std::max(resource.op == int32_t(GameResourceOpType::Cost) ? 0 : 1, resource.item->count));
            break;
        case ChessActorGotcha:
            // The rarity of 1 is only a fallback for when the item's row has none to give. A count
            // of 0 is shown as one.
            SetItem(look, resource.chessActorGotchaItemType, 1, std::max(1, resource.chessActorGotchaItemCount));
            break;
        case Actor:
            if (!resource.actor) break;
            SetFace(look, resource.actor->race, resource.actor->costume, ActorDescTool::GetActorName(resource.actor->race));
            // A hero's grade takes the place of rarity, held within the same 1 to 8 as for items.
            look.rarity = std::clamp(resource.actor->grade, 1, 8);
            look.about = ActorDescTool::BuildActorShortStory(resource.actor->race);
            break;
        case Costume: {
            // One number carries both race and costume, and has to be split before either can be
            // looked up.
            const auto [race, costume] = RaceTypeUtil::SplitRaceAndCostumeType(resource.raceAndCostume);
            SetFace(look, race, costume, ActorDescTool::BuildCostumeNameOfHero(race, costume));
            look.about = Format("{0}\n{1}", Localizer::LTFormat("code.uigameresourceinfo.7", ActorDescTool::GetActorName(race)),
                                ActorDescTool::GetCostumeDesc(race, costume));
            break;
        }
        case ChessActorCard:
            SetFace(look, resource.chessActorCardRace, 0, ActorDescTool::GetActorName(resource.chessActorCardRace));
            if (resource.point > 0) look.amount = Amount(resource.point);  // 0: the piece itself
            break;
        case Gotcha:
            look.sprite = GotchaIconTable::Instance().GetSpriteName(resource.gotchaId);
            look.name = GotchaDescTool::BuildName(GotchaID(resource.gotchaId));
            look.about = GotchaDescTool::BuildDesc(GotchaID(resource.gotchaId));
            break;
        case GuildSquare:
            look.face = GuildSquareThumbnailTextureTable::Instance().GetTexture(resource.guildSquare);  // its sign is the same for all
            // The sign is asked for only when there is no thumbnail, so that the two are never
            // drawn over each other.
            if (!look.face) look.sprite = GuildSquareIconTable::Instance().GetSpriteName(resource.guildSquare);
            look.name = GuildDescTool::BuildGuildSquareName(resource.guildSquare);
            look.about = GuildDescTool::BuildGuildSquareDesc(resource.guildSquare);
            break;
        case GuildMark:
            look.sprite = GuildMarkIconTable::Instance().GetSpriteName(resource.guildMark);
            look.name = GuildDescTool::BuildGuidMarkName(resource.guildMark);
            look.about = GuildDescTool::BuildGuidMarkDesc(resource.guildMark);
            break;
        case GuildOrnament:
            look.sprite = GuildOrnamentIconTable::Instance().GetSpriteName(resource.guildOrnament);
            look.name = GuildDescTool::BuildGuidOrnamentName(resource.guildOrnament);
            look.about = GuildDescTool::BuildGuidOrnamentDesc(resource.guildOrnament);
            break;
        default:
            // Whatever has no case above counts as points: its number is the amount, and is shown
            // even when it is 0.
            look.sprite = PointPicture(resource);
            look.name = GameResourceDescTool::BuildName(GameResourceType(resource.type));
            look.about = GameResourceDescTool::BuildDesc(GameResourceType(resource.type));
            look.amount = Amount(resource.point);
    }
    return look;
}

/// Of which series and rarity a piece of equipment may be. Empty for all else.
static String ChancesOf(const ItemRewardGenData& item) {
    if (!ItemTypeUtil::IsEquipment(item.itemType)) return Empty;
    // Equal ends are named once, others as a span: grades 3 to 3 use the text for one name, grades
    // 2 to 4 the text for two.
    const auto range = [](int32_t least, int32_t most, String (*name)(int32_t), const char* one, const char* several) {
        return least == most ? Localizer::LTFormat(one, name(most)) : Localizer::LTFormat(several, name(least), name(most));
    };
    return range(item.GetMinGrade(), item.GetMaxGrade(), ItemDescTool::BuildItemGradeName, "code.uirewardgeninfo.4",
                 "code.uirewardgeninfo.3") +
           range(item.GetMinRarity(false), item.GetMaxRarity(false), ItemDescTool::BuildItemRarityName, "code.uirewardgeninfo.6",
                 "code.uirewardgeninfo.5");
}

ResourceLook ResourceLook::Of(const RewardGenData& reward) {
    ResourceLook look = Of(*ExampleOf(reward));
    if (const String chances = reward.item ? ChancesOf(*reward.item) : String(Empty); !chances.empty())
        look.about = Format("{0}\n{1}", chances, look.about);
    // Put in front of what the step before has made, so the text reads condition, chances,
    // description. The order of these two steps decides that.
    if (const String condition = RewardGenDescTool::BuildConstraintDesc(reward); !condition.empty())
        look.about = Format("{0}\n{1}", condition, look.about);
    // The example's amount is only its placeholder: it tells whether a number belongs on the tile
    // at all, and the range then replaces it. A range of more than five UTF-16 units is cut to its
    // least number and a plus, so one that starts at 1000 shows that amount followed by "+".
    if (const String range = RewardGenDescTool::BuildRange(reward); !look.amount.empty() && !range.empty()) {
        constexpr size_t OnTile = 5;  // letters that one can still read there
        look.amount = range.Length16() > OnTile ? Format("{0}+", Amount(reward.item ? reward.item->numMin : reward.point->min)) : range;
    }
    return look;
}

Ptr<GameResourceData> ResourceLook::ExampleOf(const RewardGenData& reward) {
    // Points are given at their most: a reward of 10 to 50 makes an example of 50, which also
    // decides which picture PointPicture finds.
    const auto example = GameResourceDataUtil::MakePointReward(GameResourceType(reward.type), reward.point ? reward.point->max : 0);
    example->tag = reward.tag;
    if (reward.point) example->chessActorCardRace = reward.point->raceType;
    if (reward.item) example->item = RewardGenDataUtil::ToItemSchema(reward);
    // Both levels may be missing. The example then has no actor, and its look stays empty.
    if (reward.actor && reward.actor->actor) example->actor = RewardGenDataUtil::ToActorSchema(reward);
    if (reward.gotcha) example->gotchaId = reward.gotcha->gotchaId;
    if (reward.chessActorGotcha) {
        example->chessActorGotchaItemType = reward.chessActorGotcha->gotchaItemType;
        example->chessActorGotchaItemCount = reward.chessActorGotcha->gotchaItemCount;
    }
    // These are plain numbers and are copied unasked; the look reads only the one that fits the
    // type.
    example->raceAndCostume = reward.raceAndCostume;
    example->guildSquare = reward.guildSquare;
    example->guildMark = reward.guildMark;
    example->guildOrnament = reward.guildOrnament;
    return example;
}

}  // namespace game
