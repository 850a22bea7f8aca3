// The box behind WNumbox. Bars and panels may also use it directly.
#pragma once

#include <QAbstractSpinBox>
#include <QElapsedTimer>
#include <QLineEdit>
#include <functional>
#include <optional>

#include "windows/controls/WNumbox.h"
#include "windows/native/Control.h"

class QComboBox;
class QLabel;

namespace native {

class NumericBox : public Control<QAbstractSpinBox, WNumbox> {
 public:
  explicit NumericBox(CWnd* object = nullptr, QWidget* parent = nullptr);

  const NumberFormat& format() const { return format_; }
  void setFormat(NumberFormat format);

  /// NBS_ values.
  unsigned behaviour() const { return behaviour_; }
  void setBehaviour(unsigned behaviour);
  void setCompanions(WNumbox::Companions companions);
  void setDefaultUnit(Unit unit);
  void setTextLimit(int characters);
  int textLimit() const { return lineEdit()->maxLength(); }
  /// Of one step.
  double increment() const;
  WNumbox::Validator validator;

  double value() const { return value_; }
  void setValue(double value);
  /// Takes what has been typed. False when that is no value for this box: the user is told why, and
  /// the old one is back.
  bool commit();
  /// The same for a text that was typed elsewhere.
  void enter(const QString& text);

  /// Hears each new value, beside the dialog.
  std::function<void(double)> onChange;
  /// Hears the values on the way while an arrow or a key is held; `onChange` comes at its end.
  std::function<void(double)> onStep;
  bool isStepping() const { return stepping_; }
  /// The user is done here: Enter or Escape was pressed. Without it they go to the dialog.
  std::function<void()> onLeave;

  bool isBeingTyped() const { return lineEdit()->isModified(); }
  void setAmbiguous();
  bool isAmbiguous() const { return ambiguous_; }
  std::string refusal() const;

  void setVisible(bool visible) override;
  void stepBy(int steps) override;
  QValidator::State validate(QString& text, int& position) const override;
  QSize sizeHint() const override;
  QSize minimumSizeHint() const override { return sizeHint(); }

 protected:
  StepEnabled stepEnabled() const override;
  bool eventFilter(QObject* field, QEvent* event) override;
  void showEvent(QShowEvent* event) override;
  void changeEvent(QEvent* event) override;
  void keyPressEvent(QKeyEvent* event) override;
  void keyReleaseEvent(QKeyEvent* event) override;
  void mousePressEvent(QMouseEvent* event) override;
  void mouseMoveEvent(QMouseEvent* event) override;
  void mouseReleaseEvent(QMouseEvent* event) override;
  void wheelEvent(QWheelEvent* event) override;
  void focusInEvent(QFocusEvent* event) override;
  void focusOutEvent(QFocusEvent* event) override;
  void contextMenuEvent(QContextMenuEvent* event) override;
  bool focusNextPrevChild(bool next) override;

 private:
  void show();
  QString textOf(double value, units::Format how) const;
  /// Zeros at the end make room where there is little; a digit that counts never does.
  QString fittingText() const;
  void showUnit();
  QList<QWidget*> companions() const;
  /// What is typed. Who adds to the value that is shown means all its digits, seen or not.
  QString exactText() const;
  /// It may lie beyond the range.
  Outcome<double> typedValue() const;
  double inRange(double value) const;
  /// Why what is typed can't be taken as it stands.
  std::string limitsTold() const;
  void explain(const std::string& reason);
  void tellChange();
  void endSteps();
  void chooseUnit(Unit unit, bool isDefault);
  void addUnits(QMenu& menu);
  void showProperties();

  NumberFormat format_;
  unsigned behaviour_ = 0;
  QPointer<QLabel> caption_;
  QPointer<QLabel> unitLabel_;
  QPointer<QComboBox> unitChoice_;
  std::optional<Unit> defaultUnit_;
  /// The user has chosen no unit of his own.
  bool followsDefault_ = true;
  double value_ = 0;
  bool ambiguous_ = false;
  /// The focus came with the press that is still held.
  bool wasJustEntered_ = false;
  /// A third click means the whole value as well.
  QElapsedTimer sinceDoubleClick_;
  /// Steps were made since the arrow or key went down.
  bool stepping_ = false;
  QElapsedTimer steppingSince_;

  /// A press on the arrows that moves on becomes a drag.
  std::optional<int> pressedAt_;
  bool dragging_ = false;

  std::string refusal_;
  /// Who had the focus when the text was refused.
  QPointer<QWidget> refusedAt_;
};

}  // namespace native
