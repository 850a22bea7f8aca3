/*
 * Reads tables of databases through ODBC, whose library is opened at run time, so the program can
 * start without it. acquire() hands out a manager that owns an environment and one connection;
 * Connect() must succeed before tables, columns or rows can be asked for. Questions run through
 * Statement, which frees its handle and turns return codes into results with the driver's own
 * words. load() joins the steps: it asks for the columns, opens a query, reads row after row into
 * a table of its own and hands this over at the end. OpenQuery() and ReadRow() share query_ and
 * queriedColumns_, so a new query takes the place of the one before.
 */
#include "module/merge/CODBCManager.h"

#include <dlfcn.h>
// Its headers bring names of windows along.
#define HWND OdbcWindow
#include <sql.h>
#include <sqlext.h>
#undef HWND
#undef BOOL

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "filters/foreign/TextReader.h"
#include "names/texts/merge.h"

namespace merge {

namespace {

constexpr const char* libraryName = "libodbc.so.2";
// GetColumnNames() leaves columns of these types out, and OpenQuery() with it, so their values are
// not fetched.
constexpr SQLSMALLINT binaryTypes[] = {SQL_BIT, SQL_BINARY, SQL_VARBINARY, SQL_LONGVARBINARY};
/// Longer values are no text for a label.
constexpr std::size_t longestValue = 1 << 20;
/// In seconds: the user waits for the log-in and for the names of tables and columns.
constexpr std::uintptr_t longestWait = 10;

// ODBC takes its input texts as pointers to changeable bytes. The pointer is good as long as the
// string lives unchanged, so don't pass a temporary that ends before the call.
SQLCHAR* characters(const std::string& text) {
  return reinterpret_cast<SQLCHAR*>(const_cast<char*>(text.c_str()));
}

// The second code is a success with a remark, such as a value that didn't fit into the buffer;
// Statement::text() relies on it to go on with the next piece.
bool isDone(SQLRETURN code) {
  return code == SQL_SUCCESS || code == SQL_SUCCESS_WITH_INFO;
}

/// A part of a connection string that is not there yet.
void addTo(std::string& source, const std::string& key, const std::string& value) {
  // The key must come in capitals, since it is sought in the capitalised source. What the user
  // wrote into the string himself wins over the separate value.
  if (value.empty() || toUpper(source).find(key + "=") != std::string::npos) return;
  source += ";" + key + "={";
  // Braces let a value hold semicolons, and a closing brace within is doubled: the user "a}b"
  // becomes ";UID={a}}b}".
  for (const char sign : value) source += sign == '}' ? "}}" : std::string(1, sign);
  source += "}";
}

}  // namespace

// Owns the opened library and the addresses of its functions. The manager must give back its
// handles before this goes, since freeing them calls into the library.
class CODBCManager::Library {
 public:
  explicit Library(void* handle) : handle_(handle) {}
  ~Library() { ::dlclose(handle_); }
  Library(const Library&) = delete;
  Library& operator=(const Library&) = delete;

  bool load() {
    // One missing function fails the whole, so the rest of the code calls these pointers without a
    // check.
    return find(allocHandle, "SQLAllocHandle") && find(freeHandle, "SQLFreeHandle") &&
           find(setEnvAttr, "SQLSetEnvAttr") && find(dataSources, "SQLDataSources") &&
           find(connect, "SQLConnect") && find(driverConnect, "SQLDriverConnect") &&
           find(disconnect, "SQLDisconnect") && find(getInfo, "SQLGetInfo") &&
           find(tables, "SQLTables") && find(execDirect, "SQLExecDirect") &&
           find(numResultCols, "SQLNumResultCols") && find(describeCol, "SQLDescribeCol") &&
           find(fetch, "SQLFetch") && find(getData, "SQLGetData") &&
           find(getDiagRec, "SQLGetDiagRec") && find(setConnectAttr, "SQLSetConnectAttr") &&
           find(setStmtAttr, "SQLSetStmtAttr");
  }

