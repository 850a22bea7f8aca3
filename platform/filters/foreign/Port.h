// What drawings pass through on their way from and to the files of other programs. Every reader
// writes into a port, and every writer is one:
//
//   const auto writer = makePdfWriter();
//   writer->beginPage({.area = page});
//   writer->path({.path = path, .fill = {.colour = colour::Colour::cmyk(100, 0, 0, 0)}});
//   writer->endPage();
//   if (const Result written = writer->finish(sink); !written) ...
//
// Everything comes in drawing order, the hindmost first, in document units, y up.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Files.h"
#include "fills/Lens.h"
#include "fonts/Face.h"
#include "geometry/Stroke.h"
#include "raster/Files.h"

namespace foreign {

/// A colour at a place from 0 to 1.
struct Stop {
  /// Two colours that one ink alone cannot show together, and the share of the second one.
  struct Blend {
    colour::Colour first;
    colour::Colour second;
    double share = 0;

    friend bool operator==(const Blend&, const Blend&) = default;
  };

  double place = 0;
  colour::Colour colour;
  double opacity = 1;
  /// For writers that keep inks; the colour is how it looks.
  std::optional<Blend> blend{};

  /// Calls `see(const colour::Colour&, double share)` for each colour whose inks it takes.
  template <class See>
  void forEachPart(See&& see) const {
    if (!blend) return see(colour, 1.0);
    see(blend->first, 1 - blend->share);
    see(blend->second, blend->share);
  }

  friend bool operator==(const Stop&, const Stop&) = default;
};

/// Colours that run along the x axis from 0 to 1, or from the centre to the distance 1. Beyond its
/// ends a gradient goes on with its last colours.
struct Gradient {
  bool isRadial = false;
  Matrix toPage;
  /// In order; two at one place make a hard edge.
  std::vector<Stop> stops;
  /// Where the first colour of a radial one stands, within the circle.
  RealPoint light{};

  friend bool operator==(const Gradient&, const Gradient&) = default;
};

struct Line {
  /// Writers get round nibs only.
  geometry::Pen pen;
  /// No colour for no line.
  colour::Colour colour;
  double opacity = 1;
  bool overprints = false;
  fills::Screen screen{};
  /// From readers only: the pen is told in the coordinates of the path, and its matrix changes
  /// both.
  bool isDrawnWithPath = false;

  bool isNone() const { return colour.isNone(); }
};

/// Parallel lines, on the page.
struct HatchLines {
  /// One of them passes here, and its dashes begin here.
  RealPoint origin;
  double degrees = 0;
  /// From each line to the next.
  RealPoint step;
  Line line;
};

struct Paint {
  /// No colour for no paint.
  colour::Colour colour;
  /// In the place of the colour, unless null.
  std::shared_ptr<const Gradient> gradient{};
  double opacity = 1;
  bool overprints = false;
  fills::Screen screen{};
  /// From readers only: they lie upon the colour.
  std::vector<HatchLines> hatch{};

  bool isNone() const { return !gradient && colour.isNone() && hatch.empty(); }
};

struct Shape {
  std::shared_ptr<const geometry::Path> path;
  /// From the coordinates of the path to those of the page. The pen is not changed by it.
  Matrix matrix{};
  geometry::FillRule rule = geometry::FillRule::evenOdd;
  Paint fill{};
  Line line{};
};

struct Picture {
  raster::ImagePtr image;
  /// From the square between (0, 0), the picture's lower left corner, and (1, 1).
  Matrix matrix;
  /// Its pixels are not seen however much it is enlarged.
  bool isSmooth = false;
};

/// Where a letter stands on the baseline, or an accent above its letter, behind which it comes.
struct Letter {
  fonts::GlyphId glyph = 0;
  double x = 0;
  /// Place in `characters` of the first one that it stands for. Letters beside each other with the
  /// same place stand for the same characters.
  std::uint32_t character = 0;
  double y = 0;
};

/// Letters on one straight baseline, all in one format.
struct Text {
  enum class Anchor : std::uint8_t { start, middle, end };

  std::string characters;  ///< UTF-8, in reading order
  std::string family;
  fonts::Style style;
  double size = 0;
  /// From the baseline, which begins at (0, 0) and runs along the x axis.
  Matrix matrix;
  /// How long the text is; 0 for as long as its font makes it.
  double width = 0;
  /// What of the whole line lies at (0, 0).
  Anchor anchor = Anchor::start;
  /// It goes on with the line of the text before; from readers its matrix says no more than that
  /// one's, and it begins where that one ends.
  bool continuesLine = false;
  Paint fill;
  Line line;
  /// The letters from left to right, and their face. Readers leave them out: see Letters.h.
  std::shared_ptr<const fonts::Face> face;
  std::vector<Letter> letters;
  /// From writers: it begins the word with which the next text goes on, but stands beside several
  /// lines.
  bool isDropCap = false;
  /// From writers: which edge the lines of its paragraph share.
  Anchor alignment = Anchor::start;
  /// Where a click on it leads.
  std::string address;

