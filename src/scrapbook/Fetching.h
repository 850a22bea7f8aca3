// Files of a folder on their way to this machine. The user can stop it, and nothing waits for a
// server that is silent.
#pragma once

#include "folders/Errand.h"
#include "module/scrapbook/FolderCommands.h"

namespace scrapbook {

/// Waits as long as the user likes, also for work that never ends.
Result waitFor(const std::string& what, std::function<Result(Progress&)> work);

/// The same for what changes something. Who stops it does not wait until all is in order again, but
/// hears of it when that fails. `ended` is called in his thread, when all is over.
Result waitForChange(const std::string& what, std::function<Result(Progress&)> work,
                     std::function<void()> ended);

/// Whether all of them lie here: then nothing has to be fetched.
bool areHere(const FolderChoice& files);

class Fetching {
 public:
  explicit Fetching(FolderChoice files) : files_(std::move(files)) {}

  /// Begins when it is first asked, and again when it has failed before. The files stay until the
  /// program ends, since a drawing may read them later.
  Outcome<std::vector<std::string>> paths();

 private:
  struct Load {
    std::vector<folders::LocalFile> files;
    Result result;
  };

  void begin();

  FolderChoice files_;
  std::shared_ptr<Load> load_;
  Errand errand_;
};

/// Fetches what doesn't lie here.
Outcome<std::vector<std::string>> pathsOf(const FolderChoice& files);

}  // namespace scrapbook
