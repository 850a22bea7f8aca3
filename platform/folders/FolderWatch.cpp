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
    constexpr int untilNextLook = 1000;
    again_.setSingleShot(true);
    again_.setInterval(untilNextLook);
    QObject::connect(&again_, &QTimer::timeout, [this] { tell(); });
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
    lost_.erase(path);
    files_.removePath(path);
  }

  Event<const QString&> changed;

 private:
  void tell() {
    std::set<QString> told = std::exchange(changed_, {});
    // One that has gone is watched no longer. Programs often make it anew, under the same name.
    const QStringList watched = files_.directories();
    for (const QString& path : told) {
      if (uses_.contains(path) && !watched.contains(path)) lost_.insert(path);
    }
    std::erase_if(lost_, [&](const QString& path) {
      const bool isBack = files_.addPath(path);
      if (isBack) told.insert(path);
      return isBack;
    });
    if (!lost_.empty()) again_.start();
    for (const QString& path : told) changed.tell(path);
  }

  QFileSystemWatcher files_;
  QTimer timer_, again_;
  std::map<QString, int> uses_;
  std::set<QString> changed_;
  /// In use, but not there at present.
  std::set<QString> lost_;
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
