/*
 * Writes drawn objects as a PDF file. Drawing calls append operators to the topmost of a stack of
 * surfaces: the lowest is the page, and each one above it is a transparent group that is finished
 * apart and then laid on the surface below. Without print sheets a page is written as soon as it
 * ends; with them it is kept as a form, which the sheets place later. Calls must be nested
 * properly between the beginning and the end of a page, and finish comes last, as it adds what was
 * gathered on the way.
 */
#include "filters/foreign/PdfWriter.h"

#include <cmath>
#include <numbers>
#include <optional>
#include <set>

#include "base/Text.h"
#include "fills/Halftone.h"
#include "filters/foreign/Letters.h"
#include "filters/foreign/ReadingOrder.h"
#include "filters/foreign/pdf/Colours.h"
#include "filters/foreign/pdf/Fonts.h"
#include "filters/foreign/pdf/Links.h"
#include "filters/foreign/pdf/Pictures.h"
#include "geometry/Segment.h"

namespace foreign {

namespace {

using colour::Colour;
using pdf::Content;
using pdf::File;
using pdf::Reference;

constexpr double pointsPerUnit = 72.0 / unitsPerInch;
/// Larger pages are told in larger units.
constexpr double largestPage = 14400;

// layOnPage takes the name at the number of the merge mode, so the order must be that of the
// enumeration.
constexpr const char* blendNames[] = {"Normal",    "Multiply",   "Screen",     "Overlay",
                                      "Darken",    "Lighten",    "ColorDodge", "ColorBurn",
                                      "HardLight", "SoftLight",  "Difference", "Exclusion",
                                      "Hue",       "Saturation", "Color",      "Luminosity"};

/// The line at the beginning of a file whose sheets are all plates of one ink, up to its name.
constexpr std::string_view markOfPlates = "Plates of the ink ";

/// What the operators before have set.
struct Look {
  /// Colours, and whether they print over others.
  std::optional<std::pair<Colour, bool>> fill;
  std::optional<std::pair<Colour, bool>> line;
  std::optional<geometry::Pen> pen;
  /// Opacities and overprint.
  std::string state = "/ca 1/CA 1/OPM 1/op false/OP false";
  fills::Screen screen;
};

/// A page, or a group that is drawn as a whole before it is laid on the page.
struct Surface {
  Content content;
  // One entry for each open "q" and one below them for the surface itself. The last tells what
  // holds now, so that operators that would change nothing can be left out.
  std::vector<Look> looks{1};
  // Becomes the bounding box of the form, so whatever isn't noted here may be cut off.
  geometry::Box painted;
  /// How each open group ends: by "Q" or "EMC", or as a surface of its own.
  std::vector<std::string> ends;
  Group group;
};

// The order of the members matters: the colours, pictures and fonts are constructed with the file,
// and some of them with the copied options, so both must be declared before them.
class PdfWriter : public Writer {
 public:
  explicit PdfWriter(const PdfOptions& options)
      : options_(options), colours_(options_, &file_), pictures_(file_, options_), fonts_(file_) {
    const auto tell = [&](const char* key, const std::string& text) {
      if (!text.empty()) file_.add(file_.information(), key + pdf::wordsText(text));
    };
    tell("/Title", options.title);
    tell("/Author", options.author);
    tell("/Subject", options.subject);
    tell("/Keywords", options.keywords);
    tell("/Creator", "Pelitrex");
  }

  void beginPage(const Page& page) override;
  void endPage() override;
  void beginLayer(const Layer& layer) override;
  void endLayer() override {
    // Must follow the same condition as beginLayer, or a mark would be closed that was never
    // opened.
    if (options_.sheets.empty()) content() << "EMC\n";
  }
  void beginGroup(const Group& group) override;
  void endGroup() override;
  void link(const Rect& room, const std::string& address) override {
    if (options_.hasLinks) onPage_.links.emplace_back(room, address);
  }
  void place(const Rect& room, const std::string& bookmark) override {
    onPage_.places.emplace_back(room, bookmark);
  }

  void shape(const Shape& shape) override;
  void picture(const Picture& picture) override;
  void text(const Text& text) override;

  Result finish(const Sink& sink) override;

 private:
  Content& content() { return surfaces_.back().content; }
  Look& look() { return surfaces_.back().looks.back(); }
  // The look is copied because "q" keeps all settings in force; restore drops the copy just as "Q"
  // undoes what was set since. Writing either operator without its partner here would make setLook
  // trust settings that no longer hold.
  void save() {
    content() << "q\n";
    surfaces_.back().looks.push_back(look());
  }
  void restore() {
    content() << "Q\n";
    surfaces_.back().looks.pop_back();
  }
  void noteArea(const geometry::Box& box) { surfaces_.back().painted.include(box); }
  void clip(const Group& group);

