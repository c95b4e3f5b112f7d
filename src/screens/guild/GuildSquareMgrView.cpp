/*
 * Runs the screen where a house picks its yard and looks through the ornaments there are. The view
 * finds its current context by startupMode, which a tab click overwrites. The yard and ornament
 * tabs fill a list on entering, keep the picked row in `chosen` and hand it to their info panel.
 * The view's parameter carries a choice over a trip to another screen: it is written before
 * leaving and used up by the next OnEnter. On the way back the context answers first, then the
 * view decides whether the yard's connection must go.
 */
#include "screens/guild/GuildSquareMgrView.h"

#include "account/guild/GuildApi.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "data/tables/SceneTables.h"
#include "data/tables/TextureTables.h"
#include "screens/chat/ChatDirectMessage.h"
#include "screens/guild/GuildRequestUtil.h"
#include "screens/guild/GuildSquareViewParam.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(GuildSquareMgrView, tabMenu)
METHODS(GuildSquareMgrView, OnEvent_TabClick)
MEMBERS(GuildSquareMgrViewContext)
MEMBERS(GuildSquareMgrViewContextMain, infoCurrentGuildSquareInfo, listGuildSquare, labelGuildSquareNum, switcherHasKeys, switcherIsOver)
METHODS(GuildSquareMgrViewContextMain, OnSelect, Change, ShowWhereFrom)
MEMBERS(GuildSquareMgrViewContextOrnamentList, tabFilter, infoSelectedOrnament, listOrnaments, labelOrnamentNum, modelViewer,
        modelViewerRotationSensitivity)
METHODS(GuildSquareMgrViewContextOrnamentList, OnChangeFilter, OnSelect, OnDrag, ShowWhereFrom)

static const Screen<GuildSquareMgrView> screen({.title = "code.uitopbar.40", .hasPurses = false, .keepsLines = true});

/// `goes`: before the player leaves for such a place. `stays`: he may have bought it on the spot.
static void ShowWhereFrom(GameResourceType type, int32_t GameResourceData::* subject, int32_t value, Func<void()> goes,
                          Func<void()> stays) {
    // `subject` names the one field that takes the id, so yards and ornaments can share this
    // function: with &GameResourceData::guildSquare and 5, the popup is about yard 5.
    const auto thing = std::make_shared<GameResourceData>();
    thing->type = int32_t(type);
    (*thing).*subject = value;
    thing->point = 1;
    // 0 stands for nothing chosen: no popup opens, and neither callback runs.
    if (value == 0) return;
    UIGameResourceLocationInfoPopup::Show(thing, std::move(goes), [stays = std::move(stays)](UIPopupResult) {
        const ByItself happens;  // he has only looked, and finds the shelf as he left it
        // While a view is loading the player is on his way elsewhere, and filling the list again
        // would be for a screen he is leaving.
        if (!ViewLoader::Instance().IsLoading()) stays();
    });
}

void GuildSquareMgrView::OnStartup() {
    // Kept until CheckWhenBack, which compares it with the yard the house has by then. Without a
    // house it is 0.
    _oldGuildSquareType = Team().guild ? Team().guild->square : 0;
    tabMenu->Init(Param()->startupMode);
}
void GuildSquareMgrView::OnCleanup() {
    // This belongs to the end of the whole view, not of a context, so going from tab to tab leaves
    // the tables loaded.
    GuildSquareThumbnailTextureTable::Instance().UnloadAll();
    GuildSquarePreviewTextureTable::Instance().UnloadAll();
    GuildSquareLayoutTextureTable::Instance().UnloadAll();
}
void GuildSquareMgrView::CheckWhenBack(Func<void(bool)> callback) {
    auto* context = GetCurrentViewContext<GuildSquareMgrViewContext>();
    // Nobody is there to ask, so the caller gets false.
    if (!context) return callback(false);
    // A context may have to wait for the server before it answers. The old yard is therefore
    // copied into the callback and not read from the view later.
    context->CheckWhenBack([old = _oldGuildSquareType, callback = std::move(callback)](bool may) {
        // Opened with yard 3 and left with 5, the connection goes. From 3 to 5 and back to 3 it
        // stays, since only the yard at the start and at the end count.
        if (may && Team().guild && Team().guild->square != old) GuildViewUtil::ShutdownNSGuild();  // everybody meets in the new one
        callback(may);
    });
}

