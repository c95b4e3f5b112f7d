/*
 * Lets the player arrange ornaments on the plan of his house's yard. Set and Unset change a clone,
 * and the server gets it after a pause, on leaving the tab or when the view asks before going
 * back. `_taken` keeps the plan as it was fetched, so that MergePlan can tell the player's changes
 * from those of others, and `_sent` is the plan still waiting for an answer. Drawing runs
 * downwards from ShowPlan through ShowPlace and ShowOrnament to ShowTurned, each step ending in
 * the next. TakePlan has to come first, as the others read the clone.
 */
#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "engine/object/World.h"
#include "engine/record/Copy.h"
#include "engine/ui/UISprite.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guild/GuildSquareMgrView.h"
#include "screens/guild/GuildSquareViewParam.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/GuildSquareRequests.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(UIGuildSquarePlaceInfo, switcherByOrnamentExists, switcherByChosen, sprOrnament, refPosTargetSize, labelPlaceNum)
MEMBERS(UIGuildSquarePlaceList)
MEMBERS(GuildSquareMgrViewContextOrnamentSet, infoCurrentGuildSquare, listPos, infoSelectedOrnament, listOrnaments, modelViewer, labelPlace,
        labelWhyNot, switcherByCanUnset, switcherByCanSet, switcherHasKeys)
METHODS(GuildSquareMgrViewContextOrnamentSet, OnSelectPlace, OnSelectOrnament, Set, Unset, Turn)

static constexpr const char* NeedsKeys = "code.guildsquaremgrviewcontextornamentset.1";
static bool HasKeys() { return GuildViewUtil::HasPermission(Team().guild.get(), "SetGuildSquarePlaces"); }
// Null if there is no plan, its yard has no config, or the yard has no place of that number. The
// result points into the config table and isn't the caller's to free.
static const GuildSquarePlaceConfig* FindPlace(const GuildSquareSchema* plan, int32_t id) {
    const GuildSquareConfig* config = plan ? GuildSquareConfigTable::GetGuildSquareConfig(plan->type) : nullptr;
    if (!config) return nullptr;
    for (const GuildSquarePlaceConfig& place : config->placeConfigs)
        if (place.id == id) return &place;
    return nullptr;
}

// ---- a place on the plan ----

void UIGuildSquarePlaceInfo::OnRefresh() {
    // With no parameter, or one of another type, the plan is null, FindPlace finds nothing and the
    // place is hidden. Past that test `param` can't be null, so it is used below without a check.
    const auto* param = dynamic_cast<const UIGuildSquarePlaceInfoParam*>(Param().get());
    const GuildSquareSchema* plan = param ? param->guildSquareSchema.get() : nullptr;
    const GuildSquarePlaceConfig* config = FindPlace(plan, Source());
    Object().SetActive(config != nullptr);  // layouts have room for the largest yard
    if (!config) return;
    // uiPos counts from the top left corner as a share of the picture, while local positions count
    // from its middle with y upwards. On a picture of 400 by 200, (0.75, 0.25) becomes (100, 50).
    Object().SetLocalPosition({(config->uiPos.x - 0.5f) * refPosTargetSize.x, (0.5f - config->uiPos.y) * refPosTargetSize.y, 0});
    const int32_t ornament = GuildApi::GetGuildOrnamentAtPlace(plan, Source());
    Switch(switcherByOrnamentExists, ornament != 0);
    Switch(switcherByChosen, param->chosen == Source());
    if (sprOrnament && ornament != 0) {
        constexpr float Gone = 0.35f;  // the yard doesn't show it any more
        const HouseThing thing{HouseThing::Ornament, ornament};
        sprOrnament->SetSprite(thing.SpriteName());
        sprOrnament->SetAlpha(thing.HasExpired() ? Gone : 1);
    }
    Write(labelPlaceNum, Format("{0}", Source()));
}

// ---- the plan ----

