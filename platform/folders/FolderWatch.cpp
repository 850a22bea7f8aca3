// Folders are watched by one watcher, since the system gives few of them to each user.

#include <QFileSystemWatcher>
#include <QTimer>
#include <map>
#include <set>

#include "folders/LocalFolder.h"

namespace folders {
namespace {

class Watcher {
 public:
  Watcher() {
    constexpr int pause = 100;  // milliseconds, in which more may happen
    timer_.setSingleShot(true);
    timer_.setInterval(pause);
    QObject::connect(&files_, &QFileSystemWatcher::directoryChanged, [this](const QString& path) {
      changed_.insert(path);
      if (!timer_.isActive()) timer_.start();
    });
    QObject::connect(&timer_, &QTimer::timeout, [this] { tell(); });
  }

  bool add(const QString& path) {
    if (uses_[path]++ == 0 && !files_.addPath(path)) {
      remove(path);
      return false;
    }
    return true;
  }
  void remove(const QString& path) {
    if (--uses_[path] > 0) return;
    uses_.erase(path);
    files_.removePath(path);
  }

  Event<const QString&> changed;

 private:
  void tell() {
    for (const QString& path : std::exchange(changed_, {})) changed.tell(path);
  }

  QFileSystemWatcher files_;
  QTimer timer_;
  std::map<QString, int> uses_;
  std::set<QString> changed_;
};

/// As long as somebody watches.
std::shared_ptr<Watcher> sharedWatcher() {
  static std::weak_ptr<Watcher> shared;
  std::shared_ptr<Watcher> watcher = shared.lock();
  if (!watcher) shared = watcher = std::make_shared<Watcher>();
  return watcher;
}

struct Watch {
  ~Watch() { watcher->remove(path); }

  std::shared_ptr<Watcher> watcher;
  QString path;
  Subscription listening;
};

}  // namespace

Subscription watchFolder(const std::filesystem::path& folder, std::function<void()> changed) {
  const auto watcher = sharedWatcher();
  const QString path = QString::fromStdString(folder.string());
  if (!watcher->add(path)) return {};
  return std::shared_ptr<Watch>(
      new Watch{watcher, path,
                watcher->changed.listen([path, changed = std::move(changed)](const QString& which) {
                  if (which == path) changed();
                })});
}

}  // namespace folders
