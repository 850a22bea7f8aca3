// Writers of movies. Their pages are frames, shown one after the other:
//
//   const auto writer = makeSwfWriter({.framesPerSecond = 12});
//   for (...) {
//     writer->nextFrame({.label = "intro"});
//     writer->beginPage({.area = page}); ... writer->endPage();
//   }
//   if (const Result written = writer->finish(sink); !written) ...
#pragma once

#include <array>

#include "colour/Conversion.h"
#include "filters/foreign/Port.h"

namespace foreign {

/// The bytes of a WAVE file.
using Sound = std::shared_ptr<const std::string>;

/// What a movie does at a frame, or when a button is used.
struct Action {
  enum class Kind : std::uint8_t {
    play,
    stop,
    /// Shows a frame, and plays on from there.
    goTo,
    /// Puts another movie in the place of a named group or on a level.
    load,
    unload,
    stopSounds,
    switchQuality,
    show,
    hide,
    link,
    /// Plays the frame before again until the one that is told has come.
    waitFor,
  };

  Kind kind = Kind::stop;
  /// The name of a group; empty for the movie itself.
  std::string target{};
  /// From 1. Of a target, and of an action with a label, the label says it.
  int frame = 0;
  std::string label{};
  int level = 0;
  /// A movie or a page of the web, and the browser frame for it.
  std::string address{};
  std::string window{};

  friend bool operator==(const Action&, const Action&) = default;
};

struct MovieFrame {
  std::string label{};
  std::vector<Action> actions{};
  /// They begin there.
  std::vector<Sound> sounds{};
};

/// A thing that looks different, makes a sound and does something when the pointer comes to it.
struct MovieButton {
  struct State {
    std::vector<Action> actions{};
    Sound sound{};
  };

  /// As Group::button says.
  std::uint64_t button = 0;
  /// When the pointer has left, rests on it, and presses it.
  std::array<State, 3> states{};
};

class MovieWriter : public Writer {
 public:
  /// Of the page that comes next.
  virtual void nextFrame(MovieFrame frame) = 0;
  /// The pages up to endButton() are no frames, but how the states of the button look, in their
  /// order. One that is empty looks like the one before it. Buttons come before the frames that
  /// show them.
  virtual void beginButton(MovieButton button) = 0;
  virtual void endButton() = 0;
};

struct MovieOptions {
  double framesPerSecond = 12;
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  std::string title{};
  /// Of a page: the address of the movie for players, and what asks for the click that browsers
  /// want before anything is heard.
  std::string movie{};
  std::string wantsClick{};
};

/// For players of vector movies.
std::unique_ptr<MovieWriter> makeSwfWriter(const MovieOptions& options = {});
/// For browsers: an SVG file that moves by itself. It has neither sounds nor actions, but links.
std::unique_ptr<MovieWriter> makeSvgMovieWriter(const MovieOptions& options = {});
/// The same on a page of its own, with the sounds of its frames. It waits where one stops, and
/// follows frames and buttons that lead through the movie.
std::unique_ptr<MovieWriter> makeMoviePageWriter(const MovieOptions& options = {});

}  // namespace foreign
