#include "transfer/FtpUpload.h"

#include <algorithm>
#include <cerrno>
#include <optional>
#include <random>
#include <set>
#include <string_view>

#include "base/Files.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/transfer.h"
#include "transfer/FtpFolder.h"
#include "transfer/FtpRequest.h"

namespace transfer {

namespace {

/// Endings that nobody else's files have: of what is on its way, and of what was there before.
struct Endings {
  const std::string own = "." + std::to_string(std::random_device()());
  const std::string part = own + ".part";
  const std::string former = own + ".old";
};

/// A file on its way. One that ends early, or can't be read on, is no whole file.
struct Leaving {
  const InputFile& file;
  std::uint64_t at = 0;
  Result isRead = {};
  /// The server was told to write it. Before that, what was there is still as it was.
  bool isOrdered = false;

  static int listen(CURL*, curl_infotype kind, char* text, std::size_t size, void* self) {
    if (kind == CURLINFO_HEADER_OUT && std::string_view(text, size).starts_with("STOR"))
      static_cast<Leaving*>(self)->isOrdered = true;
    return 0;
  }

  static std::size_t next(char* buffer, std::size_t size, std::size_t count, void* self) {
    auto& own = *static_cast<Leaving*>(self);
    const std::uint64_t left = own.file.size() - own.at;
    const auto bytes =
        own.file.read(own.at, std::size_t(std::min<std::uint64_t>(size * count, left)));
    own.isRead = bytes.result();
    if (!bytes) return CURL_READFUNC_ABORT;
    std::ranges::copy(*bytes, buffer);
    own.at += bytes->size();
    return bytes->size();
  }
};

/// Whether what comes back is what was sent.
struct Returning {
  const InputFile& file;
  std::uint64_t at = 0;
  bool isSame = true;

  static std::size_t compare(char* bytes, std::size_t size, std::size_t count, void* self) {
    auto& own = *static_cast<Returning*>(self);
    const std::string_view come(bytes, size * count);
    const auto sent = own.file.size() - own.at < come.size() ? Outcome<std::string>(std::string())
                                                             : own.file.read(own.at, come.size());
    own.at += come.size();
    own.isSame = !sent || *sent == come;
    return own.isSame ? come.size() : 0;
  }
};

/// How far a file has come.
enum class Reached { nothing, name, content };

class Upload {
 public:
  Upload(const FtpServer& server, const std::vector<FileToSend>& files,
         const std::vector<std::string>& folders, Unseen unseen, Progress& progress)
      : server_(server), files_(files), folders_(folders), unseen_(unseen), progress_(progress) {}

  Result run() {
    Result done = makeFolders();
    if (done) done = sendAll();
    return done || made_.empty() ? done : removeFolders(done);
  }

 private:
  std::string placeOf(const FileToSend& file) const { return pathOf(server_, file.name); }

  Result makeFolders() {
    FtpOrders orders(server_, progress_);
    for (const std::string& name : folders_) {
      if (Result made = orders.give({"MKD " + pathOf(server_, name)}); !made) return made;
      made_.push_back(name);
    }
    return {};
  }

  /// All that is in them has come with them.
  Result removeFolders(const Result& reason) const {
    std::vector<std::string> commands;
    for (const FileToSend& file : files_) {
      if (std::ranges::any_of(made_,
                              [&](const auto& each) { return file.name.starts_with(each + "/"); }))
        commands.push_back("*DELE " + placeOf(file));
    }
    for (auto each = made_.rbegin(); each != made_.rend(); ++each)
      commands.push_back((each == made_.rend() - 1 ? "RMD " : "*RMD ") + pathOf(server_, *each));
    Progress last;
    if (FtpOrders(server_, last).give(std::move(commands))) return reason;
    return Result::failure(
        filled(loadString(texts::transferHalf), {reason.reason(), made_.front()}),
        reason.systemError());
  }

  static Result send(FtpRequest& request, const FileToSend& file, const std::string& path,
                     Reached& reached) {
    reached = Reached::nothing;
    const auto content = InputFile::open(file.file);
    if (!content) return content.result();
    Leaving leaving{*content};
    request.goOn(path);
    request.set(CURLOPT_READDATA, &leaving);
    request.set(CURLOPT_DEBUGDATA, &leaving);
    request.set(CURLOPT_INFILESIZE_LARGE, curl_off_t(content->size()));
    const Result sent = request.perform();
    if (leaving.isOrdered && request.code() != CURLE_UPLOAD_FAILED)
      reached = leaving.at > 0 ? Reached::content : Reached::name;
    return leaving.isRead ? sent : leaving.isRead;
  }

  static void prepare(FtpRequest& request) {
    request.set(CURLOPT_UPLOAD, 1L);
    request.set(CURLOPT_FTP_CREATE_MISSING_DIRS, long(CURLFTP_CREATE_DIR_RETRY));
    request.set(CURLOPT_READFUNCTION, &Leaving::next);
    request.set(CURLOPT_VERBOSE, 1L);
    request.set(CURLOPT_DEBUGFUNCTION, &Leaving::listen);
  }

