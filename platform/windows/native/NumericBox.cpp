#include "windows/native/NumericBox.h"

#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>
#include <QStyleOptionSpinBox>
#include <QToolTip>
#include <cmath>

#include "base/Strings.h"
#include "windows/native/ToolTips.h"

namespace native {

namespace {

/// Pixels of a drag on the arrows that make one step.
constexpr int dragStep = 2;
/// An arrow that is held so long, in milliseconds, makes steps ten times as large.
constexpr int patience = 3000;

}  // namespace

NumericBox::NumericBox(CWnd* object, QWidget* parent) : Control(object, parent) {
  lineEdit()->installEventFilter(this);
  connect(lineEdit(), &QLineEdit::textEdited, this, [this] { tell(NBN_TYPE); });
  show();
}

void NumericBox::setFormat(NumberFormat format) {
  if (format == format_) return;
  format_ = std::move(format);
  value_ = inRange(value_);
  if (!ambiguous_) show();
  updateGeometry();
}

void NumericBox::setValue(double value) {
  value_ = inRange(value);
  ambiguous_ = false;
  show();
}

void NumericBox::setAmbiguous() {
  ambiguous_ = true;
  // Clearing would count as typing.
  lineEdit()->setText({});
}

double NumericBox::inRange(double value) const {
  const auto [lowest, highest] = format_.range;
  if (!(lowest < highest)) return lowest;
  if (format_.wraps && value < lowest) return highest - std::fmod(lowest - value, highest - lowest);
  if (format_.wraps && value > highest)
    return lowest + std::fmod(value - highest, highest - lowest);
  return std::max(lowest, std::min(value, highest));
}

QString NumericBox::textOf(double value, const units::Format& how) const {
  const bool isPercent = format_.unit == Unit::plain && format_.scale != 1 && format_.text.withName;
  return toQt(units::format(value * format_.scale, format_.unit, how, format_.resolution) +
              (isPercent ? " %" : ""));
}

QString NumericBox::fittingText() const {
  constexpr int margins = 4;
  const int room = lineEdit()->contentsRect().width() - margins;
  QString text = textOf(value_, format_.text);
  units::Format how = format_.text;
  for (int decimals = how.decimals < 0 ? 3 : how.decimals - 1;
       decimals >= 0 && isVisible() && fontMetrics().horizontalAdvance(text) > room; --decimals) {
    how.decimals = decimals;
    text = textOf(value_, how);
  }
  return text;
}

void NumericBox::show() {
  if (const QString text = fittingText(); text != lineEdit()->text()) {
    lineEdit()->setText(text);
    if (!hasFocus()) lineEdit()->setCursorPosition(0);
  }
  lineEdit()->setModified(false);
  refusal_.clear();
}

bool NumericBox::commit() {
  if (!lineEdit()->isModified()) return true;
  const QString text = lineEdit()->text();
  if (ambiguous_ && text.isEmpty()) return true;
  const double scale = format_.scale;
  const Outcome<double> typed =
      units::parse(text.toStdString(), format_.unit, format_.resolution,
                   {format_.range.lowest * scale, format_.range.highest * scale});
  if (!typed) {
    refuse(typed.reason());
    return false;
  }
  const bool isNew = ambiguous_ || *typed / scale != value_;
  setValue(*typed / scale);
  if (isNew) tellChange();
  return true;
}

void NumericBox::tellChange() {
  if (onChange) onChange(value_);
  tell(NBN_CHANGE);
}

void NumericBox::refuse(const std::string& reason) {
  ambiguous_ ? setAmbiguous() : show();
  lineEdit()->setModified(false);
  refusal_ = reason;
  refusedAt_ = QApplication::focusWidget();
  QToolTip::showText(mapToGlobal(rect().bottomLeft()), toToolTip(reason), this);
}

std::string NumericBox::refusal() const {
  return refusedAt_ && refusedAt_ == QApplication::focusWidget() ? refusal_ : std::string();
}

void NumericBox::stepBy(int steps) {
  if (!commit()) return;
  const double step = format_.increment > 0 ? format_.increment
                                            : units::toBase(units::step(format_.unit), format_.unit,
                                                            format_.resolution) /
                                                  format_.scale;
  if (!stepping_) steppingSince_.start();
  const bool hurries = !dragging_ && stepping_ && steppingSince_.elapsed() >= patience;
  const double before = value_;
  setValue(value_ + steps * step * (hurries ? 10 : 1));
  selectAll();
  if (value_ == before) return;
  stepping_ = true;
  tell(NBN_STEP);
}

void NumericBox::endSteps() {
  if (std::exchange(stepping_, false)) tellChange();
}

QAbstractSpinBox::StepEnabled NumericBox::stepEnabled() const {
  StepEnabled enabled = StepNone;
  if (isReadOnly()) return enabled;
  if (format_.wraps || value_ < format_.range.highest) enabled |= StepUpEnabled;
  if (format_.wraps || value_ > format_.range.lowest) enabled |= StepDownEnabled;
  return enabled;
}

QValidator::State NumericBox::validate(QString& text, int&) const {
  const std::string typed = text.toStdString();
  const bool neverNegative = format_.range.lowest >= 0;
  if (neverNegative && text.trimmed().startsWith('-')) return QValidator::Invalid;
  return units::isBeginning(typed, format_.unit) ? QValidator::Acceptable : QValidator::Invalid;
}

QSize NumericBox::sizeHint() const {
  ensurePolished();
  int width = 0;
  for (const double end : {format_.range.lowest, format_.range.highest, value_}) {
    // Limits far beyond all use would make every box as wide as a line.
    const QString text =
        std::isfinite(end) ? textOf(end, format_.text).left(12) : QStringLiteral("0000.00 mm");
    width = std::max(width, fontMetrics().horizontalAdvance(text + ' '));
  }
  QStyleOptionSpinBox option;
  initStyleOption(&option);
  const QSize content(width, lineEdit()->sizeHint().height());
  return style()->sizeFromContents(QStyle::CT_SpinBox, &option, content, this);
}

void NumericBox::showEvent(QShowEvent* event) {
  Control::showEvent(event);
  if (!ambiguous_ && !lineEdit()->isModified()) show();
}

void NumericBox::keyPressEvent(QKeyEvent* event) {
  const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
  const bool up = event->key() == Qt::Key_Up;
  if (event->modifiers() & Qt::ShiftModifier && (up || event->key() == Qt::Key_Down)) {
    return stepBy(up ? 10 : -10);
  }
  if (!enter && event->key() != Qt::Key_Escape) return Control::keyPressEvent(event);
  // A dialog must not close with a value that the user did not mean.
  const bool taken = !enter || commit();
  if (!enter && !ambiguous_) show();
  selectAll();
  if (onLeave) {
    onLeave();
  } else if (taken) {
    event->ignore();
  }
}

void NumericBox::keyReleaseEvent(QKeyEvent* event) {
  Control::keyReleaseEvent(event);
  if (!event->isAutoRepeat()) endSteps();
}

void NumericBox::mousePressEvent(QMouseEvent* event) {
  if (event->button() == Qt::LeftButton) pressedAt_ = event->pos().y();
  Control::mousePressEvent(event);
}

void NumericBox::mouseMoveEvent(QMouseEvent* event) {
  const int y = event->pos().y();
  if (pressedAt_ && !dragging_ && std::abs(y - *pressedAt_) >= QApplication::startDragDistance()) {
    // The arrow must not go on stepping by itself.
    Control::mouseReleaseEvent(event);
    dragging_ = true;
  }
  if (!dragging_) return Control::mouseMoveEvent(event);
  if (const int steps = (*pressedAt_ - y) / dragStep; steps != 0) {
    pressedAt_ = *pressedAt_ - steps * dragStep;
    stepBy(steps);
  }
}

bool NumericBox::eventFilter(QObject* field, QEvent* event) {
  // The press has put the cursor between the digits, but a first click means the whole value.
  if (event->type() == QEvent::MouseButtonRelease && std::exchange(wasJustEntered_, false) &&
      !lineEdit()->hasSelectedText()) {
    selectAll();
  }
  return Control::eventFilter(field, event);
}

void NumericBox::mouseReleaseEvent(QMouseEvent* event) {
  pressedAt_.reset();
  dragging_ = false;
  Control::mouseReleaseEvent(event);
  endSteps();
}

void NumericBox::wheelEvent(QWheelEvent* event) {
  // Turning over a panel scrolls it and must not change a value in passing.
  if (!hasFocus()) return event->ignore();
  Control::wheelEvent(event);
  endSteps();
}

void NumericBox::focusInEvent(QFocusEvent* event) {
  Control::focusInEvent(event);
  if (event->reason() != Qt::PopupFocusReason) selectAll();
  wasJustEntered_ = event->reason() == Qt::MouseFocusReason;
}

void NumericBox::focusOutEvent(QFocusEvent* event) {
  Control::focusOutEvent(event);
  if (event->reason() == Qt::PopupFocusReason) return;
  endSteps();
  commit();
  tell(NBN_KILLFOCUS);
}

void NumericBox::chooseUnit(Unit unit) {
  if (!commit()) return;
  format_.unit = unit;
  if (!ambiguous_) show();
  tell(NBN_UNIT);
}

void NumericBox::contextMenuEvent(QContextMenuEvent* event) {
  const std::unique_ptr<QMenu> menu(lineEdit()->createStandardContextMenu());
  if (format_.units.size() > 1) {
    menu->addSeparator();
    QMenu* choice = menu->addMenu(toQt(loadString("numbers.unit")));
    for (const Unit unit : format_.units) {
      QAction* entry = choice->addAction(toQt(units::name(unit, units::Form::full)),
                                         [this, unit] { chooseUnit(unit); });
      entry->setCheckable(true);
      entry->setChecked(unit == format_.unit);
    }
  }
  menu->exec(event->globalPos());
}

}  // namespace native
