// A story set into lines in its frames: where each letter stands, what the caret and the mouse
// meet, and what does not fit.
//
// A layout is a value like the story it belongs to, and any thread may read it. After a change it
// gives a new one that takes over all paragraphs that stayed where they were.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "fonts/Library.h"
#include "text/Frame.h"
#include "text/Story.h"

namespace text {

/// Where typing goes on. At the end of a wrapped line and where the direction of the text changes,
/// one position has two places: then the caret stands behind the character before it, or before the
/// one after it.
struct Caret {
  int position = 0;
  bool isBehind = false;

  friend bool operator==(const Caret&, const Caret&) = default;
};

/// The caret as a line, in a frame's coordinates.
struct CaretLine {
  int frame = 0;
  RealPoint foot;  ///< at the lower edge of the letters
  RealPoint head;
  RealPoint base;  ///< on the baseline
};

/// Corners in order around it; after the frame's transformation it may be any parallelogram.
using Quad = std::array<RealPoint, 4>;

/// A letter ready to be drawn: its outline, in units of `fonts::em`, mapped into the frame.
struct PlacedGlyph {
  const fonts::Face* face = nullptr;  ///< lives as long as the layout
  fonts::GlyphId glyph = 0;
  Matrix matrix;
  int position = 0;  ///< of the first character that it stands for
  int length = 0;    ///< how many characters it and the glyphs beside it stand for
  const CharacterFormat* format = nullptr;
  /// What it is when it is not in the text: a bullet, a leader or a hyphen; 0 for others.
  char32_t sign = 0;
};

/// A line under, over or through letters.
struct Decoration {
  geometry::Path outline;
  const CharacterFormat* format = nullptr;
};

/// All that one frame shows.
struct Contents {
  std::vector<PlacedGlyph> glyphs;
  std::vector<Decoration> decorations;
};

struct Line {
  Range range;  ///< without the break that ends it
  int column = 0;
  RealPoint start;  ///< where the baseline begins, on the left
  RealPoint end;
  double ascent = 0;
  double descent = 0;  ///< below the baseline, so 0 or less
};

/// A character that takes room or breaks the line but has no picture.
struct Unseen {
  char32_t character = 0;  ///< a line feed for the end of a paragraph
  Matrix place;            ///< from its left end on the baseline to the frame
  double width = 0;
  double size = 0;  ///< of its type
};

/// Ways for the caret to go. The numbers are those by which texts are walked from outside.
enum class Step : std::uint8_t {
  nextCharacter = 1,
  previousCharacter,
  lineUp,
  lineDown,
  nextWord,
  previousWord,
  right,  ///< on the screen, whatever the direction of the text
  left,
  previousParagraph,
  paragraphStart,
  lineStart,
  paragraphEnd,
  lineEnd,
  nextParagraph,
  frameStart,
  frameEnd,
  columnStart = 18,
  columnEnd,
  textStart,
  textEnd
};

class Layout {
 public:
  static std::shared_ptr<const Layout> of(std::shared_ptr<const Story> story,
                                          std::vector<Frame> frames,
                                          fonts::Library& library = fonts::Library::installed());
  /// The layout after a change of the text, of the frames or of both; as quick as the change is
  /// small.
  std::shared_ptr<const Layout> updated(std::shared_ptr<const Story> story,
                                        std::vector<Frame> frames) const;
  std::shared_ptr<const Layout> updated(std::shared_ptr<const Story> story) const;

  const std::shared_ptr<const Story>& story() const;
  const std::vector<Frame>& frames() const;

  Layout(const Layout&) = delete;
  Layout& operator=(const Layout&) = delete;
  ~Layout();

  /// Where the text begins that no frame has room for; the length of the story when all fits.
  int shownEnd() const;
  bool overflows() const { return shownEnd() < story()->length(); }
  /// The characters that a frame shows, or a column of it.
  Range shown(int frame) const;
  Range shown(int frame, int column) const;
  int columnCount(int frame) const;
  /// The columns as wide as they are in the frame; none for text without columns.
  Columns columns(int frame) const;
  std::vector<Line> lines(int frame) const;
  /// How deep the text reaches in its frame: what a box needs to hold it.
  double depth(int frame) const;
  /// The box around the letters' outlines and the lines at them.
  Rect inkBox(int frame) const;
  /// A box that holds the one above: quick, but a little too large for text in frames.
  Rect roughBox(int frame) const;

  /// Whether a frame looks as it does in another layout of the text. Quick, and false rather than
  /// wrong.
  bool showsSame(const Layout& other, int frame) const;

  Contents contents(int frame) const;
  /// Only the lines that the range touches, for what a change has altered.
  Contents contents(int frame, Range range) const;

  /// Nothing where the text is not shown.
  std::optional<CaretLine> caretLine(Caret caret) const;
  /// The place nearest to a point of a frame.
  Caret caretAt(int frame, RealPoint point) const;
  /// Whether the point lies on text, not beside it.
  bool isOnText(int frame, RealPoint point) const;
  /// What the characters of a range cover in a frame.
  std::vector<Quad> selection(Range range, int frame) const;
  std::vector<Unseen> unseen(int frame) const;

  /// `goal` is where up and down would like to stay; give the same to each step of a row of them,
  /// and empty it after any other step.
  Caret step(Caret from, Step step, std::optional<double>& goal) const;
  Caret step(Caret from, Step step) const;

 private:
  struct Parts;
  explicit Layout(std::unique_ptr<const Parts> parts);

  std::unique_ptr<const Parts> parts_;
};

}  // namespace text