  void setLook(const Paint& fill, const Line& line);
  void choose(const std::pair<Colour, bool>& ink, bool forLines);
  void setPen(const geometry::Pen& pen);
  /// Fills what is clipped with a gradient.
  void shade(const Paint& fill, const geometry::Box& area);
  void shadeText(const Gradient& gradient, const geometry::Box& area);
  /// From the steps in which the page counts to what the file counts in.
  Matrix pageMatrix() const;
  /// `area` is that of the paper in the coordinates of the content; `more` goes into its
  /// dictionary.
  Reference addPage(const Rect& area, const std::string& content, const pdf::PageLinks& links,
                    const std::string& more = {});
  void addSheet(const PrintSheet& sheet);
  void tellPlates();
  void tellBookmarks();
  std::string fadingState(const Gradient& gradient, const geometry::Box& area);
  Reference form(std::string_view content, const geometry::Box& area, const std::string& group);
  void layOnPage(const Surface& surface);

  PdfOptions options_;
  File file_;
  pdf::Colours colours_;
  pdf::Pictures pictures_;
  pdf::Fonts fonts_;
  /// That the text before has begun a word with; else nothing.
  std::string dropCap_;

  std::vector<Surface> surfaces_;
  Page page_;
  /// Of the page.
  pdf::PageLinks onPage_;
  pdf::Links links_;
  /// Something is merged with what lies below it, be it the paper alone.
  bool needsPaper_ = false;
  /// That wait for their sheets, each under its name.
  std::vector<std::pair<std::string, pdf::PageLinks>> keptPages_;
  /// In the order of the sheets.
  std::vector<Reference> sheets_;
  std::map<std::string, std::string> layers_;
  // Those of layers, as the entries of lists.
  std::string allLayers_;
  std::string hiddenLayers_;
  std::string unprintedLayers_;
};

bool fades(const Gradient& gradient) {
  return std::ranges::any_of(gradient.stops, [](const Stop& stop) { return stop.opacity < 1; });
}

// A screen without a dot shape gives the default halftone, which also undoes a screen that was set
// before.
std::string halftoneText(const fills::Screen& screen) {
  const fills::DotShape* shape = fills::shapeOf(screen);
  if (!shape) return "/Default";
  return "<</Type/Halftone/HalftoneType 1/Frequency " + std::to_string(screen.frequency) +
         "/Angle " + pdf::numberText(toDegrees(screen.angle)) + "/SpotFunction/" +
         std::string(shape->nameInPdf) + ">>";
}

std::string boxText(const geometry::Box& box) {
  return '[' + pdf::numberText(box.left) + ' ' + pdf::numberText(box.bottom) + ' ' +
         pdf::numberText(box.right) + ' ' + pdf::numberText(box.top) + ']';
}

// Contents count in steps while areas come in units, so boxes and matrices must be divided before
// they meet the operators.
geometry::Box inSteps(const geometry::Box& box) {
  constexpr double step = pdf::unitsPerStep;
  return {box.left / step, box.bottom / step, box.right / step, box.top / step};
}

/// How many points a page of this size counts as one.
double userUnitOf(const Rect& area) {
  // A side of 20000 points gives ceil(20000 / 14400) = 2: each unit is then worth 2 points and the
  // side is told as 10000. Up to 14400 points the result is 1.
  const double larger = double(std::max(area.width(), area.height())) * pointsPerUnit;
  return std::max(1.0, std::ceil(larger / largestPage));
}

/// From steps to the page's own units, which begin at its corner.
Matrix toPaper(const Rect& area) {
  // The shift is applied after the scaling, so it is counted in the page's own units and needs no
  // factor for steps.
  const double scale = pointsPerUnit / userUnitOf(area);
  const double step = scale * pdf::unitsPerStep;
  return {step, 0, -area.left * scale, 0, step, -area.bottom * scale};
}

std::string boxOnPaper(const Rect& box, const Rect& paper) {
  const double scale = pointsPerUnit / userUnitOf(paper);
  return boxText(
      {(double(box.left) - paper.left) * scale, (double(box.bottom) - paper.bottom) * scale,
       (double(box.right) - paper.left) * scale, (double(box.top) - paper.bottom) * scale});
}

// The operator wants a corner, a width and a height, not two corners.
void addRectangle(Content& content, const Rect& box) {
  content << Point{box.left, box.bottom}
          << Point{toUnit(double(box.width())), toUnit(double(box.height()))} << "re ";
}

// With sheets the page becomes a form that counts in steps, and the matrix to the paper belongs to
// the sheet, so nothing is added here.
Matrix PdfWriter::pageMatrix() const {
  return options_.sheets.empty() ? toPaper(page_.area) : Matrix();
}

void PdfWriter::beginPage(const Page& page) {
  page_ = page;
  needsPaper_ = false;
  onPage_ = {};
  surfaces_.assign(1, {});
}

// All groups must be closed by now: the content is taken from the topmost surface, which would
// otherwise be that of an open group.
void PdfWriter::endPage() {
  Content paper;
  // Whether paper is needed is known only after everything is drawn, so the white gets a content
  // of its own that is put before the rest.
  if (needsPaper_) {
    // Pages are put on the paper only when they are complete.
    paper << "/Paper BMC q 1 g ";
    addRectangle(paper, page_.area);
    paper << "f Q EMC\n";
  }
  const std::string bytes = paper.bytes() + content().bytes();
  // Presses would mix their inks in place of light.
  const bool hasLight =
      options_.model == colour::Model::none || options_.model == colour::Model::rgb;
  const std::string mixing =
      needsPaper_ && hasLight ? "<</S/Transparency/I true/CS/DeviceRGB>>" : "";
  if (options_.sheets.empty()) {
    addPage(page_.area, bytes, onPage_, mixing.empty() ? "" : "/Group" + mixing);
  } else {
    // The box covers at least the paper and also what sticks out of it, which a window on a sheet
    // may show.
    noteArea(geometry::Box(page_.area));
    const Reference kept = form(bytes, surfaces_.back().painted.grown(unitsPerMillimetre), mixing);
    // Places on sheets ask for a page by its position in this list, so even an empty page has to
    // be kept.
    keptPages_.emplace_back(file_.name("/XObject", kept), std::exchange(onPage_, {}));
  }
  surfaces_.clear();
}

Reference PdfWriter::addPage(const Rect& area, const std::string& content,
                             const pdf::PageLinks& links, const std::string& more) {
  const double unit = userUnitOf(area);
  // Links come in units but toPaper starts from steps, hence the division first.
  const Matrix onPaper =
      then(Matrix::scaling(1.0 / pdf::unitsPerStep, 1.0 / pdf::unitsPerStep), toPaper(area));
  Content start;
  start << toPaper(area) << "cm\n";
  const Reference page = file_.addPage(
      "/MediaBox" + boxOnPaper(area, area) + more + links_.annotations(links, onPaper) +
      (unit > 1 ? "/UserUnit " + pdf::numberText(unit) : "") + "/Resources" +
      file_.resources().text() + "/Contents" + file_.stream(start.bytes() + content, {}).text());
  // Places lead to the page itself, so they have to wait until it has a reference.
  links_.addPlaces(links, page, onPaper);
  return page;
}

void PdfWriter::addSheet(const PrintSheet& sheet) {
  Content content;
  const auto whiten = [&] {
    content << "1 g ";
    addRectangle(content, sheet.area());
    content << "f\n";
  };
  if (sheet.plate) {
    // Set before the first "q", so that it holds for all the pages placed here, except where their
    // own content sets another.
    content << file_.name("/ExtGState", "<</HT" + halftoneText(sheet.plate->screen) + ">>")
            << "gs\n";
  }
  // White must lie below before the sheet is turned over, so that blank parts have a value to
  // turn.
  if (sheet.isNegative) whiten();
  pdf::PageLinks links;
  for (const PrintSheet::Place& place : sheet.places) {
    // A sheet may have room for more pages than were drawn; such a place stays empty.
    if (place.page >= keptPages_.size()) continue;
    content << "q ";
    addRectangle(content, place.window);
    const Matrix fromSteps = Matrix::scaling(pdf::unitsPerStep, pdf::unitsPerStep);
    const auto& [name, onPage] = keptPages_[place.page];
    // The window is in coordinates of the sheet and so has to clip before the matrix changes them.
    // The form counts in steps: these become units, move to their place and become steps again.
    content << "W n " << pdf::inSteps(then(fromSteps, place.toSheet)) << "cm " << name << "Do Q\n";
    links.addFrom(onPage, place);
  }
  if (sheet.isNegative) {
    // The difference from white turns each value over: 0.2 becomes |0.2 - 1| = 0.8, and blank
    // white becomes black.
    content << file_.name("/ExtGState", "<</BM/Difference>>") << "gs\n";
    whiten();
  }
  std::string more;
  // A printer with several inks would use all of them for the black of film.
  const bool isGrey =
      sheet.plate ? !sheet.plate->isInColour : options_.model == colour::Model::grey;
  // The group names the colour space in which the sheet is merged, which the difference above
  // depends on.
  if (sheet.isNegative || (sheet.plate && isGrey))
    more = "/Group<</S/Transparency/CS" + std::string(isGrey ? "/DeviceGray" : "/DeviceRGB") + ">>";
  if (!sheet.trimmed.isEmpty()) more += "/TrimBox" + boxOnPaper(sheet.trimmed, sheet.area());
  if (!sheet.bled.isEmpty()) more += "/BleedBox" + boxOnPaper(sheet.bled, sheet.area());
  sheets_.push_back(addPage(sheet.area(), content.bytes(), links, more));
}

void PdfWriter::tellPlates() {
  // Every plate lists all plates of its sheet, including later ones, so the lists are gathered in
  // a first pass and written in a second. Four plates with the same sheet number get the same list
  // of four pages.
  std::map<std::size_t, std::string> together;
  for (std::size_t i = 0; i < sheets_.size(); ++i) {
    if (const auto& plate = options_.sheets[i].plate) together[plate->sheet] += sheets_[i].text();
  }
  for (std::size_t i = 0; i < sheets_.size(); ++i) {
    const auto& plate = options_.sheets[i].plate;
    if (!plate) continue;
    file_.add(sheets_[i], "/SeparationInfo<</Pages[" + together[plate->sheet] + "]/DeviceColorant" +
                              pdf::nameText(plate->ink) + ">>");
  }
}

void PdfWriter::tellBookmarks() {
  std::vector<Reference> all;
  // Made before its entries because each names it as parent; the first, the last and the count
  // follow when they are known.
  const Reference list = file_.dictionary();
  for (std::size_t i = 0; i < sheets_.size(); ++i) {
    for (const std::string& name : options_.sheets[i].bookmarks) {
      const Reference bookmark =
          file_.dictionary("/Title" + pdf::wordsText(name) + "/Parent" + list.text() + "/Dest[" +
                           sheets_[i].text() + "/Fit]");
      // Neighbours are tied in both directions as soon as the later one exists: after A, B gets A
      // as previous and A gets B as next.
      if (!all.empty()) {
        file_.add(bookmark, "/Prev" + all.back().text());
        file_.add(all.back(), "/Next" + bookmark.text());
      }
      all.push_back(bookmark);
    }
  }
  if (all.empty()) return;
  file_.add(list, "/First" + all.front().text() + "/Last" + all.back().text() + "/Count " +
                      std::to_string(all.size()));
  file_.add(file_.root(), "/Outlines" + list.text());
}

void PdfWriter::beginLayer(const Layer& layer) {
  if (!options_.sheets.empty()) return;
  // Layers are told apart by name alone. The first with a name decides whether it is visible and
  // printed; later ones, also on other pages, use its entry.
  std::string& name = layers_[layer.name];
  if (name.empty()) {
    const Reference group = file_.dictionary(
        std::string("/Type/OCG/Usage<</Print<</PrintState") + (layer.isPrinted ? "/ON" : "/OFF") +
        ">>/View<</ViewState" + (layer.isVisible ? "/ON" : "/OFF") + ">>>>/Name" +
        pdf::wordsText(layer.name));
    allLayers_ += group.text();
    if (!layer.isVisible) hiddenLayers_ += group.text();
    if (!layer.isPrinted) unprintedLayers_ += group.text();
    name = file_.name("/Properties", group);
  }
  content() << "/OC " << name << "BDC\n";
}

// Expects that the group has a clip and that a save came before, since a clip can be undone only
// by "Q".
void PdfWriter::clip(const Group& group) {
  content().path(*group.clip, {});
  content() << (group.clipRule == geometry::FillRule::evenOdd ? "W* n\n" : "W n\n");
}

// Opacity, merging and the like need a surface, a clip needs a "q", and other groups just a mark.
// A new surface starts without open ends, by which endGroup knows it, and with an empty state,
// which differs from any that setLook builds and so makes it write one.
void PdfWriter::beginGroup(const Group& group) {
  if (group.isTransparent()) {
    surfaces_.emplace_back().group = group;
    // Whatever is set when the group is drawn would hold in it too.
    look().state.clear();
    return;
  }
  if (group.clip) {
    save();
    clip(group);
    surfaces_.back().ends.push_back("Q\n");
    return;
  }
  content() << "/Group ";
  if (group.name.empty()) {
    content() << "BMC\n";
  } else {
    content() << "<</Name" << pdf::wordsText(group.name) << ">>BDC\n";
  }
  surfaces_.back().ends.push_back("EMC\n");
}

void PdfWriter::endGroup() {
  Surface& surface = surfaces_.back();
  // Clips and marks inside the surface are closed before it, so without any left the surface
  // itself ends. One call too many would take away the page.
  if (surface.ends.empty()) {
    const Surface finished = std::move(surface);
    surfaces_.pop_back();
    // A group in which nothing was painted leaves no trace.
    if (!finished.painted.isEmpty()) layOnPage(finished);
    return;
  }
  // A clip must go through restore, so that the stack of looks shrinks along with the operator.
  if (surface.ends.back() == "Q\n") {
    restore();
  } else {
    content() << surface.ends.back();
  }
  surface.ends.pop_back();
}

Reference PdfWriter::form(std::string_view content, const geometry::Box& area,
                          const std::string& group) {
  return file_.stream(content, "/Type/XObject/Subtype/Form/BBox" + boxText(inSteps(area)) +
                                   (group.empty() ? "" : "/Group" + group) + "/Resources" +
                                   file_.resources().text());
}

void PdfWriter::layOnPage(const Surface& surface) {
  const Group& group = surface.group;
  // One group whose mode does more than darken is enough for the whole page; the flag stays set
  // until the next page begins.
  needsPaper_ = needsPaper_ || !onlyDarkens(group.mergeMode);
  const std::string name = file_.name("/XObject", form(surface.content.bytes(), surface.painted,
                                                       "<</Type/Group/S/Transparency/I true>>"));
  save();
  // Neither fill nor line means full opacity, no overprint and the default screen, so nothing
  // carries over from the object before.
  setLook({}, {});
  if (group.clip) clip(group);
  const std::string opacity = pdf::numberText(group.opacity);
  // This state isn't noted in the look; restore below drops it before setLook could rely on what
  // is noted.
  content() << file_.name("/ExtGState", "<</ca " + opacity + "/CA " + opacity + "/BM/" +
                                            blendNames[static_cast<std::size_t>(group.mergeMode)] +
                                            ">>")
            << "gs\n";
  if (group.fading) content() << fadingState(*group.fading, surface.painted) << "gs\n";
  content() << name << "Do\n";
  restore();
  // The group has left the stack by now, so its area counts for the surface that took it in.
  noteArea(surface.painted);
}

// Draws the opacities as a grey gradient whose brightness becomes the mask: a grey of 0.25 lets a
// quarter through, black hides and white shows all.
std::string PdfWriter::fadingState(const Gradient& gradient, const geometry::Box& area) {
  Content mask;
  mask << pdf::inSteps(gradient.toPage) << "cm "
       << file_.name("/Shading", colours_.opacityShading(gradient)) << "sh\n";
  const Reference shown = form(mask.bytes(), area, "<</Type/Group/S/Transparency/CS/DeviceGray>>");
  return file_.name("/ExtGState", "<</SMask<</Type/Mask/S/Luminosity/G" + shown.text() + ">>>>");
}

void PdfWriter::setLook(const Paint& fill, const Line& line) {
  Look& now = look();
  const bool hasFill = !fill.isNone();
  const bool hasLine = !line.isNone();
  const auto truth = [](bool is) { return is ? "true" : "false"; };
  // The state is compared as one text, so a single changed opacity writes all its entries again.
  // Whatever isn't painted counts as opaque and without overprint, whatever its values say.
  const std::string state = "/ca " + pdf::numberText(hasFill ? fill.opacity : 1) + "/CA " +
                            pdf::numberText(hasLine ? line.opacity : 1) + "/OPM 1/op " +
                            truth(hasFill && fill.overprints) + "/OP " +
                            truth(hasLine && line.overprints);
  if (state != now.state) {
    content() << file_.name("/ExtGState", "<<" + state + ">>") << "gs\n";
    now.state = state;
  }
  // Only one screen can hold at a time; that of the fill goes before that of the line.
  if (const fills::Screen& screen = hasFill ? fill.screen : line.screen; screen != now.screen) {
    content() << file_.name("/ExtGState", "<</HT" + halftoneText(screen) + ">>") << "gs\n";
    now.screen = screen;
  }
  // Gradients are left to shade and shadeText, which work inside a save, so the noted colour stays
  // true. Overprint is compared too, because the tone is made from both.
  if (const std::pair ink(fill.colour, fill.overprints);
      hasFill && !fill.gradient && now.fill != ink) {
    choose(ink, false);
    now.fill = ink;
  }
  if (hasLine) {
    if (const std::pair ink(line.colour, line.overprints); now.line != ink) {
      choose(ink, true);
      now.line = ink;
    }
    if (now.pen != line.pen) setPen(line.pen);
  }
}

// Plain device colours have an operator that sets space and numbers at once, such as "rg"; all
// others name their space first and then give the numbers.
void PdfWriter::choose(const std::pair<Colour, bool>& ink, bool forLines) {
  const pdf::Tone tone = colours_.tone(ink.first, ink.second);
  if (const std::string_view operation = tone.device(forLines); !operation.empty()) {
    content() << tone.text() << operation << "\n";
  } else {
    content() << file_.name("/ColorSpace", tone.space) << (forLines ? "CS " : "cs ") << tone.text()
              << (forLines ? "SCN\n" : "scn\n");
  }
}

void PdfWriter::setPen(const geometry::Pen& pen) {
  const geometry::Pen before = look().pen.value_or(geometry::Pen{-1});
  // As long as no pen has been set on this surface, every part is written; later only those that
  // differ.
  const bool isFirst = !look().pen;
  Content& out = content();
  if (isFirst || pen.width != before.width) out << pen.width / pdf::unitsPerStep << "w ";
  if (isFirst || pen.cap != before.cap) out << static_cast<std::int32_t>(pen.cap) << "J ";
  if (isFirst || pen.join != before.join) out << static_cast<std::int32_t>(pen.join) << "j ";
  if (isFirst || pen.sharpestMitre != before.sharpestMitre) {
    // The file wants the mitre's length over the line's width, which is 1 / sin of half the angle:
    // 60 degrees give half = 30 and a limit of 2. The clamp keeps the sine away from zero.
    const double half = std::clamp(pen.sharpestMitre, 0.1, 180.0) * std::numbers::pi / 360;
    out << std::max(1.0, 1 / std::sin(half)) << "M ";
  }
  if (isFirst || pen.dashes != before.dashes || pen.dashOffset != before.dashOffset) {
    out << "[";
    for (const double length : pen.dashes) out << length / pdf::unitsPerStep;
    out << "]" << pen.dashOffset / pdf::unitsPerStep << "d";
  }
  out << "\n";
  look().pen = pen;
}

void PdfWriter::shade(const Paint& fill, const geometry::Box& area) {
  // The mask comes before the matrix, because it is laid in the coordinates that hold when its
  // state is set and its content already brings the gradient's own matrix.
  if (fades(*fill.gradient)) content() << fadingState(*fill.gradient, area) << "gs\n";
  content() << pdf::inSteps(fill.gradient->toPage) << "cm "
            << file_.name("/Shading", colours_.shading(*fill.gradient)) << "sh\n";
}

/// Letters take a gradient as their colour, so that they remain letters.
void PdfWriter::shadeText(const Gradient& gradient, const geometry::Box& area) {
  if (fades(gradient)) content() << fadingState(gradient, area) << "gs\n";

  // A pattern doesn't follow the matrices in the content but starts from the space of the page or
  // form. So the matrix that addPage writes first must be included on the page itself, whereas a
  // group is a form and counts in steps.
  const Matrix laid = pdf::inSteps(gradient.toPage);
  Content numbers;
  numbers << (surfaces_.size() == 1 ? then(laid, pageMatrix()) : laid);
  content() << "/Pattern cs "
            << file_.name("/Pattern", "<</PatternType 2/Matrix[" + numbers.bytes() + "]/Shading" +
                                          colours_.shading(gradient) + ">>")
            << "scn\n";
}

void PdfWriter::shape(const Shape& shape) {
  if (!shape.path || shape.path->isEmpty()) return;
  const bool isEvenOdd = shape.rule == geometry::FillRule::evenOdd;
  const bool hasLine = !shape.line.isNone();
  geometry::Box area(shape.matrix.mapBox(shape.path->pointBox()));
  // Without the reach of the pen, the outer part of a line could be cut off at the box of a group.
  if (hasLine) area = area.grown(shape.line.pen.reach());
  noteArea(area);

  // Shading covers all that is clipped, so the path serves as the clip first. The line is drawn
  // afterwards, outside the save, or the clip would take away its outer half.
  if (shape.fill.gradient && !shape.fill.gradient->stops.empty()) {
    save();
    setLook(shape.fill, {});
    content().path(*shape.path, shape.matrix);
    content() << (isEvenOdd ? "W* n\n" : "W n\n");
    shade(shape.fill, area);
    restore();
    if (!hasLine) return;
  }
  // A gradient without stops gets here too and counts as no fill.
  const bool hasFill = !shape.fill.gradient && !shape.fill.isNone();
  if (!hasFill && !hasLine) return;
  setLook(hasFill ? shape.fill : Paint{}, shape.line);
  content().path(*shape.path, shape.matrix);
  content() << (!hasFill    ? "S\n"
                : hasLine   ? (isEvenOdd ? "B*\n" : "B\n")
                : isEvenOdd ? "f*\n"
                            : "f\n");
}

void PdfWriter::picture(const Picture& picture) {
  if (!picture.image) return;
  save();
  setLook({}, {});
  content() << pdf::inSteps(picture.matrix) << "cm " << pictures_.name(picture) << "Do\n";
  restore();
  geometry::Box area;
  // An image fills the unit square, which the matrix alone brings to its place and size. All four
  // corners are mapped, as it may be turned or skewed.
  for (const RealPoint corner : {RealPoint{0, 0}, {1, 0}, {0, 1}, {1, 1}}) {
    area.include(picture.matrix.map(corner));
  }
  noteArea(area);
}

void PdfWriter::text(const Text& original) {
  const Text text = withLetters(original);
  if (!text.face || text.letters.empty() || text.size <= 0) return;
  pdf::Font* font = options_.textAsCurves ? nullptr : fonts_.find(text.face);
  // Without a font to embed, or if curves are wanted, the letters are drawn on this writer by
  // other means than text.
  if (!font) return drawLetters(text, *this);
  // Fill and line become two texts in this order, so the outline lies on top. Each lacks one of
  // the two, so neither is split again.
  if (text.fill.gradient && !text.line.isNone()) {
    // Some programs leave out the outlines of letters that are filled with a gradient.
    Text part = text;
    part.line = {};
    this->text(part);
    part.line = text.line;
    part.fill = {};
    return this->text(part);
  }

  geometry::Box area;
  const double scale = text.size / fonts::em;
  // Boxes of outlines count in parts of the em and are scaled to the type size. Glyphs without an
  // outline, such as spaces, add nothing to the area.
  for (const Letter& letter : text.letters) {
    const Rect& box = text.face->outline(letter.glyph).box;
    if (box.isEmpty()) continue;
    for (const double x : {box.left * scale, box.right * scale}) {
      for (const double y : {box.bottom * scale, box.top * scale}) {
        area.include(text.matrix.map(RealPoint{letter.x + x, letter.y + y}));
      }
    }
  }
  const bool hasLine = !text.line.isNone();
  if (hasLine) area = area.grown(text.line.pen.reach());
  noteArea(area);

  const bool isShaded = text.fill.gradient && !text.fill.gradient->stops.empty();
  const bool hasFill = isShaded || !text.fill.isNone();
  if (isShaded) save();
  setLook(text.fill, text.line);
  if (isShaded) shadeText(*text.fill.gradient, area);
  Content& out = content();
  // The unit of a type size is the point, whatever the page counts in.
  const double size = std::round(text.size * pointsPerUnit * 1e4) / 1e4;
  // Size times unit gives the text's size again, so rounding to four places changes nothing that
  // is seen. The lower bound avoids dividing by zero when a tiny size is rounded to 0.
  const double unit = text.size / std::max(size, 1e-4);
  // The origin is moved to the first letter. Mode 0 fills, 1 draws lines, 2 does both, and 3 shows
  // nothing but leaves the words to be found.
  out << "BT " << font->name() << size << "Tf "
      << pdf::inSteps(then({unit, 0, text.letters.front().x, 0, unit, 0}, text.matrix)) << "Tm "
      << std::int32_t(hasFill   ? (hasLine ? 2 : 0)
                      : hasLine ? 1
                                : 3)
      << "Tr\n";

  // Who searches or copies words gets a drop cap with the letters that follow it.
  std::string before = std::exchange(dropCap_, text.isDropCap ? text.characters : std::string());
  // Letters may stand in another order than their characters, as in writing from right to left, so
  // the starts are sorted to find where each piece ends.
  std::vector<std::uint32_t> starts;
  for (const Letter& letter : text.letters) starts.push_back(letter.character);
  std::ranges::sort(starts);
  const auto charactersFrom = [&](std::uint32_t start) {
    // With starts 0, 2 and 5 in a text of 7 bytes, the piece from 2 ends at 5 and the one from 5
    // at 7.
    const auto next = std::ranges::upper_bound(starts, start);
    const std::size_t end = next == starts.end() ? text.characters.size() : *next;
    return std::string_view(text.characters).substr(start, end - start);
  };

  // The pen is where a program that reads the file will stand after the codes so far, and the rise
  // is what it was last told. Both must follow what is written exactly.
  double pen = text.letters.front().x, rise = 0;
  std::string line;
  // Codes and gaps gather in one line until another operator has to come between them.
  const auto show = [&] {
    if (!line.empty()) out << "[" << line << "]TJ\n";
    line.clear();
  };
  for (std::size_t i = 0; i < text.letters.size();) {
    // Letters that stand for the same characters form one piece.
    const std::uint32_t start = text.letters[i].character;
    std::size_t next = i + 1;
    while (next < text.letters.size() && text.letters[next].character == start) ++next;
    // Programs that read the file turn brackets themselves.
    const char32_t bracket = turnedBracket(text, text.letters[i]);
    const std::string characters =
        bracket != 0 ? toUtf8(std::u32string(1, bracket)) : std::string(charactersFrom(start));
    // The font can tell the characters only if one letter stands for the whole piece and its glyph
    // doesn't already mean something else. Yet all letters are reported to the font, as all are
    // shown.
    bool isTold = next == i + 1;
    for (std::size_t k = i; k < next; ++k) {
      if (!font->use(text.letters[k].glyph, isTold ? characters : "")) isTold = false;
    }
    // A drop cap "O" is told as nothing and kept. If "nce" follows, its first piece is told as
    // "On", and the rest goes on as usual.
    if (text.isDropCap || !before.empty()) isTold = false;
    if (!isTold) {
      show();
      const std::string words = text.isDropCap ? "" : std::exchange(before, "") + characters;
      out << "/Span<</ActualText" << pdf::wordsText(words) << ">>BDC\n";
    }
    for (; i < next; ++i) {
      const Letter& letter = text.letters[i];
      if (letter.y != rise) {
        show();
        rise = letter.y;
        // The rise counts in the same measure as the size, hence the division by unit.
        out << rise / unit << "Ts\n";
      }
      // Gaps are thousandths of the size and positive ones lead back: at size 1000, with the pen
      // at 520 and the letter at 500, the gap is 20. Less than half a thousandth is passed over,
      // but the pen then keeps the difference, so that small ones add up until they count.
      const double gap = (pen - letter.x) / text.size * 1000;
      if (std::abs(gap) >= 0.5) {
        line += pdf::numberText(std::round(gap * 10) / 10);
        pen = letter.x;
      }
      char code[8];
      // Each glyph takes two bytes, told as four hexadecimal digits: 65 becomes <0041>.
      std::snprintf(code, sizeof code, "<%04X>", letter.glyph & 0xFFFF);
      line += code;
      pen += font->advance(letter.glyph) * text.size / 1000;
    }
    if (!isTold) {
      show();
      out << "EMC\n";
    }
  }
  show();
  // A rise outlasts the end of the text object and would lift the next text too.
  if (rise != 0) out << "0 Ts\n";
  out << "ET\n";
  if (isShaded) restore();
}

Result PdfWriter::finish(const Sink& sink) {
  // The sheets come first, since plates and bookmarks need their references. Without sheets, all
  // three do nothing.
  for (const PrintSheet& sheet : options_.sheets) addSheet(sheet);
  tellPlates();
  tellBookmarks();
  if (options_.beside != PdfOptions::Beside::whateverTheyLike) {
    constexpr const char* modes[] = {"", "/UseOutlines", "/UseThumbs", "/FullScreen"};
    file_.add(file_.root(), std::string("/PageMode") + modes[int(options_.beside)]);
  }
  // A link may lead to a place on a later page, so this waits until all pages are written.
  links_.finish(file_);
  // Fonts are finished after the last text, when all glyphs in use are known. If that fails,
  // nothing is handed to the sink.
  if (Result finished = fonts_.finish(); !finished.ok()) return finished;
  if (!allLayers_.empty()) {
    // Layers are on unless listed as off. Those that aren't printed need the entry for the print
    // event, or their print state would not be applied.
    file_.add(file_.root(),
              "/OCProperties<</OCGs[" + allLayers_ + "]/D<</BaseState/ON/Order[" + allLayers_ +
                  "]/OFF[" + hiddenLayers_ + ']' +
                  (unprintedLayers_.empty()
                       ? ""
                       : "/AS[<</Event/Print/Category[/Print]/OCGs[" + unprintedLayers_ + "]>>]") +
                  ">>>>");
  }
  // A sheet without a plate adds an empty name, so a mix of plates and ordinary sheets isn't taken
  // for one ink, and neither are ordinary sheets alone.
  std::set<std::string> inks;
  for (const PrintSheet& sheet : options_.sheets)
    inks.insert(sheet.plate ? sheet.plate->ink : std::string());
  const bool isOfOneInk = inks.size() == 1 && !inks.begin()->empty();
  return file_.write(sink, isOfOneInk ? std::string(markOfPlates) + *inks.begin() : "");
}

}  // namespace

std::unique_ptr<Writer> makePdfWriter(const PdfOptions& options) {
  return std::make_unique<PdfWriter>(options);
}

// Finds the line that finish has put at the beginning and returns the ink named in it. The result
// is empty if the file can't be read, isn't a PDF or has no such line in its first 1024 bytes.
std::string inkOfPlates(const std::filesystem::path& path) {
  const auto file = InputFile::open(path);
  if (!file) return {};
  const auto start = file->read(0, std::size_t(std::min<std::uint64_t>(file->size(), 1024)));
  if (!start) return {};
  const std::size_t mark = start->find(markOfPlates);
  if (!start->starts_with("%PDF-") || mark == start->npos) return {};
  const std::size_t ink = mark + markOfPlates.size();
  // If no line end is found, the count becomes so large that all the rest is taken.
  return start->substr(ink, start->find('\n', ink) - ink);
}

}  // namespace foreign
