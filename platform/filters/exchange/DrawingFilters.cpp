// The formats for drawings, each with its reader, its writer and what can be chosen about it.
#include "base/Text.h"
#include "com/Automation.h"
#include "filters/exchange/DrawingFilter.h"
#include "filters/exchange/TextFilter.h"
#include "filters/foreign/DxfWriter.h"
#include "filters/foreign/EmfWriter.h"
#include "filters/foreign/EpsWriter.h"
#include "filters/foreign/PdfWriter.h"
#include "filters/foreign/SvgWriter.h"

namespace filters {
namespace {

using foreign::Feature;

/// What can be chosen about most formats.
class DrawingOptions : public com::Object<DrawingOptions> {
 public:
  static const com::Class& type() {
    using Options = DrawingOptions;
    static const com::Class type =
        com::Members<Options>("DrawingOptions")
            .property("TextAsCurves", &Options::isTextCurves, &Options::setTextCurves)
            .property("JpegQuality", &Options::quality, &Options::setQuality);
    return type;
  }

  bool isTextCurves() const { return textAsCurves; }
  void setTextCurves(bool on) { textAsCurves = on; }
  int quality() const { return jpegQuality; }
  void setQuality(int quality) { jpegQuality = std::clamp(quality, 0, 100); }

  bool textAsCurves = false;
  /// 0 keeps pictures exactly.
  int jpegQuality = 0;
};

ComPtr<IDispatch> makeOptions() {
  return makeCom<DrawingOptions>();
}

const DrawingOptions& optionsOf(const WriteRequest& request) {
  static const DrawingOptions usual;
  const auto* chosen = dynamic_cast<const DrawingOptions*>(request.options.get());
  return chosen ? *chosen : usual;
}

const Summary& summaryOf(const WriteRequest& request) {
  return std::get<Drawing>(request.content).summary;
}

bool has(std::string_view bytes, std::string_view word) {
  return bytes.find(word) != std::string_view::npos;
}

std::unique_ptr<const Filter> pdf() {
  return std::make_unique<DrawingFilter>(
      Format{.id = 1346, .endings = {".pdf"}, .holdsPages = true, .holdsKeywords = true},
      DrawingFilter::Parts{
          .isStart = [](std::string_view bytes) { return has(bytes.substr(0, 1024), "%PDF-"); },
          .reader = foreign::Format::pdf,
          .writer =
              [](const WriteRequest& request) {
                const DrawingOptions& options = optionsOf(request);
                const Summary& summary = summaryOf(request);
                return foreign::makePdfWriter({.colours = request.colours,
                                               .textAsCurves = options.textAsCurves,
                                               .jpegQuality = options.jpegQuality,
                                               .title = summary.title,
                                               .author = summary.author,
                                               .subject = summary.subject,
                                               .keywords = summary.keywords});
              },
          .options = makeOptions});
}

std::unique_ptr<const Filter> svg() {
  return std::make_unique<DrawingFilter>(
      Format{.id = 1345, .endings = {".svg"}},
      DrawingFilter::Parts{
          .isStart =
              [](std::string_view bytes) { return has(bytes, "<svg") || has(bytes, ":svg"); },
          .reader = foreign::Format::svg,
          .writer =
              [](const WriteRequest& request) {
                return foreign::makeSvgWriter({.colours = request.colours,
                                               .textAsCurves = optionsOf(request).textAsCurves,
                                               .title = summaryOf(request).title,
                                               .isExcerpt = request.isExcerpt});
              },
          .lacks = {Feature::pages, Feature::inks, Feature::processColours},
          .options = makeOptions});
}

std::unique_ptr<const Filter> eps() {
  return std::make_unique<DrawingFilter>(
      Format{.id = 1289, .endings = {".eps", ".ps"}},
      DrawingFilter::Parts{
          .isStart =
              [](std::string_view bytes) {
                return bytes.starts_with("%!PS") || bytes.starts_with("\xC5\xD0\xD3\xC6");
              },
          .reader = foreign::Format::eps,
          .writer =
              [](const WriteRequest& request) {
                return foreign::makeEpsWriter({.colours = request.colours,
                                               .textAsCurves = optionsOf(request).textAsCurves,
                                               .title = summaryOf(request).title});
              },
          .lacks = {Feature::pages, Feature::layers, Feature::groups, Feature::transparency},
          .options = makeOptions});
}

/// It begins with pairs of lines: a number, and a word.
bool isDxf(std::string_view bytes) {
  const std::string_view start = trimmed(bytes.substr(0, 64));
  return start.starts_with("999") || (start.starts_with('0') && has(start, "SECTION")) ||
         bytes.starts_with("  0\n") || bytes.starts_with("  0\r\n");
}

std::unique_ptr<const Filter> dxf() {
  return std::make_unique<DrawingFilter>(
      Format{.id = 1296, .endings = {".dxf"}},
      DrawingFilter::Parts{
          .isStart = isDxf,
          .reader = foreign::Format::dxf,
          .writer =
              [](const WriteRequest& request) {
                return foreign::makeDxfWriter(
                    {.colours = request.colours, .textAsCurves = optionsOf(request).textAsCurves});
              },
          .lacks = {Feature::pages, Feature::groups, Feature::inks, Feature::processColours,
                    Feature::gradients, Feature::transparency, Feature::clips, Feature::pictures},
          .options = makeOptions});
}

std::unique_ptr<const Filter> emf() {
  return std::make_unique<DrawingFilter>(
      Format{.id = 1300, .endings = {".emf"}},
      DrawingFilter::Parts{
          .isStart =
              [](std::string_view bytes) {
                return bytes.size() > 44 && bytes.substr(40, 4) == " EMF" && bytes[0] == 1;
              },
          .reader = foreign::Format::emf,
          .writer =
              [](const WriteRequest& request) {
                return foreign::makeEmfWriter(
                    {.colours = request.colours, .textAsCurves = optionsOf(request).textAsCurves});
              },
          .lacks = {Feature::pages, Feature::layers, Feature::groups, Feature::inks,
                    Feature::processColours, Feature::transparency},
          .options = makeOptions});
}

}  // namespace

std::vector<std::unique_ptr<const Filter>> drawingFilters() {
  std::vector<std::unique_ptr<const Filter>> filters;
  filters.push_back(pdf());
  filters.push_back(svg());
  filters.push_back(eps());
  filters.push_back(dxf());
  filters.push_back(emf());
  filters.push_back(std::make_unique<TextFilter>(true));
  // What is nothing else.
  filters.push_back(std::make_unique<TextFilter>(false));
  return filters;
}

}  // namespace filters
