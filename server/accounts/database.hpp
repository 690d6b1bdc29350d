// The accounts' tables, in one SQLite file. Each subject declares its own tables:
//    static const bool tables = schema("line_up", "CREATE TABLE line_ups(rid INTEGER PRIMARY KEY, keeper INT);");
//    if (auto found = db.row<int, std::string>("SELECT keeper, field FROM line_ups WHERE rid = ?", rid))
//      auto& [keeper, field] = *found;
#pragma once
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

namespace server {

// SQL steps, each ended by a semicolon. Add new ones at the end and never change a released one: existing files have
// already run it.
bool schema(std::string subject, std::string_view steps);

struct DatabaseError : std::runtime_error {
  using runtime_error::runtime_error;
};

struct DiskFull : DatabaseError {
  DiskFull() : DatabaseError("The disk is full.") {}
};

struct DamagedFile : DatabaseError {
  using DatabaseError::DatabaseError;
};

class Database {
 public:
  // Opens or creates the file and updates its tables. Throws if a newer server wrote it or another one uses it. An
  // unreadable file is renamed, and a new one takes its place.
  explicit Database(const std::string& file);
  // What happened to a damaged file, in words; empty if the file was sound. Only the first caller gets it: later it is
  // no news.
  std::string take_damage_report() { return std::exchange(damage_report_, {}); }

  // Copies everything to a file beside this one, in place of the last backup, and returns its name. Other programs
  // can't copy this file while it is open.
  std::string back_up();

  template <class... A>
  void run(std::string_view sql, const A&... values) {
    Query query(*this, sql);
    query.bind(values...);
    while (query.next()) continue;
  }
  template <class... T, class... A>
  std::vector<std::tuple<T...>> rows(std::string_view sql, const A&... values) {
    std::vector<std::tuple<T...>> result;
    Query query(*this, sql);
    query.bind(values...);
    while (query.next()) result.push_back(query.row<T...>());
    return result;
  }
  template <class... T, class... A>
  std::optional<std::tuple<T...>> row(std::string_view sql, const A&... values) {  // the first row
    Query query(*this, sql);
    query.bind(values...);
    if (!query.next()) return {};
    return query.row<T...>();
  }
  template <class T, class... A>
  std::optional<T> scalar(std::string_view sql, const A&... values) {  // the first row's first column
    const auto value = row<T>(sql, values...);
    return value ? std::optional(std::get<0>(*value)) : std::nullopt;
  }
  template <class... A>
  bool has_row(std::string_view sql, const A&... values) {
    return row<int>(sql, values...).has_value();
  }
  int changed_rows() const;  // rows changed by the last `run`
  std::int64_t last_insert_id() const;

  // Undoes everything since its start, unless `commit` was called. A nested transaction is part of the outer one.
  class Transaction {
   public:
    explicit Transaction(Database& db);
    Transaction(const Transaction&) = delete;
    ~Transaction();
    void commit();

   private:
    Database& db_;
    bool is_outermost_;
  };

 private:
  class Query {
   public:
    Query(Database& db, std::string_view sql);
    Query(const Query&) = delete;
    ~Query();
    template <class... A>
    void bind(const A&... values) {
      int parameter = 0;
      (bind_value(++parameter, values), ...);
    }
    bool next();
    template <class... T>
    std::tuple<T...> row() {
      int column = 0;
      return std::tuple<T...>{get<T>(column++)...};
    }

   private:
    template <class T>
    void bind_value(int parameter, const T& value) {
      if constexpr (std::is_integral_v<T>) whole(parameter, value);
      else if constexpr (std::is_floating_point_v<T>) real(parameter, value);
      else text(parameter, value);
    }
    template <class T>
    T get(int column) {
      if constexpr (std::is_integral_v<T>) return T(whole(column));
      else if constexpr (std::is_floating_point_v<T>) return T(real(column));
      else return T(text(column));
    }
    void whole(int parameter, std::int64_t value);
    void real(int parameter, double value);
    void text(int parameter, std::string_view value);
    std::int64_t whole(int column);
    double real(int column);
    std::string text(int column);
    Database& db_;
    sqlite3_stmt* statement_;
  };
  struct Closer {
    void operator()(sqlite3* db) const;
    void operator()(sqlite3_stmt* statement) const;
  };
  [[noreturn]] void throw_error(std::string_view action) const;
  void open(const std::string& file);
  void keep_damaged_file(const std::string& file);
  void update_schema(const std::string& file);
  void reserve_disk_space();

  std::unique_ptr<sqlite3, Closer> db_;
  std::map<std::string, std::unique_ptr<sqlite3_stmt, Closer>, std::less<>> statements_;
  bool in_transaction_ = false;
  std::string damage_report_;
};

}  // namespace server
