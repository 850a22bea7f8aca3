// Many files on their way into another format. The work stops where the user has to be asked, and
// goes on with his answer.
#pragma once

#include <mutex>
#include <string>
#include <vector>

#include "module/albums/AlbumFiles.h"
#include "module/albums/Conversion.h"

namespace albums {

struct ExportTarget {
  TargetFormat format;
  std::filesystem::path folder;
  /// Of a single file; empty to call each as it was called.
  std::string name = {};
  /// Drawings that the user works on.
  std::vector<std::filesystem::path> open = {};
};

class ExportBatch {
 public:
  enum class State {
    waiting,
    written,
    /// Something has its name already: may that be replaced?
    taken,
    /// The user wants to keep that.
    left,
    failed
  };
  struct Item {
    AlbumFile file;
    std::filesystem::path output = {};
    State state = State::waiting;
    bool mayReplace = false;
    Result result = {};
    /// The user knows that it has failed.
    bool isTold = false;
    /// Of which only the first was written.
    int pages = 1;
    /// Of the pictures that it links to.
    std::string missing = {};
  };

  ExportBatch(const std::vector<AlbumFile>& files, ExportTarget target);

  /// For any thread, and one at a time. Returns when all is done, when it is cancelled, or when
  /// there is something to ask.
  void goOn(Progress& progress);

  /// While the work rests.
  std::vector<Item>& items() { return items_; }
  /// From now on nobody is asked about these.
  void replaceAll() { onTaken_ = State::waiting; }
  void leaveAll() { onTaken_ = State::left; }
  void tellNoFailures() { tellsFailures_ = false; }
  std::size_t count(State state) const;
  std::size_t size() const { return items_.size(); }

  struct Step {
    std::size_t number = 0;
    std::filesystem::path from = {};
    std::filesystem::path to = {};
  };
  /// What was begun last. For any thread.
  Step present() const;

 private:
  void nameOutputs();
  void convert(Item& item, Progress& progress);

  ExportTarget target_;
  std::vector<Item> items_;
  bool isNamed_ = false;
  State onTaken_ = State::taken;
  bool tellsFailures_ = true;
  std::atomic<bool> mustAsk_ = false;

  mutable std::mutex mutex_;
  Step present_;
};

}  // namespace albums