void GuildSquareMgrViewContextOrnamentSet::OnEnter() {
    if (!Team().guild) return;
    if (infoCurrentGuildSquare) infoCurrentGuildSquare->SetSource(Team().guild->square);
    // Zeros make ShowPlan look for a first place and ShowPlace for an ornament that suits it,
    // instead of going on with those of the last visit.
    place = ornament = 0;
    _sent = nullptr;
    TakePlan();
    // The message itself isn't read; it only prompts a question to the server. When the house is
    // known anew, LookedAgain leads to MergePlan. Both listeners are added after TakePlan, so
    // there is a plan to merge into.
    ChatDirectMessage::inYard.Add(this, [](ChatDirectMessage::MessageType) {
        const GameClient::Glance glance;
        GuildRequestUtil::LookAgain(GuildSyncUnit::SquareSchema);
    });
    GuildRequestUtil::LookedAgain.Add(this, [this] { MergePlan(); });
}
void GuildSquareMgrViewContextOrnamentSet::OnExit() {
    ChatDirectMessage::inYard.RemoveAllOf(this);
    GuildRequestUtil::LookedAgain.RemoveAllOf(this);
    // The pause ends because the rest is sent right here. If CheckWhenBack has just sent the same
    // plan, SyncGuildSquarePlaces notices and doesn't send it twice.
    pause.End();
    SyncGuildSquarePlaces({});
}
void GuildSquareMgrViewContextOrnamentSet::OnUpdate() {
    // Set and Unset start the pause anew, so a quick row of changes reaches the server as one
    // request.
    if (!pause.IsOver(GetWorld().Clock().delta)) return;
    const GameClient::Glance glance;  // he may go on meanwhile
    SyncGuildSquarePlaces({});
}

void GuildSquareMgrViewContextOrnamentSet::TakePlan() {
    // The caller must have made sure that there is a house. Changes in the old clone are dropped
    // here, which is what a failed request wants and what MergePlan has to make up for.
    _taken = GuildApi::AddGuildSquare(Team().guildId, Team().guild->square, Team().guildSquares);
    _clonedGuildSquareSchema = Clone(_taken);
    ShowPlan();
}
/// Others have keys, too: what they have moved meanwhile stands where they want it, but for the places that were changed here.
void GuildSquareMgrViewContextOrnamentSet::MergePlan() {
    // Both are held on to before TakePlan replaces them. Together with the new plan they make a
    // merge of three versions.
    const Ptr<GuildSquareSchema> before = _taken, own = _clonedGuildSquareSchema;
    // If the house has moved to another yard type, the places of the two plans don't correspond,
    // and nothing is merged.
    if (!Team().guild || !own || own->type != Team().guild->square) return;
    // Ornament and rotation are compared as a pair, so a piece that was merely turned counts as
    // changed.
    const auto at = [](const Ptr<GuildSquareSchema>& plan, int32_t id) {
        return std::pair(GuildApi::GetGuildOrnamentAtPlace(plan.get(), id), GuildApi::GetGuildOrnamentRotAtPlace(plan.get(), id));
    };
    // TakePlan draws the plan, and ShowPlace overwrites both on the way.
    const auto inHand = std::pair(ornament, rotation);
    const ByItself happens;
    TakePlan();
    // Say place 3 had 11, the player put 12 there and the server now says 13: 12 goes back in. At
    // place 4, which he left alone, the server's ornament stays.
    for (const int32_t id : listPos->Sources())
        if (const auto wanted = at(own, id); wanted != at(before, id))
            GuildApi::SetGuildOrnamentAtPlace(*_clonedGuildSquareSchema, wanted.first, id, wanted.second);
    // Drawn a second time, since TakePlan showed the plan before the player's own changes were
    // back in it.
    ShowPlan();
    // If somebody else has changed the chosen place, the selection that ShowPlace has just made
    // for it stands.
    if (at(_clonedGuildSquareSchema, place) != at(own, place)) return;
    // What he is about to put there stays chosen, turned as he wants it.
    rotation = inHand.second;
    listOrnaments->Select([&inHand](UIGuildOrnamentListElem& row) { return row.Source() == inHand.first; });
    // Called in any case: OnSelectOrnament draws nothing if the ornament is the same as before,
    // but the rotation may differ.
    ShowTurned();
}
void GuildSquareMgrViewContextOrnamentSet::ShowPlan() {
    const GuildSquareConfig* config = GuildSquareConfigTable::GetGuildSquareConfig(_clonedGuildSquareSchema->type);
    if (!config) return;
    List<int32_t> places = Empty;
    for (const GuildSquarePlaceConfig& each : config->placeConfigs) places.push_back(each.id);
    // A place that is already chosen stays, so drawing again after a change doesn't move the
    // selection.
    if (place == 0) place = FirstPlace(*config);
    const auto param = std::make_shared<UIGuildSquarePlaceInfoParam>();
    param->guildSquareSchema = _clonedGuildSquareSchema;
    param->chosen = place;
    if (listPos) {
        // Must be set before the list is filled. The rows share one parameter, and through it they
        // see the plan being changed and the chosen place.
        listPos->postProcessor = [param](UIGuildSquarePlaceInfo& each) { each.SetSource(each.Source(), param); };
        listPos->SetSourceList(places).Renew();
    }
    ShowPlace();
}
void GuildSquareMgrViewContextOrnamentSet::OnSelectPlace(UIGuildSquarePlaceInfo& chosen) {
    // Read first, as ShowPlan fills the list again. The whole plan is drawn because the old place
    // has to lose its mark as well.
    place = chosen.Source();
    ShowPlan();
}

