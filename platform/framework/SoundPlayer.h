// The desktop's own player, a program that is started for each sound.
#pragma once

#include <filesystem>
#include <memory>
#include <string_view>

/// Empty on a machine without one.
std::filesystem::path findSoundPlayer();

/// What it plays stops with it.
class SoundPlayer {
 public:
  SoundPlayer();
  ~SoundPlayer();

  /// Plays the bytes of a sound file beside what plays already, and doesn't wait for its end.
  /// Silent where there is no player.
  void play(std::string_view file);
  void stop();
  bool isPlaying() const;

 private:
  class Sounds;
  std::unique_ptr<Sounds> sounds_;
};