  // From readers only; writers get the letters where all this has put them.

  /// What may stand in for a missing font: families, and kinds as "serif", "sans-serif",
  /// "monospace" or "cursive", the best first and with commas between. Where none is here, the text
  /// keeps the name of its font, whatever that looks like.
  std::string likeness;
  /// Where the room between its words begins and ends on the baseline, in order; none where the
  /// font makes it.
  struct Blank {
    double from = 0;
    double to = 0;
  };
  std::vector<Blank> blanks;
  /// Where its last letter begins, in files that place letters on whole pixels of a screen, and
  /// tell nothing of where they end; 0 in others.
  double lastLetter = 0;
  bool isUnderlined = false;
  bool isStruckOut = false;
  /// How far it lies above the baseline of its line, and from the text before it there.
  double rise = 0;
  double gap = 0;
  /// Added behind each letter, and behind each blank between words besides.
  double letterSpace = 0;
  double wordSpace = 0;
  /// It stands where it would, but turned about its beginning on the baseline, in degrees.
  double turn = 0;
  /// It begins a new line of the text before; from readers its matrix says no more than that one.
  bool beginsNextLine = false;
  /// From the baseline of the line before; 0 for what the font says.
  double lineDistance = 0;

  // Of the first text, for all that go on with it.

  /// Longer lines are broken; 0 for none.
  double wrapWidth = 0;
  /// Which baseline lies at (0, 0): from 0 for the first to 1 for the last.
  double lift = 0;
  /// In the place of that baseline: how deep the letters below it reach.
  bool standsOnLowest = false;
  /// How a text gets its width: by room between its letters, by narrower or wider letters, or by
  /// smaller or larger ones.
  enum class Fit : std::uint8_t { spaced, stretched, scaled } fit = Fit::spaced;
  /// Where the file tells how high capitals are: so much of the size, whatever their font has. 0
  /// where it tells the size.
  double capitalHeight = 0;
  /// In the place of the matrix: the baseline on the page, and how far along it the anchor lies.
  std::shared_ptr<const geometry::Path> curve;
  double curveOffset = 0;
};

/// Text that flows, as text processors have it.
struct Flow {
  struct Run {
    std::string characters;  ///< UTF-8
    std::string family;
    fonts::Style style = {};
    double size = 0;
    colour::Colour colour = {};
    bool isUnderlined = false;
    bool isStruckOut = false;
    bool isInSmallCapitals = false;
    int elevation = 0;  ///< 1 for superscript, -1 for subscript
    double rise = 0;    ///< above the baseline, in letters of their own size
  };
  struct Tab {
    enum class Alignment : std::uint8_t { left, right, centre, decimal };

    double place = 0;  ///< from the edge
    Alignment alignment = Alignment::left;
    char leader = 0;  ///< '.', '-' or '_' where it fills the room before the tab
  };
  struct Paragraph {
    enum class Alignment : std::uint8_t { left, centre, right, full };

    Alignment alignment = Alignment::left;
    double before = 0;
    double after = 0;
    double left = 0;
    double right = 0;
    double first = 0;  ///< of the first line, beside the left indent
    double lines = 1;  ///< from line to line: as many as the font needs, or negative type sizes
    bool runsLeft = false;
    std::vector<Tab> tabs;
    /// Of a row of a table: where its cells begin and end, from the edge.
    std::vector<double> cells;
    /// At least one, which formats an empty paragraph.
    std::vector<Run> runs;
  };

  std::vector<Paragraph> paragraphs;
};

/// What the lines and the text of a group measure. All places lie on the page.
struct Dimension {
  enum class Kind : std::uint8_t { horizontal, vertical, slanted, angular };

  Kind kind = Kind::slanted;
  RealPoint start;
  RealPoint end;
  RealPoint vertex;  ///< of an angle
  RealPoint line;    ///< where its line passes
  RealPoint text;    ///< the middle of its words
  /// "<>" stands for the measured value.
  std::string words = "<>";
  /// What the words tell for a true length of a millimetre.
  double perMillimetre = 1;
  /// How many places the value has at most.
  int decimals = 2;
  /// To writers only: it has all of them, also where they are zeros.
  bool hasAllDecimals = false;

