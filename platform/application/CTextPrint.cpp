/*
 * Prints a list to a PDF file, page after page. CTextPrint::write sets up the paper and feeds the
 * lines to Sheets, which keeps the height reached on the current page and begins a new one when a
 * line no longer fits. The title is drawn when a page begins and the number when it ends, so each
 * page has to be ended before the next is asked for.
 */
#include "application/CTextPrint.h"

#include <QFontMetricsF>
#include <QPainter>
#include <QPdfWriter>

#include "base/Text.h"
#include "base/Units.h"

namespace {

QString toQt(const std::string& text) {
  return QString::fromStdString(text);
}

/// Puts lines one below the other, on as many pages as they need.
class Sheets {
 public:
  // The resolution is in dots per inch, so one inch stays free on each side. Painting begins right
  // here, so paper and margins must have been set on the writer before.
  Sheets(const CTextPrint& print, QPdfWriter& pdf)
      : print_(print),
        pdf_(pdf),
        painter_(&pdf),
        room_(QRectF(0, 0, pdf.width(), pdf.height())
                  .adjusted(pdf.resolution(), pdf.resolution(), -pdf.resolution(),
                            -pdf.resolution())) {
    beginPage();
  }

  // False when the painter could not begin, for example because the file cannot be opened for
  // writing.
  bool isPainting() const { return painter_.isActive(); }
  int pages() const { return page_; }

  bool add(const CTextPrint::Line& line) {
    const QFont font = line.isHeading ? bold(12) : QFont("Noto Sans", 10);
    const double height = QFontMetricsF(font, &pdf_).height();
    // The page number's height is kept free at the foot, so no line runs into it.
    if (y_ + height + numberHeight() > room_.bottom()) {
      endPage();
      if (!pdf_.newPage()) return false;
      beginPage();
    }
    painter_.setFont(font);
    QTextOption columns;
    columns.setTabStopDistance(30 * QFontMetricsF(font, &pdf_).averageCharWidth());
    // The rectangle is as high as one line, and the height reached grows by just that, so a long
    // line must not wrap.
    columns.setWrapMode(QTextOption::NoWrap);
    painter_.drawText(QRectF(room_.left(), y_, room_.width(), height), toQt(line.text), columns);
    y_ += height;
    return true;
  }

  /// At the same place on all pages.
  void endPage() {
    painter_.setFont(QFont("Noto Sans", 10));
    painter_.drawText(
        QRectF(room_.left(), room_.bottom() - numberHeight(), room_.width(), numberHeight()),
        Qt::AlignRight, toQt(filled(print_.pageNumber, {std::to_string(page_)})));
  }

 private:
  static QFont bold(int points) { return {"Noto Sans", points, QFont::Bold}; }
  double numberHeight() { return QFontMetricsF(QFont("Noto Sans", 10), &pdf_).height(); }

  void beginPage() {
    ++page_;
    const double height = QFontMetricsF(bold(14), &pdf_).height();
    painter_.setFont(bold(14));
    painter_.drawText(QRectF(room_.left(), room_.top(), room_.width(), height), Qt::AlignHCenter,
                      toQt(print_.title));
    // Twice the title's height leaves an empty line of that size below it.
    y_ = room_.top() + 2 * height;
  }

  const CTextPrint& print_;
  QPdfWriter& pdf_;
  QPainter painter_;
  const QRectF room_;
  double y_ = 0;
  int page_ = 0;
};

}  // namespace

int CTextPrint::write(const std::filesystem::path& file, const print::Paper& paper) const {
  QPdfWriter pdf(toQt(file.string()));
  const auto millimetres = [](std::int32_t length) { return double(length) / unitsPerMillimetre; };
  pdf.setPageSize(
      QPageSize({millimetres(paper.width), millimetres(paper.height)}, QPageSize::Millimeter));
  // The margins are left to Sheets; others here would add to them.
  pdf.setPageMargins(QMarginsF(0, 0, 0, 0));
  pdf.setTitle(toQt(title));
  Sheets sheets(*this, pdf);
  bool isWhole = sheets.isPainting();
  // After the first failure no further line is tried, as the file would lack pages anyway.
  for (const Line& line : lines) isWhole = isWhole && sheets.add(line);
  if (!isWhole) return 0;
  // The other pages were ended by add when they were full, so the last one is still without its
  // number. A list without lines gives one page with its title.
  sheets.endPage();
  return sheets.pages();
}