/// A free one for something that is still in store. Else one where something stands.
int32_t GuildSquareMgrViewContextOrnamentSet::FirstPlace(const GuildSquareConfig& config) const {
    // Say place 1 is taken, 2 is free but nothing in store has its size, and 3 is free and a
    // stored lamp fits: the result is 3. Without the lamp it is 1. `place` is still 0 here, so
    // CountElsewhere leaves out no place.
    int32_t taken = 0;
    for (const GuildSquarePlaceConfig& each : config.placeConfigs) {
        if (GuildApi::GetGuildOrnamentAtPlace(_clonedGuildSquareSchema.get(), each.id) != 0) {
            taken = taken ? taken : each.id;
            continue;
        }
        for (const int32_t ornament : GuildRows().activeGuildOrnaments)
            if (const auto* row = GuildOrnamentConfigTable::GetGuildOrnamentConfig(ornament);
                row && row->size == each.size && IsInStore(ornament))
                return each.id;
    }
    // If no place is taken either, the first one is used; a yard without places gives 0.
    return taken || config.placeConfigs.empty() ? taken : config.placeConfigs[0].id;
}

/// What may stand at the chosen place: whatever has its size.
void GuildSquareMgrViewContextOrnamentSet::ShowPlace() {
    const GuildSquarePlaceConfig* config = FindPlace(_clonedGuildSquareSchema.get(), place);
    if (!config || !listOrnaments) return;
    Write(labelPlace, Localizer::LTFormat("code.uiguildsquareplaceinfo.1", place));
    // What the house owns comes first, then what it lacks, each part in the order of the active
    // ornaments.
    List<int32_t> ornaments = Empty, missing = Empty;
    for (const int32_t each : GuildRows().activeGuildOrnaments)
        if (const GuildOrnamentConfig* row = GuildOrnamentConfigTable::GetGuildOrnamentConfig(each); row && row->size == config->size)
            (GuildApi::GetGuildOrnamentCnt(Team().guild.get(), each) > 0 ? ornaments : missing).push_back(each);
    ornaments.insert(ornaments.end(), missing.begin(), missing.end());
    // What stands there is chosen. On a free place the last ornament stays while it fits and one
    // is left: with two lamps, the second free place still offers the lamp, the third the first
    // other ornament in store. If nothing is in store, the first row is taken.
    const int32_t there = GuildApi::GetGuildOrnamentAtPlace(_clonedGuildSquareSchema.get(), place);
    // Whoever puts up one lamp after another needn't look for it again.
    if (there) ornament = there;
    else if (!ornaments.Contains(ornament) || !IsInStore(ornament)) {
        const auto stored = std::ranges::find_if(ornaments, [this](int32_t each) { return IsInStore(each); });
        ornament = stored != ornaments.end() ? *stored : ornaments.ValueAt(0);
    }
    rotation = GuildApi::GetGuildOrnamentRotAtPlace(_clonedGuildSquareSchema.get(), place);
    const auto param = std::make_shared<UIGuildOrnamentInfoParam>();
    param->guildSquareSchema = _clonedGuildSquareSchema;
    listOrnaments->postProcessor = [param](UIGuildOrnamentListElem& row) { row.SetSource(row.Source(), param); };
    listOrnaments->SetSourceList(ornaments).Renew();
    listOrnaments->SelectAndFocus([this](UIGuildOrnamentListElem& row) { return row.Source() == ornament; });
    // Called directly, because `ornament` is already set and OnSelectOrnament would see no change.
    ShowOrnament();
}
void GuildSquareMgrViewContextOrnamentSet::OnSelectOrnament(UIGuildOrnamentListElem& row) {
    // The rotation is kept when another ornament is picked, so it can be put up turned the same
    // way.
    if (std::exchange(ornament, row.Source()) != row.Source()) ShowOrnament();
}
void GuildSquareMgrViewContextOrnamentSet::ShowOrnament() {
    if (infoSelectedOrnament) infoSelectedOrnament->SetSource(ornament);
    GuildViewUtil::SetupOrnamentModelViewer(ornament, modelViewer.Get());
    ShowTurned();
    Switch(switcherHasKeys, HasKeys());
    // Depends on the place alone: Unset clears whatever stands there, even if another ornament is
    // picked in the list.
    Switch(switcherByCanUnset, GuildApi::GetGuildOrnamentAtPlace(_clonedGuildSquareSchema.get(), place) != 0);
}
void GuildSquareMgrViewContextOrnamentSet::ShowTurned() {
    // The model faces the other way round from the plan: a rotation of 180 shows it at 0, one of
    // 225 at -45.
    if (modelViewer) modelViewer->RotateModel(float(180 - rotation), true);
    const char* whyNot = WhyNotSet();
    Switch(switcherByCanSet, !whyNot);
    // The old text is left in the label when nothing stands in the way; the switcher tells the two
    // cases apart.
    if (whyNot) Write(labelWhyNot, Localizer::LT(whyNot));
}
const char* GuildSquareMgrViewContextOrnamentSet::WhyNotSet() const {
    if (!HasKeys()) return NeedsKeys;
    const GuildSquareSchema* plan = _clonedGuildSquareSchema.get();
    const int32_t owned = GuildApi::GetGuildOrnamentCnt(Team().guild.get(), ornament);
    if (owned < 1) return "ui.guild.noneyet";
    // The chosen place isn't counted, so the only lamp of a house can be turned where it stands: 0
    // elsewhere against 1 owned.
    if (CountElsewhere(ornament) >= owned) return "code.uiguildsquareplacesetuppopup.1";
    if (HouseThing{HouseThing::Ornament, ornament}.HasExpired()) return "code.uiguildsquareplacesetuppopup.5";
    // The same ornament is refused only with the same rotation. Turned, it may be set again.
    const bool stands = GuildApi::GetGuildOrnamentAtPlace(plan, place) == ornament;
    return stands && GuildApi::GetGuildOrnamentRotAtPlace(plan, place) == rotation ? "ui.guild.standshere" : nullptr;
}
void GuildSquareMgrViewContextOrnamentSet::Turn() {
    constexpr int32_t Step = 45;
    // Goes 180, 225, 270, 315, 0. The plan keeps the old rotation until Set.
    rotation = (rotation + Step) % 360;
    ShowTurned();
}

