// Numeric boxes with their labels and units, used by dialog and id.

#include <gmock/gmock.h>

#include <QApplication>
#include <QContextMenuEvent>
#include <QMenu>

#include "OpenDialogs.h"
#include "windows/Keys.h"
#include "windows/controls/DlgNumbox.h"
#include "windows/dialogs/CDialog.h"
#include "windows/native/TestInput.h"
#include "windows/native/Window.h"

namespace {

using test_input::key;
using test_input::type;
using testing::ElementsAre;

enum Control { box = 100, caption, unitLabel, unitChoice };

struct MeasureDialog : Scripted<CDialog> {
  MeasureDialog() : Scripted(1) {}
  std::filesystem::path templateFile() const override { return drawn("measure.ui"); }
  bool OnCmdMsg(UINT id, int code, CCmdUI* ui, CommandHandlerInfo* info) override {
    // NBN_TYPE and NBN_KILLFOCUS are left out of the list, so the sequences the tests expect hold
    // neither, even where a test types or leaves the box.
    if (id == box && code != NBN_TYPE && code != NBN_KILLFOCUS) heard.push_back(code);
    if (id == box && code == NBN_CHANGE) GetDlgItem(unitChoice)->EnableWindow(true);
    return CDialog::OnCmdMsg(id, code, ui, info);
  }
  std::vector<int> heard;
};

struct Numbox : OpenDialogs {
  /// With a box for 0 to 100 mm that holds 25.4.
  void inDialog(unsigned style, const std::function<void()>& use,
                const WNumbox::Validator& validator = {}, double scale = 0) {
    // Has to be set before DoModal, which does not return until the script has ended the dialog.
    // The references caught here stay valid for that time, as inDialog is still on the stack.
    dialog.script = [&] {
      EXPECT_TRUE(
          DlgNumboxInitialize(dialog, box, style, caption, unitLabel, unitChoice, validator));
      EXPECT_TRUE(DlgNumboxSetRangeAndUnits(dialog, box,
                                            {.range = {0, 100},
                                             .value = 25.4,
                                             .units = {Unit::millimetre, Unit::inch},
                                             .shownIn = Unit::millimetre,
                                             .scale = scale,
                                             .increment = 1,
                                             .givenIn = Unit::millimetre}));
      // Keys are sent to the dialog and not to the box, so the box must hold the focus before a
      // test types.
      dialog.GetDlgItem(box)->SetFocus();
      settle();
      use();
      // An ASSERT that fails inside use leaves only that lambda, so the dialog is still ended and
      // DoModal returns.
      dialog.EndDialog(IDOK);
    };
    dialog.DoModal();
  }
  void enter(const char* text) {
    key(dialog, 'A', {.control = true});
    type(dialog, text);
    settle();
  }
  double millimetres() { return DlgNumboxGetValue(dialog, box, Unit::millimetre); }

  MeasureDialog dialog;
};

}  // namespace

TEST_F(Numbox, ItsLabelsAndItsListFollowIt) {
  inDialog(NBS_NOUNITNAME, [&] {
    EXPECT_EQ(dialog.GetDlgItemText(box), "25.4");
    EXPECT_EQ(dialog.GetDlgItemText(unitLabel), "mm");
    dialog.GetDlgItem(unitChoice)->SetFocus();
    key(dialog, VK_DOWN);
    settle();
    EXPECT_EQ(DlgNumboxGetUnit(dialog, box), Unit::inch);
    EXPECT_EQ(dialog.GetDlgItemText(box), "1");
    EXPECT_EQ(dialog.GetDlgItemText(unitLabel), units::name(Unit::inch));
    EXPECT_THAT(dialog.heard, ElementsAre(NBN_UNIT));

    DlgNumboxSetWorldScaleAndUnit(dialog, box, Unit::pixel, 10'000'000);  // 10 to a millimetre
    EXPECT_EQ(dialog.GetDlgItemText(box), "254");
    DlgNumboxSetWorldScaleAndUnit(dialog, box, Unit(999), 0);
    EXPECT_EQ(DlgNumboxGetUnit(dialog, box), Unit::pixel);

    DlgNumboxEnable(dialog, box, false);
    for (const int each : {caption, unitLabel, unitChoice}) {
      EXPECT_FALSE(dialog.GetDlgItem(each)->IsWindowEnabled()) << each;
    }
    EXPECT_FALSE(DlgNumboxSetValue(dialog, caption, 1));
  });
}