  // decltype takes just the type from the header. The function itself is not used, so the program
  // needn't be linked with the library.
  decltype(&::SQLAllocHandle) allocHandle = nullptr;
  decltype(&::SQLFreeHandle) freeHandle = nullptr;
  decltype(&::SQLSetEnvAttr) setEnvAttr = nullptr;
  decltype(&::SQLDataSources) dataSources = nullptr;
  decltype(&::SQLConnect) connect = nullptr;
  decltype(&::SQLDriverConnect) driverConnect = nullptr;
  decltype(&::SQLDisconnect) disconnect = nullptr;
  decltype(&::SQLGetInfo) getInfo = nullptr;
  decltype(&::SQLTables) tables = nullptr;
  decltype(&::SQLExecDirect) execDirect = nullptr;
  decltype(&::SQLNumResultCols) numResultCols = nullptr;
  decltype(&::SQLDescribeCol) describeCol = nullptr;
  decltype(&::SQLFetch) fetch = nullptr;
  decltype(&::SQLGetData) getData = nullptr;
  decltype(&::SQLGetDiagRec) getDiagRec = nullptr;
  decltype(&::SQLSetConnectAttr) setConnectAttr = nullptr;
  decltype(&::SQLSetStmtAttr) setStmtAttr = nullptr;

 private:
  template <class Function>
  bool find(Function& function, const char* name) {
    // The type comes from the member that is passed in, so name and member must belong together:
    // the compiler can't notice a mix-up.
    function = reinterpret_cast<Function>(::dlsym(handle_, name));
    return function != nullptr;
  }

  void* handle_;
};

/// What a question to the database gives back.
class CODBCManager::Statement {
 public:
  // Needs a connection that is open, as the handle is made for it. The statement keeps references
  // to the manager and its library and must not outlive them.
  explicit Statement(CODBCManager& manager) : manager_(manager), library_(*manager.library_) {
    library_.allocHandle(SQL_HANDLE_STMT, manager.connection_, &handle_);
  }
  ~Statement() {
    if (handle_) library_.freeHandle(SQL_HANDLE_STMT, handle_);
  }
  Statement(const Statement&) = delete;
  Statement& operator=(const Statement&) = delete;

  /// Drivers that know no limit go without.
  void limitTime() {
    // ODBC takes whole numbers for attributes within the pointer itself, so this is no address.
    library_.setStmtAttr(handle_, SQL_ATTR_QUERY_TIMEOUT, reinterpret_cast<SQLPOINTER>(longestWait),
                         0);
  }

  SQLHSTMT handle() const { return handle_; }
  Result resultOf(SQLRETURN code) const {
    // Ask right after the call that gave the code: the next call with the same handle replaces its
    // diagnostics.
    return isDone(code) ? Result() : manager_.failure(SQL_HANDLE_STMT, handle_);
  }

  Outcome<bool> fetch() {
    const SQLRETURN code = library_.fetch(handle_);
    // The end of the rows is an answer and no failure, so it must be told apart before resultOf()
    // sees the code.
    if (code == SQL_NO_DATA) return false;
    const Result result = resultOf(code);
    return result ? Outcome<bool>(true) : result;
  }

  /// Columns count from 1, and are read in their order.
  Outcome<std::string> text(int column) {
    // Long values come in pieces, as each further call for the same column goes on where the last
    // one stopped. Of 5000 bytes the first call reports 5000 and gives 4095 and a closing zero;
    // the second reports the 905 that are left and ends the loop.
    std::string bytes;
    char piece[4096];
    while (true) {
      SQLLEN length = 0;
      const SQLRETURN code =
          library_.getData(handle_, SQLUSMALLINT(column), SQL_C_CHAR, piece, sizeof piece, &length);
      // A database's null becomes an empty text, the same as a value of no length.
      if (code == SQL_NO_DATA || length == SQL_NULL_DATA) break;
      if (const Result result = resultOf(code); !result) return result;
      // SQL_NO_TOTAL is a negative number, so without its own test it would pass for a short
      // length and be turned into a huge size.
      const bool isWhole = length != SQL_NO_TOTAL && length < SQLLEN(sizeof piece);
      bytes.append(piece, isWhole ? std::size_t(length) : sizeof piece - 1);
      if (isWhole || bytes.size() > longestValue) break;
    }
    // Decoded after the pieces are joined, since a character of several bytes may lie across the
    // border of two.
    return foreign::textOf(bytes);
  }