int32_t GuildSquareMgrViewContextOrnamentSet::CountElsewhere(int32_t wanted) const {
    int32_t count = 0;
    // Entries of the plan may be null and are passed over.
    for (const auto& each : _clonedGuildSquareSchema->places) count += each && each->id != place && each->type == wanted;
    return count;
}
bool GuildSquareMgrViewContextOrnamentSet::IsInStore(int32_t wanted) const {
    return GuildApi::GetGuildOrnamentCnt(Team().guild.get(), wanted) > CountElsewhere(wanted) &&
           !HouseThing{HouseThing::Ornament, wanted}.HasExpired();
}
void GuildSquareMgrViewContextOrnamentSet::Set() {
    if (!_clonedGuildSquareSchema || place == 0 || ornament == 0) return;
    if (const char* whyNot = WhyNotSet()) return UIAlert::Refuse(whyNot);
    // Replaces whatever stood there; the piece that is displaced counts as in store again, since
    // stock is worked out from the plan.
    GuildApi::SetGuildOrnamentAtPlace(*_clonedGuildSquareSchema, ornament, place, rotation);
    pause.BeginAnew();
    UIAlert::Tell("code.uiguildsquareplacesetuppopup.2");
    const ByItself happens;  // the shelf stays where it was pulled
    ShowPlan();
}
void GuildSquareMgrViewContextOrnamentSet::Unset() {
    if (!_clonedGuildSquareSchema || place == 0) return;
    if (!HasKeys()) return UIAlert::Refuse(NeedsKeys);
    if (GuildApi::GetGuildOrnamentAtPlace(_clonedGuildSquareSchema.get(), place) == 0)
        return UIAlert::Refuse("code.uiguildsquareplacesetuppopup.3");
    // Ornament 0 marks the place as free. The server hears of it after the pause, as with Set.
    GuildApi::SetGuildOrnamentAtPlace(*_clonedGuildSquareSchema, 0, place, 0);
    pause.BeginAnew();
    UIAlert::Tell("code.uiguildsquareplacesetuppopup.4");
    const ByItself happens;
    ShowPlan();
}

