/*
 * Collects what the named, enabled controls of a window show, and changes one control drawn at
 * random. The name that changeValue() returns is the kind of key that valuesIn() uses, so a test
 * can read the map, change something and look up what became of it.
 */
#include "windows/native/TestValues.h"

#include <QAbstractSpinBox>
#include <QCheckBox>
#include <QComboBox>
#include <QLineEdit>
#include <QRadioButton>

#include "windows/Keys.h"
#include "windows/native/TestInput.h"
#include "windows/native/Window.h"

namespace test_input {

namespace {

std::optional<QString> valueOf(const QWidget& widget) {
  // Buttons that only trigger something have no state and so no value.
  if (const auto* button = qobject_cast<const QAbstractButton*>(&widget))
    return button->isCheckable() ? std::optional(QString(button->isChecked() ? "on" : "off"))
                                 : std::nullopt;
  if (const auto* list = qobject_cast<const QComboBox*>(&widget)) return list->currentText();
  if (const auto* number = qobject_cast<const QAbstractSpinBox*>(&widget)) return number->text();
  const auto* const line = qobject_cast<const QLineEdit*>(&widget);
  const QWidget* const around = widget.parentWidget();
  // Spin boxes and editable lists contain a line edit of their own, whose text the box already
  // reports.
  const bool isPart =
      qobject_cast<const QAbstractSpinBox*>(around) || qobject_cast<const QComboBox*>(around);
  return line && !isPart ? std::optional(line->text()) : std::nullopt;
}

/// Some lines of lists ask for more.
void chooseOther(QComboBox& list, Meddler& hand) {
  // Otherwise the limit below would be 0 - 1, which wraps round as unsigned.
  if (list.count() == 0) return;
  const int line = int(hand.upTo(unsigned(list.count()) - 1));
  if (list.itemText(line).endsWith("…")) return;
  list.setCurrentIndex(line);
  // Qt keeps this signal for choices by the user, and setCurrentIndex() does not send it.
  emit list.activated(line);
}

}  // namespace

std::map<std::string, std::string> valuesIn(const CWnd& window) {
  std::map<std::string, std::string> values;
  for (const QWidget* each : native::widgetOf(&window)->findChildren<QWidget*>()) {
    const bool counts = each->isEnabled() && !each->objectName().isEmpty();
    const auto value = counts ? valueOf(*each) : std::nullopt;
    // Of two controls with the same name the later one counts.
    if (value) values[each->objectName().toStdString()] = value->toStdString();
  }
  return values;
}

std::string changeValue(CWnd& window, Meddler& hand) {
  QList<QWidget*> found;
  for (QWidget* each : native::widgetOf(&window)->findChildren<QWidget*>()) {
    const bool isPlain = qobject_cast<QCheckBox*>(each) || qobject_cast<QRadioButton*>(each) ||
                         qobject_cast<QComboBox*>(each) || qobject_cast<QAbstractSpinBox*>(each);
    if (isPlain && each->isVisible() && each->isEnabled() && !each->objectName().isEmpty())
      found.append(each);
  }
  if (found.isEmpty()) return {};
  QWidget& chosen = *hand.oneOf(found);
  if (auto* const button = qobject_cast<QAbstractButton*>(&chosen)) {
    button->click();
  } else if (auto* const list = qobject_cast<QComboBox*>(&chosen)) {
    chooseOther(*list, hand);
  } else {
    chosen.setFocus();
    // Up or down with equal chance; at the end of its range the number may stay. Tab then leaves
    // the field, which finishes the entry.
    key(window, hand.upTo(1) == 0 ? VK_UP : VK_DOWN);
    key(window, VK_TAB);
  }
  // Told even if nothing changed, as with a radio button that was already on or a line that was
  // passed over.
  return chosen.objectName().toStdString();
}

}  // namespace test_input