// ---- yards ----

static bool MayChangeYard() { return GuildViewUtil::HasPermission(Team().guild.get(), "SetGuildSquare"); }

void GuildSquareMgrViewContextMain::OnEnter() {
    List<int32_t> squares = Empty;
    int32_t owned = 0;
    for (const int32_t square : GuildRows().activeGuildSquares) {
        // An active yard without a config row is left out before the counting, so both numbers
        // speak of the same rows: ten active, one without a row, four owned gives "4/9".
        if (!GuildSquareConfigTable::GetGuildSquareConfig(square)) continue;
        squares.push_back(square);
        owned += GuildApi::HasGuildSquare(Team().guild.get(), square);
    }
    Write(labelGuildSquareNum, Format("{0}/{1}", owned, squares.size()));
    listGuildSquare->SetSourceList(squares).Renew();
    // Reading the wish also clears it. Otherwise each later entry would jump back to it instead of
    // to the house's own yard.
    const int32_t wanted = std::exchange(Param()->startupGuildSquareType, 0);
    // The wish comes first, then the yard the house has, then the first in the list. This must
    // precede SelectAndFocus, which looks for the row that equals `chosen`.
    Choose(wanted ? wanted : Team().guild ? Team().guild->square : squares.ValueAt(0));
    listGuildSquare->SelectAndFocus([this](UIGuildSquareListElem& row) { return row.Source() == chosen; });
}
void GuildSquareMgrViewContextMain::Choose(int32_t square) {
    chosen = square;
    if (infoCurrentGuildSquareInfo) infoCurrentGuildSquareInfo->SetSource(square);
    Switch(switcherHasKeys, MayChangeYard());
}
/// A yard's time may run out while somebody looks at it.
void GuildSquareMgrViewContextMain::OnUpdate() {
    const HouseThing yard{HouseThing::Square, chosen};
    // Asked every frame, so the mark appears without a new selection. A yard whose ExtendDuration
    // is 0 isn't marked, whatever HasExpired says.
    Switch(switcherIsOver, yard.ExtendDuration() > 0 && yard.HasExpired());
}
void GuildSquareMgrViewContextMain::ShowWhereFrom() {
    // Serves both ways out of the popup: if the player leaves, the wish waits for the next
    // OnEnter; if he stays, the OnEnter below uses it at once. The Ref is tested because the
    // context may be gone by then.
    const auto keep = [self = Ref(this)] {
        if (self) self->Param()->startupGuildSquareType = self->chosen;
    };
    // Without `game::` the compiler would find the member of the same name, which takes no
    // arguments.
    game::ShowWhereFrom(GameResourceType::GuildSquare, &GameResourceData::guildSquare, chosen, keep, [self = Ref(this), keep] {
        keep();
        if (self) self->OnEnter();
    });
}

