/*
 * Fills one-line views of squads with portraits, a name and a battle power. ShowSquadsOf gives the
 * list its squads and one parameter, shared by the lines, that holds the team. OnRefresh needs
 * both, because slots name heroes by id and the team resolves the ids.
 */
#include "screens/pvp/UIFlagPvpGrandSquadList.h"

#include "account/team/Session.h"
#include "account/team/SquadDescTool.h"
#include "data/HeroRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UISprite.h"
#include "screens/pvp/FlagPvpViewUtil.h"

namespace game {

MEMBERS(UIFlagPvpGrandSquadListElem, myTexPortraits, oppTexPortraits, labelFormatters, switchers)
MEMBERS(UIFlagPvpGrandSquadList)

void UIFlagPvpGrandSquadListElem::OnRefresh() {
    const auto* param = dynamic_cast<const UIFlagPvpGrandSquadListElemParam*>(Param().get());
    if (!Source() || !param || !param->teamSchema) return;
    const SquadSchema& squad = *Source();
    const TeamSchema& team = *param->teamSchema;
    const bool isMine = team._id == Team()._id;
    List<Ptr<ActorSchema>> heroes = Empty;
    // An empty slot stays in the list as null, so that one's own heroes keep the portrait of their
    // place; dropping it would move the later ones forward.
    for (const auto& slot : squad.slots) heroes.push_back(slot ? team.FindActor(slot->actorId) : nullptr);
    if (!isMine) heroes = FlagPvpViewUtil::SortActorSchemasByBattlePower(heroes);
    const auto show = [](const List<Ref<UITexture>>& pictures, const List<Ptr<ActorSchema>>& who) {
        for (size_t i = 0; i < pictures.size(); ++i) {
            const Ptr<ActorSchema> hero = who.ValueAt(int64_t(i));
            if (!pictures[i]) continue;
            pictures[i]->Object().SetActive(hero != nullptr);
            if (hero) pictures[i]->SetPicture(PortraitTable::Instance().GetTexture(hero->race, hero->costume));
        }
    };
    // The row that is not used is still given an empty list, which switches off portraits left
    // from an earlier refresh.
    show(myTexPortraits, isMine ? heroes : List<Ptr<ActorSchema>>(Empty));
    show(oppTexPortraits, isMine ? List<Ptr<ActorSchema>>(Empty) : heroes);
    AnswerLayout([&](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::SquadSubName:
                return SquadDescTool::BuildSquadSubName(squad.idx);
            case LabelFormatterValueType::BattlePower:
                return Format("{0:N0}", team.CalcSquadBattlePower(squad.idx));
            case LabelFormatterValueType::None:
                break;
        }
        return String();
    }, [isMine](LabelFormatterConditionType condition) {
        // For a rival isMine is false: IfIsMySquad gives false == true, so it fails, and
        // IfIsNotMySquad gives false == false, so it holds.
        return condition == LabelFormatterConditionType::Always || isMine == (condition == LabelFormatterConditionType::IfIsMySquad);
    });
}

void UIFlagPvpGrandSquadList::ShowSquadsOf(const Ptr<TeamSchema>& team, const List<Ptr<SquadSchema>>& squads) {
    const auto param = std::make_shared<UIFlagPvpGrandSquadListElemParam>();
    param->teamSchema = team;
    // Set before Renew, so that the team is in place for the lines it shows.
    postProcessor = [param](UIFlagPvpGrandSquadListElem& element) { element.SetParamOnly(param); };
    SetSourceList(squads).Renew();
}

}  // namespace game
