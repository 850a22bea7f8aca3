/*
 * Runs real dialogs with simulated keys and clicks and checks what they return, what their members
 * hold and which commands they heard. CopiesDialog is the common one: its members go into the
 * controls when it opens and come back when it is accepted. DoModal blocks, so the script of a
 * dialog does the work inside and has to end it, by a key or by EndDialog. What must happen inside
 * a menu, a message box or a page that pops up is posted before that opens, and its own loop then
 * runs it. The last tests do the same with file dialogs and message boxes.
 */
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QMenu>
#include <QMouseEvent>
#include <QWidget>
#include <QWindow>
#include <fstream>

#include "base/Folders.h"
#include "names/texts/start.h"
#include "platform/windows/OpenDialogs.h"
#include "windows/Keys.h"
#include "windows/PressedKeys.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/CTreeCtrl.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CFileDialog.h"
#include "windows/dialogs/PopUp.h"
#include "windows/menus/CMenu.h"
#include "windows/menus/PopUpSlider.h"
#include "windows/native/Focus.h"
#include "windows/native/TestInput.h"
#include "windows/native/Window.h"

namespace {

using test_input::click;
using test_input::key;
using test_input::type;

// Counted on from 100, so width is 105. The numbers have to be those in the template.
enum Control { name = 100, copies, sorted, paper, pages, width, options = 110 };

constexpr UINT menuCommand = 1001, greyCommand = 1002;

struct CopiesDialog : Scripted<CDialog> {
  std::string nameValue = "Bearing";
  int copiesValue = 2;
  int sortedValue = BST_CHECKED;
  std::string paperValue = "A4";
  // Lengths are in ten-thousandths of a millimetre.
  double widthValue = 250'000;  // 25 mm
  std::vector<std::string> heard;

  // The script keeps a pointer to this object, so the dialog must stay where it was made.
  explicit CopiesDialog(std::function<void(CopiesDialog&)> run) : Scripted(1) {
    script = [this, run] { run(*this); };
  }

