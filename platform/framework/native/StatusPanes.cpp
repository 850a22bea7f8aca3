#include "framework/native/StatusPanes.h"

#include <QHelpEvent>
#include <QPainter>
#include <QToolTip>
#include <ranges>

#include "framework/Commands.h"
#include "framework/native/IconView.h"
#include "windows/native/Window.h"

namespace framework {

namespace {

constexpr int margin = 8;
constexpr int gap = 6;
constexpr QSize meterSize(120, 6);
/// More than the place of the pointer takes, which comes and goes.
constexpr int steadiness = 160;
/// Less than this would show nothing but dots.
constexpr int narrowest = 48;

/// A hint loses whole parts of its sentence rather than half a word.
QString fitting(const QString& hint, const QFontMetrics& metrics, int room) {
  qsizetype end = hint.size();
  while (end > 0 && metrics.horizontalAdvance(hint.left(end)) > room) {
    const QStringView before = QStringView(hint).left(end);
    end = std::max(before.lastIndexOf(u"; "), before.lastIndexOf(u", "));
  }
  return end > 0 ? hint.left(end) : metrics.elidedText(hint, Qt::ElideRight, room);
}

}  // namespace

StatusPanes::StatusPanes(CWnd& frame) : frame_(frame) {
  setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
  setMouseTracking(true);
}

void StatusPanes::add(UINT command, Display display, bool isAtRight) {
  panes_.push_back({command, std::move(display), isAtRight});
}

void StatusPanes::refresh() {
  bool hasChanged = false;
  for (Pane& pane : panes_) {
    const bool showsTip = !tip_.empty() && pane.display.isFaint && !pane.isAtRight;
    Choice now = showsTip ? Choice{tip_, ""} : pane.display.shown();
    const auto progress = pane.display.progress ? pane.display.progress() : std::nullopt;
    if (now == pane.shown && progress == pane.progress) continue;
    pane.shown = std::move(now);
    pane.progress = progress;
    pane.text = native::toQt(pane.shown.text).replace('\n', ' ');
    pane.icon = iconOf(pane.shown);
    pane.wantedWidth = widthOf(pane);
    if (&pane == &panes_.front()) setAccessibleName(pane.text);
    hasChanged = true;
  }
  if (hasChanged) arrange();
}

void StatusPanes::showTip(const QString& tip) {
  tip_ = tip.toStdString();
  refresh();
}

int StatusPanes::widthOf(const Pane& pane) const {
  int content = fontMetrics().horizontalAdvance(pane.text);
  if (!pane.icon.isNull()) content += iconSize + gap;
  if (pane.progress) content += meterSize.width() + gap;
  return content == 0 ? 0 : content + 2 * margin + 1;
}

int StatusPanes::widthAtRight(const Pane& pane) const {
  return isNarrow_ && !pane.icon.isNull() ? iconSize + 2 * margin : pane.wantedWidth;
}

void StatusPanes::arrange() {
  int rest = width();
  for (const Pane& pane : panes_) rest -= pane.wantedWidth;
  isNarrow_ = rest < (isNarrow_ ? steadiness : 0);

  int right = width();
  for (Pane& pane : std::views::reverse(panes_)) {
    if (!pane.isAtRight) continue;
    right -= widthAtRight(pane);
    pane.place = QRect(right, 0, widthAtRight(pane), height());
  }
  int left = 0;
  for (Pane& pane : panes_) {
    if (pane.isAtRight) continue;
    const int room = right - left < narrowest ? 0 : right - left;
    pane.place = QRect(left, 0, std::min(pane.wantedWidth, room), height());
    left += pane.place.width();
  }
  update();
}

void StatusPanes::resizeEvent(QResizeEvent*) {
  arrange();
}

void StatusPanes::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  painter.setRenderHint(QPainter::Antialiasing);
  for (const Pane& pane : panes_) {
    if (!pane.place.isEmpty()) paint(painter, pane);
  }
}

void StatusPanes::paint(QPainter& painter, const Pane& pane) const {
  QRect rest = pane.place.adjusted(margin, 0, -margin, 0);
  const auto take = [&rest](QSize size) {
    const QRect taken({rest.left(), (rest.height() - size.height()) / 2}, size);
    rest.setLeft(taken.right() + 1 + gap);
    return taken;
  };
  if (!pane.icon.isNull()) pane.icon.paint(&painter, take({iconSize, iconSize}));
  if (pane.progress) {
    QRectF meter = take(meterSize);
    const double radius = meter.height() / 2;
    painter.setPen(Qt::NoPen);
    painter.setBrush(palette().dark());
    painter.drawRoundedRect(meter, radius, radius);
    meter.setWidth(meter.width() * *pane.progress);
    painter.setBrush(palette().highlight());
    painter.drawRoundedRect(meter, radius, radius);
  }
  if (rest.width() <= 0) return;
  painter.setPen(
      palette().color(pane.display.isFaint ? QPalette::PlaceholderText : QPalette::Text));
  painter.drawText(rest, Qt::AlignVCenter,
                   pane.display.isFaint
                       ? fitting(pane.text, fontMetrics(), rest.width())
                       : fontMetrics().elidedText(pane.text, Qt::ElideRight, rest.width()));
}

const StatusPanes::Pane* StatusPanes::paneAt(QPoint point) const {
  const auto found = std::ranges::find_if(
      panes_, [point](const Pane& pane) { return pane.place.contains(point); });
  return found == panes_.end() ? nullptr : &*found;
}

UINT StatusPanes::commandAt(QPoint point) const {
  const Pane* pane = paneAt(point);
  if (!pane || pane->display.click == 0) return 0;
  CCmdUI state(pane->display.click);
  state.DoUpdate(frame_);
  return state.isEnabled() ? state.m_nID : 0;
}

void StatusPanes::mouseMoveEvent(QMouseEvent* event) {
  setCursor(commandAt(event->pos()) != 0 ? Qt::PointingHandCursor : Qt::ArrowCursor);
}

void StatusPanes::mouseReleaseEvent(QMouseEvent* event) {
  const UINT command = event->button() == Qt::LeftButton ? commandAt(event->pos()) : 0;
  if (command != 0) frame_.PostMessage(WM_COMMAND, command);
}

bool StatusPanes::event(QEvent* event) {
  if (event->type() == QEvent::FontChange) {
    for (Pane& pane : panes_) pane.wantedWidth = widthOf(pane);
    arrange();
  }
  if (event->type() != QEvent::ToolTip) return QWidget::event(event);
  const auto& help = static_cast<const QHelpEvent&>(*event);
  const Pane* pane = paneAt(help.pos());
  const Command* command = pane ? Commands::all().find(pane->command) : nullptr;
  if (!command) return true;
  // Names of objects come from files, and must not be taken for markup.
  const bool isCut = pane->place.width() < pane->wantedWidth;
  const QString tip = isCut ? pane->text : native::toQt(command->caption);
  QToolTip::showText(help.globalPos(), "<p style='white-space:pre'>" + tip.toHtmlEscaped(), this,
                     pane->place);
  return true;
}

}  // namespace framework