void GuildSquareMgrViewContextMain::Change() {
    const Ptr<GuildSchema>& guild = Team().guild;
    if (!guild || chosen == 0) return;
    const HouseThing square{HouseThing::Square, chosen};
    if (guild->square == chosen) return UIAlert::Refuse("code.guildsquaremgrviewcontextmain.1");
    if (!square.IsOwned()) return UIAlert::Refuse("code.guildsquaremgrviewcontextmain.2");
    // Comes before the question of keys, so a member without them is also shown where the yard can
    // be kept longer.
    if (square.ExtendDuration() > 0 && square.HasExpired()) {
        UIAlert::Refuse("code.guildsquaremgrviewcontextmain.6");
        return ShowWhereFrom();  // there it is kept longer
    }
    if (!MayChangeYard()) return UIAlert::Refuse("code.guildsquaremgrviewcontextmain.3");
    // The yard asked for is captured by value: the player may pick another row before the answer
    // comes, and `chosen` would then name the wrong one.
    GuildRequestUtil::RequestSetGuildSquare(guild, chosen, [square = chosen](bool worked) {
        if (!worked || !Team().guild) return;
        // The yard view may lie behind this one with its own parameter, possibly for somebody
        // else's house. It is brought up to date only if the house in it is the player's.
        if (auto* yard = ViewLoader::Instance().GetViewParam<GuildSquareViewParam>(ViewType::GuildSquareView))
            if (yard->guildSchema && yard->guildSchema->_id == Team().guildId) {
                yard->guildSchema->square = square;
                yard->ApplyGuildSquareSchema(GuildApi::FindGuildSquare(Team().guildSquares, square).get());
                // A starting position taken in the old yard has no meaning in the new layout.
                yard->startupPos.reset();
            }
        ChatDirectMessage::BroadcastToGuildMembers(ChatDirectMessage::MessageType::GuildSquareChange, *Team().guild, Team()._id);
        UINoticePopup::Show(Localizer::LT("code.guildsquaremgrviewcontextmain.5"),
                            [](UIPopupResult) { ViewLoader::Instance().BackToPrev(); });
    });
}

// ---- ornaments ----

void GuildSquareMgrViewContextOrnamentList::OnEnter() {
    // Has to be read before the list is filled, because OnChangeFilter looks whether `chosen` is
    // among the rows.
    chosen = std::exchange(Param()->startupGuildOrnamentType, 0);
    if (tabFilter) tabFilter->Init(Param()->startupOrnamentSize);
    else OnChangeFilter(0);
}
void GuildSquareMgrViewContextOrnamentList::OnChangeFilter(int32_t size) {
    if (!listOrnaments) return;
    // Remembered in the parameter, so that the next OnEnter opens with the same size.
    Param()->startupOrnamentSize = size;
    List<int32_t> ornaments = Empty;
    int32_t owned = 0;
    for (const int32_t ornament : GuildRows().activeGuildOrnaments) {
        const GuildOrnamentConfig* config = GuildOrnamentConfigTable::GetGuildOrnamentConfig(ornament);
        if (!config || (size != 0 && config->size != size)) continue;
        ornaments.push_back(ornament);
        // Counts kinds, not pieces: three lamps of one kind and no fountain make "1/2".
        owned += GuildApi::GetGuildOrnamentCnt(Team().guild.get(), ornament) > 0;
    }
    Write(labelOrnamentNum, Format("{0}/{1}", owned, ornaments.size()));
    listOrnaments->SetSourceList(ornaments).Renew();
    // A choice survives a change of filter if its size is still listed; otherwise the first row
    // takes its place.
    Choose(ornaments.Contains(chosen) ? chosen : ornaments.ValueAt(0));
    listOrnaments->SelectAndFocus([this](UIGuildOrnamentListElem& row) { return row.Source() == chosen; });
}
void GuildSquareMgrViewContextOrnamentList::Choose(int32_t ornament) {
    chosen = ornament;
    if (infoSelectedOrnament) infoSelectedOrnament->SetSource(ornament);
    GuildViewUtil::SetupOrnamentModelViewer(ornament, modelViewer.Get());
}
void GuildSquareMgrViewContextOrnamentList::OnDrag(Vec2 delta) {
    // Only sideways movement turns the model. At the default sensitivity of 0.6 a drag of 10 turns
    // it by 6.
    if (modelViewer) modelViewer->RotateModel(delta.x * modelViewerRotationSensitivity, false);
}
void GuildSquareMgrViewContextOrnamentList::ShowWhereFrom() {
    game::ShowWhereFrom(GameResourceType::GuildOrnament, &GameResourceData::guildOrnament, chosen, [self = Ref(this)] {
        if (self) self->Param()->startupGuildOrnamentType = self->chosen;
    }, [self = Ref(this)] {
        // Needs no wish in the parameter, unlike the yards: OnChangeFilter goes by `chosen`, which
        // is still set. Without a filter bar the size is 0, which lists all.
        if (self) self->OnChangeFilter(self->tabFilter ? self->tabFilter->Source() : 0);
    });
}

}  // namespace game