TEST_F(Numbox, ANumberThatWasTypedAtAScaleComesBackAsItWas) {
  inDialog(0, [&] {
    WNumbox& field = *dialog.GetDlgItem<WNumbox>(box);
    for (const auto& [scale, typed] :
         std::initializer_list<std::pair<double, const char*>>{{1, "0.029 mm"},
                                                               {30, "29 mm"},
                                                               {30, "0.25 mm"},
                                                               {100, "12.5 mm"},
                                                               {0.1, "0.003 mm"}}) {
      // Shown numbers are the kept ones times the scale. At 10000 units to a millimetre, 29 mm at
      // scale 30 is kept as 290000 / 30 = 9666.67 units, no whole number, yet the text must come
      // back as 29 mm.
      field.SetFormat({.range = {0, 1e9}, .unit = Unit::millimetre, .scale = scale});
      enter(typed);
      // As a drawing keeps it.
      field.SetValue(toUnit(field.GetValue()));
      EXPECT_EQ(dialog.GetDlgItemText(box), typed) << scale;
    }
  });
}

TEST_F(Numbox, WhatIsAddedToTheShownValueIsAddedToTheExactOne) {
  inDialog(0, [&] {
    WNumbox& field = *dialog.GetDlgItem<WNumbox>(box);
    // Two decimals hide the end of 252345, which is 25.2345 mm and shows as 25.23 mm. Adding 40
    // must give 252345 + 400000 = 652345 and not 652300.
    field.SetFormat({.range = {0, 1e9}, .unit = Unit::millimetre, .text = {.decimals = 2}});
    for (const auto& [added, sum] : std::initializer_list<std::pair<const char*, double>>{
             {"+40", 652345}, {" - 5 mm", 202345}, {"*2", 504690}, {"", 252345}}) {
      field.SetValue(252345);
      ASSERT_EQ(dialog.GetDlgItemText(box), "25.23 mm");
      key(dialog, VK_END);
      type(dialog, added);
      EXPECT_EQ(field.GetValue(), sum) << added;
    }
    // The same text typed out in full is a new value, so the hidden digits are gone: 25.23 * 10000
    // = 252300.
    enter("25.23 mm");
    EXPECT_EQ(field.GetValue(), 252300);
  });
}

TEST_F(Numbox, ItFollowsItsDefaultUnitUntilAnotherIsChosen) {
  const auto choose = [this](const QString& unit) {
    // Posted before the menu is asked for, because sending that event may not return until the
    // menu has closed. The name is copied into the function, which runs later.
    PostMessage(dialog.GetSafeHwnd(), later, std::function<void()>([unit] {
                  QWidget* const open = QApplication::activePopupWidget();
                  QStringList ticked;
                  // findChildren gives the menus below the popup and not the popup itself, so the
                  // units are looked for in its submenus.
                  for (const QMenu* const menu : open->findChildren<QMenu*>()) {
                    for (QAction* const entry : menu->actions()) {
                      if (entry->isChecked()) ticked += entry->text();
                    }
                    for (QAction* const entry : menu->actions()) {
                      if (entry->text() == unit) entry->trigger();
                    }
                  }
                  EXPECT_EQ(ticked.size(), 1) << ticked.join(", ").toStdString();
                  open->close();
                }));
    QWidget& field = *native::widgetOf(dialog.GetDlgItem(box));
    QContextMenuEvent asked(QContextMenuEvent::Keyboard, {}, field.mapToGlobal(QPoint()));
    QApplication::sendEvent(&field, &asked);
    settle();
  };
  const auto nameOf = [](Unit unit) {
    return QString::fromStdString(units::name(unit, units::Form::full));
  };
  inDialog(NBS_DEFAULTUNIT, [&] {
    WNumbox& field = *dialog.GetDlgItem<WNumbox>(box);
    EXPECT_TRUE(field.SetDefaultUnit(Unit::inch));
    EXPECT_FALSE(field.SetDefaultUnit(Unit(999)));
    EXPECT_EQ(dialog.GetDlgItemText(box), "1 in");
    choose(nameOf(Unit::millimetre));
    // Millimetre was chosen by hand, so a new default no longer moves the box. Choosing the
    // Default entry below ties it to the default again.
    field.SetDefaultUnit(Unit::point);
    EXPECT_EQ(field.format().unit, Unit::millimetre);
    choose("Default (" + nameOf(Unit::point) + ")");
    field.SetDefaultUnit(Unit::inch);
    EXPECT_EQ(field.format().unit, Unit::inch);
    // The shown unit changes four times, but only two changes are told, as many as there were
    // choices in the menu.
    EXPECT_THAT(dialog.heard, ElementsAre(NBN_UNIT, NBN_UNIT));
  });
}

