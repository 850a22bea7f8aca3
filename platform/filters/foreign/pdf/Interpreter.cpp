/*
 * Runs the contents of a page: operands are gathered until an operator comes, which then changes
 * the state, adds to the path or hands shapes to the composer. readPage sets up the matrix, the
 * clip and a fresh state; the contents then go through runInside, which puts the surroundings
 * aside and gives them back, and run, which reads token by token. Points are mapped to the page as
 * soon as they join the path. A clip waits until paintPath has painted its path. One count of
 * operations runs on from page to page and stops endless drawings.
 */
#include "filters/foreign/pdf/Interpreter.h"

#include <algorithm>
#include <cmath>
#include <tuple>
#include <utility>

#include "filters/foreign/Mapping.h"
#include "filters/foreign/Unpack.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Shadings.h"
#include "geometry/Bounds.h"
#include "geometry/Subpaths.h"

namespace foreign::pdf {

using geometry::Path;

constexpr double unitsPerPoint = unitsPerInch / 72.0;

Matrix matrixOf(Object array) {
  const std::vector<double> v = numbersOf(array);
  // PDF lists a matrix column by column, Matrix takes it by rows: [1 0 0 1 10 20] becomes {1, 0,
  // 10, 0, 1, 20}, a shift by 10 and 20. Other than six numbers give the default matrix.
  return v.size() == 6 ? Matrix{v[0], v[2], v[4], v[1], v[3], v[5]} : Matrix{};
}

Interpreter::Interpreter(QPDF& file, std::string_view bytes, Port& port)
    : file_(file), bytes_(bytes), port_(port), composer_(&pageComposer_) {
  const Object layers = file.getRoot().getKey("/OCProperties"), usual = member(layers, "/D");
  const auto in = [](Object list) {
    std::set<QPDFObjGen> numbers;
    if (list.isArray())
      for (Object each : list.getArrayAsVector()) numbers.insert(each.getObjGen());
    return numbers;
  };
  hiddenLayers_ = in(member(usual, "/OFF"));
  // Where layers are hidden from the start, the set grows by those under /OCGs that /ON does not
  // name; otherwise /OFF alone decides.
  if (!member(usual, "/BaseState").isNameAndEquals("/OFF")) return;
  const std::set<QPDFObjGen> shown = in(member(usual, "/ON"));
  for (const QPDFObjGen& each : in(member(layers, "/OCGs")))
    if (!shown.contains(each)) hiddenLayers_.insert(each);
}

/// From its lower left corner to the upper right one; empty when the page doesn't say.
static std::vector<double> boxOf(QPDFPageObjectHelper& page, const char* name) {
  const std::vector<double> told = numbersOf(page.getAttribute(name, false));
  if (told.size() != 4) return {};
  // Files may name two opposite corners in either order: [612 792 0 0] becomes {0, 0, 612, 792}.
  const auto [left, right] = std::minmax(told[0], told[2]);
  const auto [bottom, top] = std::minmax(told[1], told[3]);
  return {left, bottom, right, top};
}

static bool hasRoom(const std::vector<double>& box) {
  return box.size() == 4 && box[0] < box[2] && box[1] < box[3];
}

void Interpreter::readPage(QPDFPageObjectHelper page) {
  const std::vector<double> paper = boxOf(page, "/MediaBox");
  std::vector<double> box = boxOf(page, "/CropBox");
  // Some programs let it reach beyond the paper.
  for (std::size_t i = 0; i < box.size() && hasRoom(paper); ++i)
    box[i] = i < 2 ? std::max(box[i], paper[i]) : std::min(box[i], paper[i]);
  // A crop box that is missing, or lies beside the paper, has no room after the cut. The paper
  // takes its place, or A4 in points where that is missing too.
  if (!hasRoom(box)) box = hasRoom(paper) ? paper : std::vector<double>{0, 0, 595, 842};
  Object unit = page.getObjectHandle().getKey("/UserUnit");
  const double scale =
      unitsPerPoint * (unit.isNumber() ? std::clamp(unit.getNumericValue(), 1., 1e4) : 1);
  Object turn = page.getAttribute("/Rotate", false);
  // PDF turns clockwise, in quarter turns, and may exceed a full one: 450 gives 5 % 4 = 1, so -90
  // degrees.
  const double degrees = turn.isInteger() ? -90.0 * ((turn.getIntValueAsInt() / 90) % 4) : 0;

  // The middle of the page is its zero point.
  base_ = then(then(Matrix::translation(-(box[0] + box[2]) / 2, -(box[1] + box[3]) / 2),
                    Matrix::scaling(scale, scale)),
               Matrix::rotation(degrees));
  const RealPoint half{std::abs(box[2] - box[0]) * scale / 2,
                       std::abs(box[3] - box[1]) * scale / 2};
  // The box is turned about its middle, so a page of 612 by 792 points with /Rotate 90 becomes 792
  // wide and 612 high.
  page_ = Matrix::rotation(degrees).mapBox(Rect::between(rounded(half * -1), rounded(half)));
  port_.beginPage({page_, {}});
  state_ = {};
  state_.toPage = base_;
  // What lies beside a whole page may be of use; what was cropped away is not wanted.
  if (box != paper) state_.clip.box = page_;
  pageResources_ = page.getAttribute("/Resources", false);
  readLinks(page.getObjectHandle().getKey("/Annots"));
  runPage(page.getPageContents());
  drawAnnotations(page.getObjectHandle().getKey("/Annots"));
  composer_->finish();
  port_.endPage();
}

void Interpreter::runPage(const std::vector<Object>& contents) {
  std::string room;
  // A single large stream is unpacked while it is read. `room` may hold the bytes that `packed`
  // looks into, so it has to outlive the run.
  if (const auto packed =
          contents.size() == 1 ? largePackedContentOf(contents[0], bytes_, room) : std::nullopt) {
    Unpacking words(*packed);
    return runInside(Lexer(words), pageResources_, state_, base_);
  }
  std::string content;
  for (const Object& part : contents) {
    std::string words = contentOf(part);
    if (content.empty())
      content = std::move(words);
    else
      content += words;
    // Words end where their stream does.
    content += '\n';
  }
  runInside(content, pageResources_, state_, base_);
}

void Interpreter::run(Lexer& lexer, Object resources) {
  count_ = 0;
  // The operator itself lands in the place after its operands and is not counted, so number() and
  // word() do not see it. Brackets are overwritten by the next token, which leaves the items of an
  // array as plain operands.
  while (lexer.next(operands_[count_])) {
    const Token& token = operands_[count_];
    if (token.kind == Token::Kind::operation) {
      if (++operations_ > mostOperations) return;
      try {
        if (token.text.size() <= 3) apply(op(token.text), resources, lexer);
      } catch (const std::runtime_error&) {
        // The library has met something that it cannot read; the rest of the page may be sound.
        composer_->lost(Loss::unknownObject);
      }
      count_ = 0;
    } else if (token.kind != Token::Kind::open && token.kind != Token::Kind::close &&
               ++count_ == operands_.size()) {
      // This is met when the row is full, and doubling it keeps a free place for the next token.
      // From 16 places the row grows up to 131,072; as many operands end the run.
      if (count_ > 100'000) return;
      operands_.resize(2 * count_);
    }
  }
}

void Interpreter::runInside(Lexer lexer, Object resources, State state, const Matrix& base) {
  // Paid even where the content is then refused. At 30 for each entry, a million entries use up
  // the limit of 30,000,000.
  operations_ += operationsToEnter;
  if (depth_ >= deepest || !isComplete()) return;
  // The content gets an empty path, an empty stack and operands of its own, so a Q without its q
  // cannot take a state from outside. The count and the text matrices are put aside too, but keep
  // their values until the content sets them.
  auto outside =
      std::tuple(std::exchange(state_, std::move(state)), std::exchange(states_, {}),
                 std::exchange(base_, base), std::exchange(marked_, {}), std::exchange(path_, {}),
                 std::exchange(operands_, std::vector<Token>(16)), std::exchange(pendingClip_, 0),
                 count_, text_, line_);
  ++depth_;
  run(lexer, resources);
  --depth_;
  // Groups that the content left open are ended here, so that the composer's groups stay balanced
  // for what follows outside.
  for (const bool isGroup : marked_) {
    if (isGroup) composer_->end();
  }
  std::tie(state_, states_, base_, marked_, path_, operands_, pendingClip_, count_, text_, line_) =
      std::move(outside);
}

bool Interpreter::apply(std::uint32_t operation, Object& resources, Lexer& lexer) {
  if (applyToPath(operation) || applyToText(operation, resources) ||
      applyToInks(operation, resources)) {
    return true;
  }
  switch (operation) {
    case op("q"):
      if (states_.size() < 5000) states_.push_back(state_);
      return true;
    case op("Q"):
      if (!states_.empty()) {
        state_ = std::move(states_.back());
        states_.pop_back();
      }
      return true;
    case op("cm"):
      // The new matrix works before the old one: after 2 0 0 2 10 20 cm the point (1, 1) goes to
      // (12, 22), and from there as before.
      state_.toPage =
          then({number(0), number(2), number(4), number(1), number(3), number(5)}, state_.toPage);
      return true;
    case op("gs"):
      setLook(member(member(resources, "/ExtGState"), '/' + word(0)), resources);
      return true;
    case op("sh"):
      shade(resources);
      return true;
    case op("Do"):
      drawObject(member(member(resources, "/XObject"), '/' + word(0)), resources);
      return true;
    case op("BI"):
      drawInline(resources, lexer);
      return true;
    case op("BMC"):
    case op("BDC"):
      beginContent(resources);
      return true;
    case op("EMC"):
      if (!marked_.empty()) {
        if (marked_.back()) composer_->end();
        marked_.pop_back();
        isPaper_ = false;
      }
      return true;
    default:
      return false;
  }
}

bool Interpreter::applyToPath(std::uint32_t operation) {
  using geometry::FillRule;
  // last_ and start_ stay in the coordinates of the content, while path_ holds points of the page.
  // A cm amid a path thus leaves its earlier points where they are.
  const auto goTo = [&](std::size_t i) { last_ = {number(i), number(i + 1)}; };
  const auto mapped = [&](RealPoint p) { return rounded(state_.toPage.map(p)); };
  // Whatever follows a closed line begins where that began.
  const auto begin = [&] {
    if (path_.isEmpty() || path_.types.back().isClosed()) path_.moveTo(mapped(last_));
  };
  switch (operation) {
    case op("m"):
      goTo(0);
      start_ = last_;
      path_.moveTo(place(0));
      return true;
    case op("l"):
      begin();
      path_.lineTo(place(0));
      goTo(0);
      return true;
    case op("c"):
      begin();
      path_.curveTo(place(0), place(2), place(4));
      goTo(4);
      return true;
    case op("v"):
      begin();
      // The first handle is the current point, so it must be read before goTo moves that.
      path_.curveTo(mapped(last_), place(0), place(2));
      goTo(2);
      return true;
    case op("y"):
      begin();
      path_.curveTo(place(0), place(2), place(2));
      goTo(2);
      return true;
    case op("h"):
      path_.close();
      last_ = start_;
      return true;
    case op("re"): {
      const double x = number(0), y = number(1), width = number(2), height = number(3);
      path_.moveTo(mapped({x, y}));
      path_.lineTo(mapped({x + width, y}));
      path_.lineTo(mapped({x + width, y + height}));
      path_.lineTo(mapped({x, y + height}));
      path_.close();
      last_ = start_ = {x, y};
      return true;
    }
    case op("W"):
      // Just noted here: paintPath cuts the clip after painting, and 2 stands for the even-odd
      // rule.
      pendingClip_ = 1;
      return true;
    case op("W*"):
      pendingClip_ = 2;
      return true;
    case op("n"):
      paintPath(false, FillRule::nonZero, false);
      return true;
    case op("s"):
      path_.close();
      [[fallthrough]];
    case op("S"):
      paintPath(false, FillRule::nonZero, true);
      return true;
    case op("f"):
    case op("F"):
      paintPath(true, FillRule::nonZero, false);
      return true;
    case op("f*"):
      paintPath(true, FillRule::evenOdd, false);
      return true;
    case op("b"):
      path_.close();
      [[fallthrough]];
    case op("B"):
      paintPath(true, FillRule::nonZero, true);
      return true;
    case op("b*"):
      path_.close();
      [[fallthrough]];
    case op("B*"):
      paintPath(true, FillRule::evenOdd, true);
      return true;
    default:
      return false;
  }
}

/// Dashes are slanted and stretched with their line, which a pen on the page could not do.
void Interpreter::dashBeforeSlant(Shape& shape) const {
  const Axes axes = Axes::of(state_.toPage);
  constexpr double flattest = 0.001;
  if (state_.pen.dashes.empty() || axes.areEven() || axes.shorter < flattest * axes.longer) return;
  // The size goes into the pen and the rest into the slant. With a matrix of 4 across and 2 up,
  // the pen grows fourfold and the slant is 1 by 0.5.
  const Matrix ownSize = Matrix::scaling(axes.longer, axes.longer);
  const RealPoint middle = shape.path->pointBox().centre();
  Matrix slant = then(ownSize.inverted(), state_.toPage);
  // The middle of the shape becomes the zero point. The path goes through the inverse, so that
  // shape.matrix brings its points back to where they were.
  slant.c = middle.x;
  slant.f = middle.y;
  auto path = std::make_shared<Path>(*shape.path);
  path->transform(slant.inverted());
  shape.path = std::move(path);
  shape.matrix = slant;
  shape.line.pen = mapped(state_.pen, ownSize);
  shape.line.isDrawnWithPath = true;
}

/// Where gradients reach the edge of the page, Ghostscript fills the pixels of what is cut out.
static bool isMadeOfPixels(const Path& path, const Clip& clip) {
  constexpr std::size_t fewest = 40;
  if (path.points.size() < fewest || clip.parts.empty() || clip.parts.back().letters) return false;
  for (std::size_t i = 1; i < path.points.size(); ++i) {
    const Point& from = path.points[i - 1];
    const Point& to = path.points[i];
    if (!path.types[i].isStart() && from.x != to.x && from.y != to.y) return false;
  }
  const geometry::Box cut = geometry::bounds(*clip.parts.back().path);
  const geometry::Box pixels = path.pointBox();
  constexpr double pixel = unitsPerPoint / 10;
  const auto isNear = [](double a, double b) { return std::abs(a - b) <= 2 * pixel; };
  return isNear(pixels.left, std::max(cut.left, clip.box.left)) &&
         isNear(pixels.bottom, std::max(cut.bottom, clip.box.bottom)) &&
         isNear(pixels.right, std::min(cut.right, clip.box.right)) &&
         isNear(pixels.top, std::min(cut.top, clip.box.top));
}

// Paints the path under the clip as it stands, then cuts the clip with it if W or W* came before,
// and empties it in either case. A pattern is painted first, then the fill and a plain line as one
// shape, then a line with a pattern or gradient.
void Interpreter::paintPath(bool fills, geometry::FillRule rule, bool draws) {
  dropLoneMoves(path_);
  if ((fills || draws) && path_.points.size() > 1 && !isPaper_) {
    Shape shape;
    shape.rule = rule;
    if (fills) shape.fill = paintOf(state_.fill);
    // The copies matter: a tile runs through runInside, which exchanges state_ and path_ while it
    // draws.
    if (fills && state_.fill.pattern) fillWithPattern(Ink(state_.fill), Path(path_), rule);
    const bool hasPlainLine = draws && !state_.line.isPattern;
    if (hasPlainLine) shape.line = lineOf();
    if (!shape.fill.isNone() || !shape.line.isNone()) {
      // What is only filled is closed, whether it says so or not.
      const bool isOpen = !draws && geometry::hasOpenSubpath(path_);
      shape.path = std::make_shared<Path>(isOpen ? geometry::allClosed(path_) : path_);
      if (!shape.line.isNone() && state_.pen.width > 0) dashBeforeSlant(shape);
      if (shape.fill.gradient && shape.line.isNone()) {
        Clip within = clip();
        // The smooth outline of the clip replaces the stairs, with its own rule.
        if (isMadeOfPixels(*shape.path, within)) {
          shape.path = within.parts.back().path;
          shape.rule = within.parts.back().rule;
        }
        cutAtEnds(within, *state_.fill.shading, *shape.fill.gradient, shape.path->pointBox());
        composer_->shape(shape, within, state_.effect);
      } else {
        composer_->shape(shape, clip(), state_.effect);
      }
    }
    if (draws && !hasPlainLine) {
      const Shape ink = inkedWith(paintOf(state_.line), path_, lineOf().pen);
      if (state_.line.pattern) fillWithPattern(Ink(state_.line), *ink.path, ink.rule);
      if (ink.fill.gradient) composer_->shape(ink, clip(), state_.effect);
    }
  }
  if (pendingClip_ != 0) {
    state_.clip.cut(path_,
                    pendingClip_ == 2 ? geometry::FillRule::evenOdd : geometry::FillRule::nonZero);
    pendingClip_ = 0;
  }
  path_.points.clear();
  path_.types.clear();
}

}  // namespace foreign::pdf
