#include "module/docview/files/FormerFile.h"

#include <cerrno>

#include "base/FileStamp.h"
#include "base/Log.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "com/Turn.h"
#include "windows/CWinApp.h"

namespace fs = std::filesystem;

namespace {

constexpr std::string_view formerEnding = ".bak";

struct RemovedInTheEnd {
  ~RemovedInTheEnd() {
    std::error_code none;
    fs::remove(path, none);
  }
  fs::path path;
};

}  // namespace

fs::path formerOf(const fs::path& file) {
  return file.string() + std::string(formerEnding);
}

std::optional<fs::path> wholeOfFormer(const fs::path& former) {
  if (former.extension() != formerEnding) return std::nullopt;
  return fs::path(former).replace_extension();
}

Result writeKeepingFormer(const fs::path& file, const std::function<Result()>& write) {
  std::error_code error;
  const fs::path whole = fs::canonical(file, error);
  // One that a power failure has left empty is nothing to come back to.
  if (error || fs::is_empty(whole, error) || error) return write();
  const fs::path former = formerOf(whole), fresh = former.string() + '~';
  fs::remove(fresh, error);
  const RemovedInTheEnd left{fresh};
  // Saving makes a new file, so that the old one only needs another name.
  fs::create_hard_link(whole, fresh, error);
  const bool isCopied = bool(error);
  if (isCopied) fs::copy_file(whole, fresh, error);
  const Result written = write();
  if (isCopied && written.systemError() == ENOSPC) {
    // On a memory stick the copy may have taken the last room.
    fs::remove(fresh, error);
    return write();
  }
  if (written && !error) fs::rename(fresh, former, error);
  if (error) logWarning(former.string() + ": " + error.message());
  return written;
}

bool hasFormer(const fs::path& file) {
  const auto former = FileStamp::of(formerOf(file));
  return former && former->size > 0;
}

bool wantsFormer(const fs::path& file, TextId question) {
  // A macro can't be asked.
  return !com::MacrosTurn::now() &&
         AfxMessageBox(filled(loadString(question), {file.filename().string()}),
                       MB_YESNO | MB_ICONEXCLAMATION) == IDYES;
}