  std::filesystem::path templateFile() const override { return drawn("copies.ui"); }
  bool OnInitDialog() override {
    // The papers have to be in the list before the base class fills the controls, or there would
    // be no A4 to select.
    for (const char* each : {"A3", "A4", "A5"}) GetDlgItem<CComboBox>(paper)->AddString(each);
    auto* tree = GetDlgItem<CTreeCtrl>(pages);
    // Marked as having children while it has none, so that it can be opened; the handler for
    // TVN_ITEMEXPANDING then adds the layer.
    tree->SetItemHasChildren(tree->InsertItem("Page 1"));
    tree->InsertItem("Locked");
    GetDlgItem<WNumbox>(width)->Initialize(
        {.range = {0, 1'000'000}, .unit = Unit::millimetre, .increment = 10'000}, 0);
    CDialog::OnInitDialog();
    // Filling the controls may itself send changes. From here on, heard holds only what happens in
    // the test.
    heard.clear();
    return true;
  }
  // Serves both directions. The limit on the name also keeps the field from taking more than 12
  // characters.
  void DoDataExchange(CDataExchange& dx) override {
    DDX_Text(dx, name, nameValue);
    DDV_MaxChars(dx, name, nameValue, 12);
    DDX_Text(dx, copies, copiesValue);
    DDX_Check(dx, sorted, sortedValue);
    DDX_CBString(dx, paper, paperValue);
    DDX_SpinCtrl(dx, width, widthValue);
  }
  const MessageMap& GetMessageMap() const override {
    // Built once and shared by all dialogs of this class, which is why the handlers capture
    // nothing and get the dialog as self.
    static const auto map =
        MessageMapOf<CopiesDialog>(CDialog::GetMessageMap())
            .command(sorted, [](CopiesDialog& self) { self.heard.push_back("sorted"); })
            .control(EN_CHANGE, name, [](CopiesDialog& self) { self.heard.push_back("name"); })
            .control(CBN_SELCHANGE, paper,
                     [](CopiesDialog& self) { self.heard.push_back("paper"); })
            .control(NBN_CHANGE, width, [](CopiesDialog& self) { self.heard.push_back("width"); })
            .command(menuCommand, [](CopiesDialog& self) { self.heard.push_back("menu"); })
            .update(greyCommand, [](CopiesDialog&, CCmdUI& ui) { ui.Enable(false); })
            .notify(TVN_SELCHANGING, pages,
                    [](CopiesDialog& self, NMTREEVIEW& change) {
                      // True refuses the new choice.
                      return self.tree().GetItemText(change.item) == "Locked";
                    })
            .notify(TVN_ITEMEXPANDING, pages, [](CopiesDialog& self, NMTREEVIEW& branch) {
              self.tree().InsertItem("Layer 1", branch.item);
            });
    return map;
  }
  CTreeCtrl& tree() { return *GetDlgItem<CTreeCtrl>(pages); }
};

using Dialogs = OpenDialogs;

}  // namespace

TEST_F(Dialogs, OpenNoLargerThanTheScreen) {
  struct LargeDialog : CopiesDialog {
    using CopiesDialog::CopiesDialog;
    bool OnInitDialog() override {
      // Done before the base class opens the dialog, so that the size it is to be held to is
      // already far too large.
      MoveWindow({-50, -50, 9000, 9000});
      return CopiesDialog::OnInitDialog();
    }
  };
  LargeDialog dialog([](CopiesDialog& self) {
    const PixelRect screen = CWnd::GetWorkArea({}), place = self.GetWindowRect();
    EXPECT_EQ(place.width(), screen.width());
    // The title needs room too.
    EXPECT_LT(place.height(), screen.height());
    EXPECT_GE(place.top, screen.top);
    EXPECT_LE(place.bottom, screen.bottom);
    self.EndDialog(IDOK);
  });
  EXPECT_EQ(dialog.DoModal(), IDOK);
}

TEST_F(Dialogs, EnterPressesNoHelpButtonWhereThatComesFirst) {
  struct Helpful : Scripted<CDialog> {
    using Scripted::Scripted;
    std::filesystem::path templateFile() const override { return drawn("helpful.ui"); }
  } dialog(1);
  app.hasHelp = true;
  dialog.script = [&] {
    ASSERT_TRUE(dialog.GetDlgItem(IDHELP));
    // Without this order in the template the test would prove nothing, since Enter might take the
    // first button.
    EXPECT_LT(dialog.GetDlgItem(IDHELP)->GetWindowRect().left,
              dialog.GetDlgItem(IDCLOSE)->GetWindowRect().left);
    key(dialog, VK_RETURN);
    // If Enter did press Help, the dialog would still be open. It is then ended with another
    // result, so the test fails and doesn't hang.
    if (dialog.IsWindowVisible()) dialog.EndDialog(IDOK);
  };
  EXPECT_EQ(dialog.DoModal(), IDCANCEL);
}

TEST_F(Dialogs, ShowTheirValuesAndTakeWhatTheUserMakesOfThem) {
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    EXPECT_EQ(self.GetWindowText(), loadString(texts::programName));
    EXPECT_EQ(self.GetDlgItemText(name), "Bearing");
    // The second entry, A4, as the member says.
    EXPECT_EQ(self.GetDlgItem<CComboBox>(paper)->GetCurSel(), 1);
    // The first field has the focus, with its text selected.
    type(self, "Wheel 12345678");
    key(self, VK_TAB);
    type(self, "3+4");
    // The click switches the box off, as it was on at the start.
    click(*self.GetDlgItem(sorted), {8, 8});
    self.GetDlgItem(paper)->SetFocus();
    key(self, VK_DOWN);
    key(self, VK_RETURN);
    settle();
  });
  EXPECT_EQ(dialog.DoModal(), IDOK);
  // "Wheel " has six characters, so six of the eight digits fit.
  EXPECT_EQ(dialog.nameValue, "Wheel 123456");
  // The field was given a sum, 3+4, and the member gets its result.
  EXPECT_EQ(dialog.copiesValue, 7);
  EXPECT_EQ(dialog.sortedValue, BST_UNCHECKED);
  EXPECT_EQ(dialog.paperValue, "A5");
  // One change for each character that was taken. The two beyond the limit send none, and the
  // selected text goes with the first.
  EXPECT_EQ(std::count(dialog.heard.begin(), dialog.heard.end(), "name"), 12);
  EXPECT_EQ(dialog.heard[dialog.heard.size() - 2], "sorted");
  EXPECT_EQ(dialog.heard.back(), "paper");
}