void GuildSquareMgrViewContextOrnamentSet::SyncGuildSquarePlaces(Func<void(bool)> callback) {
    const auto report = [callback = std::move(callback)](bool worked) {
        if (callback) callback(worked);
    };
    const Ptr<GuildSquareSchema> plan = Clone(_clonedGuildSquareSchema);  // as it is now: it may be changed before the answer comes
    const Ptr<GuildSquareSchema> known = plan && Team().guild ? GuildApi::FindGuildSquare(Team().guildSquares, plan->type) : nullptr;
    // Compared with the plan on its way, if there is one, else with the one the house has. If B is
    // on its way and the player goes back to A, A differs from B and is sent too. Having nothing
    // to send, or no keys, counts as success, so leaving isn't held up.
    if (!known || plan->Equals(_sent ? *_sent : *known) || !HasKeys()) return report(true);
    _sent = plan;
    const auto answered = [self = Ref(this), plan] {
        // With two requests under way, the answer to the first leaves `_sent` alone, because it
        // already names the second.
        if (self && self->_sent == plan) self->_sent = nullptr;
    };
    // The success branch holds the plans themselves and not the context, so the house is brought
    // up to date even if the player has left the tab.
    AskServer<GameRequest::SetGuildSquarePlaces>({Team().guildId, plan->type, plan->places}, [plan, known, report, answered] {
        answered();
        // The entries are pointers. Copying the list alone would make the house's plan share them
        // with `plan`, which is used further below.
        known->places = Clone(*plan)->places;
        auto* yard = ViewLoader::Instance().GetViewParam<GuildSquareViewParam>(ViewType::GuildSquareView);
        // The yard behind this screen is changed only if it is this house's and still of this
        // type.
        if (yard && yard->guildSchema && yard->guildSchema->_id == plan->guildId && yard->guildSchema->square == plan->type)
            yard->ApplyGuildSquareSchema(plan.get());
        if (Team().guild)
            ChatDirectMessage::BroadcastToGuildMembers(ChatDirectMessage::MessageType::GuildOrnamentChange, *Team().guild, Team()._id);
        report(true);
    }, [self = Ref(this), report, answered] {
        answered();
        // The refused changes are given up and the house's plan is shown, but only while the tab
        // is still there to show it. The caller then hears false.
        if (self && self->View() && Team().guild) self->TakePlan();
        report(false);
    });
}

}  // namespace game
