/*
 * Turns guild records into rows of people, draws and sorts them, and offers the popups that choose
 * a position or a privilege. GuildPeople joins teams, heroes and scores with a guild's members or
 * applicants and yields sources; UIGuildMemberInfo answers a layout's questions from one such
 * source. The sorters are functions that reorder a whole list of sources, and the filter popup
 * picks one by its key. The select popup shows prepared choices, some locked with a reason, and
 * hands the chosen value to a callback.
 */
#include "screens/guild/UIGuildMemberInfo.h"

#include <array>

#include "account/guild/GuildApi.h"
#include "account/guild/GuildDescTool.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "data/tables/TextureTables.h"
#include "engine/base/Sort.h"
#include "engine/object/MayLack.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/team/UITeamInfo.h"
#include "text/Localizer.h"
#include "text/StringUtil.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIGuildMemberInfo, texRepActorPortrait, texRepActorFigure, labelFormatters, switchers)
MAY_LACK(UIGuildMemberInfo, texRepActorPortrait, texRepActorFigure)
METHODS(UIGuildMemberInfo, OnDetailButtonClicked, OnEvent_RemoveClick, OnEvent_AuthorityClick, OnEvent_PositionClick, OnEvent_AcceptClick,
        OnEvent_RejectClick)
MEMBERS(UIGuildMemberListElem)
MEMBERS(UIGuildMemberList)
MEMBERS(UIGuildMemberFilterPopup)
METHODS(UIGuildMemberFilterPopup, SortAscending, SortDescending, ChangeSorterType, Reset)
MEMBERS(UIGuildMemberChoiceInfo, labelName, switcherByCurrent, switcherByLocked)
MEMBERS(UIGuildMemberChoiceList)
MEMBERS(UIGuildMemberSelectPopup, labelTitle, labelAbout, listChoices)
METHODS(UIGuildMemberSelectPopup, OnSelect)

// ---- who they are ----

void GuildPeople::Take(const List<Ptr<TeamSchema>>& all, const List<Ptr<ActorSchema>>& heroes) {
    // Starts afresh, so teams from an earlier answer don't linger. Scores are not touched here.
    teams = Empty;
    Dict<String, Ptr<ActorSchema>> faces = Empty;
    // Heroes are indexed by id first, so each team finds its own without a search through the
    // list.
    for (const auto& hero : heroes)
        if (hero) faces.Add(hero->_id, hero);
    for (const auto& team : all) {
        // A team that Add turns down is skipped, which also keeps its hero from being attached
        // twice.
        if (!team || !teams.Add(team->_id, team)) continue;
        // The hero is put into the team record itself, because OnRefresh later looks for the face
        // with FindActor on the team.
        if (const Ptr<ActorSchema>* face = team->repActorId.empty() ? nullptr : faces.Find(team->repActorId)) team->actors.push_back(*face);
    }
}
Ptr<TeamSchema> GuildPeople::Find(const String& teamId) const { return teams.ValueOf(teamId); }