TEST_F(Dialogs, KeysOfMacrosComeWhenTheUsersWouldAndWhereHeWorks) {
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    ASSERT_TRUE(raiseWindow(self.GetWindowText()));
    EXPECT_FALSE(raiseWindow("Nowhere"));
    // The keys are only put in a queue here. They come when the dialog next waits for input: Nu
    // replaces the selected name, Tab leads to the copies and Enter accepts.
    ASSERT_TRUE(pressKeys({{.text = "N"}, {.text = "u"}, {VK_TAB}, {.text = "5"}, {VK_RETURN}}));
    // What the user presses meanwhile is thrown away.
    messageLoop::dropInput();
    // Still the old text: none of the keys has come yet, and the call above must not have thrown
    // them away.
    EXPECT_EQ(self.GetDlgItemText(name), "Bearing");
  });
  EXPECT_EQ(dialog.DoModal(), IDOK);
  EXPECT_FALSE(areKeysToCome());
  EXPECT_EQ(dialog.nameValue, "Nu");
  EXPECT_EQ(dialog.copiesValue, 5);
}

TEST_F(Dialogs, WhatIsTypedDuringWorkThatNobodyHasAskedForComesAfterIt) {
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    test_input::postKey(self, VK_TAB);
    test_input::postKey(self, VK_ESCAPE);
    test_input::postKey(self, VK_TAB);
    // The first call takes the three waiting keys and keeps them for later. The second finds
    // nothing new, and the focus hasn't moved.
    EXPECT_TRUE(messageLoop::keepInput());
    EXPECT_FALSE(messageLoop::keepInput());
    EXPECT_TRUE(self.GetDlgItem(name)->HasFocus());
    messageLoop::pump();
    // Two tabs lead from the name over the copies to this box. The Escape between them was left
    // out, or the dialog would have been cancelled.
    EXPECT_TRUE(self.GetDlgItem(sorted)->HasFocus());
    key(self, VK_RETURN);
  });
  EXPECT_EQ(dialog.DoModal(), IDOK);
}

TEST_F(Dialogs, StayOpenWhileAValueIsWrongAndLeaveMembersAloneOnCancel) {
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    // Not a number, so Enter brings up a message, which the test application answers by itself,
    // and the focus goes to the field that is wrong.
    self.SetDlgItemText(copies, "many");
    key(self, VK_RETURN);
    settle();
    EXPECT_TRUE(self.IsWindowVisible());
    EXPECT_TRUE(self.GetDlgItem(copies)->HasFocus());
    key(self, VK_ESCAPE);
    settle();
  });
  EXPECT_EQ(dialog.DoModal(), IDCANCEL);
  // The one message is from Enter. Escape must close the dialog without checking the value, which
  // is still wrong.
  EXPECT_EQ(app.messages.size(), 1u);
  EXPECT_EQ(dialog.copiesValue, 2);
}

TEST_F(Dialogs, ATreeIsFilledAsItOpensAndKeepsItsChoiceWhenRefused) {
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    CTreeCtrl& tree = self.tree();
    const HTREEITEM page = tree.GetRootItem();
    const PixelRect row = tree.GetItemRect(page);
    // Near the right end of the row, away from the sign that opens the branch, so that the click
    // only selects.
    click(tree, {row.right - 5, row.top + 5});
    key(self, VK_RIGHT);
    settle();
    EXPECT_EQ(tree.GetSelectedItem(), page);
    EXPECT_EQ(tree.GetItemText(tree.GetChildItem(page)), "Layer 1");

    const HTREEITEM locked = tree.GetNextSiblingItem(page);
    const PixelRect lockedRow = tree.GetItemRect(locked);
    click(tree, {lockedRow.right - 5, lockedRow.top + 5});
    settle();
    // The handler has refused the locked item, so the page is still the chosen one.
    EXPECT_EQ(tree.GetSelectedItem(), page);

    tree.DeleteItem(page);
    // The handle outlives its item: asking for its text gives an empty one.
    EXPECT_EQ(tree.GetItemText(page), "");
    // The layer went with its page, and only the locked item is left.
    EXPECT_EQ(tree.GetCount(), 1);
    self.EndDialog(5);
  });
  EXPECT_EQ(dialog.DoModal(), 5);
}

