#include "windows/native/Dialog.h"

#include <QAbstractSpinBox>
#include <QCoreApplication>
#include <QDialogButtonBox>
#include <QFile>
#include <QFormLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QUiLoader>

#include "base/Log.h"
#include "names/commands.h"
#include "windows/CWinApp.h"
#include "windows/native/Control.h"

namespace native {

namespace {

bool isHelp(const QWidget& widget) {
  return widget.property("controlId").toInt() == IDHELP;
}

}  // namespace

Dialog::Dialog(CWnd* object, QWidget* parent) : Native(object, parent) {
  setWindowFlag(Qt::WindowContextHelpButtonHint, false);
}

QSize Dialog::sizeHint() const {
  constexpr int narrowest = 300;
  const bool hasTitle = windowType() == Qt::Dialog;
  return QDialog::sizeHint().expandedTo({hasTitle ? narrowest : -1, -1});
}

void Dialog::showEvent(QShowEvent* event) {
  QDialog::showEvent(event);
  if (event->spontaneous() || windowType() != Qt::Dialog) return;
  chooseDefault();
  const QRect free = screen()->availableGeometry().adjusted(0, 0, 0, -titleHeight);
  const QSize fitting = size().boundedTo(free.size());
  if (fitting == size()) return;
  resize(fitting);
  // Where it can't shrink so far, its end is cut off and not its title.
  move(std::max(std::min(x(), free.right() + 1 - width()), free.left()),
       std::max(std::min(y(), free.bottom() + 1 - height()), free.top()));
}

/// Where a dialog names none it is the first button. Qt would also take that for help, with which
/// the buttons begin on some desktops.
void Dialog::chooseDefault() {
  const auto buttons = findChildren<QPushButton*>();
  if (std::ranges::any_of(buttons, &QPushButton::isDefault)) return;
  QWidget* const start = focusWidget() ? focusWidget() : this;
  QWidget* each = start;
  do {
    each = each->nextInFocusChain();
    auto* const button = qobject_cast<QPushButton*>(each);
    const bool canBe = button && button->autoDefault() && button->focusPolicy() != Qt::NoFocus;
    if (canBe && !isHelp(*button)) return button->setDefault(true);
  } while (each != start);
}

void Dialog::reject() {
  SendMessage(handle(), WM_COMMAND, IDCANCEL);
}

void Dialog::focusFirst() {
  for (QWidget* each = nextInFocusChain(); each != this; each = each->nextInFocusChain()) {
    const bool canTake = each->focusPolicy() & Qt::TabFocus && each->isEnabledTo(this);
    if (!canTake || isHelp(*each) || !isAncestorOf(each) || !each->isVisibleTo(this)) continue;
    each->setFocus(Qt::TabFocusReason);
    if (auto* field = qobject_cast<QLineEdit*>(each)) field->selectAll();
    return;
  }
}

bool Dialog::isInDialog() const {
  const QWidget* each = parentWidget();
  while (each && !qobject_cast<const QDialog*>(each)) each = each->parentWidget();
  return each;
}

void Dialog::keyPressEvent(QKeyEvent* event) {
  if (event->key() == Qt::Key_F1 && event->modifiers() & Qt::ShiftModifier) {
    SendMessage(handle(), WM_COMMAND, cmd::whatsThis);
    return;
  }
  if (event->key() == Qt::Key_F1) {
    const Window* control = around(focusWidget());
    SendMessage(handle(), WM_HELP, control ? control->widget().property("controlId").toInt() : 0);
    return;
  }
  const bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
  if (isPage()) {
    // A page leaves them to the dialog around it; a panel has none.
    if (!enter || isInDialog()) return event->ignore();
    SendMessage(handle(), WM_COMMAND, IDOK);
    return;
  }
  // The button might end a wizard whose page is still being filled in.
  if (enter && property("isWizard").toBool() && qobject_cast<QAbstractSpinBox*>(focusWidget())) {
    focusNextChild();
    return;
  }
  const auto buttons = findChildren<QPushButton*>();
  const bool hasDefault = std::any_of(buttons.begin(), buttons.end(), [](const QPushButton* each) {
    return each->isDefault() && each->isVisible();
  });
  if (enter && !hasDefault) {
    SendMessage(handle(), WM_COMMAND, IDOK);
  } else {
    QDialog::keyPressEvent(event);
  }
}

namespace {

int idOf(QDialogButtonBox::StandardButton button) {
  switch (button) {
    case QDialogButtonBox::Ok:
      return IDOK;
    case QDialogButtonBox::Cancel:
      return IDCANCEL;
    case QDialogButtonBox::Yes:
      return IDYES;
    case QDialogButtonBox::No:
      return IDNO;
    case QDialogButtonBox::Close:
      return IDCLOSE;
    case QDialogButtonBox::Help:
      return IDHELP;
    case QDialogButtonBox::Apply:
      return ID_APPLY_NOW;
    default:
      return 0;
  }
}

/// A new loader looks for the plug-ins of Qt Designer, which nobody here uses and which bring large
/// libraries with them. So this stands before it and hides all plug-ins until it is made.
struct HiddenPlugins {
  HiddenPlugins() { QCoreApplication::setLibraryPaths({}); }
  const QStringList paths = QCoreApplication::libraryPaths();
};

class Loader : private HiddenPlugins, public QUiLoader {
 public:
  explicit Loader(Dialog& dialog) : dialog_(dialog) { QCoreApplication::setLibraryPaths(paths); }

