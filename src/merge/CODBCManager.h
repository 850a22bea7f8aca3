// Tables of databases, through the drivers that are installed on this machine. The library that
// knows them is loaded when somebody first asks.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/Threads.h"
#include "module/merge/CMergeData.h"

namespace merge {

class CODBCManager {
 public:
  /// Fails where no drivers are installed.
  static Outcome<std::shared_ptr<CODBCManager>> acquire();
  ~CODBCManager();

  /// Those that are set up on this machine.
  std::vector<std::string> dataSources() const;

  struct Login {
    /// The name of one of those, or a connection string such as "Driver=SQLite3;Database=…".
    std::string source;
    std::string user = {};
    /// Kept nowhere.
    std::string password = {};
  };
  /// Ends the connection before.
  Result Connect(const Login& login);
  bool isConnected() const;

  Outcome<std::vector<std::string>> ListTables();
  /// Without those whose values are no texts.
  Outcome<std::vector<std::string>> GetColumnNames(const std::string& table);

  /// In place of what the data holds, or not at all. Who stops it keeps the records so far.
  Result load(CMergeData& data, const std::string& table, Progress& progress);

  /// For the columns that GetColumnNames() tells. Fails when the source doesn't answer.
  Result OpenQuery(const std::string& table);
  /// False behind the last row.
  Outcome<bool> ReadRow(std::vector<std::string>& values);

 private:
  class Library;
  class Statement;

  explicit CODBCManager(std::unique_ptr<Library> library);
  Outcome<std::string> quoted(const std::string& name) const;
  Result failure(int handleKind, void* handle) const;

  std::unique_ptr<Library> library_;
  void* environment_ = nullptr;
  void* connection_ = nullptr;
  bool isConnected_ = false;
  std::unique_ptr<Statement> query_;
  std::size_t queriedColumns_ = 0;
};

}  // namespace merge