TEST_F(Dialogs, ANarrowNumericBoxDropsZerosAndNeverADigitThatCounts) {
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    auto& box = *self.GetDlgItem<WNumbox>(width);
    box.SetValue(691'230);
    // Four decimals are possible; the last one is a zero here and is left out.
    EXPECT_EQ(self.GetDlgItemText(width), "69.123 mm");
    // Too narrow for the whole number. The box must still show every digit, since a shortened
    // number would look like another value.
    box.MoveWindow({0, 0, 40, 24});
    box.SetValue(681'230);
    EXPECT_EQ(self.GetDlgItemText(width), "68.123 mm");
    EXPECT_EQ(box.GetValue(), 681'230);
    self.EndDialog(IDOK);
  });
  dialog.DoModal();
}

TEST_F(Dialogs, ANumericBoxTakesUnitsAndSumsAndNothingElse) {
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    auto& box = *self.GetDlgItem<WNumbox>(width);
    EXPECT_EQ(self.GetDlgItemText(width), "25 mm");
    box.SetFocus();
    EXPECT_TRUE(native::isTextBeingTyped());
    // An inch is 25.4 mm, and 4.6 more make 30. The dialog hears of it once, when the field is
    // left, and not for each character.
    type(self, "1 in + 4.6");
    key(self, VK_TAB);
    settle();
    EXPECT_EQ(self.GetDlgItemText(width), "30 mm");
    EXPECT_EQ(self.heard, std::vector<std::string>{"width"});

    // A step with the key: told once when it is let go.
    box.SetFocus();
    key(self, VK_UP);
    settle();
    // One increment is 10'000, so 30 mm become 31.
    EXPECT_EQ(box.GetValue(), 310'000);
    EXPECT_EQ(self.heard.size(), 2u);

    // The rows build on each other. The minus and the x are not taken, the unfinished sum leaves
    // the 12 mm of the row before, and the last is held to the upper limit of 100 mm.
    struct {
      const char* typed;
      const char* shown;
    } const refused[] = {{"-5", "5 mm"}, {"12x", "12 mm"}, {"3+", "12 mm"}, {"9999", "100 mm"}};
    for (const auto& [typed, shown] : refused) {
      box.SetFocus();
      type(self, typed);
      key(self, VK_TAB);
      settle();
      EXPECT_EQ(self.GetDlgItemText(width), shown) << typed;
    }

    // The value changes with another one: what is typed still replaces all of it.
    box.SetFocus();
    box.SetValue(702'570);
    type(self, "8");
    key(self, VK_TAB);
    settle();
    EXPECT_EQ(self.GetDlgItemText(width), "8 mm");

    // Enter with a wrong value leaves the dialog open, and so does a click on OK.
    box.SetFocus();
    type(self, "5000");
    key(self, VK_RETURN);
    settle();
    EXPECT_TRUE(self.IsWindowVisible());
    type(self, "5000");
    click(*self.GetDlgItem(IDOK), {10, 10});
    settle();
    EXPECT_TRUE(self.IsWindowVisible());
    // Two attempts to accept, by Enter and by click, but only one message.
    EXPECT_EQ(app.messages.size(), 1u);
    EXPECT_TRUE(box.HasFocus());
    // Who has been told goes on with the nearest value that is allowed.
    type(self, "5000");
    key(self, VK_RETURN);
    key(self, VK_RETURN);
  });
  EXPECT_EQ(dialog.DoModal(), IDOK);
  EXPECT_EQ(app.messages.size(), 1u);
  // 5000 mm is beyond the range, so the member gets the upper limit, 100 mm.
  EXPECT_EQ(dialog.widthValue, 1'000'000);
}

TEST_F(Dialogs, AMenuSendsWhatIsChosenAndGreysWhatMakesNoSense) {
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    CMenu menu;
    menu.AppendMenu(greyCommand, "Grey");
    menu.AppendSeparator();
    menu.AppendMenu(menuCommand, "Count & check");
    // The menu blocks until it closes, so the keys have to be posted before it opens; they run in
    // its own loop. keys is copied, as the call here is over by then.
    const auto press = [&](std::vector<int> keys) {
      PostMessage(self.GetSafeHwnd(), later, std::function<void()>([&self, keys] {
                    for (const int each : keys) key(self, each);
                  }));
    };
    // The first Enter falls on the grey entry and must do nothing. The next Down passes over the
    // separator to the command that can be chosen.
    press({VK_DOWN, VK_RETURN, VK_DOWN, VK_RETURN});
    EXPECT_EQ(menu.TrackPopupMenu(self, {20, 20}), menuCommand);
    EXPECT_EQ(self.heard, std::vector<std::string>{"menu"});
    press({VK_ESCAPE});
    // Nothing chosen gives 0.
    EXPECT_EQ(menu.TrackPopupMenu(self, {20, 20}), 0u);

    std::vector<int> followed;
    // The slider starts at 40 and each key adds 1. Escape closes it, and the value reached stays.
    press({VK_RIGHT, VK_RIGHT, VK_ESCAPE});
    EXPECT_EQ(trackPopUpSlider(self, {10, 10, 60, 30}, {0, 100, 40},
                               [&](int now) { followed.push_back(now); }),
              42);
    EXPECT_EQ(followed, (std::vector<int>{41, 42}));
    self.EndDialog(IDOK);
  });
  EXPECT_EQ(dialog.DoModal(), IDOK);
}

