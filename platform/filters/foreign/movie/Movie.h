// A movie as its writers see it. What is drawn is kept once, as a thing at its own origin; frames
// only tell which things they show and where.
#pragma once

#include <map>
#include <unordered_map>
#include <variant>

#include "filters/foreign/MovieWriter.h"

namespace foreign::movie {

struct Placed {
  std::size_t thing = 0;
  /// Where the thing's origin lies on the page.
  Point place;
  /// By which actions find it; empty for most.
  std::string name{};

  friend bool operator==(const Placed&, const Placed&) = default;
};

struct Cluster {
  /// Its clip and gradients are told from the origin of the thing.
  Group look;
  std::vector<Placed> inside;
};

/// Shapes have no matrix of their own, and pictures that of their corner alone.
using Thing = std::variant<Shape, Picture, Cluster>;

struct Frame : MovieFrame {
  /// From back to front.
  std::vector<Placed> placed;
};

struct Button : MovieButton {
  /// By state.
  std::vector<std::vector<Placed>> looks;
};

struct Movie {
  Rect page;
  std::vector<Thing> things;
  std::vector<Frame> frames;
  std::map<std::uint64_t, Button> buttons;
};

/// Takes down what is drawn.
class Recorder : public MovieWriter {
 public:
  void nextFrame(MovieFrame frame) override { next_ = std::move(frame); }
  void beginButton(MovieButton button) override;
  void endButton() override { button_ = nullptr; }

  void beginPage(const Page& page) override;
  void endPage() override;
  void beginLayer(const Layer& layer) override { isHidden_ = !layer.isVisible; }
  void endLayer() override { isHidden_ = false; }
  void beginGroup(const Group& group) override;
  void endGroup() override;
  void shape(const Shape& shape) override;
  void picture(const Picture& picture) override;
  void text(const Text& text) override;

 protected:
  const Movie& movie() const { return movie_; }

 private:
  void keep(std::string key, Point origin, const std::function<Thing()>& make,
            std::string name = {});

  Movie movie_;
  MovieFrame next_;
  Button* button_ = nullptr;
  bool isHidden_ = false;
  /// What is being filled: the page, and in it groups that are more than their contents.
  struct Open {
    Group look;
    std::vector<Placed> inside;
    bool isPlain = false;
  };
  std::vector<Open> open_;
  std::unordered_map<std::string, std::size_t> known_;
};

/// A thing that stays in its place among the others for some frames, and may move.
struct Stay {
  std::size_t thing = 0;
  std::string name{};
  /// The first frame, from 0, and where it lies there and in those that follow.
  std::size_t first = 0;
  std::vector<Point> places;

  std::size_t end() const { return first + places.size(); }
};

/// Places in the order of drawing, each taken by one thing after the other. So few things as can be
/// come and go from frame to frame.
std::vector<std::vector<Stay>> staysIn(const std::vector<Frame>& frames);

}  // namespace foreign::movie