template <class Records>
GuildMemberSources GuildPeople::SourcesOf(const Ptr<GuildSchema>& guild, const Records& records) const {
    GuildMemberSources sources = Empty;
    if (!guild) return sources;
    Dict<String, int32_t> positions = Empty, keys = Empty;
    // Stops above 0, the position that has no limit in ShowPositions. Teams not found under a
    // position get the default of ValueOf further down.
    for (int32_t position = GuildApi::MAX_POSITION; position > 0; --position)
        for (const String& id : *GuildApi::GetPositionMembers(guild.get(), position)) positions.Add(id, position);
    // The order matters, as later entries overwrite earlier ones: a deputy listed among the
    // members ends up as ViceMaster, and the master is written last.
    for (const auto& member : guild->members) keys[member->teamId] = int32_t(GuildMemberPrivilegeClass::Member);
    for (const String& id : guild->viceMasterIds) keys[id] = int32_t(GuildMemberPrivilegeClass::ViceMaster);
    keys[guild->masterId] = int32_t(GuildMemberPrivilegeClass::Master);
    // Serves members and applicants alike, since both kinds of record carry a team id. Records
    // whose team wasn't in the answer given to Take are left out, so the result can be shorter
    // than the guild's list.
    for (const auto& record : records) {
        const Ptr<TeamSchema> team = record ? Find(record->teamId) : nullptr;
        if (!team) continue;
        // Someone without an entry in keys, such as an applicant, becomes Unguileded, and that is
        // what IsNotMember tests.
        sources.push_back(std::make_shared<UIGuildMemberInfoSource>(
            UIGuildMemberInfoSource{team->_id, scores.ValueOf(team->_id), guild, team,
                                    GuildMemberPrivilegeClass(keys.ValueOf(team->_id, int32_t(GuildMemberPrivilegeClass::Unguileded))),
                                    positions.ValueOf(team->_id)}));
    }
    return sources;
}
GuildMemberSources GuildPeople::Members(const Ptr<GuildSchema>& guild) const {
    // Without a guild an empty list of the same type stands in, and SourcesOf returns no sources.
    return SourcesOf(guild, guild ? guild->members : List<Ptr<GuildMemberSchema>>());
}
GuildMemberSources GuildPeople::Applicants(const Ptr<GuildSchema>& guild) const {
    return SourcesOf(guild, guild ? guild->appls : List<Ptr<GuildApplicantSchema>>());
}

// ---- one of them ----

void UIGuildMemberInfo::OnRefresh() {
    // ValueOf and Holds use the source and its team unchecked, so an incomplete source has to stop
    // here.
    if (!Source() || !Source()->guild || !Source()->team) return;
    AnswerLayout([this](LabelFormatterValueType value) { return ValueOf(value); },
                 [this](LabelFormatterConditionType condition) { return Holds(condition); });
    const Ptr<ActorSchema> face = Source()->team->FindActor(Source()->team->repActorId);
    // A layout may have one of these pictures, both or none. They are hidden when no face is
    // found, so a row doesn't go on showing an earlier one.
    for (const Ref<UITexture>& part : {texRepActorPortrait, texRepActorFigure})
        if (part) part->Object().SetActive(face != nullptr);
    if (texRepActorPortrait && face) texRepActorPortrait->SetPicture(PortraitTable::Instance().GetTexture(face->race, face->costume));
    if (texRepActorFigure && face) texRepActorFigure->SetPicture(IllustTable::Instance().GetTexture(face->race, face->costume));
}

FormatValue UIGuildMemberInfo::ValueOf(LabelFormatterValueType value) const {
    const UIGuildMemberInfoSource& source = *Source();
    switch (value) {
        case LabelFormatterValueType::PartableName:
            return UITeamInfo::BuildPartableName(*source.team);
        case LabelFormatterValueType::Name:
            // Escaped so that characters in a player's name are shown as text and don't act as
            // markup.
            return EscapeMarkup(source.team->name.View());
        case LabelFormatterValueType::Level:
            return source.team->level;
        case LabelFormatterValueType::LastActiveTime:
            return UITeamInfo::BuildLastActiveTime(*source.team);
        case LabelFormatterValueType::Autority:
            return GuildDescTool::BuildGuildMemberPrivilegeClassName(int32_t(source.keys));
        case LabelFormatterValueType::Position:
            return GuildDescTool::BuildGuildMemberPositionName(source.position);
        case LabelFormatterValueType::Score:
            return source.score;
        case LabelFormatterValueType::None:
            break;
    }
    return {};
}