TEST_F(Dialogs, APageThatPoppedUpMakesWayForWhatOpensAfterIt) {
  struct Page : CDialog {
    using CDialog::CDialog;
    std::filesystem::path templateFile() const override { return drawn("page.ui"); }
    // Whoever waits for it asks what was done.
    void OnCancel() override {}
  };
  CopiesDialog dialog([&](CopiesDialog& self) {
    settle();
    Page first(2), second(2);
    ASSERT_TRUE(first.Create(2, &self) && second.Create(2, &self));
    // Both pages wait for this, so setting it once lets the inner loop end and then the outer one.
    bool isOver = false;
    const auto popUp = [&](Page& page) {
      trackPopUp(page, {10, 10, 60, 30}, [&isOver] { return isOver; });
    };
    CopiesDialog other([&](CopiesDialog& asking) {
      EXPECT_FALSE(second.IsWindowVisible());
      asking.EndDialog(IDOK);
    });
    // Runs in the loop of the second page, when the first has already made way. The dialog that it
    // opens must in turn have hidden the second.
    const std::function<void()> ask = [&] {
      EXPECT_FALSE(first.IsWindowVisible());
      EXPECT_TRUE(second.IsWindowVisible());
      EXPECT_EQ(other.DoModal(), IDOK);
      isOver = true;
    };
    // As two quick clicks do that a busy program gets at once.
    PostMessage(self.GetSafeHwnd(), later, std::function<void()>([&] {
                  // Posted before the second page opens, as popUp returns only when isOver is set,
                  // and nothing but ask sets it.
                  PostMessage(self.GetSafeHwnd(), later, ask);
                  popUp(second);
                }));
    popUp(first);
    self.EndDialog(IDOK);
  });
  EXPECT_EQ(dialog.DoModal(), IDOK);
}

