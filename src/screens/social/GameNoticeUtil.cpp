/*
 * Keeps the team's notice records in step with the server and remembers which of them were read. A
 * sync sends the time of the last one, merges the answer into the records and hands back the
 * active notices. Texts come separately by id and are written into the same records, so later
 * calls find them there. The read mark is the notify time last seen, kept in the save data.
 */
#include "screens/social/GameNoticeUtil.h"

#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "core/SystemLanguageUtil.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/GameRequest.h"
#include "server/requests/NoticeRequests.h"
#include "text/Localizer.h"

namespace game {

String GameNoticeUtil::LanguageCode() { return SystemLanguageUtil::GetLanguageCodeBySystemLanguage(Localizer::CurLanguage()); }

Event<>& GameNoticeUtil::onRead() {
    static Event<> event;
    return event;
}

void GameNoticeUtil::SyncGameNotices(Func<void(const List<Ptr<GameNoticeSchema>>&)> callback) {
    const TeamCache* cache = Session::Instance().TeamCache();
    const auto none = [callback] {
        if (callback) callback(nullptr);
    };
    AskServer<GameRequest::GetGameNotices>({cache ? cache->LastGetGameNoticesTime : 0}, [callback, none](const auto& answer) {
        // Asked for again, since the session may have changed while the request was under way.
        TeamCache* own = Session::Instance().TeamCache();
        if (!own) return none();
        const int64_t now = Now();  // which this answer has just set right
        TeamSchema& team = Team();
        own->LastGetGameNoticesTime = now;
        team.AddNewGameNotices(answer.newGameNotices);
        team.RemoveOldGameNotices(now);
        if (!callback) return;
        // Empty and not null: null tells the caller that the request failed.
        List<Ptr<GameNoticeSchema>> active = Empty;
        for (const auto& notice : team.gameNotices)
            if (notice && notice->IsActive(now)) active.push_back(notice);
        callback(active);
    }, none);
}

void GameNoticeUtil::GetGameNoticeMsg(const String& id, Func<void(const String&)> callback) {
    const auto textOf = [](const String& noticeId) {
        const auto notice = Team().FindGameNoticeById(noticeId);
        return notice ? notice->GetMsg(LanguageCode()) : String(Empty);
    };
    // A text already held is handed over at once, before this function returns.
    if (const String known = textOf(id); !known.empty()) return callback(known);
    AskServer<GameRequest::GetGameNoticeMsg>({id}, [id, callback, textOf](const auto& answer) {
        // Looked up anew by id, as a sync may have removed it meanwhile; textOf then gives an
        // empty string.
        if (const auto notice = Team().FindGameNoticeById(id)) {
            notice->title = answer.title;
            notice->msg = answer.msg;
            notice->locals = answer.locals;
        }
        if (callback) callback(textOf(id));
    }, [callback] {
        if (callback) callback(nullptr);
    });
}

bool GameNoticeUtil::IsNew(const GameNoticeSchema& notice) {
    const TeamSaveData* save = Session::Instance().TeamSaveData();
    // Any difference counts: saved 100 against 200 is new until MarkRead saves 200. Without save
    // data nothing is new, and MarkRead relies on that when it uses the save data unchecked.
    return save && save->GetLastNotifyTimeOfGameNotice(notice._id) != notice.lastNotifyTime;
}

void GameNoticeUtil::MarkRead(const GameNoticeSchema& notice) {
    if (!IsNew(notice)) return;
    Session::Instance().TeamSaveData()->SaveLastNotifyTimeOfGameNotice(notice._id, notice.lastNotifyTime);
    onRead()();
}

}  // namespace game