bool UIGuildMemberInfo::Holds(LabelFormatterConditionType condition) const {
    using enum LabelFormatterConditionType;
    const UIGuildMemberInfoSource& source = *Source();
    // Compares the player's own rank in this guild with that of the person in the row, so the same
    // command can be allowed on one row and not on another.
    const auto may = [&source](const char* command) {
        const auto own = GuildApi::GetMemberPrivilegeClass(source.guild.get(), Team()._id.View());
        return GuildApi::HasCommandPermission(command, own, source.keys);
    };
    switch (condition) {
        case Always:
            return true;
        case IsMaster:
            return source.keys == GuildMemberPrivilegeClass::Master;
        case IsViceMaster:
            return source.keys == GuildMemberPrivilegeClass::ViceMaster;
        case IsNormalMember:
            return source.keys == GuildMemberPrivilegeClass::Member;
        case IsMember:
            return source.keys != GuildMemberPrivilegeClass::Unguileded;
        case IsNotMember:
            return source.keys == GuildMemberPrivilegeClass::Unguileded;
        case IsApplicant:
            return GuildApi::HasApplicant(source.guild.get(), source.team->_id.View());
        case IsPlayerTeam:
            return source.team->_id == Team()._id;
        case CanRemove:
            return may("RemoveGuildMember");
        case CanChangeAutority:
            // Either right is enough to show the button; ShowKeys then locks the single choices
            // that aren't permitted.
            return may("SetGuildMaster") || may("SetGuildViceMaster");
        case CanChangePosition:
            return may("SetGuildMemberPosition");
        case CanAcceptApplicant:
            return may("AcceptGuildJoin");
        case CanRejectApplicant:
            return may("RejectGuildJoin");
        case HasBed:
            return source.guild && !GuildApi::IsFull(*source.guild);
        case IsSortedByLevel:
            return source.sortedBy == "Level";
        case IsSortedByPoint:
            return source.sortedBy == "Point";
        default:
            // Relies on the nine position conditions being numbered in sequence: for the third,
            // the difference is 2, plus 1 gives position 3. Other conditions not handled above are
            // false.
            return condition >= IsPosition1 && condition <= IsPosition9 && source.position == int32_t(condition) - int32_t(IsPosition1) + 1;
    }
}

// ---- their order ----

namespace {

using Source = UIGuildMemberInfoSource;
using Comparison = int (*)(const Source& a, const Source& b);
// Needs nothing but the less-than operator: 3 against 7 gives -1, 7 against 3 gives 1, equal
// values give 0.
template <class T>
int Sign(const T& a, const T& b) {
    return a < b ? -1 : b < a ? 1 : 0;
}
int ByActiveTime(const Source& a, const Source& b) { return Sign(a.team->lastActiveTime, b.team->lastActiveTime); }
int ByLevel(const Source& a, const Source& b) { return Sign(a.team->level, b.team->level); }
int ByName(const Source& a, const Source& b) { return StringUtil::CompareNames(a.team->name, b.team->name); }
int ByScore(const Source& a, const Source& b) { return Sign(a.score, b.score); }
int ByKeys(const Source& a, const Source& b) { return Sign(b.keys, a.keys); }  // fewer keys have higher numbers
int ByPosition(const Source& a, const Source& b) { return Sign(a.position, b.position); }
// Fills the last place where a sorter has fewer than four keys.
int Equal(const Source&, const Source&) { return 0; }

// The first key that tells two people apart decides. The direction applies to the tie-breakers
// too: when sorting by score downwards, two people with 50 points are ordered by the later
// activity first. A complete tie returns false, as a strict ordering requires.
UIGuildMemberListSorter::Sorter By(std::array<Comparison, 4> keys, bool isAscending) {
    // Keys and direction are copied into the function, since it is used after By has returned.
    return [keys, isAscending](GuildMemberSources& sources) {
        Sort(sources, [&](const auto& a, const auto& b) {
            for (const Comparison key : keys)
                if (const int order = key(*a, *b)) return isAscending ? order < 0 : order > 0;
            return false;
        });
    };
}

}  // namespace

