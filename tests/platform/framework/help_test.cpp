/*
 * Opens a help page that is generated on demand, checks that a name such as "layer.delete" leads
 * to the right entry, and then searches for another. The window is read through its Qt widgets,
 * after the message loop has run dry.
 */
#include <gtest/gtest.h>

#include <QLineEdit>
#include <QTextBlock>
#include <QTextBrowser>

#include "base/Folders.h"
#include "framework/HelpWindow.h"
#include "windows/CWinApp.h"
#include "windows/MessageLoop.h"
#include "windows/native/Window.h"

TEST(Help, FindsTheNamesInPagesThatTheProgramWrites) {
  ASSERT_TRUE(AfxWinInit("test", {}));
  CWinApp app;
  CWnd owner;
  ASSERT_TRUE(owner.Create(nullptr, {0, 0, 400, 300}));
  app.m_pMainWnd = &owner;
  addHelpPage("written.md", [] {
    std::string page = "# Objects\n\n## Page\n\n- `Delete()`\n\n## Layer\n\n";
    // The hundred rows push Layer's Delete() far below the first screenful, so it can be at the
    // top only if the window scrolled past Page's entry of the same name.
    for (int i = 0; i < 100; ++i) page += "- `DeleteRow" + std::to_string(i) + "()`\n";
    return page + "- `Delete()`: all of it\n";
  });
  const auto page = folders::program() / "manual" / "written.md";
  ASSERT_TRUE(ShowHelpPage(page, "layer.delete"));
  auto* const shown = native::widgetOf(&owner)->findChild<QTextBrowser*>();
  ASSERT_TRUE(shown);
  const auto top = [&] {
    PostMessage({}, WM_USER);
    while (app.TakeTurn() == CWinApp::Turn::busy) {
    }
    return shown->cursorForPosition({60, 8}).block().text().toStdString();
  };
  EXPECT_EQ(top(), "Delete(): all of it");

  auto* const words = shown->window()->findChild<QLineEdit*>();
  words->setText("deleterow99");
  emit words->returnPressed();
  EXPECT_TRUE(shown->toPlainText().contains("Layer.DeleteRow99"));
  AfxWinTerm();
}
