// Makes objects of what a page paints: groups where something is cut out, one object of a fill and
// the outline that follows it, one text of letters that stand beside each other.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "filters/foreign/Port.h"
#include "geometry/Segment.h"

namespace foreign {

/// All that a page cuts out at a moment.
struct Clip {
  /// Upright boxes are one box, however many there are.
  geometry::Box box{-1e12, -1e12, 1e12, 1e12};
  struct Part {
    std::shared_ptr<const geometry::Path> path;
    geometry::FillRule rule;
    /// They cut out in the place of the path, which is the room that they take. Null for none.
    std::shared_ptr<const std::vector<Text>> letters{};

    friend bool operator==(const Part&, const Part&) = default;
  };
  std::vector<Part> parts;

  bool isBounded() const { return box.right < Clip().box.right; }
  void cut(const geometry::Path& path, geometry::FillRule rule);
};

/// What an object is put through beside being cut out.
struct Effect {
  /// A group that does what a mask does; null for none.
  std::shared_ptr<const Group> mask;
  fills::MergeMode mergeMode = fills::MergeMode::normal;

  friend bool operator==(const Effect&, const Effect&) = default;
};

Group groupOf(const Effect& effect);

/// In parts of the type size. Blanks are known by their room: many programs write none, or move
/// letters by them.
constexpr double narrowestBlank = 0.15;
/// What is farther from the letters before so many blanks stands in another column of a table.
double widestBetweenWords(double size, double blank, std::size_t blanks);
/// How many blanks a gap between letters stands for.
std::size_t blanksIn(double gap, double blank, double letterSpace);
/// From the end of a text to where it goes on.
void addBlanks(Text& text, double until, std::size_t count);

/// How the characters of texts follow each other.
enum class LetterOrder : std::uint8_t { asRead, fromLeftToRight };

class Composer {
 public:
  explicit Composer(Port& port, LetterOrder order = LetterOrder::asRead)
      : port_(port), order_(order) {}

  void beginLayer(const Layer& layer);
  void beginGroup(const Group& group);
  /// Of the last layer or group.
  void end();
  /// When the page is finished.
  void finish();

  void shape(const Shape& shape, const Clip& clip, const Effect& effect);
  void picture(const Picture& picture, const Clip& clip, const Effect& effect);
  /// Letters beside each other, as the file has them in one piece. `blank` is how wide one is in
  /// their font, `blanksBefore` how many the file has before them; 0 where it may leave them out.
  void text(const Text& text, const Clip& clip, const Effect& effect, double blank,
            std::size_t blanksBefore = 0);
  /// What was composed elsewhere, and takes this room.
  void made(const geometry::Box& area, const std::function<void(Port&)>& draw);
  void lost(Loss loss) { port_.lost(loss); }

 private:
  struct Level {
    Group group;
    Layer layer;
    bool isLayer = false;
    /// Empty groups are never begun.
    bool isBegun = false;
  };

  /// Whether an object here would come into the groups of the last one.
  bool isPrepared(const geometry::Box& area, const Clip& clip, const Effect& effect) const;
  /// Ends and begins groups until only what the object needs cuts it out. False when nothing of it
  /// is seen.
  bool prepare(const geometry::Box& area, const Clip& clip, const Effect& effect);
  void endClips();
  /// They begin again with the next object.
  void endLevels();
  void flush();

  Port& port_;
  LetterOrder order_;
  std::vector<Level> levels_;
  /// Of the groups begun within the last level.
  std::vector<Clip::Part> clips_;
  geometry::Box clipBox_;
  bool hasClipBox_ = false;
  Effect effect_;

  /// What may grow by what follows.
  std::unique_ptr<Shape> fill_;
  std::unique_ptr<Text> text_;
  /// Between two of its letters; 0 until some are known that stand apart.
  double letterSpace_ = 0;
};

}  // namespace foreign
