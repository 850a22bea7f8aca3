// The backup copy of one open document: when it is due, and the thread that writes it.
#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <string>

#include "base/Threads.h"
#include "filters/Backups.h"
#include "filters/Drawing.h"

namespace filters {

/// For the document's own thread.
class DocumentBackup {
 public:
  using Time = std::chrono::system_clock::time_point;

  explicit DocumentBackup(Backups& backups) : backups_(backups) {}
  /// The document was closed: what is written is no longer needed.
  ~DocumentBackup();
  DocumentBackup(const DocumentBackup&) = delete;

  /// The first change after a backup or a save begins the waiting.
  void changed(Time now);
  /// The copy is deleted: after a crash it would be offered though the document's file is newer.
  void saved(Time now);
  /// The document has been changed while it was saved: a copy from before is due to be renewed.
  void savedWithoutLastChanges();
  bool isDue(Time now, std::chrono::minutes interval) const;

  /// Writes a copy in a thread of its own, and puts it in the place of the one before when it is
  /// whole. `origin` is the document's own file.
  void start(Drawing drawing, std::string title, std::filesystem::path folder,
             std::filesystem::path origin = {});
  bool isRunning() const { return task_.has_value(); }
  /// Whether finish() would answer without waiting.
  bool isWritten() const { return task_ && task_->isDone(); }
  void cancel();
  /// Waits for the end of the writing.
  Result finish(Time now);
  /// The same for a program that has crashed, perhaps in that very thread: a copy that does not get
  /// finished is left behind, and the next one goes into a file of its own.
  void finishOrAbandon(std::chrono::milliseconds patience);

  /// For a document that was opened from a copy: later ones take its place.
  void continueWith(std::filesystem::path copy) { file_ = std::move(copy); }

  /// Empty before the first copy. All copies of a document go into the same file, as long as that
  /// can be written.
  const std::filesystem::path& file() const { return file_; }

 private:
  void remove();

  Backups& backups_;
  std::filesystem::path file_;
  bool isPending_ = false;
  /// The last copy.
  bool hasFailed_ = false;
  /// Of the first change since the last backup or save, or of those.
  Time since_;
  /// The same for what is being written now.
  Time writtenSince_;
  struct Answer {
    std::filesystem::path file;
    Result result;
  };
  std::optional<Task<Answer>> task_;
};

}  // namespace filters
