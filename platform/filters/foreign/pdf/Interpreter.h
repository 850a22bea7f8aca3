// Reads the contents of pages: a row of operators, each with its operands before it.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFPageObjectHelper.hh>
#include <set>

#include "filters/foreign/Composer.h"
#include "filters/foreign/Tiles.h"
#include "filters/foreign/pdf/ColourSpace.h"
#include "filters/foreign/pdf/FontReader.h"
#include "filters/foreign/pdf/Lexer.h"

namespace foreign::pdf {

using Object = QPDFObjectHandle;

/// Null for what is no dictionary, or has no such key.
inline Object member(Object dictionary, const std::string& key) {
  return dictionary.isDictionary() ? dictionary.getKey(key) : Object::newNull();
}
Matrix matrixOf(Object array);

/// Short operators as numbers, to tell them apart quickly.
constexpr std::uint32_t op(std::string_view name) {
  std::uint32_t code = 0;
  for (const char c : name) code = code << 8 | static_cast<unsigned char>(c);
  return code;
}

/// How areas or lines are painted.
struct Ink {
  ColourSpacePtr space;
  colour::Colour colour = colour::Colour::grey(0);
  std::shared_ptr<const Gradient> gradient;
  /// Which the file has for the gradient.
  std::optional<Object> shading;
  bool isPattern = false;
  /// A drawing that is repeated, or a mesh of colours; none for other inks.
  std::optional<Object> pattern;
  double opacity = 1;
  bool overprints = false;
};

struct State {
  Matrix toPage;
  Ink fill;
  Ink line;
  geometry::Pen pen{.width = 1, .sharpestMitre = 11.5, .dashes = {}};
  Clip clip;
  Effect effect;

  std::shared_ptr<const ReadFont> font;
  double size = 0;
  double letterSpace = 0;
  double wordSpace = 0;
  double stretch = 1;
  double lineHeight = 0;
  double rise = 0;
  int textMode = 0;
  /// The group has the opacity that all in it share.
  bool isOpaque = false;
  /// Letters that cut out what follows, and are no part of the clip yet.
  std::vector<Text> clipTexts;
};

/// Runs the operators of pages, and of all that is drawn within them.
class Interpreter {
 public:
  /// `bytes` are those of the file.
  Interpreter(QPDF& file, std::string_view bytes, Port& port);

  void readPage(QPDFPageObjectHelper page);
  /// Whether all was drawn: groups can draw each other, so that a small file draws without end.
  bool isComplete() const { return operations_ <= mostOperations; }

 private:
  static constexpr long mostOperations = 30'000'000;
  /// What it costs to begin a group, a tile or a letter.
  static constexpr long operationsToEnter = 30;
  static constexpr int deepest = 24;

  void run(Lexer& lexer, Object resources);
  /// The contents of a group, a tile or a letter, which change nothing around them.
  void runInside(Lexer lexer, Object resources, State state, const Matrix& base);
  void runInside(std::string_view content, Object resources, State state, const Matrix& base) {
    runInside(Lexer(content), resources, std::move(state), base);
  }
  void runPage(const std::vector<Object>& contents);
  bool apply(std::uint32_t operation, Object& resources, Lexer& lexer);
  bool applyToPath(std::uint32_t operation);
  bool applyToText(std::uint32_t operation, Object& resources);
  bool applyToInks(std::uint32_t operation, Object& resources);

  double number(std::size_t i) const { return i < count_ ? operands_[i].number : 0; }
  const std::string& word(std::size_t i) const {
    static const std::string none;
    return i < count_ ? operands_[i].text : none;
  }
  Point place(std::size_t i) const {
    return rounded(state_.toPage.map(RealPoint{number(i), number(i + 1)}));
  }

  void fillWithPattern(const Ink& ink, const geometry::Path& path, geometry::FillRule rule);
  void drawMesh(Object shading, const Matrix& toPage, const Clip& clip, double opacity);
  void dashBeforeSlant(Shape& shape) const;
  void paintPath(bool fills, geometry::FillRule rule, bool draws);
  Paint paintOf(const Ink& ink) const;
  Line lineOf() const;
  void choose(Ink& ink, Object& resources);
  void chooseSpace(Ink& ink, ColourSpacePtr space);
  void setLook(Object look, Object& resources);
  void setMask(Object mask, Object& resources);
  void shade(Object& resources);

  /// With the letters that cut out.
  const Clip& clip();
  void show(std::string bytes);
  void drawLetter(unsigned code, const Matrix& toPage);
  void moveLine(double x, double y) {
    line_ = then(Matrix::translation(x, y), line_);
    text_ = line_;
  }

  /// On the layer that an object names, if it does.
  void drawOn(Object layer, const std::function<void()>& draw);
  void drawObject(Object object, Object& resources);
  void drawForm(Object form, Object& resources);
  /// Of all that a group draws itself; none where its parts differ.
  static std::optional<double> sharedOpacity(std::string_view content, Object resources);
  void drawInline(Object& resources, Lexer& lexer);
  void drawPicture(Object stream, Object& resources);
  void showPicture(const Picture& picture, const Clip& clip, double opacity);
  void readLinks(Object annotations);
  void drawAnnotations(Object annotations);
  void drawRemark(Object remark);
  void drawLook(Object annotation);
  void beginContent(Object& resources);
  Layer layerOf(Object group) const;

  QPDF& file_;
  const std::string_view bytes_;
  Port& port_;
  Composer pageComposer_{port_, LetterOrder::fromLeftToRight};
  Composer* composer_;
  std::set<QPDFObjGen> hiddenLayers_;
  std::map<QPDFObjGen, std::shared_ptr<const ReadFont>> fonts_;
  std::map<QPDFObjGen, raster::ImagePtr> pictures_;

  Rect page_;
  Object pageResources_;
  /// Where clicks on the page lead to addresses.
  struct Link {
    geometry::Box room;
    std::string address;
  };
  std::vector<Link> links_;
  State state_;
  std::vector<State> states_;
  /// Of the page or group, to which patterns refer.
  Matrix base_;
  std::vector<Token> operands_ = std::vector<Token>(64);
  std::size_t count_ = 0;
  geometry::Path path_;
  RealPoint last_;
  RealPoint start_;
  int pendingClip_ = 0;
  Matrix text_;
  Matrix line_;
  /// Written since the last letter.
  std::size_t blanks_ = 0;
  /// For each marked piece of content, whether it is a layer or a group.
  std::vector<bool> marked_;
  /// The paper is no object.
  bool isPaper_ = false;
  long operations_ = 0;
  double roomForTiles_ = TileParts::roomOfFile;
  int depth_ = 0;
  /// One that draws itself, even by way of others, is drawn once.
  std::set<QPDFObjGen> openForms_;
};

}  // namespace foreign::pdf
