/*
 * Draws one place in a raid room: who holds it, his rights and state, his names and guild mark,
 * and the hero he brings. OnRefresh reads all of it from the place's source and passes it on to
 * switchers, labels and the hero and voice parts. One entry can fill several places, told apart by
 * their index.
 */
#include "screens/raid/UIRaidEntryList.h"

#include "account/team/Session.h"
#include "arena/net/ArenaExtensions.h"
#include "arena/net/RoomRights.h"
#include "data/TeamRecords.h"
#include "data/tables/IconTables.h"
#include "engine/object/Members.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/room/ArenaRoom.h"
#include "screens/room/UIRoomVoice.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIRaidEntryListElem, switcherBySessionIsCreator, switcherByCanUseUserBot, switcherByIsGuildMember, switcherByIsEmpty,
        switcherByIsSelf, switcherByIsMaster, switcherByIsReady, switcherByIsActorSelected, switcherByEntryType, switcherByIsHired,
        actorInfo, labelTeamNames, labelGuildNames, sprGuildMark, voice)
MEMBERS(UIRaidEntryList)

Ptr<ActorSchema> UIRaidEntryListElemSource::ActorSchema() const {
    if (!entryInfo || index < 0) return nullptr;
    // Index 0 is the entry's main hero and the others follow shifted by one, so index 2 reads
    // position 1 of subActorInfos.
    return index == 0 ? entryInfo->actorInfo : entryInfo->subActorInfos.ValueAt(index - 1);
}

void UIRaidEntryListElem::OnRefresh() {
    const UIRaidEntryListElemSource* place = Source().get();
    if (!place) return;
    // Stands in for the entry on an empty place, so the names of whoever sat there before are
    // overwritten instead of left standing.
    static const Arena_GameEntryInfo nobody;
    const Arena_GameEntryInfo& entry = place->entryInfo ? *place->entryInfo : nobody;
    const Ptr<ActorSchema> hero = place->ActorSchema();
    Switch(switcherByIsEmpty, place->IsEmpty());
    Switch(switcherByIsSelf, !place->IsEmpty() && place->TeamId() == Team()._id);
    // Emptiness is asked first, so a place without an entry is never matched against the master or
    // the player.
    Switch(switcherByIsMaster, !place->IsEmpty() && place->TeamId() == place->gameInfo->master);
    Switch(switcherByIsReady, place->IsReady());
    Switch(switcherByIsGuildMember, !entry.guildId.empty());
    Switch(switcherByIsActorSelected, hero != nullptr);
    // Who may ask somebody in.
    Switch(switcherBySessionIsCreator, RoomRights::MayAddBots(*place->gameInfo, Team()._id));
    Switch(switcherByCanUseUserBot, true);
    // A bot is shown as one even if the place also counts as a helper's.
    if (switcherByEntryType) switcherByEntryType->Switch(place->IsBot() ? "bot" : place->IsHelper() ? "helper" : "player");
    // The game info is dereferenced for empty places too, so a source must always bring it.
    Switch(switcherByIsHired, ArenaRoom::IsHired(*place->gameInfo, entry));
    // Names are escaped so that characters in them aren't read as markup by the label.
    for (const auto& label : labelTeamNames) Write(label, String(EscapeMarkup(entry.teamName.View())));
    for (const auto& label : labelGuildNames) Write(label, String(EscapeMarkup(entry.guildName.View())));
    if (sprGuildMark) {
        // A negative mark means that there is none, and no icon is looked up for it.
        sprGuildMark->Object().SetActive(!place->IsEmpty() && entry.guildMark >= 0);
        if (entry.guildMark >= 0) sprGuildMark->SetSprite(GuildMarkIconTable::Instance().GetSpriteName(entry.guildMark));
    }
    if (actorInfo && hero) {
        // The hero part learns through a fresh team schema whether a bot leads him.
        const auto about = std::make_shared<UIActorInfoParam>();
        about->teamSchema = std::make_shared<TeamSchema>();
        about->teamSchema->isAI = place->IsBot();
        actorInfo->SetSource(hero, about);
    }
    // Only the place of the main hero gets a speaker, so a team with several heroes isn't shown
    // speaking at each of them.
    if (voice) voice->SetSpeaker(place->index == 0 ? place->TeamId() : String(Empty));
}

}  // namespace game