  QWidget* createWidget(const QString& className, QWidget* parent, const QString& name) override {
    if (std::exchange(isOutermost_, false)) {
      if (className != QLatin1String("QDialog")) dialog_.becomePage();
      return &dialog_;
    }
    if (auto control = makeControl(className.toStdString(), nullptr, parent)) {
      return &control.release()->widget();
    }
    return QUiLoader::createWidget(className, parent, name);
  }

 private:
  Dialog& dialog_;
  bool isOutermost_ = true;
};

/// A label is faint as long as its field cannot be used.
class LabelOfField : public QObject {
 public:
  LabelOfField(QLabel& label, QWidget& field) : QObject(&label), label_(label), field_(field) {
    follow();
    field.installEventFilter(this);
  }

 protected:
  bool eventFilter(QObject*, QEvent* event) override {
    if (event->type() == QEvent::EnabledChange) follow();
    return false;
  }

 private:
  void follow() { label_.setEnabled(!field_.testAttribute(Qt::WA_ForceDisabled)); }

  QLabel& label_;
  QWidget& field_;
};

/// The fields of groups that stand below each other begin at one line.
void alignForms(const QBoxLayout& column) {
  std::vector<QWidget*> labels;
  int widest = 0;
  for (int i = 0; i < column.count(); ++i) {
    const QWidget* group = column.itemAt(i)->widget();
    const auto* form = group ? qobject_cast<QFormLayout*>(group->layout()) : nullptr;
    for (int row = 0; form && row < form->rowCount(); ++row) {
      const QLayoutItem* label = form->itemAt(row, QFormLayout::LabelRole);
      if (!label || !label->widget()) continue;
      labels.push_back(label->widget());
      labels.back()->ensurePolished();
      widest = std::max(widest, labels.back()->sizeHint().width());
    }
  }
  for (QWidget* label : labels) label->setMinimumWidth(widest);
}

/// Qt gives labels the first control of that name in the whole window, which may be on another
/// page.
void takeOwnBuddies(const Dialog& dialog) {
  for (QLabel* const label : dialog.findChildren<QLabel*>()) {
    const QWidget* const buddy = label->buddy();
    if (buddy && !dialog.isAncestorOf(buddy))
      label->setBuddy(dialog.findChild<QWidget*>(buddy->objectName()));
  }
}

}  // namespace

void makeControls(QDialogButtonBox& box) {
  const CWinApp* app = AfxGetApp();
  // Qt makes its buttons itself, so each gives its place to one of ours.
  for (QAbstractButton* standard : box.buttons()) {
    const int id = idOf(box.standardButton(standard));
    const auto role = box.buttonRole(standard);
    const QString text = standard->text();
    box.removeButton(standard);
    delete standard;
    if (id == IDHELP && !(app && app->HasHelp(0))) continue;
    auto* button =
        static_cast<QPushButton*>(&makeControl("QPushButton", nullptr, &box).release()->widget());
    button->setText(text);
    button->setProperty("controlId", id);
    box.addButton(button, role);
  }
}

bool loadDialog(const std::filesystem::path& path, Dialog& dialog, int topic) {
  QFile file(path);
  Loader loader(dialog);
  if (!file.open(QFile::ReadOnly) || !loader.load(&file, dialog.parentWidget())) {
    logError("The dialog " + path.string() + " cannot be made: " +
             (file.isOpen() ? loader.errorString() : file.errorString()).toStdString());
    return false;
  }
  const CWinApp* const app = AfxGetApp();
  for (QDialogButtonBox* box : dialog.findChildren<QDialogButtonBox*>()) {
    if (topic != 0 && app && app->HasHelp(topic)) box->addButton(QDialogButtonBox::Help);
    makeControls(*box);
  }
  for (const QVBoxLayout* column : dialog.findChildren<QVBoxLayout*>()) alignForms(*column);
  takeOwnBuddies(dialog);
  for (QLabel* label : dialog.findChildren<QLabel*>()) {
    if (label->buddy()) new LabelOfField(*label, *label->buddy());
  }
  return true;
}

}  // namespace native
