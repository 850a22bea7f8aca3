#include "print/Sheets.h"

#include <algorithm>
#include <cmath>
#include <qpdf/QPDF.hh>
#include <qpdf/QPDFPageDocumentHelper.hh>
#include <qpdf/QPDFWriter.hh>
#include <sstream>

#include "base/Files.h"

namespace print {

namespace {

constexpr double pointsPerUnit = 72.0 / unitsPerInch;
/// Crop marks stand apart from the page, so that none is left on it.
constexpr double markGap = 6;
constexpr double markLength = 18;

struct Size {
  double width = 0;
  double height = 0;
};

class Sheets {
 public:
  Sheets(QPDF& pages, const SheetLayout& layout) : layout_(layout) { result_.emptyPDF(); add(pages); }

  void write(const std::filesystem::path& path) {
    QPDFWriter writer(result_, path.c_str());
    writer.write();
  }

 private:
  void add(QPDF& pages) {
    for (QPDFPageObjectHelper page : QPDFPageDocumentHelper(pages).getAllPages()) {
      const double unit = unitOf(page);
      const QPDFObjectHandle::Rectangle box = page.getMediaBox().getArrayAsRectangle();
      page_ = {(box.urx - box.llx) * unit, (box.ury - box.lly) * unit};
      QPDFObjectHandle form = page.getFormXObjectForPage();
      const double bleed = layout_.bleed * pointsPerUnit / unit;
      form.getDict().replaceKey(
          "/BBox", QPDFObjectHandle::newFromRectangle({box.llx - bleed, box.lly - bleed,
                                                       box.urx + bleed, box.ury + bleed}));
      form_ = result_.copyForeignObject(form);
      formScale_ = unit;
      layPage();
    }
  }

  static double unitOf(QPDFPageObjectHelper& page) {
    QPDFObjectHandle unit = page.getObjectHandle().getKey("/UserUnit");
    return unit.isNumber() ? unit.getNumericValue() : 1;
  }

  double room() const {
    return layout_.bleed * pointsPerUnit + (layout_.hasCropMarks ? markGap + markLength : 0);
  }

  /// The paper, turned so that it fits the page.
  Size paper() const {
    if (layout_.paperWidth == 0) return {page_.width + 2 * room(), page_.height + 2 * room()};
    Size paper{layout_.paperWidth * pointsPerUnit, layout_.paperHeight * pointsPerUnit};
    if ((paper.width > paper.height) != (page_.width > page_.height)) {
      std::swap(paper.width, paper.height);
    }
    return paper;
  }

  void layPage() {
    const Size sheet = paper();
    const Size needed{page_.width + 2 * room(), page_.height + 2 * room()};
    const bool isTooLarge = needed.width > sheet.width + 0.5 || needed.height > sheet.height + 0.5;
    if (layout_.fit == SheetLayout::Fit::tiled && isTooLarge) return layTiles(sheet, needed);
    double scale = 1;
    if (layout_.fit == SheetLayout::Fit::fitted) {
      scale = std::min(sheet.width / needed.width, sheet.height / needed.height);
    }
    addSheet(sheet, scale, (sheet.width - page_.width * scale) / 2,
             (sheet.height - page_.height * scale) / 2);
  }

  void layTiles(const Size& sheet, const Size& needed) {
    const double overlap = layout_.overlap * pointsPerUnit;
    const auto tiles = [overlap](double length, double room) {
      return std::max(1, int(std::ceil((length - overlap) / (room - overlap) - 1e-6)));
    };
    const int columns = tiles(needed.width, sheet.width);
    const int rows = tiles(needed.height, sheet.height);
    for (int row = 0; row < rows; ++row) {
      for (int column = 0; column < columns; ++column) {
        const double top = needed.height - row * (sheet.height - overlap);
        addSheet(sheet, 1, room() - column * (sheet.width - overlap),
                 sheet.height - top + room());
      }
    }
  }

  /// `x` and `y` are the place of the page's lower left corner.
  void addSheet(const Size& sheet, double scale, double x, double y) {
    std::ostringstream content;
    content << "q " << scale * formScale_ << " 0 0 " << scale * formScale_ << ' ' << x << ' ' << y
            << " cm /Page Do Q\n";
    if (layout_.hasCropMarks) addMarks(content, scale, x, y);
    QPDFObjectHandle page = QPDFObjectHandle::parse("<</Type/Page/Resources<</XObject<<>>>>>>");
    page.replaceKey("/MediaBox",
                    QPDFObjectHandle::newFromRectangle({0, 0, sheet.width, sheet.height}));
    page.getKey("/Resources").getKey("/XObject").replaceKey("/Page", form_);
    page.replaceKey("/Contents", QPDFObjectHandle::newStream(&result_, content.str()));
    QPDFPageDocumentHelper(result_).addPage(result_.makeIndirectObject(page), false);
  }

  void addMarks(std::ostream& content, double scale, double x, double y) const {
    const double bleed = layout_.bleed * pointsPerUnit * scale;
    const double from = bleed + markGap;
    const double to = from + markLength;
    content << "0.25 w 1 1 1 1 K\n";
    const auto line = [&content](double x1, double y1, double x2, double y2) {
      content << x1 << ' ' << y1 << " m " << x2 << ' ' << y2 << " l S\n";
    };
    for (const double height : {y, y + page_.height * scale}) {
      line(x - to, height, x - from, height);
      line(x + page_.width * scale + from, height, x + page_.width * scale + to, height);
    }
    for (const double place : {x, x + page_.width * scale}) {
      line(place, y - to, place, y - from);
      line(place, y + page_.height * scale + from, place, y + page_.height * scale + to);
    }
  }

  const SheetLayout& layout_;
  QPDF result_;
  Size page_;
  QPDFObjectHandle form_;
  double formScale_ = 1;
};

}  // namespace

Result laySheets(const std::filesystem::path& pages, const SheetLayout& layout,
                 const std::filesystem::path& sheets) try {
  QPDF file;
  file.processFile(pages.c_str());
  Sheets(file, layout).write(sheets);
  return {};
} catch (const std::exception& failure) {
  return Result::failure(failure.what());
}

}  // namespace print
