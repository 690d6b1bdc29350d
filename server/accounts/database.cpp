/*
 * Runs the server's SQL on one SQLite connection and brings the tables of an older file up to date
 * when it opens. The subjects' steps must be registered before a Database is constructed, because
 * opening applies those known by then. Each statement goes through a Query, which borrows a
 * prepared statement from a cache and resets it afterwards. Failures become exceptions in one
 * place, and the constructor answers the one for damage by setting the file aside and starting a
 * new one.
 */
#include "server/accounts/database.hpp"

#include <sqlite3.h>

#include <filesystem>

#include "engine/runtime/errors.hpp"
#include "engine/runtime/values.hpp"

namespace server {
namespace {

std::map<std::string, std::vector<std::string>>& schemas() {
  static std::map<std::string, std::vector<std::string>> all;
  return all;
}

}  // namespace

bool schema(std::string subject, std::string_view steps) {
  std::vector<std::string> step_list;
  // Each piece is run as one statement, so a semicolon inside a step, as in a quoted text, would
  // cut it in two.
  for (const auto step : rt::split(steps, ';')) step_list.emplace_back(step);
  // A second call for the same subject is ignored and returns false.
  return schemas().emplace(std::move(subject), std::move(step_list)).second;
}

void Database::Closer::operator()(sqlite3* db) const { sqlite3_close(db); }
void Database::Closer::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

Database::Database(const std::string& file) {
  try {
    open(file);
  } catch (const DamagedFile& e) {
    keep_damaged_file(file);
    // Until here the report holds just the new name of the damaged file; now it becomes the whole
    // sentence.
    damage_report_ =
        file + " is damaged and was kept as " + damage_report_ + ". Everybody begins anew. (" + e.what() + ")";
    rt::log(rt::Level::warning, damage_report_);
    open(file);
  }
}

// Includes the journal, which may be readable where the file isn't.
void Database::keep_damaged_file(const std::string& file) {
  sqlite3_db_config(db_.get(), SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);  // leave the file as it is
  // Statements go before the connection, because sqlite3_close refuses to close while any are
  // left.
  statements_.clear();
  db_.reset();
  damage_report_ = file + ".damaged";
  // Earlier damaged files are kept: the names go on with .damaged2, .damaged3 and so on.
  for (int i = 2; std::filesystem::exists(damage_report_); ++i) damage_report_ = file + ".damaged" + std::to_string(i);
  // SQLite finds a journal by the name of its file, so all parts get the same new beginning.
  for (auto* part : {"-wal", "-shm", ""})
    if (std::filesystem::exists(file + part)) std::filesystem::rename(file + part, damage_report_ + part);
}

void Database::open(const std::string& file) {
  sqlite3* handle = nullptr;
  const int status = sqlite3_open_v2(file.c_str(), &handle, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE, nullptr);
  // Takes the handle before the status is tested: even a failed open usually gives one, which
  // holds the error's text and must be closed.
  db_.reset(handle);
  if (status != SQLITE_OK) throw_error("open " + file);
  // One server uses the file until it ends. A killed process loses nothing that was committed.
  run("PRAGMA locking_mode = EXCLUSIVE");
  run("PRAGMA journal_mode = WAL");
  run("PRAGMA synchronous = NORMAL");
  // SQLite sets this for each connection and ignores it inside a transaction, so it comes before
  // the schema update.
  run("PRAGMA foreign_keys = ON");
  update_schema(file);
  // NOT INDEXED makes it read the table itself, where the index on device alone could have
  // answered.
  run("SELECT device FROM accounts NOT INDEXED");  // fails now if accounts can't be read, because nobody could sign in
  reserve_disk_space();
}

// Reserves room in the file and its journal, which never shrink. So a match that ends on a full disk can still be
// saved.
void Database::reserve_disk_space() {
  constexpr int pages = 250, bytes = pages * 4096;
  // The journal is copied into the file from 125 pages on, well before it outgrows the reserved
  // 250.
  run("PRAGMA wal_autocheckpoint = " + std::to_string(pages / 2));
  run("CREATE TABLE IF NOT EXISTS room(bytes BLOB) STRICT");
  // Writing 1,024,000 zero bytes makes the journal and then the file grow. The DELETE leaves the
  // pages in the file as free ones, which later rows can use.
  run("INSERT INTO room VALUES(zeroblob(?))", bytes);
  run("DELETE FROM room");
}

std::string Database::back_up() {
  const std::string file = scalar<std::string>("SELECT file FROM pragma_database_list").value() + ".backup",
                    unfinished = file + ".unfinished";
  // A killed backup may have left this file, and VACUUM INTO refuses a target that has content. It
  // also fails inside a transaction, so this method can't be called in one.
  std::filesystem::remove(unfinished);
  try {
    run("VACUUM INTO ?", unfinished);
  } catch (const DatabaseError&) {
    std::filesystem::remove(unfinished);  // the disk may be full
    throw;
  }
  // The last backup is replaced only now that the new one is complete.
  std::filesystem::rename(unfinished, file);
  return file;
}

// `user_version` counts all steps taken, the table counts them for each subject.
void Database::update_schema(const std::string& file) {
  // Either all missing steps are taken or none. Each way out before the commit rolls back.
  Transaction transaction(*this);
  run("CREATE TABLE IF NOT EXISTS steps(subject TEXT PRIMARY KEY, taken INT NOT NULL) STRICT");
  int known_steps = 0, all_taken_steps = 0;
  for (auto& [subject, steps] : schemas()) known_steps += int(steps.size());
  for (auto& [subject, taken] : rows<std::string, int>("SELECT subject, taken FROM steps")) {
    const auto steps = schemas().find(subject);
    // The sums alone could hide this: a file may be ahead in one subject and behind in another.
    if (steps == schemas().end() || taken > int(steps->second.size()))
      throw DatabaseError(file + " was written by a newer server (" + subject +
                          "). It stays as it is: start the newer game.");
    all_taken_steps += taken;
  }
  if (scalar<int>("PRAGMA user_version") > known_steps)
    throw DatabaseError(file + " was written by a newer server. It stays as it is: start the newer game.");
  // No subject is ahead at this point, so equal sums mean that each one is up to date.
  if (all_taken_steps == known_steps) return;
  // Subjects go by name, not by registration, so in a new file a step can read only tables of
  // subjects that sort before its own.
  for (auto& [subject, steps] : schemas()) {
    const int taken = scalar<int>("SELECT taken FROM steps WHERE subject = ?", subject).value_or(0);
    // With 3 of 5 steps taken, those at index 3 and 4 run.
    for (int i = taken; i < int(steps.size()); ++i) run(steps[i]);
    run("INSERT INTO steps VALUES(?, ?) ON CONFLICT DO UPDATE SET taken = excluded.taken", subject, steps.size());
  }
  run("PRAGMA user_version = " + std::to_string(known_steps));
  transaction.commit();
}

void Database::throw_error(std::string_view action) const {
  const int error_code = sqlite3_errcode(db_.get());
  const auto text = "Can't " + std::string(action) + ": " + sqlite3_errmsg(db_.get());
  // Both special errors derive from DatabaseError, so a handler for that one gets them as well.
  if (error_code == SQLITE_FULL) throw DiskFull();
  if (error_code == SQLITE_CORRUPT || error_code == SQLITE_NOTADB) throw DamagedFile(text);
  throw DatabaseError(text);
}
int Database::changed_rows() const { return sqlite3_changes(db_.get()); }
std::int64_t Database::last_insert_id() const { return sqlite3_last_insert_rowid(db_.get()); }

Database::Transaction::Transaction(Database& db) : db_(db), is_outermost_(!db.in_transaction_) {
  // An inner transaction does nothing, neither at its commit nor at its end; the outermost alone
  // decides.
  if (!is_outermost_) return;
  db_.run("BEGIN IMMEDIATE");
  // Set only after BEGIN has worked: if that throws, no destructor runs to clear it.
  db_.in_transaction_ = true;
}
Database::Transaction::~Transaction() {
  if (!is_outermost_) return;
  db_.in_transaction_ = false;
  // Calls SQLite directly and ignores the result, because run could throw and an exception leaving
  // a destructor ends the program.
  sqlite3_exec(db_.db_.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}
void Database::Transaction::commit() {
  if (!is_outermost_) return;
  // If this throws, the transaction still counts as outermost and its destructor rolls back.
  db_.run("COMMIT");
  is_outermost_ = db_.in_transaction_ = false;
}

Database::Query::Query(Database& db, std::string_view sql) : db_(db) {
  // The SQL text is the key, so values belong in parameters: joined into the text, each would add
  // a statement to the cache. Two live queries with the same text would share one statement.
  auto cached = db.statements_.find(sql);
  if (cached == db.statements_.end()) {
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(db.db_.get(), sql.data(), int(sql.size()), &prepared, nullptr) != SQLITE_OK)
      db.throw_error("do \"" + std::string(sql) + "\"");
    cached = db.statements_.emplace(sql, prepared).first;
  }
  statement_ = cached->second.get();
}
Database::Query::~Query() {
  // Ends the reading and makes the statement ready for its next user. Without clearing, values
  // from this use would still be bound then.
  sqlite3_reset(statement_);
  sqlite3_clear_bindings(statement_);
}
bool Database::Query::next() {
  const int status = sqlite3_step(statement_);
  if (status != SQLITE_ROW && status != SQLITE_DONE)
    db_.throw_error(std::string("do \"") + sqlite3_sql(statement_) + "\"");
  return status == SQLITE_ROW;
}
// SQLite counts parameters from 1 but columns from 0.
void Database::Query::whole(int parameter, std::int64_t value) { sqlite3_bind_int64(statement_, parameter, value); }
void Database::Query::real(int parameter, double value) { sqlite3_bind_double(statement_, parameter, value); }
void Database::Query::text(int parameter, std::string_view value) {
  // An empty view may have a null pointer, which SQLite would store as NULL instead of an empty
  // text. SQLITE_TRANSIENT makes it copy the text, which may be gone before the statement runs.
  sqlite3_bind_text(statement_, parameter, value.empty() ? "" : value.data(), int(value.size()), SQLITE_TRANSIENT);
}
// NULL is read as 0 here, and as an empty string in text.
std::int64_t Database::Query::whole(int column) { return sqlite3_column_int64(statement_, column); }
double Database::Query::real(int column) { return sqlite3_column_double(statement_, column); }
std::string Database::Query::text(int column) {
  const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
  // The size is asked after the text, because fetching the text may convert the value and change
  // its length.
  return text ? std::string(text, std::size_t(sqlite3_column_bytes(statement_, column))) : std::string();
}

}  // namespace server
