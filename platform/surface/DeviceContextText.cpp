// Text of a CDC.
#include <QFontMetricsF>
#include <QTextBoundaryFinder>

#include "surface/DeviceContext.h"
#include "surface/ScreenPainter.h"

namespace {

using surface::Context;
using surface::ScreenPainter;

// Leaves out the angle, which TextOut applies by turning its painter.
QFont toQt(const CFont& font) {
  QFont result;
  result.setFamily(font.face.empty() ? QStringLiteral("Noto Sans")
                                     : QString::fromStdString(font.face));
  // Qt takes no point size of zero or less, and weights only from 1 to 1000.
  result.setPointSizeF(std::max(font.size, 1.0));
  result.setWeight(QFont::Weight(std::clamp(font.weight, 1, 1000)));
  result.setItalic(font.italic);
  result.setUnderline(font.underline);
  result.setStrikeOut(font.strikeOut);
  return result;
}

QString toQt(std::string_view text) {
  return QString::fromUtf8(text.data(), qsizetype(text.size())).replace("\r\n", "\n");
}

int toQt(TextFormat format) {
  // DT_LEFT is 0 and cannot be tested for, so left and top are what remains. DT_CENTER wins over
  // DT_RIGHT, and DT_VCENTER over DT_BOTTOM. DT_END_ELLIPSIS gets no flag here, as elided sees to
  // it.
  int flags = format & DT_CENTER  ? Qt::AlignHCenter
              : format & DT_RIGHT ? Qt::AlignRight
                                  : Qt::AlignLeft;
  flags |= format & DT_VCENTER  ? Qt::AlignVCenter
           : format & DT_BOTTOM ? Qt::AlignBottom
                                : Qt::AlignTop;
  if (format & DT_WORDBREAK) flags |= Qt::TextWordWrap;
  if (format & DT_SINGLELINE) flags |= Qt::TextSingleLine;
  if (format & DT_EXPANDTABS) flags |= Qt::TextExpandTabs;
  if (format & DT_NOCLIP) flags |= Qt::TextDontClip;
  if (!(format & DT_NOPREFIX)) flags |= Qt::TextShowMnemonic;
  return flags;
}

/// Measures as the pictures draw, whatever resolution the desktop has.
QFontMetricsF metrics(const Context& context) {
  static const QImage paper = surface::withPixelFonts(QImage(1, 1, QImage::Format_RGB32));
  return QFontMetricsF(toQt(context.state.font), &paper);
}

int roundedUp(double length) {
  // The thousandth forgives errors of rounding: 12.0004 stays 12, while 12.3 becomes 13.
  return int(std::ceil(length - 1e-3));
}

/// The text as it fits into one line of some width.
QString elided(const Context& context, const QString& text, double width, TextFormat format) {
  if (!(format & DT_END_ELLIPSIS)) return text;
  return metrics(context).elidedText(text, Qt::ElideRight, width, toQt(format));
}

}  // namespace

PixelSize CDC::GetTextExtent(std::string_view text) const {
  const QFontMetricsF font = metrics(*context_);
  return {roundedUp(font.horizontalAdvance(toQt(text))), roundedUp(font.height())};
}

TextMetrics CDC::GetTextMetrics() const {
  const QFontMetricsF font = metrics(*context_);
  return {roundedUp(font.height()), roundedUp(font.ascent()), roundedUp(font.averageCharWidth())};
}

std::size_t CDC::GetTextExtentExPoint(std::string_view text, int width) const {
  const QFontMetricsF font = metrics(*context_);
  // Does not use toQt, which shortens line ends, because the answer counts bytes of the text as it
  // was given.
  const QString whole = QString::fromUtf8(text.data(), qsizetype(text.size()));
  QTextBoundaryFinder finder(QTextBoundaryFinder::Grapheme, whole);
  std::vector<qsizetype> ends;
  while (finder.toNextBoundary() > 0) ends.push_back(finder.position());
  // A binary search, which relies on a text not getting narrower as characters are added.
  const auto firstTooLong = std::partition_point(ends.begin(), ends.end(), [&](qsizetype end) {
    return font.horizontalAdvance(whole.first(end)) <= width;
  });
  if (firstTooLong == ends.begin()) return 0;
  // Positions count UTF-16 units, the answer bytes of UTF-8: an "é" of one unit takes 2 bytes.
  return std::size_t(whole.first(*std::prev(firstTooLong)).toUtf8().size());
}

