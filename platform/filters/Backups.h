// The backup copies that running programs keep of drawings which are not saved yet.
//
// Each program records its copies in a folder of its own. When it ends as it should it deletes
// them; what one leaves that crashed or was killed, the next one takes over and offers to the user.
#pragma once

#include <filesystem>
#include <mutex>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/Folders.h"
#include "base/OwnedFolder.h"
#include "base/Result.h"
#include "base/Settings.h"

namespace filters {

struct BackupCopy {
  std::filesystem::path file;
  /// The document's.
  std::string title;
  /// The document's own file; empty when it has none.
  std::filesystem::path origin = {};
};

/// For any number of threads.
class Backups {
 public:
  explicit Backups(const std::filesystem::path& records = folders::state() / "recovery");

  /// A new file for the copies of a document, which is recorded at once. Where the folder that the
  /// user has chosen is not there, it lies in the program's own one.
  Outcome<std::filesystem::path> add(const std::filesystem::path& folder, std::string_view title);
  /// Notes what a copy is of now: the document may have got another name.
  Result describe(const BackupCopy& copy);
  /// Deletes a copy and its record. Those of other programs stay.
  void remove(const std::filesystem::path& file);
  /// Keeps a copy that was taken over for the next start, which offers it again.
  void leaveForLater(const std::filesystem::path& file);
  /// At the normal end of the program: deletes its own copies but those, and answers how many.
  int removeAll();

  /// The copies of programs that ended without deleting them, or only those of one document's file.
  /// From now on they are this one's.
  std::vector<BackupCopy> takeOver(const std::filesystem::path& origin = {});

 private:
  /// What this program has recorded; its folder is made with the first copy.
  struct Own {
    explicit Own(const std::filesystem::path& records);
    OwnedFolder folder;
    Settings copies;
  };

  Result record(const BackupCopy& copy);

  std::filesystem::path records_;
  std::mutex mutex_;
  std::optional<Own> own_;
  std::set<std::filesystem::path> left_;
};

}  // namespace filters
