/*
 * Keeps a server's lasting state in one SQLite file: accounts, teams as JSON beside searchable
 * copies of their names, houses, postings, receipts, battles, results and sessions. Opening looks
 * for loss and damage first, and only then creates tables or adds columns to older ones. Reads and
 * writes then prepare a Query, bind values in the order of its placeholders and step it, and what
 * SQLite refuses in preparing or stepping becomes an exception. Changes that must not be torn
 * apart go through Together, which makes them one transaction and may be nested. A row that is not
 * there gives an empty value, not an error.
 */
#include "sandbox/Accounts.h"

#include <sqlite3.h>

#include <filesystem>
#include <stdexcept>
#include <utility>
#include <vector>

#include "core/FileUtil.h"
#include "core/crypto/Cipher.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Likeness.h"
#include "sandbox/RoadNames.h"

namespace game {

/// One prepared statement. Values are bound, never written into the text.
class Accounts::Query {
public:
    Query(sqlite3* database, const char* sql) : db(database) {
        // On an error SQLite leaves the statement null, so nothing is lost although the destructor
        // does not run after a throw here.
        if (sqlite3_prepare_v2(db, sql, -1, &statement, nullptr) != SQLITE_OK) Fail();
    }
    ~Query() { sqlite3_finalize(statement); }