TEST_F(Numbox, StepsAreToldOneByOneAndADragOnlyAtItsEnd) {
  inDialog(0, [&] {
    key(dialog, VK_UP);
    settle();
    EXPECT_NEAR(millimetres(), 26.4, 1e-6);
    EXPECT_THAT(std::exchange(dialog.heard, {}), ElementsAre(NBN_STEP, NBN_CHANGE, NBN_ENDSPIN));

    CWnd& field = *dialog.GetDlgItem(box);
    const int arrows = field.GetClientRect().right - 4;
    test_input::press(field, {arrows, 3});
    settle();
    // Pressing may already step once, so the list is cleared and the value read anew before the
    // drag is measured.
    dialog.heard.clear();
    const double pressed = millimetres();
    test_input::move(field, {arrows, 3 - 20});
    test_input::release(field, {arrows, 3 - 20});
    settle();
    // Dragging 20 pixels up must add at least 10 steps of 1 mm, yet gives one NBN_CHANGE and no
    // NBN_STEP.
    EXPECT_GE(millimetres(), pressed + 10 - 1e-6);
    EXPECT_THAT(std::exchange(dialog.heard, {}), ElementsAre(NBN_CHANGE, NBN_ENDSPIN));

    // One for objects that differ has no value to begin at.
    dialog.GetDlgItem<WNumbox>(box)->SetAmbiguous();
    key(dialog, VK_UP);
    settle();
    EXPECT_TRUE(dialog.GetDlgItem<WNumbox>(box)->IsAmbiguous());
    EXPECT_THAT(dialog.heard, ElementsAre());
  });
}

TEST_F(Numbox, AnyNumberOfQuickClicksMeansTheWholeValue) {
  inDialog(0, [&] {
    CWnd& field = *dialog.GetDlgItem(box);
    const PixelPoint digits{8, field.GetClientRect().bottom / 2};
    // These add up to four quick presses, and the text typed next must still replace the whole
    // value: 50/2 gives 25.
    test_input::click(field, digits);
    test_input::doubleClick(field, digits);
    test_input::click(field, digits);
    type(dialog, "50/2");
    key(dialog, VK_TAB);
    settle();
    EXPECT_DOUBLE_EQ(millimetres(), 25);
  });
}

TEST_F(Numbox, TabLeadsToWhatTheTypedValueEnables) {
  inDialog(0, [&] {
    CWnd& next = *dialog.GetDlgItem(unitChoice);
    next.EnableWindow(false);
    enter("30");
    // OnCmdMsg enables the list at NBN_CHANGE. Had Tab looked for the next control before that was
    // told, it would have passed over the list.
    key(dialog, VK_TAB);
    settle();
    EXPECT_EQ(CWnd::GetFocus(), &next);
  });
}

TEST_F(Numbox, AScaledBoxShowsAndTakesMultiplesAndAsksItsValidator) {
  // Rounds to whole millimetres in the caller's variable and refuses zero, which also catches
  // lengths under half a millimetre.
  const auto onlyWhole = [](double& value, Unit) {
    value = std::round(value / unitsPerMillimetre) * unitsPerMillimetre;
    return value != 0;
  };
  inDialog(
      NBS_SCALED,
      [&] {
        EXPECT_EQ(dialog.GetDlgItemText(box), "254 mm");
        // 52 at scale 10 means 5.2 mm, which the validator rounds to 5. Below, 3 means 0.3 mm,
        // which rounds to 0 and is refused, so the 5 mm stay, and 2000 means 200 mm and is cut to
        // the upper limit of 100.
        enter("52");
        EXPECT_DOUBLE_EQ(millimetres(), 5);
        for (const auto& [typed, nearest] : {std::pair("3", 5), std::pair("2000", 100)}) {
          enter(typed);
          EXPECT_DOUBLE_EQ(millimetres(), nearest) << typed;
          EXPECT_THAT(dialog.GetDlgItem<WNumbox>(box)->refusal(), testing::StartsWith("Width: "));
        }
        DlgNumboxSetScale(dialog, box, NumboxScale::shown, 0);
        EXPECT_EQ(dialog.GetDlgItemText(box), "100 mm");
      },
      onlyWhole, 10);
}