UIGuildMemberListSorter::Sorter UIGuildMemberListSorter::ActiveTimeSorter(bool up) {
    return By({ByActiveTime, ByName, ByLevel, Equal}, up);
}
UIGuildMemberListSorter::Sorter UIGuildMemberListSorter::LevelSorter(bool up) { return By({ByLevel, ByActiveTime, ByName, ByScore}, up); }
UIGuildMemberListSorter::Sorter UIGuildMemberListSorter::NameSorter(bool up) { return By({ByName, ByActiveTime, ByLevel, ByScore}, up); }
UIGuildMemberListSorter::Sorter UIGuildMemberListSorter::ScoreSorter(bool up) { return By({ByScore, ByActiveTime, ByName, ByLevel}, up); }
UIGuildMemberListSorter::Sorter UIGuildMemberListSorter::GuildInfoPopupPrivateSorter() {
    // Sorted downwards, which puts the master first because ByKeys is turned round, then higher
    // positions, then higher scores.
    return By({ByKeys, ByPosition, ByScore, Equal}, false);
}

void UIGuildMemberFilterPopup::Show(const Ptr<GuildMemberFilterContext>& ctx, CallbackDelegate callback) {
    auto* popup = UIPopupBase::Show<UIGuildMemberFilterPopup>("Ui/Popup/FilterPopup/GuildMemberFilterPopup");
    if (!popup) return;
    // These two orders are offered only when the list is of the player's own housemates. Both tabs
    // must exist in the layout, as they are used without a check.
    for (const char* ofHousemates : {"GuildInfoPopupPrivate", "Point"})
        popup->sortTypeTab->GetTabConfigBySource(ofHousemates)->gameObject->SetActive(ctx->livesHere);
    popup->Init(ctx, std::move(callback));
}
UIGuildMemberListSorter::Sorter UIGuildMemberFilterPopup::Sorter(const GuildMemberFilterContext& ctx) {
    // That sorter knows just one direction, so the ascending order comes from sorting first and
    // then reversing the list.
    if (ctx.sorterType == "GuildInfoPopupPrivate" && ctx.isAscending)
        return [highestFirst = UIGuildMemberListSorter::GuildInfoPopupPrivateSorter()](GuildMemberSources& sources) {
            highestFirst(sources);
            std::reverse(sources.begin(), sources.end());
        };
    // A key not named here, such as "Level", ends in the level sorter.
    return ctx.sorterType == "ActiveTime"              ? UIGuildMemberListSorter::ActiveTimeSorter(ctx.isAscending)
           : ctx.sorterType == "Name"                  ? UIGuildMemberListSorter::NameSorter(ctx.isAscending)
           : ctx.sorterType == "Point"                 ? UIGuildMemberListSorter::ScoreSorter(ctx.isAscending)
           : ctx.sorterType == "GuildInfoPopupPrivate" ? UIGuildMemberListSorter::GuildInfoPopupPrivateSorter()
                                                       : UIGuildMemberListSorter::LevelSorter(ctx.isAscending);
}
void UIGuildMemberFilterPopup::Reset() {
    UIFilterBasePopup::Reset();
    // The tab is selected in addition to the base reset, so activity time is the order one returns
    // to.
    if (sortTypeTab) sortTypeTab->Select([](const String& key) { return key == "ActiveTime"; });
}

// ---- positions and keys ----

void UIGuildMemberChoiceInfo::OnRefresh() {
    if (!Source()) return;
    Write(labelName, Source()->name);
    Switch(switcherByCurrent, Source()->isCurrent);
    // A reason is what makes a choice locked; null means it can be taken.
    Switch(switcherByLocked, Source()->whyNot != nullptr);
}

void UIGuildMemberSelectPopup::Show(const String& title, const char* about, const List<Ptr<GuildMemberChoice>>& choices,
                                    Func<void(int32_t)> chosen) {
    auto* popup = UIPopupBase::Show<UIGuildMemberSelectPopup>("Ui/Popup/Guild/GuildMemberSelectPopup");
    if (!popup) return;
    popup->_chosen = std::move(chosen);
    if (popup->labelTitle) popup->labelTitle->SetPlainText(title);
    Write(popup->labelAbout, Localizer::LT(about));
    popup->listChoices->SetSourceList(choices).Renew();
}
void UIGuildMemberSelectPopup::OnSelect(UIGuildMemberChoiceInfo& choice) {
    const Ptr<GuildMemberChoice> source = choice.Source();
    // A locked choice tells its reason and leaves the popup open for another try.
    if (source->whyNot) return UIAlert::Refuse(source->whyNot);
    // Taken out of the popup before Ok closes it, so the callback can run afterwards from a local
    // copy and a second selection finds none. Choosing what is already set closes the popup
    // without calling it.
    const auto chosen = std::exchange(_chosen, nullptr);
    Ok();
    if (chosen && !source->isCurrent) chosen(source->value);
}

