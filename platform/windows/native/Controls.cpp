// The classes that dialogs in Qt Designer may use, and what each tells its dialog.

#include <QCheckBox>
#include <QFrame>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>
#include <QListView>
#include <QListWidget>
#include <QPlainTextEdit>
#include <QProgressBar>
#include <QPushButton>
#include <QRadioButton>
#include <QScrollBar>
#include <QSignalBlocker>
#include <QSlider>
#include <QStackedWidget>
#include <QToolButton>
#include <QTreeView>

#include "windows/controls/CButton.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CListBox.h"
#include "windows/controls/CProgressCtrl.h"
#include "windows/controls/CSliderCtrl.h"
#include "windows/controls/CSpinButtonCtrl.h"
#include "windows/controls/CStatic.h"
#include "windows/native/Canvas.h"
#include "windows/native/CheckTree.h"
#include "windows/native/ComboBox.h"
#include "windows/native/Control.h"
#include "windows/native/Grid.h"
#include "windows/native/HypertextControl.h"
#include "windows/native/IconsView.h"
#include "windows/native/ListView.h"
#include "windows/native/NumberField.h"
#include "windows/native/NumericBox.h"
#include "windows/native/RowsView.h"
#include "windows/native/SheetView.h"
#include "windows/native/Splitter.h"
#include "windows/native/TabBar.h"
#include "windows/native/TreeWidget.h"
#include "windows/native/ValueSlider.h"

