/*
 * Fills the view of one ornament, whose source is just the number of its type. Each refresh wraps
 * that number in a HouseThing, answers the layout's values and conditions from it and from the
 * player's house, and then sets the picture and the remaining time. Whether the ornament stands
 * somewhere can be told only with a plan passed as the parameter.
 */
#include "screens/guild/UIGuildOrnamentInfo.h"

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"

namespace game {

MEMBERS(UIGuildOrnamentInfo, sprIcon, labelRemainedExpireTime, switcherByExpired, labelFormatters, switchers)
MAY_LACK(UIGuildOrnamentInfo, sprIcon, labelRemainedExpireTime)
MEMBERS(UIGuildOrnamentListElem)
MEMBERS(UIGuildOrnamentList)

void UIGuildOrnamentInfo::OnRefresh() {
    const HouseThing ornament{HouseThing::Ornament, Source()};
    AnswerLayout([&ornament](LabelFormatterValueType value) -> FormatValue {
        const GuildOrnamentConfig* config = GuildOrnamentConfigTable::GetGuildOrnamentConfig(ornament.type);
        switch (value) {
            case LabelFormatterValueType::Name:
                return ornament.Name();
            case LabelFormatterValueType::Desc:
                return ornament.Desc();
            case LabelFormatterValueType::Size:
                // A type without a config has size 0; the other values don't use the config.
                return config ? config->size : 0;
            case LabelFormatterValueType::Cnt:
                return GuildApi::GetGuildOrnamentCnt(Team().guild.get(), ornament.type);
            case LabelFormatterValueType::ExtendCost:
                return ornament.ExtendCost();
            case LabelFormatterValueType::None:
                break;
        }
        return {};
    }, [this](LabelFormatterConditionType condition) { return Holds(condition); });
    if (sprIcon) sprIcon->SetSprite(ornament.SpriteName());
    countdown.Restart();
    // Called at once, so that a view given another ornament doesn't keep the earlier one's time
    // until the next regular update.
    OnUpdate();
}

bool UIGuildOrnamentInfo::Holds(LabelFormatterConditionType condition) const {
    const HouseThing ornament{HouseThing::Ornament, Source()};
    // Null when there is no parameter or one of another kind; SetOnPlace is then false.
    const auto* param = dynamic_cast<const UIGuildOrnamentInfoParam*>(Param().get());
    switch (condition) {
        case LabelFormatterConditionType::Always:
            return true;
        case LabelFormatterConditionType::HasGuildOrnament:
            return ornament.IsOwned();
        case LabelFormatterConditionType::HasMaxGuildOrnament:
            // Reaching the limit is enough: with a limit of 5, a count of 5 holds and 4 doesn't. A
            // count above it holds, too.
            return GuildApi::GetGuildOrnamentCnt(Team().guild.get(), ornament.type) >= GuildRows().maxOrnamentStackableCnt;
        case LabelFormatterConditionType::SetOnPlace:
            return param && GuildApi::IsGuildOrnamentSetOnPlace(param->guildSquareSchema.get(), ornament.type, 0);
        case LabelFormatterConditionType::HasExpireTime:
            return ornament.ExpireTime() > 0;
        case LabelFormatterConditionType::HasExpired:
            return ornament.HasExpired();
        case LabelFormatterConditionType::HasExtendDuration:
            return ornament.ExtendDuration() > 0;
    }
    return false;
}

}  // namespace game