void CDC::TextOut(int x, int y, std::string_view text) {
  const surface::State& state = context_->state;
  if (text.empty() || context_->visible().isEmpty()) return;
  const QString line = toQt(text);
  const QFontMetricsF font = metrics(*context_);
  const double width = font.horizontalAdvance(line);

  // The text lies at `box` on paper whose origin is the given point.
  const int across = state.textAlign & TA_CENTER, down = state.textAlign & TA_BASELINE;
  // TA_CENTER contains the bit of TA_RIGHT, and TA_BASELINE that of TA_BOTTOM, so the masked
  // values are compared whole. With an ascent of 10 and a height of 13, top is -10 for the base
  // line and -13 for the bottom.
  const double left = across == TA_CENTER ? -width / 2 : across == TA_RIGHT ? -width : 0;
  const double top = down == TA_BASELINE ? -font.ascent() : down == TA_BOTTOM ? -font.height() : 0;
  const QRectF box(left, top, width, font.height());

  const RealPoint place = context_->toScreen(Point{x, y});
  // QTransform applies the last call first: the text is scaled, turned about the given point, then
  // moved to its place. Qt turns clockwise where y grows downwards, so the minus makes positive
  // angles turn counterclockwise.
  QTransform paper;
  paper.translate(place.x, place.y);
  paper.rotate(-state.font.angle);
  paper.scale(context_->scale(), context_->scale());
  // Letters may reach a little beyond their line.
  const double overhang = font.height() / 2;
  // The upright box around the turned text, which decides whether a painter is needed at all and
  // what part of the screen it gets.
  const QRectF touched = paper.mapRect(box.adjusted(-overhang, -overhang, overhang, overhang));
  const PixelRect visible = context_->visible();
  const surface::RealRect area{touched.left(), touched.top(), touched.right(), touched.bottom()};
  if (!context_->isVisible(area)) return;

  ScreenPainter painter(*context_, area.within(visible));
  painter->setTransform(paper);
  if (state.backgroundMode == OPAQUE) {
    painter->fillRect(box, surface::toColor(state.backgroundColour));
  }
  painter->setFont(toQt(state.font));
  painter->setPen(surface::toColor(state.textColour));
  // Qt places text by its base line. With TA_BASELINE this comes to 0, the given point itself.
  painter->drawText(QPointF(left, top + font.ascent()), line);
}

int CDC::DrawText(std::string_view text, const PixelRect& rect, TextFormat format) {
  const surface::State& state = context_->state;
  const surface::RealRect box = context_->toScreen(rect);
  const double scale = context_->scale();
  // The layout is done in pixels of the desktop and enlarged by the painter: 150 pixels of the
  // screen at a scale of 1.5 are paper 100 wide, the width that MeasureText breaks lines at.
  const QRectF paper(0, 0, (box.right - box.left) / scale, (box.bottom - box.top) / scale);
  const QString shown = elided(*context_, toQt(text), paper.width(), format);
  // Measured before the tests for visibility, since the caller gets the height even if nothing is
  // drawn.
  const int height = MeasureText(text, rect, format).height();

  const PixelRect visible = context_->visible();
  // With DT_NOCLIP the text may leave its rectangle, so the painter needs all that is visible.
  const PixelRect touched = format & DT_NOCLIP ? visible : box.within(visible);
  if (text.empty() || touched.isEmpty()) return height;
  ScreenPainter painter(*context_, touched);
  painter->translate(box.left, box.top);
  painter->scale(scale, scale);
  painter->setFont(toQt(state.font));
  painter->setPen(surface::toColor(state.textColour));
  painter->drawText(paper, toQt(format), shown);
  return height;
}

PixelRect CDC::MeasureText(std::string_view text, const PixelRect& rect, TextFormat format) const {
  // Stands for no limit. The height always has none, so text taller than the rectangle is measured
  // in full; the width has one only with DT_WORDBREAK.
  constexpr double endless = 1 << 24;
  const QString shown = elided(*context_, toQt(text), rect.width(), format);
  const bool breaks = format & DT_WORDBREAK;
  // Alignment is dropped because only the size counts, and text centred in an endless box would
  // lie millions of pixels away.
  const int flags = (toQt(format) & ~(Qt::AlignHorizontal_Mask | Qt::AlignVertical_Mask)) |
                    Qt::AlignLeft | Qt::AlignTop;
  const QRectF box = metrics(*context_).boundingRect(
      QRectF(0, 0, breaks ? rect.width() : endless, endless), flags, shown);
  return {rect.left, rect.top, rect.left + roundedUp(box.width()),
          rect.top + roundedUp(box.height())};
}