namespace native {

namespace {

using Made = std::unique_ptr<Window>;

// Serves all kinds of buttons. The focus codes go to Control, which tells them when the focus
// comes and goes; only the click is connected here.
template <class Widget>
Made makeButton(CWnd* object, QWidget* parent) {
  using Button = Control<Widget, CButton>;
  auto button = std::make_unique<Button>(object, parent,
                                         typename Button::FocusCodes{BN_SETFOCUS, BN_KILLFOCUS});
  // The lambda needs a plain pointer, since the unique_ptr is handed to the caller. With the
  // button as context too, the connection ends together with it.
  Button* const made = button.get();
  QObject::connect(made, &Widget::clicked, made, [made] { made->tell(BN_CLICKED); });
  // A group box can be clicked like a button and also holds other controls, so it alone gets the
  // mark that makeGroup sets.
  if constexpr (std::is_same_v<Widget, QGroupBox>) made->isGroup = true;
  return button;
}

// Returns the full type instead of Made, so that makeText can go on setting up the field before it
// is handed out as a Window.
template <class Widget, class Object>
std::unique_ptr<Control<Widget, Object>> makeField(CWnd* object, QWidget* parent) {
  using Field = Control<Widget, Object>;
  auto field = std::make_unique<Field>(object, parent,
                                       typename Field::FocusCodes{EN_SETFOCUS, EN_KILLFOCUS});
  Field* const made = field.get();
  // Qt emits textChanged for text set by the program too, so EN_CHANGE does not prove that the
  // user typed.
  QObject::connect(made, &Widget::textChanged, made, [made] { made->tell(EN_CHANGE); });
  return field;
}

/// Qt limits only the length of single lines.
void keepWithinLimit(QPlainTextEdit& field) {
  // Runs after each change of the document and takes out what exceeds the limit, from the end of
  // the inserted part. Text that was there before stays, wherever the insertion took place.
  QObject::connect(field.document(), &QTextDocument::contentsChange, &field,
                   [&field](int position, int, int added) {
                     // A field without the property gives 0 here, which means no limit.
                     const int limit = field.property("maxLength").toInt();
                     // characterCount includes the paragraph end that every document has, hence
                     // the 1 less.
                     const int excess = field.document()->characterCount() - 1 - limit;
                     // Deleting adds nothing and is let through, even if the text is still too
                     // long afterwards.
                     if (limit <= 0 || excess <= 0 || added == 0) return;
                     QTextCursor cursor(field.document());
                     // With a limit of 10, 5 characters pasted at position 3 into a text of 8 make
                     // 13, an excess of 3. Positions 5 to 8 are removed and the first 2 pasted
                     // characters stay. If the text was too long already, the excess can be larger
                     // than what was added; the 0 then keeps the cut within the insertion.
                     cursor.setPosition(position + std::max(added - excess, 0));
                     cursor.setPosition(position + added, QTextCursor::KeepAnchor);
                     cursor.removeSelectedText();
                   });
}

Made makeText(CWnd* object, QWidget* parent) {
  auto field = makeField<QPlainTextEdit, CEdit>(object, parent);
  // Tab leads to the next control of the dialog instead of being written into the text.
  field->setTabChangesFocus(true);
  keepWithinLimit(*field);
  return field;
}

// Each signal of the list becomes one code for the dialog. A click can cause several of them, such
// as LBN_SELCHANGE and LBN_CLICKED, so handlers must not take them for separate actions.
Made makeListBox(CWnd* object, QWidget* parent) {
  using List = Control<QListWidget, CListBox>;
  auto list = std::make_unique<List>(object, parent, List::FocusCodes{LBN_SETFOCUS, LBN_KILLFOCUS});
  List* const made = list.get();
  QObject::connect(made, &QListWidget::itemSelectionChanged, made,
                   [made] { made->tell(LBN_SELCHANGE); });
  QObject::connect(made, &QListWidget::itemDoubleClicked, made, [made] { made->tell(LBN_DBLCLK); });
  QObject::connect(made, &QListWidget::itemChanged, made, [made] { made->tell(LBN_CHECKCHANGE); });
  QObject::connect(made, &QListWidget::itemClicked, made, [made] { made->tell(LBN_CLICKED); });
  // One that is told where the pointer is follows it, like a menu.
  QObject::connect(made, &QListWidget::itemEntered, made, [made](QListWidgetItem* item) {
    // Qt also emits itemEntered without mouse tracking while a button is held down, so the test
    // keeps ordinary lists from following a drag. Where the current entry moves, the selection
    // usually does too, and LBN_SELCHANGE follows.
    if (made->hasMouseTracking()) made->setCurrentItem(item);
  });
  return list;
}

// Translates the actions of Qt's sliders to the codes of scroll messages. The names with up and
// down serve horizontal sliders as well; the message tells the direction. Dragging the handle ends
// in the default case.
int scrollCode(int action) {
  switch (action) {
    case QAbstractSlider::SliderSingleStepSub:
      return SB_LINEUP;
    case QAbstractSlider::SliderSingleStepAdd:
      return SB_LINEDOWN;
    case QAbstractSlider::SliderPageStepSub:
      return SB_PAGEUP;
    case QAbstractSlider::SliderPageStepAdd:
      return SB_PAGEDOWN;
    case QAbstractSlider::SliderToMinimum:
      return SB_TOP;
    case QAbstractSlider::SliderToMaximum:
      return SB_BOTTOM;
    default:
      return SB_THUMBTRACK;
  }
}

template <class Widget, class Object>
Made makeSlider(CWnd* object, QWidget* parent) {
  auto slider = std::make_unique<Control<Widget, Object>>(object, parent);
  auto* const made = slider.get();
  // Sliders do not use tell: the owner gets a scroll message with the code, the position and the
  // slider's handle. Without an owner nothing is sent.
  const auto scroll = [made](int code) {
    const UINT message = made->orientation() == Qt::Vertical ? WM_VSCROLL : WM_HSCROLL;
    if (const Window* owner = made->owner()) {
      // When actionTriggered comes, Qt has moved sliderPosition but not yet value. After a single
      // step from 10 to 11 the owner hears SB_LINEDOWN with 11, while value() still answers 10.
      SendMessage(owner->handle(), message, {code, made->sliderPosition()}, made->handle());
    }
  };
  QObject::connect(made, &QAbstractSlider::actionTriggered, made,
                   [scroll](int action) { scroll(scrollCode(action)); });
  // Letting go of the handle sends the final position first and then the end of scrolling. Steps
  // by key or arrow do not come through here.
  QObject::connect(made, &QAbstractSlider::sliderReleased, made, [scroll] {
    scroll(SB_THUMBPOSITION);
    scroll(SB_ENDSCROLL);
  });
  return slider;
}

Made makeLabel(CWnd* object, QWidget* parent) {
  // By default Qt guesses from the text itself whether it is markup, so the format has to be
  // fixed.
  auto label = std::make_unique<Control<QLabel, CStatic>>(object, parent);
  // Names of files and styles may hold what looks like markup.
  label->setTextFormat(Qt::PlainText);
  return label;
}

// For widgets that hold others. Their object is a bare CWnd and no signal is connected.
template <class Widget>
Made makeGroup(CWnd* object, QWidget* parent) {
  auto group = std::make_unique<Control<Widget, CWnd>>(object, parent);
  group->isGroup = true;
  return group;
}

// The kind is a template argument, not a parameter, so that both variants fit the signature of the
// table in makeControl.
template <bool isTree>
Made makeRows(CWnd* object, QWidget* parent) {
  return std::make_unique<RowsView>(object, parent, isTree);
}

// For classes that need nothing beyond their constructor; those with signals to pass on connect
// them there, as ComboBox does.
template <class Widget>
Made makePlain(CWnd* object, QWidget* parent) {
  return std::make_unique<Widget>(object, parent);
}

}  // namespace

// Looks up the maker by the exact name, including upper and lower case, and calls it. A new
// control needs an entry here and a maker with the signature of Make.
std::unique_ptr<Window> makeControl(std::string_view designerClass, CWnd* object, QWidget* parent) {
  using Make = Made (*)(CWnd*, QWidget*);
  // Built at the first call and kept. The keys are views of string literals, which last as long as
  // the program.
  static const std::unordered_map<std::string_view, Make> controls{
      {"QPushButton", makeButton<QPushButton>},
      {"QToolButton", makeButton<QToolButton>},
      {"QCheckBox", makeButton<QCheckBox>},
      {"QRadioButton", makeButton<QRadioButton>},
      {"QGroupBox", makeButton<QGroupBox>},
      {"QLabel", makeLabel},
      {"QLineEdit",
       [](CWnd* object, QWidget* parent) -> Made {
         // makeField returns a pointer to its own field type and so does not fit Make; the lambda
         // converts the result to Made.
         return makeField<QLineEdit, CEdit>(object, parent);
       }},
      {"QPlainTextEdit", makeText},
      {"QSpinBox",
       [](CWnd* object, QWidget* parent) -> Made {
         return makeField<NumberField, CSpinButtonCtrl>(object, parent);
       }},
      {"QListWidget", makeListBox},
      {"QComboBox", makePlain<ComboBox>},
      {"NumericBox", makePlain<NumericBox>},
      {"QTableWidget", makePlain<Grid>},
      {"QTreeWidget", makePlain<TreeWidget>},
      {"CheckTree", makePlain<CheckTree>},
      {"ValueSlider", makePlain<ValueSlider>},
      {"QTreeView", makePlain<ListView<QTreeView>>},
      {"QListView", makePlain<ListView<QListView>>},
      {"RowIcons", makePlain<IconsView>},
      {"RowTree", makeRows<true>},
      {"RowTable", makeRows<false>},
      {"RowSheet", makePlain<SheetView>},
      {"QTabBar", makePlain<TabBar>},
      {"QSlider", makeSlider<QSlider, CSliderCtrl>},
      {"QScrollBar", makeSlider<QScrollBar, CScrollBar>},
      {"QProgressBar", makePlain<Control<QProgressBar, CProgressCtrl>>},
      {"Hypertext", makePlain<HypertextControl>},
      {"QWidget", makeGroup<QWidget>},
      {"QFrame", makeGroup<QFrame>},
      // A page that is made in it fills it.
      {"QStackedWidget", makeGroup<QStackedWidget>},
      {"QSplitter", makePlain<Splitter>},
      // A window that the program paints itself.
      {"Canvas", makePlain<Canvas>},
  };
  const auto found = controls.find(designerClass);
  return found == controls.end() ? nullptr : found->second(object, parent);
}

}  // namespace native
