/*
 * Plays each sound by writing its bytes to a temporary file and starting an external player on it.
 * The list of running players is shared by all methods; those that have ended are only dropped
 * when play or isPlaying is called next, and their files are held until then.
 */
#include "framework/SoundPlayer.h"

#include <QProcess>
#include <QStandardPaths>
#include <algorithm>
#include <vector>

#include "base/Files.h"

namespace fs = std::filesystem;

fs::path findSoundPlayer() {
  // The first one installed wins, so the order is the preference.
  for (const char* program : {"pw-play", "paplay", "aplay"}) {
    if (const QString path = QStandardPaths::findExecutable(program); !path.isEmpty())
      return path.toStdString();
  }
  return {};
}

class SoundPlayer::Sounds {
 public:
  ~Sounds() { stop(); }

  void play(std::string_view bytes) {
    forgetEnded();
    // Sounds that come faster than they end would fill the machine with players.
    constexpr std::size_t mostAtOnce = 16;
    // While 16 still run, the path stays empty and the new sound is dropped without a word.
    const fs::path player = playing_.size() < mostAtOnce ? findSoundPlayer() : fs::path();
    if (player.empty()) return;
    const auto file = TemporaryFile::create(".wav");
    if (!file || !replaceFile(file->path(), bytes)) return;
    auto process = std::make_unique<QProcess>();
    process->setStandardOutputFile(QProcess::nullDevice());
    process->setStandardErrorFile(QProcess::nullDevice());
    process->start(QString::fromStdString(player), {QString::fromStdString(file->path())},
                   QIODevice::NotOpen);
    // A player that failed to start is in the list too; it counts as not running and goes with the
    // next forgetEnded.
    playing_.push_back({*file, std::move(process)});
  }

  void stop() {
    for (const Sound& sound : playing_) {
      sound.process->kill();
      // kill doesn't wait for the end. Waiting here keeps the entry, and the file in it, until the
      // player is gone.
      sound.process->waitForFinished();
    }
    playing_.clear();
  }

  bool isPlaying() {
    forgetEnded();
    return !playing_.empty();
  }

 private:
  struct Sound {
    /// Is there as long as it is played.
    TemporaryFile file;
    // Declared after the file, so it is destroyed before it.
    std::unique_ptr<QProcess> process;
  };

  void forgetEnded() {
    std::erase_if(playing_, [](const Sound& sound) {
      return sound.process->state() == QProcess::NotRunning;
    });
  }

  std::vector<Sound> playing_;
};

SoundPlayer::SoundPlayer() : sounds_(std::make_unique<Sounds>()) {}
// Defined here because unique_ptr needs the whole of Sounds to delete it.
SoundPlayer::~SoundPlayer() = default;

void SoundPlayer::play(std::string_view file) {
  sounds_->play(file);
}

void SoundPlayer::stop() {
  sounds_->stop();
}

bool SoundPlayer::isPlaying() const {
  return sounds_->isPlaying();
}
