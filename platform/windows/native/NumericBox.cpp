/*
 * Runs a spin box for numbers with units, whose program counts in value_ and whose text shows
 * value_ times the scale in the chosen unit. Typing only marks the line as modified; commit reads
 * it through typedValue, brings it into the range, shows it and tells of a change. Steps by
 * arrows, keys, wheel or dragging form a series: each is told as it happens, and endSteps tells
 * the change once. Values and formats set by the program are not told. An ambiguous box shows
 * nothing until a number is typed or set.
 */
#include "windows/native/NumericBox.h"

#include <QApplication>
#include <QComboBox>
#include <QContextMenuEvent>
#include <QDialog>
#include <QKeyEvent>
#include <QLabel>
#include <QMenu>
#include <QStyleOptionSpinBox>
#include <QTimer>
#include <QToolTip>
#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "names/commands.h"
#include "names/texts/dialogs.h"
#include "names/texts/frame.h"
#include "windows/controls/WNumboxPropDlg.h"
#include "windows/native/FullEditor.h"
#include "windows/native/ToolTips.h"

namespace native {

namespace {

/// Pixels of a drag on the arrows that make one step.
constexpr int dragStep = 2;
/// An arrow that is held so long, in milliseconds, makes steps ten times as large.
constexpr int patience = 3000;

/// Drawings hold lengths in whole units, each of which is a longer one in reality: 29 mm may come
/// back as 29.001. Of all numbers that mean the same the roundest is the one that was typed.
double roundest(double value, const NumberFormat& format) {
  if (format.scale <= 1 || !units::isLength(format.unit)) return value * format.scale;
  const double exact = units::fromBase(value * format.scale, format.unit, format.resolution);
  // Half of one whole unit of the drawing, in the unit shown: numbers closer than that are stored
  // as the same one.
  const double nearest = units::fromBase(format.scale, format.unit, format.resolution) / 2;
  constexpr double mostParts = 1e6;
  // Tries whole numbers first, then tenths and so on. If a unit of the drawing is 0.01 mm, nearest
  // is 0.005: 29.001 becomes 29, while 29.37 fails as 29 and as 29.4 and stays 29.37.
  for (double parts = 1; parts <= mostParts; parts *= 10) {
    const double rounded = std::round(exact * parts) / parts;
    // A small length must not be shown as nothing: 0.004 is passed over as 0 three times and found
    // in thousandths.
    if (rounded != 0 && std::abs(rounded - exact) <= nearest)
      return units::toBase(rounded, format.unit, format.resolution);
  }
  return value * format.scale;
}

}  // namespace

NumericBox::NumericBox(CWnd* object, QWidget* parent) : Control(object, parent) {
  // The wheel would give it the keyboard, and then turn the value.
  setFocusPolicy(Qt::StrongFocus);
  // Clicks on the text go to the line and not to this box, so eventFilter has to catch them there.
  lineEdit()->installEventFilter(this);
  connect(lineEdit(), &QLineEdit::textEdited, this, [this] { tell(NBN_TYPE); });
  connect(lineEdit(), &QLineEdit::inputRejected, this, &QApplication::beep);
  show();
}

void NumericBox::setFormat(NumberFormat format) {
  if (format == format_) return;
  format_ = std::move(format);
  // The new range may exclude the old value, which is then moved without telling anyone.
  value_ = inRange(value_);
  if (!ambiguous_) show();
  showUnit();
  updateGeometry();
}

void NumericBox::setBehaviour(unsigned behaviour) {
  behaviour_ = behaviour;
  if (!ambiguous_) show();
  showUnit();
}

void NumericBox::setCompanions(WNumbox::Companions ids) {
  const auto find = [this](int id) -> QWidget* {
    const Window* control = id > 0 && owner() ? owner()->control(id) : nullptr;
    return control ? &control->widget() : nullptr;
  };
  // Otherwise a list that is given again would call chooseUnit twice for one choice.
  if (unitChoice_) unitChoice_->disconnect(this);
  caption_ = qobject_cast<QLabel*>(find(ids.caption));
  unitLabel_ = qobject_cast<QLabel*>(find(ids.unitLabel));
  unitChoice_ = qobject_cast<QComboBox*>(find(ids.unitChoice));
  if (unitChoice_) {
    // showUnit fills the list in the order of format_.units, so a place in one is a place in the
    // other. The signal comes only from the user, not from that filling.
    connect(unitChoice_, &QComboBox::activated, this, [this](int place) {
      if (place < std::ssize(format_.units)) chooseUnit(format_.units[place], false);
    });
  }
  showUnit();
}

QList<QWidget*> NumericBox::companions() const {
  QList<QWidget*> all{caption_, unitLabel_, unitChoice_};
  all.removeAll(nullptr);
  return all;
}

void NumericBox::showUnit() {
  using units::Form;
  if (unitLabel_) {
    const Form form = behaviour_ & NBS_LONGUNITNAME ? Form::full : Form::abbreviation;
    unitLabel_->setText(toQt(units::name(format_.unit, form)));
  }
  if (!unitChoice_) return;
  unitChoice_->clear();
  for (const Unit unit : format_.units) {
    unitChoice_->addItem(toQt(units::name(unit, Form::full)));
    if (unit == format_.unit) unitChoice_->setCurrentIndex(unitChoice_->count() - 1);
  }
}

void NumericBox::setVisible(bool visible) {
  Control::setVisible(visible);
  for (QWidget* each : companions()) each->setVisible(visible);
}

void NumericBox::changeEvent(QEvent* event) {
  Control::changeEvent(event);
  if (event->type() != QEvent::EnabledChange) return;
  for (QWidget* each : companions()) each->setEnabled(isEnabled());
}

void NumericBox::setTextLimit(int characters) {
  constexpr int usual = 32767;
  // Without a limit of its own the line gets back the usual one of Qt.
  lineEdit()->setMaxLength(characters > 0 ? characters : usual);
}

// Replaces whatever is being typed and ends the ambiguous state.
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

// An empty or reversed range leaves only its lowest value. In a wrapping range from 0 to 360, 370
// becomes 10 and -30 becomes 330, while 360 itself stays.
double NumericBox::inRange(double value) const {
  const auto [lowest, highest] = format_.range;
  if (!(lowest < highest)) return lowest;
  if (format_.wraps && value < lowest) return highest - std::fmod(lowest - value, highest - lowest);
  if (format_.wraps && value > highest)
    return lowest + std::fmod(value - highest, highest - lowest);
  return std::max(lowest, std::min(value, highest));
}

QString NumericBox::textOf(double value, units::Format how) const {
  how.withName = how.withName && !(behaviour_ & NBS_NOUNITNAME);
  // A plain number with a scale is a percentage: at a scale of 100, 0.5 is written as 50 %, and
  // typedValue divides by the same scale again.
  const bool isPercent = format_.unit == Unit::plain && format_.scale != 1 && how.withName;
  return toQt(units::format(roundest(value, format_), format_.unit, how, format_.resolution) +
              (isPercent ? " %" : ""));
}

QString NumericBox::fittingText() const {
  constexpr int margins = 4;
  const int room = lineEdit()->contentsRect().width() - margins;
  const QString text = textOf(value_, format_.text);
  // A hidden box may not have its final width yet, so the full text is taken; showEvent chooses
  // again. Where the room is too small, the padding is given up.
  if (!isVisible() || fontMetrics().horizontalAdvance(text) <= room) return text;
  units::Format brief = format_.text;
  brief.padded = false;
  return textOf(value_, brief);
}

void NumericBox::show() {
  if (const QString text = fittingText(); text != lineEdit()->text()) {
    // What is typed next replaces the new value, as it would have replaced the old one.
    const bool wasSelected = lineEdit()->hasSelectedText();
    lineEdit()->setText(text);
    if (!hasFocus()) {
      // Without the focus a long text is seen from its beginning.
      lineEdit()->setCursorPosition(0);
    } else if (wasSelected) {
      selectAll();
    }
  }
  lineEdit()->setModified(false);
  // A value that is shown anew has no refusal any more, so explain must be called after show.
  refusal_.clear();
}

// Whoever types *3 behind a shown 33.33 mm means the value and not its rounding. If the value is a
// third of 100, the text read is 33.333333333 mm*3. This holds only where the shown text is
// untouched, ends in something other than a digit and is followed by a sign of reckoning.
QString NumericBox::exactText() const {
  const QString text = lineEdit()->text(), shown = fittingText();
  const QString further = text.mid(shown.size()).trimmed();
  const bool isReckoned = !ambiguous_ && text.startsWith(shown) && !shown.back().isDigit() &&
                          !further.isEmpty() && QString("+-*/").contains(further.front());
  if (!isReckoned) return text;
  units::Format exact = format_.text;
  exact.decimals = 9;
  return textOf(value_, exact) + further;
}

Outcome<double> NumericBox::typedValue() const {
  const Outcome<double> typed =
      units::parse(exactText().toStdString(), format_.unit, format_.resolution);
  if (!typed) return typed;
  // The parser answers in base units; the validator and value_ use the program's numbers. The
  // range is left to the caller.
  double value = *typed / format_.scale;
  if (validator && !validator(value, format_.unit)) {
    return Result::failure(texts::numbersRefused);
  }
  return value;
}

// Tells whether the box may be left as it is: true if nothing was typed or the number was taken
// unchanged, false if it was refused or had to be cut.
bool NumericBox::commit() {
  if (!lineEdit()->isModified() || (ambiguous_ && lineEdit()->text().isEmpty())) return true;
  const Outcome<double> typed = typedValue();
  if (!typed) {
    ambiguous_ ? setAmbiguous() : show();
    explain(typed.reason());
    return false;
  }
  const double allowed = inRange(*typed);
  // An ambiguous box stands for several values, so even a number equal to the hidden value_ is a
  // change.
  const bool isNew = ambiguous_ || allowed != value_;
  // This must come before setValue, which overwrites the text that limitsTold reads. Typing 150
  // where 100 is the highest stores and tells 100, explains the limit and returns false.
  const std::string limits = format_.wraps || allowed == *typed ? "" : limitsTold();
  setValue(allowed);
  if (!limits.empty()) explain(limits);
  if (isNew) tellChange();
  return limits.empty();
}

std::string NumericBox::limitsTold() const {
  const double scale = format_.scale;
  // Reads the text once more with the limits, only to get the parser's own words about them. The
  // limits are scaled, as the parser counts in base units.
  return units::parse(lineEdit()->text().toStdString(), format_.unit, format_.resolution,
                      {format_.range.lowest * scale, format_.range.highest * scale})
      .reason();
}

void NumericBox::tellChange() {
  if (onChange) onChange(value_);
  tell(NBN_CHANGE);
}

void NumericBox::explain(const std::string& reason) {
  lineEdit()->setModified(false);
  const QString name = caption_ ? caption_->text().remove('&').remove(':').trimmed() : QString();
  // The tip appears at the box and needs no name; a message shown elsewhere does, so refusal_
  // carries the caption where there is one.
  refusal_ = name.isEmpty() ? reason
                            : filled(loadString(texts::numbersNamed), {name.toStdString(), reason});
  refusedAt_ = QApplication::focusWidget();
  // The click or the key that leads to the next control would close it at once.
  constexpr int tillAfterClick = 250;
  // The timer belongs to the box, so no tip comes if the box is gone by then.
  QTimer::singleShot(tillAfterClick, this, [this, text = toToolTip(reason)] {
    QToolTip::showText(mapToGlobal(rect().bottomLeft()), text, this);
  });
}

// The reason holds only while the focus is where it was at the refusal; once the user goes on,
// there is none.
std::string NumericBox::refusal() const {
  return refusedAt_ && refusedAt_ == QApplication::focusWidget() ? refusal_ : std::string();
}

// The result is in the program's numbers, as an increment of the format already is; the usual step
// of a unit comes in base units and is divided by the scale.
double NumericBox::increment() const {
  if (format_.increment > 0) return format_.increment;
  const int fineness = behaviour_ & NBS_FINEST ? 2 : behaviour_ & NBS_FINE ? 1 : 0;
  return units::toBase(units::step(format_.unit, fineness), format_.unit, format_.resolution) /
         format_.scale;
}

void NumericBox::stepBy(int steps) {
  // Without a value there is none to begin at.
  if (!commit() || ambiguous_) return;
  // The clock starts with the first step of a series and runs until endSteps.
  if (!stepping_) steppingSince_.start();
  // An increment of 1 becomes 10 after three seconds. Dragging sets its own pace and is left out.
  const bool hurries = !dragging_ && stepping_ && steppingSince_.elapsed() >= patience;
  const double before = value_;
  double next = inRange(value_ + steps * increment() * (hurries ? 10 : 1));
  if (validator && !validator(next, format_.unit)) return;
  setValue(next);
  selectAll();
  // At a limit nothing moves, so nothing is told and no series begins.
  if (value_ == before) return;
  stepping_ = true;
  if (onStep) onStep(value_);
  if (!dragging_) tell(NBN_STEP);
}

void NumericBox::endSteps() {
  // Several events may end the same series, such as a release and then the loss of the focus; only
  // the first one tells.
  if (!std::exchange(stepping_, false)) return;
  tellChange();
  tell(NBN_ENDSPIN);
}

QAbstractSpinBox::StepEnabled NumericBox::stepEnabled() const {
  StepEnabled enabled = StepNone;
  if (isReadOnly()) return enabled;
  // A wrapping range has no end, so both arrows stay alive.
  if (format_.wraps || value_ < format_.range.highest) enabled |= StepUpEnabled;
  if (format_.wraps || value_ > format_.range.lowest) enabled |= StepDownEnabled;
  return enabled;
}

// Judges only whether the text can be the start of a number, as commit reads the whole. A leading
// minus is refused where the range has no negative numbers, but one within a sum, as in 10-5, is
// let through.
QValidator::State NumericBox::validate(QString& text, int&) const {
  const std::string typed = text.toStdString();
  const bool neverNegative = format_.range.lowest >= 0;
  if (neverNegative && text.trimmed().startsWith('-')) return QValidator::Invalid;
  return units::isBeginning(typed, format_.unit) ? QValidator::Acceptable : QValidator::Invalid;
}

QSize NumericBox::sizeHint() const {
  ensurePolished();
  int width = 0;
  // The box is wide enough for both limits and the present value, whichever is longest.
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
  // Only now does the width count for fittingText. A number half typed is kept.
  if (!ambiguous_ && !lineEdit()->isModified()) show();
}

void NumericBox::keyPressEvent(QKeyEvent* event) {
  const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
  const bool up = event->key() == Qt::Key_Up;
  const bool steps = up || event->key() == Qt::Key_Down;
  if (steps && behaviour_ & NBS_NOKEYSTEPS) return;
  // Without Shift the base takes the arrow keys and calls stepBy with single steps.
  if (steps && event->modifiers() & Qt::ShiftModifier) return stepBy(up ? 10 : -10);
  if (!enter && event->key() != Qt::Key_Escape) return Control::keyPressEvent(event);
  // A dialog must not close with a value that the user did not mean.
  const bool taken = !enter || commit();
  if (!enter) ambiguous_ ? setAmbiguous() : show();
  selectAll();
  if (onLeave) {
    onLeave();
  } else if (taken) {
    // An event that is not ignored stays here: after a refused number Enter does not reach the
    // buttons of the dialog, while Escape always goes on unless onLeave takes over.
    event->ignore();
  }
}

void NumericBox::keyReleaseEvent(QKeyEvent* event) {
  Control::keyReleaseEvent(event);
  // A key held down sends releases too; only the real one ends the series.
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
  // Up is more. From 100 to 93 makes 3 steps of 2 pixels and moves the start to 94, so the odd
  // pixel counts towards the next step.
  if (const int steps = (*pressedAt_ - y) / dragStep; steps != 0) {
    pressedAt_ = *pressedAt_ - steps * dragStep;
    stepBy(steps);
  }
}

bool NumericBox::eventFilter(QObject* field, QEvent* event) {
  // A point would part the number into words.
  const bool isThirdClick = event->type() == QEvent::MouseButtonPress &&
                            sinceDoubleClick_.isValid() &&
                            !sinceDoubleClick_.hasExpired(QApplication::doubleClickInterval());
  if (event->type() == QEvent::MouseButtonDblClick || isThirdClick) {
    sinceDoubleClick_.start();
    selectAll();
    // The line must not see this click, or it would select a single word.
    return true;
  }
  // The press has put the cursor between the digits, but a first click means the whole value.
  if (event->type() == QEvent::MouseButtonRelease && std::exchange(wasJustEntered_, false) &&
      !lineEdit()->hasSelectedText()) {
    selectAll();
  }
  return Control::eventFilter(field, event);
}

void NumericBox::mouseReleaseEvent(QMouseEvent* event) {
  pressedAt_.reset();
  // Cleared before endSteps, so that the next press starts afresh.
  dragging_ = false;
  Control::mouseReleaseEvent(event);
  endSteps();
}

void NumericBox::wheelEvent(QWheelEvent* event) {
  // Turning over a panel scrolls it and must not change a value in passing.
  if (!hasFocus()) return event->ignore();
  Control::wheelEvent(event);
  // Each turn of the wheel is a series of its own, as no release follows it.
  endSteps();
}

void NumericBox::focusInEvent(QFocusEvent* event) {
  Control::focusInEvent(event);
  if (event->reason() != Qt::PopupFocusReason) selectAll();
  wasJustEntered_ = event->reason() == Qt::MouseFocusReason;
}

void NumericBox::focusOutEvent(QFocusEvent* event) {
  Control::focusOutEvent(event);
  // The box's own menu takes the focus for a while; the typed text must survive that.
  if (event->reason() == Qt::PopupFocusReason) return;
  endSteps();
  commit();
  // Told last, when the value is settled.
  tell(NBN_KILLFOCUS);
}

bool NumericBox::focusNextPrevChild(bool next) {
  // The control after this one may be enabled by the value only.
  const Outcome<double> typed = typedValue();
  // Only a number that can be taken unchanged is taken early; others are left for focusOutEvent to
  // settle and explain.
  if (typed && inRange(*typed) == *typed) commit();
  return Control::focusNextPrevChild(next);
}

void NumericBox::chooseUnit(Unit unit, bool isDefault) {
  // The typed text is meant in the old unit and must be read before the unit changes. If it is
  // refused the unit stays, and showUnit sets the list back to it.
  if (commit()) {
    followsDefault_ = isDefault;
    format_.unit = unit;
    if (!ambiguous_) show();
  }
  showUnit();
  if (format_.unit == unit) tell(NBN_UNIT);
}

void NumericBox::setDefaultUnit(Unit unit) {
  // Kept even if the box does not follow it, as the menu offers it.
  defaultUnit_ = unit;
  if (!followsDefault_ || !commit()) return;
  format_.unit = unit;
  if (!ambiguous_) show();
  showUnit();
}

void NumericBox::enter(const QString& text) {
  if (text == lineEdit()->text()) return;
  lineEdit()->setText(text);
  // Text set by the program does not count as typed, and commit would pass over it without this
  // mark.
  lineEdit()->setModified(true);
  commit();
}

void NumericBox::addUnits(QMenu& menu) {
  const auto add = [&](const std::string& text, bool isChosen, Unit unit, bool isDefault) {
    QAction* const entry = menu.addAction(toQt(text), [this, unit, isDefault] {
      chooseUnit(unit, isDefault);
      selectAll();
    });
    entry->setCheckable(true);
    entry->setChecked(isChosen);
  };
  const auto nameOf = [](Unit unit) { return units::name(unit, units::Form::full); };
  const bool hasDefault = behaviour_ & NBS_DEFAULTUNIT && defaultUnit_;
  if (hasDefault) {
    // A box that already uses the default unit counts as following it, so the tick stands at the
    // default entry and not at the same unit further below.
    followsDefault_ = followsDefault_ || format_.unit == defaultUnit_;
    add(filled(loadString(texts::numbersDefaultUnit), {nameOf(*defaultUnit_)}), followsDefault_,
        *defaultUnit_, true);
    menu.addSeparator();
  }
  for (const Unit unit : format_.units) {
    add(nameOf(unit), unit == format_.unit && !(hasDefault && followsDefault_), unit, false);
  }
}

void NumericBox::showProperties() {
  if (!commit()) return;
  // The box may be destroyed while the dialog is open, so it is checked before its members are
  // used again.
  const QPointer<NumericBox> living(this);
  const QString name = caption_ ? caption_->text().remove('&').remove(':') : QString();
  WNumboxPropDlg dialog(format_, increment(), ambiguous_ ? std::nullopt : std::optional(value_),
                        name.toStdString());
  if (dialog.DoModal() != IDOK || !living || !dialog.value) return;
  setValue(*dialog.value);
  tellChange();
  setFocus();
}

void NumericBox::contextMenuEvent(QContextMenuEvent* event) {
  if (behaviour_ & NBS_NOMENU) return;
  // The caller owns this menu; it lives until exec has returned.
  const std::unique_ptr<QMenu> menu(lineEdit()->createStandardContextMenu());
  menu->addSeparator();
  if (format_.units.size() > 1 && !(behaviour_ & NBS_NOUNITMENU)) {
    addUnits(*menu->addMenu(toQt(loadString(texts::numbersUnit))));
  }
  if (!(behaviour_ & NBS_NOFULLEDITOR)) {
    menu->addAction(toQt(loadString(texts::numbersLargerField)),
                    [this] { FullEditor::open(*this); });
  }
  menu->addAction(toQt(loadString(texts::numbersProperties)), [this] { showProperties(); });
  menu->addAction(toQt(loadString(texts::numbersHelp)), [this] {
    // The same as F1: dialogs answer it, and otherwise the program does.
    if (qobject_cast<QDialog*>(window())) {
      // Posted, so that the key arrives after the menu has closed.
      QCoreApplication::postEvent(this,
                                  new QKeyEvent(QEvent::KeyPress, Qt::Key_F1, Qt::NoModifier));
    } else if (CWnd* const program = AfxGetMainWnd()) {
      program->PostMessage(WM_COMMAND, cmd::help);
    }
  });
  menu->exec(event->globalPos());
}

}  // namespace native