  Result sendAll() {
    const auto there = listFolder(server_, progress_);
    if (there.result().systemError() == notListed && unseen_ == Unseen::isReplaced)
      return sendAndCheck(false);
    const bool isNewFolder = there.result().systemError() == ENOENT;
    if (!there && !isNewFolder) return there.result();
    if (isNewFolder || there->empty()) return sendBeside(true);
    for (const FtpEntry& entry : *there) {
      // It would be set aside with all that is in it, and nobody could delete it after that.
      if (entry.isFolder && std::ranges::count(files_, entry.name, &FileToSend::name) > 0)
        return Result::failure(filled(loadString(texts::transferIsFolder), {entry.name}), EISDIR);
      before_.insert(entry.name);
    }
    // What another program has on its way there may be gone the next moment.
    const auto lasting = std::ranges::find_if(*there, [](const FtpEntry& entry) {
      return !entry.name.ends_with(".part") && !entry.name.ends_with(".old");
    });
    if (lasting == there->end()) return sendBeside(true);
    FtpOrders orders(server_, progress_);
    const Result mayRename = askForNewName(orders, pathOf(server_, lasting->name));
    if (!mayRename && !orders.isRefused()) return mayRename;
    return mayRename ? sendBeside(false) : sendAndCheck(false);
  }

  /// It is not followed by a new name, and so changes nothing.
  static Result askForNewName(FtpOrders& orders, const std::string& path) {
    return orders.give({"RNFR " + path});
  }

  Result sendAndCheck(bool areAllNew) const {
    const Result sent = sendStraight(areAllNew);
    return sent ? checkSent() : sent;
  }

  /// Nothing keeps another program from writing into the same file at the same time. Who is ready
  /// last sees what has come of it.
  Result checkSent() const {
    for (const FileToSend& file : files_) {
      if (isThereAsSent(file)) continue;
      return Result::failure(
          filled(loadString(texts::transferHalf), {loadString(texts::transferMixed), file.name}));
    }
    return {};
  }

  bool isThereAsSent(const FileToSend& file) const {
    const auto content = InputFile::open(file.file);
    constexpr int mostTries = 5;
    for (int tries = 0; content && tries < mostTries; ++tries) {
      Returning returning{*content};
      Progress reading(&progress_);
      FtpRequest request(server_, placeOf(file), reading);
      request.set(CURLOPT_WRITEFUNCTION, &Returning::compare);
      request.set(CURLOPT_WRITEDATA, &returning);
      const Result fetched = request.perform();
      if (!returning.isSame) return false;
      if (fetched) return returning.at == content->size();
      // Guests may often send what they may not read.
      if (request.code() == CURLE_FTP_COULDNT_RETR_FILE || fetched.isCancelled()) return true;
    }
    return true;
  }

  /// Where nobody may give files other names.
  Result sendStraight(bool areAllNew) const {
    FtpRequest request(server_, "", progress_);
    prepare(request);
    for (std::size_t i = 0; i < files_.size(); ++i) {
      Reached reached = Reached::nothing;
      const Result sent = send(request, files_[i], placeOf(files_[i]), reached);
      if (sent) continue;
      // Nobody knows what an order without an answer has done to the file that was there.
      const bool goes = areAllNew ? reached != Reached::nothing : reached == Reached::content;
      std::vector<std::string> commands;
      for (std::size_t gone = areAllNew ? 0 : i; gone < i + (goes ? 1 : 0); ++gone)
        commands.push_back("DELE " + placeOf(files_[gone]));
      Progress last;
      const bool isAsBefore =
          FtpOrders(server_, last).give(commands) && (areAllNew || reached == Reached::nothing);
      return isAsBefore ? sent
                        : Result::failure(filled(loadString(texts::transferHalf),
                                                 {sent.reason(), files_[i].name}));
    }
    return {};
  }

  /// Under other names first, since another program may be sending the same. Where nothing else is,
  /// the first file shows whether it may get its own name then.
  Result sendBeside(bool isFirstThere) const {
    {
      FtpRequest request(server_, "", progress_);
      prepare(request);
      Reached reached = Reached::nothing;
      for (std::size_t i = 0; i < files_.size(); ++i) {
        const Result sent = send(request, files_[i], placeOf(files_[i]) + endings_.part, reached);
        if (!sent) return takeBack(0, sent.reason()).value_or(sent);
        if (!isFirstThere || i > 0) continue;
        FtpOrders orders(server_, progress_);
        const Result mayRename = askForNewName(orders, placeOf(files_[i]) + endings_.part);
        if (mayRename || !orders.isRefused()) continue;
        const std::optional<Result> left = takeBack(0, mayRename.reason());
        return left ? *left : sendAndCheck(true);
      }
    }
    FtpOrders orders(server_, progress_);
    for (std::size_t i = 0; i < files_.size(); ++i) {
      const std::string path = placeOf(files_[i]);
      // What has the name is set aside until all is done, since a server may refuse to write over
      // it.
      const Result named = orders.give({"*RNFR " + path, "*RNTO " + path + endings_.former,
                                        "RNFR " + path + endings_.part, "RNTO " + path});
      if (named) continue;
      return takeBack(i + 1, named.reason()).value_or(named);
    }
    std::vector<std::string> gone;
    for (const FileToSend& file : files_)
      gone.push_back("*DELE " + placeOf(file) + endings_.former);
    Progress last;
    (void)FtpOrders(server_, last).give(std::move(gone));
    return {};
  }