void UIGuildMemberSelectPopup::ShowPositions(const Ptr<GuildSchema>& guild, const String& name, int32_t position,
                                             Func<void(int32_t)> chosen) {
    // Stands for no limit. Position 0 gets it, so that everyone can be without a special position.
    constexpr int32_t Any = 999;
    const int32_t level = GuildApi::GetGuildLevel(guild->accumExp);
    List<Ptr<GuildMemberChoice>> choices = Empty;
    for (int32_t each = GuildApi::MAX_POSITION; each >= 0; --each) {
        const int32_t count = GuildApi::GetCurPositionCount(guild.get(), each),
                      most = each == 0 ? Any : GuildApi::CalcMaxMemberNumByPosition(each, level);
        // Picks the wording: 1 when nobody holds the position and it has no places, 2 when it is
        // unlimited, 3 when count and limit are worth showing, as with 2 of 3.
        const int32_t words = count == 0 && most == 0 ? 1 : most >= Any ? 2 : 3;
        // The position already held is never locked, even when full. Otherwise a limit of 0 gives
        // the first reason, and 1 of 1 taken gives the second.
        const char* whyNot = each == position || count < most ? nullptr
                             : most < 1                       ? "code.uiguildmemberpositionselectpopup.4"
                                                              : "code.uiguildmemberpositionselectpopup.5";
        choices.push_back(std::make_shared<GuildMemberChoice>(
            GuildMemberChoice{each,
                              Localizer::LTFormat(Format("code.uiguildmemberpositionselectpopup.{0}", words),
                                                  GuildDescTool::BuildGuildMemberPositionName(each), count, most),
                              whyNot, each == position}));
    }
    Show(Localizer::LTFormat("ui.guild.positionof", name), "ui.guild.position.about", choices, std::move(chosen));
}

void UIGuildMemberSelectPopup::ShowKeys(const Ptr<GuildSchema>& guild, const String& name, const String& teamId,
                                        Func<void(GuildMemberPrivilegeClass)> chosen) {
    using enum GuildMemberPrivilegeClass;
    const auto own = GuildApi::GetMemberPrivilegeClass(guild.get(), Team()._id.View()),
               target = GuildApi::GetMemberPrivilegeClass(guild.get(), teamId.View());
    List<Ptr<GuildMemberChoice>> choices = Empty;
    for (const auto keys : {Master, ViceMaster, Member}) {
        // Making somebody a plain member falls under the same command as making a deputy, so one
        // permission covers giving and taking that rank.
        const char* command = keys == Master ? "SetGuildMaster" : "SetGuildViceMaster";
        // The right is checked against the rank the person has now, not the one to be given. The
        // current rank stays open whatever the rights are.
        const bool may = keys == target || GuildApi::HasCommandPermission(command, own, target);
        const String called =
            keys == Member ? Localizer::LT("ui.guild.nokeys") : GuildDescTool::BuildGuildMemberPrivilegeClassName(int32_t(keys));
        choices.push_back(std::make_shared<GuildMemberChoice>(
            GuildMemberChoice{int32_t(keys), called, may ? nullptr : "code.uiguildmemberauthorityselectpopup.1", keys == target}));
    }
    // The shared popup deals in plain numbers, so the chosen one is turned back into a privilege
    // before it reaches the caller.
    Show(Localizer::LTFormat("ui.guild.keysof", name), "ui.guild.keys.about", choices,
         [chosen = std::move(chosen)](int32_t keys) { chosen(GuildMemberPrivilegeClass(keys)); });
}

}  // namespace game