TEST_F(Dialogs, TheSecondClickOfTwoInAListDoesNothingBehindIt) {
  struct Page : QWidget {
    int clicks = 0;
    void mousePressEvent(QMouseEvent*) override { ++clicks; }
  } behind;
  QWidget list(nullptr, Qt::Popup);
  for (QWidget* const each : {static_cast<QWidget*>(&behind), &list}) {
    each->setGeometry(50, 50, 100, 100);
    each->show();
  }
  const auto press = [](const QWidget& where, quint64 when) {
    const QPointF place(10, 10);
    QMouseEvent event(QEvent::MouseButtonPress, place, where.mapToGlobal(place), Qt::LeftButton,
                      Qt::LeftButton, {});
    event.setTimestamp(when);
    // Sent to the window and not to the widget, so that it passes the same way as a real click and
    // can be held back there.
    QApplication::sendEvent(where.windowHandle(), &event);
  };
  press(list, 1000);
  list.hide();
  // Comes 100 ms after the click that closed the list, so it counts as the second of a double
  // click and is swallowed. The one at 1200 gets through.
  press(behind, 1100);
  EXPECT_EQ(behind.clicks, 0);
  press(behind, 1200);
  EXPECT_EQ(behind.clicks, 1);
}

TEST_F(Dialogs, AFileGetsTheEndingOfItsTypeAndReplacesAnotherOnlyWhenAllowed) {
  const auto folder = folders::temporary() / "files";
  std::filesystem::create_directories(folder);
  std::ofstream(folder / "gear.v2.plx") << "old";

  struct Save : CFileDialog {
    std::vector<std::string> refused;
    bool takesNextType = false;
    using CFileDialog::CFileDialog;
    // Posted, so that Enter is pressed only when the dialog is ready and waits in its loop.
    void OnInitDone() override { PostMessage(WM_USER); }
    bool OnFileNameOK(const std::vector<std::string>& paths) override {
      // Refuses the first path, writes it down and has Enter pressed again; the second time
      // refused is no longer empty and the path is taken.
      if (!refused.empty()) return true;
      refused = paths;
      PostMessage(WM_USER);
      return false;
    }
    const MessageMap& GetMessageMap() const override {
      static const auto map =
          MessageMapOf<Save>(CFileDialog::GetMessageMap()).message(WM_USER, [](Save& self) {
            // Moves the list of types one entry down, as a user would with the key, so the dialog
            // itself has to adapt the name.
            QKeyEvent down(QEvent::KeyPress, Qt::Key_Down, Qt::NoModifier);
            if (self.takesNextType)
              QApplication::sendEvent(
                  native::widgetOf(&self)->findChild<QComboBox*>("fileTypeCombo"), &down);
            key(self, VK_RETURN);
          });
      return map;
    }
  };
  Save dialog(CFileDialog::For::saving);
  dialog.folder = folder;
  dialog.fileName = "gear.v2";
  dialog.types = {{"Drawings (all)", "*.plx;*.plt"}, {"All files", "*"}};
  struct Options : CDialog {
    std::filesystem::path templateFile() const override { return drawn("page.ui"); }
  } options;
  dialog.options = &options;
  // One answer for each attempt: the file exists both times, and OnFileNameOK turns the first one
  // down after the question.
  app.answers = {IDYES, IDYES};
  EXPECT_EQ(dialog.DoModal(), IDOK);
  // ".v2" is not an ending of the chosen type, so the first one of that type is added after it.
  EXPECT_EQ(dialog.GetPathName(), folder / "gear.v2.plx");
  EXPECT_EQ(dialog.refused.size(), 1u);
  EXPECT_EQ(app.messages.size(), 2u);

  Save picture(CFileDialog::For::saving);
  // Not empty from the start, so OnFileNameOK accepts at once.
  picture.refused = {"nothing"};
  picture.folder = folder;
  picture.fileName = "gear.SVG";
  picture.types = {{"Documents", "*.pdf"}, {"Pictures", "*.png;*.svg"}};
  picture.options = &options;
  EXPECT_EQ(picture.DoModal(), IDOK);
  EXPECT_EQ(picture.GetPathName(), folder / "gear.SVG");
  // The ending, in whatever case, belongs to the second type, which gets chosen although the first
  // was set.
  EXPECT_EQ(picture.type, 1);

  // The dialog before has left 1 here. From 0, the Down key leads to the pictures again.
  picture.type = 0;
  picture.fileName = "Gear 2.1";
  picture.takesNextType = true;
  EXPECT_EQ(picture.DoModal(), IDOK);
  // ".1" is part of the name, and the first ending of the pictures is added.
  EXPECT_EQ(picture.GetPathName(), folder / "Gear 2.1.png");
}

