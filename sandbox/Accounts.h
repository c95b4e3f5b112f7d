#pragma once

#include <memory>
#include <optional>
#include <set>
#include <string>

#include "engine/base/Func.h"
#include "server/requests/TeamRequests.h"

struct sqlite3;

namespace game {

/// All that the server keeps of one team: exactly what a sign-in answers.
using TeamState = GameRequest::LoginTeam::ResponseData;

/// A battle that has begun and whose end hasn't been told. Its seed is 0 while there is none.
struct OpenBattle {
    int32_t seed = 0, missionType = 0, stageId = 0;  // in place of a mission there may be something else: see Battles
    int64_t begun = 0;
};

/// A client that has signed in, as a server that starts again must know it: what the client repeats then has happened, or happens now.
struct KeptSession {
    int32_t sid = 0;
    String id, key, language, teamId;
    int32_t request = 0;  // the last that has changed anything, and what it was answered
    std::string answer;
};

/// The sandbox's accounts and teams, in one SQLite file. What a call returned from is on the disk.
class Accounts {
public:
    /// Throws when there are accounts that can't be read, or there were some: nobody shall get a new company in place of his own.
    explicit Accounts(const std::string& folder);
    ~Accounts();
    Accounts(const Accounts&) = delete;
    Accounts& operator=(const Accounts&) = delete;

    /// All that `change` does here is on the disk afterwards, or nothing, when it throws. May stand within another.
    void Together(const Func<void()>& change);
    /// Grows with every change.
    int64_t TimesChanged() const;

    /// An account proves itself by its secret; the first one given counts from then on. Only a salted digest is kept.
    bool Prove(int32_t kind, const String& id, const String& secret);
    /// Developers and guests. Of others only their own companies know whether a secret is true; a test plays such a company.
    std::set<int32_t> provable{1, 2};
    bool Exists(int32_t kind, const String& id) const;
    /// The team bound to an account; empty without one.
    String TeamOf(int32_t kind, const String& id) const;
    void Bind(int32_t kind, const String& id, const String& teamId);  // an empty team releases it
    /// A new team and its owner, both or neither.
    void Found(const TeamState& state, int32_t kind, const String& id);

    Ptr<TeamState> Load(const String& teamId) const;  // null when there is none, or it is damaged
    static Ptr<TeamState> Read(const String& teamId, const std::string& state);
    std::string LoadText(const String& teamId) const;
    void Save(const TeamState& state);
    void Save(const TeamSchema& team, const std::string& state);  // the same, written out already
    /// With a receipt or a coupon, both happen or neither: it can't be handed in again, and what it brings isn't lost.
    void Save(const TeamSchema& team, const std::string& state, const OpenBattle& battle, const String& spent = Empty);
    void Spend(const String& teamId, const String& receiptOrCoupon);
    bool HasSpent(const String& teamId, const String& receiptOrCoupon) const;
    OpenBattle BattleOf(const String& teamId) const;
    /// As the chat knows the team; much cheaper than the whole of it. Empty when there is none.
    String NickOf(const String& teamId) const;
    String TeamNamed(const String& name) const;    // whatever its capitals; empty when nobody plays one
    String TeamMeantBy(const String& name) const;  // the same, or one whose name has other blanks
    /// A few whose name begins so, and that are played; first whoever is called so. Blanks count only where there are such.
    List<String> TeamsNamedLike(const String& beginning) const;
    bool HasNameLike(const String& name, const String& besides) const;  // that one would take for this; of a team that is played

    /// In place of the one that has played this team before.
    void Keep(const KeptSession& session);
    std::optional<KeptSession> SessionOf(int32_t sid, const String& id) const;
    int32_t LastSession() const;

    /// What a team tells everybody about a subject: how strong a hero is, what it thinks of one. Its latest word counts.
    void Post(const String& subject, const String& teamId, const String& word);
    Dict<String, String> Posted(const String& subject) const;  // by the teams' ids
    String Posted(const String& subject, const String& teamId) const;

    /// How games with others have ended for a team, each until it is paid. A pending one may still change: it counts only when these
    /// servers have ended without having said more.
    void KeepResult(const String& teamId, const String& gameId, const std::string& result, bool isPending);
    /// That of one game, or without a game the first or the last; then it is gone. Empty: there is none.
    std::string TakeResult(const String& teamId, const String& gameId, bool isLast);

    /// Houses, each as one text. One that has been given up stays, so that it isn't made anew.
    void SaveHouse(const String& id, const std::string& state);
    Dict<String, std::string> Houses() const;

    /// The store of this machine: everybody has money enough. Answers with the receipt.
    String Sell(const String& productId, const String& teamId);
    /// What the team has paid for and not handed in yet, by the products.
    Dict<String, String> Receipts(const String& teamId) const;
    /// What the team got this receipt for; empty when this store gave it none, or it was handed in before.
    String ProductOf(const String& receipt, const String& teamId) const;

private:
    class Query;
    String Spelt(int32_t kind, const String& id) const;
    void Open(const std::string& folder);
    void Run(const char* sql) const;
    sqlite3* db = nullptr;
};

}  // namespace game