  /// The new name is told only after the server has found the file: some would give it to the one
  /// that they were asked for before.
  static Result rename(FtpOrders& orders, const std::string& from, const std::string& to) {
    return orders.give({"RNFR " + from, "RNTO " + to});
  }

  /// The first `count` files may have got their names. None when all that was there before is there
  /// again, or else a failure that also says what isn't.
  std::optional<Result> takeBack(std::size_t count, const std::string& reason) const {
    constexpr int mostTries = 3;
    Leftovers left = lookForLeftovers();
    for (int tries = 0; tries < mostTries && (tries == 0 || !left.isNone()); ++tries) {
      Progress last;
      FtpOrders orders(server_, last);
      for (std::size_t i = 0; i < count; ++i) {
        if (left.isKnown && !left.aside.contains(files_[i].name)) continue;
        const std::string path = placeOf(files_[i]);
        // Some servers write over nothing: there the new one has to go first.
        if (tries > 0 && left.isKnown) (void)rename(orders, path, path + endings_.part);
        (void)rename(orders, path + endings_.former, path);
      }
      std::vector<std::string> parts;
      for (const FileToSend& file : files_)
        parts.push_back("*DELE " + placeOf(file) + endings_.part);
      const bool isHeard = orders.give(std::move(parts)).ok();
      left = lookForLeftovers();
      if (!isHeard && !left.isKnown) break;
    }
    if (left.isNone()) return std::nullopt;
    std::string told = reason;
    if (!left.aside.empty())
      told = filled(loadString(texts::transferAside), {told, listOf(left.aside), endings_.former});
    if (left.aside.empty() && !left.gone.empty())
      told = filled(loadString(texts::transferGone), {told, listOf(left.gone)});
    if (!left.isKnown) {
      std::set<std::string> all;
      for (const FileToSend& file : files_) all.insert(file.name);
      told = filled(loadString(texts::transferUnknown), {told, listOf(all)});
    }
    if (left.hasParts || !left.isKnown)
      told = filled(loadString(texts::transferLeftThere), {told, endings_.own});
    return Result::failure(told);
  }

  struct Leftovers {
    bool isKnown = true;
    bool hasParts = false;
    /// Names of files whose former ones are not back.
    std::set<std::string> aside = {};
    /// Another program may have been at work there, too.
    std::set<std::string> gone = {};

    bool isNone() const { return isKnown && !hasParts && aside.empty() && gone.empty(); }
  };

  static std::string listOf(const std::set<std::string>& names) {
    constexpr std::size_t most = 5;
    std::string list;
    std::size_t count = 0;
    for (const std::string& name : names) {
      if (count++ == most) return list + "…";
      list += (list.empty() ? "\"" : ", \"") + name + "\"";
    }
    return list;
  }

  Leftovers lookForLeftovers() const {
    std::set<std::string> folders;
    for (const FileToSend& file : files_)
      folders.insert(file.name.substr(0, file.name.rfind('/') + 1));
    Leftovers left;
    for (const std::string& folder : folders) {
      FtpServer place = server_;
      place.folder = pathOf(server_, folder);
      Progress last;
      const auto entries = listFolder(place, last);
      left.isKnown = left.isKnown && entries;
      if (!entries) continue;
      for (const FileToSend& file : files_) {
        if (folder.empty() && before_.contains(file.name) &&
            std::ranges::count(*entries, file.name, &FtpEntry::name) == 0) {
          left.gone.insert(file.name);
        }
      }
      for (const FtpEntry& entry : *entries) {
        if (entry.name.ends_with(endings_.part)) left.hasParts = true;
        if (entry.name.ends_with(endings_.former)) {
          left.aside.insert(folder +
                            entry.name.substr(0, entry.name.size() - endings_.former.size()));
        }
      }
    }
    return left;
  }

  const FtpServer& server_;
  const std::vector<FileToSend>& files_;
  const std::vector<std::string>& folders_;
  const Unseen unseen_;
  Progress& progress_;
  const Endings endings_;
  /// What was in the folder.
  std::set<std::string> before_ = {};
  /// Those of `folders_` that are there now.
  std::vector<std::string> made_ = {};
};

}  // namespace

Result uploadFiles(const FtpServer& server, const std::vector<FileToSend>& files,
                   Progress& progress, const std::vector<std::string>& folders, Unseen unseen) {
  std::vector<std::string> names = folders;
  std::uint64_t bytes = 1;
  for (const FileToSend& file : files) {
    std::error_code none;
    const std::uintmax_t size = std::filesystem::file_size(file.file, none);
    if (!none) bytes += size;
    names.push_back(file.name);
  }
  if (Result possible = FtpRequest::check(server, names); !possible) return possible;
  progress.setTotal(bytes);
  return Upload(server, files, folders, unseen, progress).run();
}

}  // namespace transfer