TEST_F(Dialogs, AFileWhoseNameIsNotUtf8CanBeOpened) {
  const auto folder = folders::temporary() / "old";
  // Two bytes that are not valid UTF-8. The literal is split after them, because the e that
  // follows would otherwise be read as one more hexadecimal digit.
  const std::filesystem::path old = folder /
                                    "Gr\xF6\xDF"
                                    "e.plx";
  std::filesystem::create_directories(folder);
  for (const auto& file : {old,
                           folder / "Gr\xF6\xDF"
                                    "e.txt",
                           folder / "new.plx"})
    std::ofstream(file) << "any";

  struct Open : CFileDialog {
    using CFileDialog::CFileDialog;
    std::size_t offered = 0;
    void OnInitDone() override { PostMessage(WM_USER); }
    const MessageMap& GetMessageMap() const override {
      static const auto map =
          MessageMapOf<Open>(CFileDialog::GetMessageMap()).message(WM_USER, [](Open& self) {
            for (const QMenu* const menu : native::widgetOf(&self)->findChildren<QMenu*>()) {
              const auto files = menu->actions();
              // Finds the menu that offers the file by the readable end of its name. new.plx
              // doesn't end in this way, so a menu that begins with it is passed over.
              if (files.isEmpty() || !files.front()->text().endsWith("e.plx")) continue;
              self.offered = std::size_t(files.size());
              files.front()->trigger();
            }
          });
      return map;
    }
  };
  Open dialog(CFileDialog::For::opening);
  dialog.folder = folder;
  dialog.types = {{"Drawings", "*.plx"}};
  EXPECT_EQ(dialog.DoModal(), IDOK);
  // Compared byte for byte: the path must come back as it is on the disk, not as it can be shown.
  EXPECT_EQ(dialog.GetPathName(), old);
  // The text file has the same odd name but another type, so it must not be offered.
  EXPECT_EQ(dialog.offered, 1u);
}

TEST_F(Dialogs, AMessageHasItsUsualAnswerAndCanBeSilenced) {
  // Enter presses the default button. Escape means Cancel where there is one, else No, and OK
  // where that is the only button.
  struct {
    UINT type;
    int byEnter;
    int byEscape;
  } const cases[] = {{MB_YESNOCANCEL, IDYES, IDCANCEL},
                     {MB_YESNO | MB_DEFBUTTON2, IDNO, IDNO},
                     {MB_YESNOCANCEL | MB_DEFBUTTON3, IDCANCEL, IDCANCEL},
                     {MB_OK, IDOK, IDOK}};
  CopiesDialog dialog([&](CopiesDialog& self) {
    for (const auto& [type, byEnter, byEscape] : cases) {
      for (const int pressed : {VK_RETURN, VK_ESCAPE}) {
        PostMessage(self.GetSafeHwnd(), later,
                    std::function<void()>([pressed] { test_input::keyInDialog(pressed); }));
        TickBox again{"Show again", true};
        // Called by its class, because the test application overrides it and would only write the
        // message down.
        EXPECT_EQ(app.CWinApp::DoMessageBox("<b>", type, 0, &again),
                  pressed == VK_RETURN ? byEnter : byEscape)
            << type;
        // Closing the box by a key must not change the tick.
        EXPECT_TRUE(again.on);
      }
    }
    self.EndDialog(IDOK);
  });
  dialog.DoModal();
}

TEST_F(Dialogs, AnUntouchedValueKeepsTheDecimalsThatAreNotShown) {
  struct Part : Scripted<CDialog> {
    using Scripted::Scripted;
    double value = 1 / 3.0;
    std::filesystem::path templateFile() const override { return drawn("page.ui"); }
    void DoDataExchange(CDataExchange& dx) override { DDX_Text(dx, name, value); }
  } dialog(1);
  dialog.script = [&] { key(dialog, VK_RETURN); };
  EXPECT_EQ(dialog.DoModal(), IDOK);
  // An exact comparison on purpose: the field shows fewer decimals than a third has, so reading an
  // unchanged text back would spoil the value.
  EXPECT_EQ(dialog.value, 1 / 3.0);
}