 private:
  CODBCManager& manager_;
  const Library& library_;
  SQLHSTMT handle_ = nullptr;
};

CODBCManager::CODBCManager(std::unique_ptr<Library> library) : library_(std::move(library)) {
  library_->allocHandle(SQL_HANDLE_ENV, nullptr, &environment_);
  // The version has to be told before a connection handle is made: ODBC refuses one to an
  // environment without it.
  library_->setEnvAttr(environment_, SQL_ATTR_ODBC_VERSION,
                       reinterpret_cast<SQLPOINTER>(std::uintptr_t(SQL_OV_ODBC3)), 0);
  library_->allocHandle(SQL_HANDLE_DBC, environment_, &connection_);
}

CODBCManager::~CODBCManager() {
  // From the inside out: the statement belongs to the connection, and the connection to the
  // environment. library_ is a member and is closed after this body, when nothing needs it any
  // more.
  query_.reset();
  if (isConnected_) library_->disconnect(connection_);
  if (connection_) library_->freeHandle(SQL_HANDLE_DBC, connection_);
  if (environment_) library_->freeHandle(SQL_HANDLE_ENV, environment_);
}

Outcome<std::shared_ptr<CODBCManager>> CODBCManager::acquire() {
  // RTLD_NOW makes a library with unresolved symbols fail here and not in the middle of a call;
  // RTLD_LOCAL keeps its names from other libraries.
  void* const handle = ::dlopen(libraryName, RTLD_NOW | RTLD_LOCAL);
  auto library = handle ? std::make_unique<Library>(handle) : nullptr;
  // When a function is missing, the Library object closes the handle again on the way out.
  if (!library || !library->load()) return Result::failure(texts::mergeNoDrivers);
  // The constructor is private, so std::make_shared can't reach it.
  return std::shared_ptr<CODBCManager>(new CODBCManager(std::move(library)));
}

bool CODBCManager::isConnected() const {
  return isConnected_;
}

Result CODBCManager::failure(int handleKind, void* handle) const {
  SQLCHAR state[6], reason[1024];
  SQLINTEGER number = 0;
  SQLSMALLINT length = 0;
  std::string text;
  // Takes the first diagnostic record, which ODBC ranks as the weightiest. If there is none, the
  // message is filled with an empty text.
  if (isDone(library_->getDiagRec(SQLSMALLINT(handleKind), handle, 1, state, &number, reason,
                                  sizeof reason, &length))) {
    text = foreign::textOf(reinterpret_cast<const char*>(reason));
  }
  return Result::failure(filled(loadString(texts::mergeSourceFailed), {text}));
}

std::vector<std::string> CODBCManager::dataSources() const {
  std::vector<std::string> names;
  SQLCHAR name[SQL_MAX_DSN_LENGTH + 1], about[256];
  SQLSMALLINT nameLength = 0, aboutLength = 0;
  // The first call starts the list and the later ones go on in it. Asking with SQL_FETCH_FIRST
  // again would begin anew and the loop would not end.
  SQLUSMALLINT direction = SQL_FETCH_FIRST;
  while (isDone(library_->dataSources(environment_, direction, name, sizeof name, &nameLength,
                                      about, sizeof about, &aboutLength))) {
    names.push_back(foreign::textOf(reinterpret_cast<const char*>(name)));
    direction = SQL_FETCH_NEXT;
  }
  return names;
}

Result CODBCManager::Connect(const Login& login) {
  query_.reset();
  // The flag falls before the new attempt, so after a failed log-in isConnected() tells the truth
  // and the destructor doesn't disconnect twice.
  if (std::exchange(isConnected_, false)) library_->disconnect(connection_);
  // Has to stand before the connection is made, as it limits the log-in itself.
  library_->setConnectAttr(connection_, SQL_ATTR_LOGIN_TIMEOUT,
                           reinterpret_cast<SQLPOINTER>(longestWait), 0);
  SQLRETURN code = SQL_ERROR;
  // A sign of equality makes it a connection string; without one it is taken for the name of a
  // data source. "Stock" goes to SQLConnect, "Driver=SQLite3;Database=x" to SQLDriverConnect.
  if (login.source.find('=') == std::string::npos) {
    code =
        library_->connect(connection_, characters(login.source), SQL_NTS,
                          login.user.empty() ? nullptr : characters(login.user), SQL_NTS,
                          login.password.empty() ? nullptr : characters(login.password), SQL_NTS);
  } else {
    std::string source = login.source;
    addTo(source, "UID", login.user);
    addTo(source, "PWD", login.password);
    SQLCHAR answer[1024];
    SQLSMALLINT length = 0;
    // SQL_DRIVER_NOPROMPT keeps the driver from opening a window: missing details are a failure.
    // The completed string in answer is not used.
    code = library_->driverConnect(connection_, nullptr, characters(source), SQL_NTS, answer,
                                   sizeof answer, &length, SQL_DRIVER_NOPROMPT);
  }
  isConnected_ = isDone(code);
  return isConnected_ ? Result() : failure(SQL_HANDLE_DBC, connection_);
}

Outcome<std::vector<std::string>> CODBCManager::ListTables() {
  // Spreadsheets call their sheets so.
  char system[128] = {};
  SQLSMALLINT length = 0;
  // Without an answer the name stays empty, and plain tables are asked for.
  library_->getInfo(connection_, SQL_DBMS_NAME, system, sizeof system, &length);
  const bool isSpreadsheet = toUpper(system).find("EXCEL") != std::string::npos;
  const std::string types = isSpreadsheet ? "'TABLE','SYSTEM TABLE'" : "'TABLE'";

  Statement statement(*this);
  statement.limitTime();
  // The null pointers leave catalogue, schema and name open, so the type alone narrows the list.
  const Result listed = statement.resultOf(library_->tables(
      statement.handle(), nullptr, 0, nullptr, 0, nullptr, 0, characters(types), SQL_NTS));
  if (!listed) return listed;
  std::vector<std::string> names;
  while (true) {
    const Outcome<bool> isThere = statement.fetch();
    if (!isThere) return isThere.result();
    if (!*isThere) return names;
    // ODBC fixes the order of columns in this list: the table's name stands third, behind
    // catalogue and schema.
    constexpr int nameColumn = 3;
    Outcome<std::string> name = statement.text(nameColumn);
    if (!name) return name.result();
    names.push_back(*std::move(name));
  }
}

/// Whatever stands in a name, it stays a name.
Outcome<std::string> CODBCManager::quoted(const std::string& name) const {
  // A driver that knows no quotes answers with a blank, which trimming turns into an empty mark.
  char quote[8] = {};
  SQLSMALLINT length = 0;
  library_->getInfo(connection_, SQL_IDENTIFIER_QUOTE_CHAR, quote, sizeof quote, &length);
  const std::string_view mark = trimmed(quote);
  const auto isPlain = [](unsigned char sign) { return std::isalnum(sign) || sign == '_'; };
  // Without a mark of one sign, letters, digits and underscores alone are let through. A zero byte
  // is refused in either case, since the question is handed over as a text that ends at the first
  // zero.
  if (name.empty() || name.find('\0') != std::string::npos ||
      (mark.size() != 1 && !std::ranges::all_of(name, isPlain))) {
    return Result::failure(filled(loadString(texts::mergeBadName), {name}));
  }
  std::string result(mark);
  for (const char sign : name) {
    // A mark within the name is doubled, so it doesn't end the name: with the mark " the name a"b
    // becomes "a""b".
    if (mark.size() == 1 && sign == mark.front()) result += sign;
    result += sign;
  }
  return result += mark;
}

Outcome<std::vector<std::string>> CODBCManager::GetColumnNames(const std::string& table) {
  const Outcome<std::string> name = quoted(table);
  if (!name) return name.result();
  // The table itself tells them: the catalogue would take its name for a pattern.
  Statement statement(*this);
  statement.limitTime();
  // The condition holds for no row, so the answer has columns to describe but nothing to fetch.
  const std::string question = "SELECT * FROM " + *name + " WHERE 1=0";
  Result asked =
      statement.resultOf(library_->execDirect(statement.handle(), characters(question), SQL_NTS));
  SQLSMALLINT count = 0;
  if (asked) asked = statement.resultOf(library_->numResultCols(statement.handle(), &count));
  if (!asked) return asked;
  std::vector<std::string> names;
  // ODBC counts the columns of a result from 1; 0 would be the bookmark.
  for (SQLSMALLINT i = 1; i <= count; ++i) {
    SQLCHAR column[512];
    SQLSMALLINT length = 0, type = 0, decimals = 0, canBeNull = 0;
    SQLULEN size = 0;
    const Result described = statement.resultOf(
        library_->describeCol(statement.handle(), SQLUSMALLINT(i), column, sizeof column, &length,
                              &type, &size, &decimals, &canBeNull));
    if (!described) return described;
    if (std::ranges::count(binaryTypes, type) == 0)
      names.push_back(foreign::textOf(reinterpret_cast<const char*>(column)));
  }
  return names;
}

// Names each column instead of asking for a star, so the binary ones stay out and the values come
// in the order of GetColumnNames(). Unlike the questions for names, this one gets no time limit,
// as big tables may take long.
Result CODBCManager::OpenQuery(const std::string& table) {
  const Outcome<std::vector<std::string>> columns = GetColumnNames(table);
  if (!columns) return columns.result();
  std::string list;
  for (const std::string& column : *columns) {
    const Outcome<std::string> name = quoted(column);
    if (!name) return name.result();
    list += (list.empty() ? "" : ",") + *name;
  }
  if (list.empty()) return Result::failure(texts::mergeNoColumns);
  queriedColumns_ = columns->size();
  query_ = std::make_unique<Statement>(*this);
  // quoted() is unwrapped without a check because GetColumnNames() has already failed for a table
  // name that it refuses.
  const std::string question = "SELECT " + list + " FROM " + *quoted(table);
  return query_->resultOf(library_->execDirect(query_->handle(), characters(question), SQL_NTS));
}

// Clears the values first, so the caller may pass the same vector again, even one that was moved
// from. After a failure it can hold the first part of a row.
Outcome<bool> CODBCManager::ReadRow(std::vector<std::string>& values) {
  values.clear();
  if (!query_) return false;
  const Outcome<bool> isThere = query_->fetch();
  if (!isThere || !*isThere) return isThere;
  // Goes from left to right, as many drivers don't go back to an earlier column of a row.
  for (std::size_t i = 1; i <= queriedColumns_; ++i) {
    Outcome<std::string> value = query_->text(int(i));
    if (!value) return value.result();
    values.push_back(*std::move(value));
  }
  return true;
}

Result CODBCManager::load(CMergeData& data, const std::string& table, Progress& progress) {
  const Outcome<std::vector<std::string>> names = GetColumnNames(table);
  if (!names) return names.result();
  // Rows gather here, so a failure or a stop halfway leaves the caller's data as it was.
  CMergeData read;
  for (const std::string& name : *names) read.AddField({.name = name, .isChanged = false});
  if (const Result opened = OpenQuery(table); !opened) return opened;
  std::vector<std::string> values;
  while (true) {
    // A part of the table is not what the user has asked for.
    if (progress.isCancelled()) return Result::cancelled();
    const Outcome<bool> isThere = ReadRow(values);
    if (!isThere) return isThere.result();
    if (!*isThere) break;
    // Checked after a row has come and before it is added: a table of exactly 1,000,000 rows still
    // loads, and one more row makes it fail.
    if (read.records().size() == CMergeData::mostRecords)
      return Result::failure(texts::mergeTooMany);
    read.AddRecord(std::move(values));
  }
  // Frees the statement, and with it what the driver holds for the query, before the connection is
  // used for something else.
  query_.reset();
  data.take(std::move(read));
  return {};
}

}  // namespace merge