    Query& operator<<(int32_t value) {
        // SQLite counts parameters from 1, so the count is raised before it is used. The first <<
        // fills the first placeholder, the second << the next.
        sqlite3_bind_int(statement, ++bound, value);
        return *this;
    }
    Query& operator<<(int64_t value) {
        sqlite3_bind_int64(statement, ++bound, value);
        return *this;
    }
    Query& operator<<(std::string_view value) {
        // SQLITE_TRANSIENT makes SQLite copy the bytes at once. Callers pass views of temporaries,
        // such as a fresh digest, which are gone before the statement is stepped.
        sqlite3_bind_text(statement, ++bound, value.data(), int(value.size()), SQLITE_TRANSIENT);
        return *this;
    }
    // Takes one step: true means that a row can be read, false that there are no more. A statement
    // that changes something is carried out by its first Next and does nothing without it.
    bool Next() {
        const int result = sqlite3_step(statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Fail();
        return result == SQLITE_ROW;
    }
    String Text(int column) const {
        // The text is asked for before its length, because asking may convert the value. NULL
        // becomes an empty text.
        const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
        return text ? String(std::string_view(text, size_t(sqlite3_column_bytes(statement, column)))) : String(Empty);
    }

    int32_t Int(int column) const { return sqlite3_column_int(statement, column); }
    int64_t Int64(int column) const { return sqlite3_column_int64(statement, column); }

private:
    // The message is that of the latest call on this database, so this has to follow the failed
    // call directly.
    [[noreturn]] void Fail() const { throw std::runtime_error(std::string("the accounts' database: ") + sqlite3_errmsg(db)); }
    sqlite3* db;
    sqlite3_stmt* statement = nullptr;
    int bound = 0;
};

namespace {

namespace fs = std::filesystem;

/// Beside the accounts lies a word that there are some: when they are gone, it tells that from a first start.
constexpr const char* Word = "/accounts.txt";
constexpr const char* WhatToDo =
    "Put a copy of accounts.db back in its place. Without one its companies are lost: move the whole folder away to begin anew.";

// An empty file counts as none: SQLite may leave one behind when nothing was ever written to it.
bool IsFilled(const fs::path& file) { return fs::exists(file) && fs::file_size(file) > 0; }

[[noreturn]] void Lose(const std::string& folder, const std::string& why) {
    throw std::runtime_error("the accounts in " + folder + " are damaged: " + why + ". " + WhatToDo);
}

}  // namespace

Accounts::Accounts(const std::string& folder) {
    fs::create_directories(folder);
    try {
        Open(folder);
    } catch (...) {
        // A constructor that throws gets no destructor call, so the database is closed here. The
        // queries in Open are already finalized by then, and closing a null handle does nothing.
        sqlite3_close(db);
        throw;
    }
}

void Accounts::Open(const std::string& folder) {
    // The order of the steps below matters: look for a lost file, open, check, create tables, add
    // columns, and leave the word last.
    const std::string file = folder + "/accounts.db";
    // Older servers kept all that was young in a journal beside the file.
    if (!IsFilled(file) && (fs::exists(folder + Word) || IsFilled(file + "-wal"))) Lose(folder, "accounts.db is missing or empty");
    // This would quietly create a missing file, which is why the loss had to be noticed before.
    if (sqlite3_open(file.c_str(), &db) != SQLITE_OK) throw std::runtime_error(sqlite3_errmsg(db));
    fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write);  // the keys of sessions are in it
    // If another connection holds the lock, a statement waits up to five seconds before it fails.
    sqlite3_busy_timeout(db, 5000);
    // Gives the first column of the first row, or an empty text when there is no row.
    const auto ask = [this](const char* question) {
        Query query(db, question);
        return query.Next() ? std::string(query.Text(0).View()) : std::string();
    };
    std::string state;
    try {
        // The answer is "ok" or the first problem found; the 1 stops the check there.
        state = ask("PRAGMA quick_check(1)");
    } catch (const std::exception& error) {
        // A badly damaged file can fail the question itself. Only these two codes are taken as
        // damage. Others, such as a lock that is held, are passed on, so that nobody is told to
        // put back a copy for them.
        if (const int code = sqlite3_errcode(db); code != SQLITE_CORRUPT && code != SQLITE_NOTADB) throw;
        state = error.what();
    }
    if (state != "ok") Lose(folder, state);
    // What is answered is in the file itself: the journal beside it only matters while something is being written.
    Run("PRAGMA journal_mode=PERSIST");
    // SQLite waits for the disk at each commit, so what was committed outlasts a loss of power.
    Run("PRAGMA synchronous=FULL");
    // These statements run at each start and leave existing tables as they are. A column that is
    // added later therefore needs a step of its own, like those below.
    Run("CREATE TABLE IF NOT EXISTS account(kind INT, id TEXT, salt TEXT, digest TEXT, team TEXT, PRIMARY KEY(kind, id))");
    Run("CREATE TABLE IF NOT EXISTS team(id TEXT PRIMARY KEY, name TEXT, state TEXT)");
    // Serves the searches by name that ignore case, which can use it only with the same collation.
    Run("CREATE INDEX IF NOT EXISTS team_name ON team(name COLLATE NOCASE)");
    Run("CREATE TABLE IF NOT EXISTS house(id TEXT PRIMARY KEY, state TEXT)");
    Run("CREATE TABLE IF NOT EXISTS posted(subject TEXT, team TEXT, word TEXT, PRIMARY KEY(subject, team))");
    Run("CREATE TABLE IF NOT EXISTS receipt(id TEXT PRIMARY KEY, product TEXT)");  // until they are handed in
    Run("CREATE TABLE IF NOT EXISTS spent(team TEXT, id TEXT, PRIMARY KEY(team, id))");
    Run("CREATE TABLE IF NOT EXISTS battle(team TEXT PRIMARY KEY, seed INT, mission INT, stage INT)");
    Run("CREATE TABLE IF NOT EXISTS result(team TEXT, game TEXT, pending INT, word TEXT, PRIMARY KEY(team, game))");
    // TakeResult passes over pending results. Those left from an earlier run become available
    // here.
    Run("UPDATE result SET pending = 0 WHERE pending");
    Run("CREATE TABLE IF NOT EXISTS session(team TEXT PRIMARY KEY, sid INT, id TEXT, key TEXT, language TEXT, request INT, answer TEXT)");
    // Adding a column that exists is an error, so its name is looked up first. SQLite takes a NOT
    // NULL column into an existing table only with a default.
    if (ask("SELECT name FROM pragma_table_info('receipt') WHERE name = 'team'").empty())
        Run("ALTER TABLE receipt ADD COLUMN team TEXT NOT NULL DEFAULT ''");  // older ones belong to whoever has them
    if (ask("SELECT name FROM pragma_table_info('battle') WHERE name = 'begun'").empty())
        Run("ALTER TABLE battle ADD COLUMN begun INT NOT NULL DEFAULT 0");
    if (ask("SELECT name FROM pragma_table_info('team') WHERE name = 'likeness'").empty()) {
        std::vector<std::pair<String, String>> named;
        // The names are read to the end first, and the query is finalized with the loop, so no
        // reading is open while the table is altered.
        for (Query all(db, "SELECT id, name FROM team"); all.Next();) named.emplace_back(all.Text(0), all.Text(1));
        // The column and its contents come together or not at all. If the column alone were kept,
        // the next start would find it and never fill it.
        Together([&] {
            Run("ALTER TABLE team ADD COLUMN likeness TEXT NOT NULL DEFAULT ''");
            for (const auto& [id, name] : named)
                (Query(db, "UPDATE team SET likeness = ? WHERE id = ?") << std::string_view(LikenessOf(name.View())) << id.View()).Next();
        });
    }
    // Has to wait until older tables have got the column.
    Run("CREATE INDEX IF NOT EXISTS team_likeness ON team(likeness)");
    // Written only after the database has contents. If it were there first and the start then
    // failed, the next one would report lost accounts.
    if (!IsFilled(folder + Word))
        WriteFileAtomically(folder + Word, std::string("The accounts of these servers are in accounts.db.\n") + WhatToDo + "\n");
}
Accounts::~Accounts() { sqlite3_close(db); }

void Accounts::Run(const char* sql) const { Query(db, sql).Next(); }

// Salt first, then secret. Stored digests depend on this order and on the Base64 form, so a change
// to either would turn away the accounts that exist.
static String Digest(std::string_view salt, std::string_view secret) {
    return ToBase64(Sha256(BytesOf(std::string(salt) + std::string(secret))));
}

/// Whoever types his ID needn't mind capitals, unless two differ by them alone. No other kind of ID is typed.
String Accounts::Spelt(int32_t kind, const String& id) const {
    constexpr int32_t Typed = 1;
    if (kind != Typed) return id;
    // The exact spelling is sorted first: with Wolf and wolf stored, typing wolf finds wolf.
    // Typing WOLF finds one of the two. ?2 occurs twice but is bound once. NOCASE covers the
    // letters A to Z alone.
    Query known(db, "SELECT id FROM account WHERE kind = ?1 AND id = ?2 COLLATE NOCASE ORDER BY id = ?2 DESC");
    return (known << kind << id.View()).Next() ? known.Text(0) : id;
}

// Tells whether the secret fits the account, and creates the account if there is none: an unknown
// ID is accepted with whatever secret comes first, and that one counts from then on. Kinds outside
// provable are refused before anything is read or written.
bool Accounts::Prove(int32_t kind, const String& typed, const String& secret) {
    if (!provable.count(kind)) return false;
    const String id = Spelt(kind, typed);
    Query known(db, "SELECT salt, digest FROM account WHERE kind = ? AND id = ?");
    known << kind << id.View();
    if (known.Next()) return known.Text(1) == Digest(known.Text(0), secret);
    // Each account gets its own random salt, so two with the same secret have different digests.
    // The team stays empty until Bind.
    const String salt = ToBase64(RandomBytes(16));
    Query add(db, "INSERT INTO account(kind, id, salt, digest, team) VALUES(?, ?, ?, ?, '')");
    add << kind << id.View() << salt.View() << Digest(salt, secret).View();
    add.Next();
    return true;
}

bool Accounts::Exists(int32_t kind, const String& id) const {
    // Looks for the row alone and, unlike Prove, never adds one.
    Query known(db, "SELECT 1 FROM account WHERE kind = ? AND id = ?");
    return (known << kind << Spelt(kind, id).View()).Next();
}

String Accounts::TeamOf(int32_t kind, const String& id) const {
    // Empty both for an unknown account and for one that has no team yet.
    Query known(db, "SELECT team FROM account WHERE kind = ? AND id = ?");
    return (known << kind << Spelt(kind, id).View()).Next() ? known.Text(0) : String(Empty);
}

void Accounts::Bind(int32_t kind, const String& id, const String& teamId) {
    // Changes an existing account only. For an unknown one no row matches, and nothing happens.
    Query change(db, "UPDATE account SET team = ? WHERE kind = ? AND id = ?");
    (change << teamId.View() << kind << Spelt(kind, id).View()).Next();
}

std::string Accounts::LoadText(const String& teamId) const {
    Query known(db, "SELECT state FROM team WHERE id = ?");
    return (known << teamId.View()).Next() ? std::string(known.Text(0)) : std::string();
}
Ptr<TeamState> Accounts::Load(const String& teamId) const { return Read(teamId, LoadText(teamId)); }
/// Every company is itself, and has a hero.
Ptr<TeamState> Accounts::Read(const String& teamId, const std::string& text) {
    const Ptr<TeamState> state = text.empty() ? nullptr : FromJson<TeamState>(text);
    // A text that names another team, or one without heroes, counts as no state at all, so callers
    // get null for it just as for an unknown team.
    return state && state->team && state->team->_id == teamId && !state->actors.empty() ? state : nullptr;
}

void Accounts::Together(const Func<void()>& change) {
    // Autocommit is off while a transaction is open. A nested call then simply joins it: the
    // outermost one commits, and an exception from within undoes the whole.
    if (!sqlite3_get_autocommit(db)) return change();
    // IMMEDIATE takes the right to write at once, so waiting for another writer happens here and
    // not halfway through the changes.
    Run("BEGIN IMMEDIATE");
    try {
        change();
        Run("COMMIT");
    } catch (...) {
        if (!sqlite3_get_autocommit(db)) Run("ROLLBACK");  // a full disk has done so already
        throw;
    }
}
// Counts changed rows since the database was opened. Two readings that are equal mean that no row
// was changed between them.
int64_t Accounts::TimesChanged() const { return sqlite3_total_changes64(db); }

// Name and likeness are stored beside the state, so that searches need not read the JSON. The
// caller sees to it that team and state belong together. REPLACE writes a whole new row: a column
// that is not listed here would fall back to its default at each save.
void Accounts::Save(const TeamSchema& team, const std::string& state) {
    Query change(db, "INSERT OR REPLACE INTO team(id, name, likeness, state) VALUES(?, ?, ?, ?)");
    (change << team._id.View() << team.name.View() << std::string_view(LikenessOf(team.name.View())) << std::string_view(state)).Next();
}
void Accounts::Save(const TeamState& state) { Save(*state.team, ToJson(state)); }
// A new team and its account's link to it are stored together, so no team is left without an
// owner. The account must exist already, since Bind only updates.
void Accounts::Found(const TeamState& state, int32_t kind, const String& id) {
    Together([&] {
        Save(state);
        Bind(kind, id, state.team->_id);
    });
}
// The new state, the open battle and what was paid for it are one change. A team has one open
// battle, and a new one replaces it.
void Accounts::Save(const TeamSchema& team, const std::string& state, const OpenBattle& battle, const String& spent) {
    Together([&] {
        Save(team, state);
        Query open(db, "INSERT OR REPLACE INTO battle(team, seed, mission, stage, begun) VALUES(?, ?, ?, ?, ?)");
        (open << team._id.View() << battle.seed << battle.missionType << battle.stageId << battle.begun).Next();
        // An empty text means that nothing was used up.
        if (!spent.empty()) Spend(team._id, spent);
    });
}
// A coupon has no row in receipt, so for it the deletion finds nothing. The insertion is a plain
// one: spending the same thing twice for a team breaks the primary key and throws, which within
// Together also undoes the rest. Called alone, the two statements are separate changes.
void Accounts::Spend(const String& teamId, const String& receiptOrCoupon) {
    (Query(db, "DELETE FROM receipt WHERE id = ?") << receiptOrCoupon.View()).Next();
    (Query(db, "INSERT INTO spent(team, id) VALUES(?, ?)") << teamId.View() << receiptOrCoupon.View()).Next();
}
bool Accounts::HasSpent(const String& teamId, const String& receiptOrCoupon) const {
    Query known(db, "SELECT 1 FROM spent WHERE team = ? AND id = ?");
    return (known << teamId.View() << receiptOrCoupon.View()).Next();
}
OpenBattle Accounts::BattleOf(const String& teamId) const {
    Query known(db, "SELECT seed, mission, stage, begun FROM battle WHERE team = ?");
    // No open battle gives a default one.
    if (!(known << teamId.View()).Next()) return {};
    return {known.Int(0), known.Int(1), known.Int(2), known.Int64(3)};
}

String Accounts::Sell(const String& productId, const String& teamId) {
    // 24 bytes become 32 characters of Base64, without padding. The receipt stays on record until
    // Spend deletes it.
    const String receipt = ToBase64(RandomBytes(24));
    (Query(db, "INSERT INTO receipt(id, product, team) VALUES(?, ?, ?)") << receipt.View() << productId.View() << teamId.View()).Next();
    return receipt;
}
Dict<String, String> Accounts::Receipts(const String& teamId) const {
    Dict<String, String> receipts;
    Query known(db, "SELECT product, id FROM receipt WHERE team = ?");
    // The product is the key, so of several receipts for one product the last one read remains.
    for (known << teamId.View(); known.Next();) receipts[known.Text(0)] = known.Text(1);
    return receipts;
}
String Accounts::ProductOf(const String& receipt, const String& teamId) const {
    // The empty text in the list lets in older receipts that were stored without a team. One that
    // belongs to another team is answered like an unknown one.
    Query known(db, "SELECT product FROM receipt WHERE id = ? AND team IN (?, '')");
    return (known << receipt.View() << teamId.View()).Next() ? known.Text(0) : String(Empty);
}

void Accounts::KeepResult(const String& teamId, const String& gameId, const std::string& result, bool isPending) {
    // A second result for the same game replaces the first and gets a new rowid, so it counts as
    // the latest.
    Query keep(db, "INSERT OR REPLACE INTO result(team, game, pending, word) VALUES(?, ?, ?, ?)");
    (keep << teamId.View() << gameId.View() << int32_t(isPending) << std::string_view(result)).Next();
}
// Hands a result out once, since it is deleted as it is taken.
std::string Accounts::TakeResult(const String& teamId, const String& gameId, bool isLast) {
    // An empty game ID fits any game, because the condition asks whether it equals the row's game
    // or ''. The factor sets the direction: with rows 4 and 7, -1 sorts -7 before -4 and gives the
    // newest, 1 gives the oldest.
    Query known(db, "SELECT game, word FROM result WHERE team = ? AND ? IN (game, '') AND NOT pending ORDER BY rowid * ?");
    if (!(known << teamId.View() << gameId.View() << (isLast ? -1 : 1)).Next()) return {};
    (Query(db, "DELETE FROM result WHERE team = ? AND game = ?") << teamId.View() << known.Text(0).View()).Next();
    return std::string(known.Text(1).View());
}

void Accounts::SaveHouse(const String& id, const std::string& state) {
    (Query(db, "INSERT OR REPLACE INTO house(id, state) VALUES(?, ?)") << id.View() << std::string_view(state)).Next();
}
Dict<String, std::string> Accounts::Houses() const {
    // Saving a house again gives it a new rowid, so the order is that of the latest saves: after
    // A, B and again A, B comes first.
    Query read(db, "SELECT id, state FROM house ORDER BY rowid");
    Dict<String, std::string> houses = Empty;
    while (read.Next()) houses.Add(read.Text(0), std::string(read.Text(1).View()));
    return houses;
}

void Accounts::Post(const String& subject, const String& teamId, const String& word) {
    // A team has one word on a subject, and a later one takes its place.
    Query post(db, "INSERT OR REPLACE INTO posted(subject, team, word) VALUES(?, ?, ?)");
    (post << subject.View() << teamId.View() << word.View()).Next();
}
Dict<String, String> Accounts::Posted(const String& subject) const {
    Query read(db, "SELECT team, word FROM posted WHERE subject = ?");
    read << subject.View();
    Dict<String, String> words = Empty;
    while (read.Next()) words.Add(read.Text(0), read.Text(1));
    return words;
}

String Accounts::Posted(const String& subject, const String& teamId) const {
    // An empty answer can mean that the team posted nothing or that its word is empty.
    Query read(db, "SELECT word FROM posted WHERE subject = ? AND team = ?");
    return (read << subject.View() << teamId.View()).Next() ? read.Text(0) : String(Empty);
}

void Accounts::Keep(const KeptSession& s) {
    (Query(db, "DELETE FROM session WHERE sid = ? AND id = ?") << s.sid << s.id.View()).Next();  // it may have played another team
    // The team is the key, so its former session is replaced and SessionOf no longer finds it.
    Query keep(db, "INSERT OR REPLACE INTO session(team, sid, id, key, language, request, answer) VALUES(?, ?, ?, ?, ?, ?, ?)");
    (keep << s.teamId.View() << s.sid << s.id.View() << s.key.View() << s.language.View() << s.request << std::string_view(s.answer))
        .Next();
}
std::optional<KeptSession> Accounts::SessionOf(int32_t sid, const String& id) const {
    Query known(db, "SELECT key, language, team, request, answer FROM session WHERE sid = ? AND id = ?");
    if (!(known << sid << id.View()).Next()) return std::nullopt;
    // The columns are chosen in the order of the struct's members: key, language, team, request,
    // answer. Changing one order means changing the other.
    return KeptSession{sid, id, known.Text(0), known.Text(1), known.Text(2), known.Int(3), std::string(known.Text(4).View())};
}
int32_t Accounts::LastSession() const {
    // max() over an empty table still gives a row, holding NULL, which is read as 0. The number is
    // the highest of the sessions still kept.
    Query last(db, "SELECT max(sid) FROM session");
    return last.Next() ? last.Int(0) : 0;
}

String Accounts::NickOf(const String& teamId) const {
    // A team called Fox with nameNo 7 gives Fox#7. If the state has no nameNo, the whole
    // expression is NULL and the answer is empty.
    Query known(db, "SELECT name || '#' || json_extract(state, '$.team.nameNo') FROM team WHERE id = ?");
    return (known << teamId.View()).Next() ? known.Text(0) : String(Empty);
}
/// Whoever begins anew leaves his old company behind: nobody plays it any more, and nobody finds it.
static constexpr const char* IsPlayed = "EXISTS(SELECT 1 FROM account WHERE account.team = team.id)";

bool Accounts::HasNameLike(const String& name, const String& besides) const {
    // The team in besides is left out, so its own name does not stand in its way. Stored
    // likenesses come from the same LikenessOf; if that function changes, older rows keep the
    // former value until they are saved again.
    Query known(db, (std::string("SELECT 1 FROM team WHERE likeness = ? AND id <> ? AND ") + IsPlayed).c_str());
    return (known << std::string_view(LikenessOf(name.View())) << besides.View()).Next();
}
String Accounts::TeamNamed(const String& name) const {
    // Case is ignored, but the exact spelling comes first. The plain placeholders are two separate
    // ones, so the name is bound twice.
    Query known(db, (std::string("SELECT id FROM team WHERE name = ? COLLATE NOCASE AND ") + IsPlayed + " ORDER BY name = ? DESC").c_str());
    return (known << name.View() << name.View()).Next() ? known.Text(0) : String(Empty);
}
String Accounts::TeamMeantBy(const String& name) const {
    // A name that fits with its spaces goes first. Only then are spaces ignored on both sides, so
    // that redfox finds Red Fox; that search cannot use the index on names.
    const String named = TeamNamed(name);
    if (!named.empty()) return named;
    Query known(
        db, (std::string("SELECT id FROM team WHERE replace(name, ' ', '') = replace(?, ' ', '') COLLATE NOCASE AND ") + IsPlayed).c_str());
    return (known << name.View()).Next() ? known.Text(0) : String(Empty);
}
List<String> Accounts::TeamsNamedLike(const String& beginning) const {
    List<String> found = Empty;
    // Each name begins with an empty text, so without this the first 20 teams would be found.
    if (beginning.empty()) return found;
    // The names from the beginning itself up to the beginning followed by the highest Unicode
    // character: for re that takes in Red and reef, but not Rich. Such a range can use the index
    // on names, and % or _ in the typed text have no special meaning.
    Query known(db, (std::string("SELECT id FROM team WHERE name >= ?1 COLLATE NOCASE AND name < ?1 || char(1114111) COLLATE NOCASE AND ") +
                     IsPlayed + " ORDER BY name COLLATE NOCASE, name = ?1 DESC LIMIT 20")
                        .c_str());
    for (known << beginning.View(); known.Next();) found.push_back(known.Text(0));
    if (!found.empty()) return found;
    // Tried only when no name begins as typed. Names are compared in small letters and without
    // spaces, and instr must answer 1, which means right at the start. The sought text is used
    // just as RoadNames gives it.
    Query dense(db, (std::string("SELECT id FROM team WHERE instr(lower(replace(name, ' ', '')), ?) = 1 AND ") + IsPlayed +
                     " ORDER BY name COLLATE NOCASE LIMIT 20")
                        .c_str());
    const std::string sought = RoadNames::Sought(beginning);
    for (dense << std::string_view(sought); dense.Next();) found.push_back(dense.Text(0));
    return found;
}

}  // namespace game