  bool isMeasured() const { return words.find("<>") != words.npos; }
};

/// Ink upon ink, which white paper doesn't change. All else is mixed from light.
constexpr bool onlyDarkens(fills::MergeMode mode) {
  using enum fills::MergeMode;
  return mode == normal || mode == multiply || mode == darken;
}

/// What is drawn between beginGroup() and endGroup().
struct Group {
  std::string name;
  /// Only what lies inside is seen; null for all. In page coordinates.
  std::shared_ptr<const geometry::Path> clip;
  geometry::FillRule clipRule = geometry::FillRule::evenOdd;
  /// From readers only, which have no fonts: letters that cut it out in the place of the clip,
  /// which is then the room that they take.
  std::vector<Text> letters{};
  double opacity = 1;
  /// The opacities of its stops weaken the group from place to place; null for nowhere.
  std::shared_ptr<const Gradient> fading;
  fills::MergeMode mergeMode = fills::MergeMode::normal;
  /// From readers only, in the place of the fading: what is white in it covers.
  Picture stencil{};
  /// Where a click on it leads, such as "https://example.org"; empty for nowhere.
  std::string address{};
  /// Of that link: in which window or frame it opens, and what shows while the pointer rests on it.
  std::string window{};
  std::string tip{};
  /// By which links in the same file lead here: those whose address is "#" and this name.
  std::string bookmark{};
  /// Of SVG files, each on a line of its own: what nobody here has a use for, but who gets the file
  /// again: "data-part=7".
  std::string attributes{};
  /// From readers only: it holds what one object of the file draws. Where that is one object here,
  /// too, it gets the name, and needs no group.
  bool isOneObject = false;
  /// For writers of movies: by which they know the button that it is; 0 for no button.
  std::uint64_t button = 0;
  /// Null where nothing is measured.
  std::shared_ptr<const Dimension> dimension{};

  bool isTransparent() const {
    return opacity < 1 || fading || stencil.image || mergeMode != fills::MergeMode::normal;
  }
};

struct Page {
  Rect area;
  std::string name = {};
  /// From readers that know it: how many times as large a thing is as it is drawn.
  double worldScale = 1;
  /// Where its coordinates begin; else in the lower left corner.
  std::optional<Point> zero = {};
  /// Of SVG files, whose places scripts and styles of web pages know: where they count from, and
  /// how long their unit is.
  std::string coordinates = {};
};

struct Layer {
  std::string name;
  bool isVisible = true;
  bool isPrinted = true;
  bool isLocked = false;
  colour::Colour colour = colour::Colour::rgb(0, 0, 0);
  /// Of lines that say nothing else, for files that keep it: what it is called there, and its
  /// dashes on the page.
  std::string lineType{};
  std::vector<double> dashes{};
  /// By which web pages find it in SVG files, where that is not its name.
  std::string id{};
};

/// What readers met and left out, and what writers cannot keep.
enum class Loss : std::uint8_t {
  linkedFile,  ///< nothing is loaded from elsewhere
  damagedPicture,
  filterEffect,
  mask,
  pattern,
  animation,
  mesh,
  unknownObject,
  scale,  ///< it was made smaller
  turnedLetters,
  zeroPoint,    ///< it lies too far away
  dimensions,   ///< they are drawings, and measure nothing
  sheets,       ///< of those on which a model is printed, with title blocks and the like
  end,          ///< the file was cut off
  besideWords,  ///< pictures, drawings and footnotes of a text
  remarks,      ///< of readers: their words are names now
  count
};

class Port {
 public:
  virtual ~Port() = default;

  /// Each begin has its end, and they never cross: pages, layers, groups.
  virtual void beginPage(const Page&) {}
  virtual void endPage() {}
  virtual void beginLayer(const Layer&) {}
  virtual void endLayer() {}
  virtual void beginGroup(const Group&) {}
  virtual void endGroup() {}

  /// For writers: a click in this part of the page leads to an address. Objects tell it beside the
  /// group that has it, and words by this alone.
  virtual void link(const Rect& /*room*/, const std::string& /*address*/) {}
  /// Likewise where links in the same file lead. Pages have such places too.
  virtual void place(const Rect& /*room*/, const std::string& /*bookmark*/) {}

  virtual void shape(const Shape&) = 0;
  virtual void picture(const Picture&) = 0;
  virtual void text(const Text&) = 0;
  /// From readers of texts only. It fills the page, and as many others as it needs.
  virtual void flow(const Flow&) {}
  /// From readers of pictures only, before the first page.
  virtual void header(const raster::FileHeader&) {}

  virtual void lost(Loss) {}
};

class Writer : public Port {
 public:
  /// Before the first page: large files may be handed on while they are drawn, and take no memory.
  /// finish() gets the same sink.
  virtual void writeMeanwhile(const Sink&) {}
  /// The whole file, after the last page. Can be called once.
  virtual Result finish(const Sink& sink) = 0;
};

}  // namespace foreign
