/*
 * Drives a real macro editor window through its Qt widgets and checks what arrives in the project
 * behind it. Bench takes the part of the surrounding program: it hands out projects, takes changed
 * modules back and runs procedures on a real runtime, whose output goes back into the editor.
 * EditorTest sets up settings, application and window for each test and finds the two text fields.
 * The tests then type, trigger actions or select tree items and compare the bench's fields with
 * what the widgets show.
 */
#include <gtest/gtest.h>

#include <QAction>
#include <QEventLoop>
#include <QLabel>
#include <QPlainTextEdit>
#include <QTextBlock>
#include <QTimer>
#include <QTreeWidget>

#include "base/Files.h"
#include "macros/Project.h"
#include "macros/editor/MacroEditor.h"
#include "windows/CWinApp.h"
#include "windows/MessageLoop.h"
#include "windows/native/Window.h"

using macros::editor::MacroEditor;
using macros::editor::Workbench;

namespace {

/// Keeps one project and really runs it. Others stand before it.
struct Bench : Workbench {
  // Hands out copies, so writing into the list changes nothing here; changes come back through
  // change().
  std::vector<Project> projects() const override {
    std::vector<Project> all = others;
    all.push_back(project);
    return all;
  }
  // Finds the project by its id, not by its place, and replaces its whole list of modules.
  void change(std::size_t id, const std::vector<macros::StoredModule>& modules) override {
    for (Project& other : others) {
      if (other.id == id) other.modules = modules;
    }
    if (id == project.id) project.modules = modules;
    // Calls back into the editor while it is still handing over its modules, so the editor must
    // bear a refresh in the middle of its own change.
    if (isShared) editor->refresh();
  }
  // Compiles the stored modules anew for each run. Text that the editor has not yet handed over
  // through change() is therefore not run. A fault in compiling comes back without anything being
  // run.
  Outcome run(std::size_t, const std::string& module, const std::string& procedure) override {
    std::vector<macros::Source> sources;
    for (const auto& each : project.modules)
      sources.push_back({.name = each.name, .text = each.text});
    if (auto fault = compiled.compile(sources)) return {fault};
    return {compiled.run(module, procedure).fault};
  }
  bool save(std::size_t) override {
    saved = project.modules[0].text;
    return true;
  }
  void stop() override { runtime.stop(); }
  void leave(std::size_t, const std::string& module, int line) override {
    left = module + ":" + std::to_string(line);
  }

  // Keeps the default id. Projects put into others need a different one, such as 7, because
  // change() compares ids.
  Project project{"Drawing", false, {{.name = "Module1", .text = "Sub Main()\nEnd Sub\n"}}};
  std::vector<Project> others;
  /// Others write into its file, too.
  bool isShared = false;
  std::string saved = {}, left = {};
  // Read only when a macro prints or a shared change comes in, so it must be set before either
  // happens.
  MacroEditor* editor = nullptr;
  // Stands before compiled, which is built with it and has to be destroyed first.
  macros::Runtime runtime{{.print = [this](const std::string& text) { editor->print(text); }}};
  macros::Project compiled{runtime};
};

struct EditorTest : testing::Test {
  void SetUp() override {
    ASSERT_TRUE(settings);
    // Sends settings into the temporary folder, so that a test neither depends on the user's
    // configuration nor changes it. This must happen before the application starts.
    setenv("XDG_CONFIG_HOME", settings->path().c_str(), 1);
    ASSERT_TRUE(AfxWinInit("test", {}));
    app.m_pMainWnd = bench.editor = new MacroEditor(bench);
    ASSERT_TRUE(bench.editor->open(nullptr));
    window = native::widgetOf(bench.editor);
    texts = window->findChildren<QPlainTextEdit*>();
    ASSERT_EQ(texts.size(), 2);
    // What macros print cannot be written into.
    if (texts[0]->isReadOnly()) texts.swapItemsAt(0, 1);
  }
  void TearDown() override { AfxWinTerm(); }

  // Triggers the window's own actions directly instead of sending key events, so the focus does
  // not matter. A key that no action has does nothing.
  void press(const QKeySequence& key) {
    for (QAction* action : window->actions()) {
      if (action->shortcut() == key) action->trigger();
    }
  }

  // Declared first and so destroyed last, after the application and the bench.
  Outcome<TemporaryFile> settings = TemporaryFile::createFolder();
  CWinApp app;
  Bench bench;
  QWidget* window = nullptr;
  QList<QPlainTextEdit*> texts;
};

}  // namespace

TEST_F(EditorTest, RunsTheProcedureAtTheCaretAndShowsFaults) {
  texts[0]->setPlainText(
      "' Writes.\nSub First()\nDebug.Print \"größer\"\nEnd Sub\n' Fails.\nSub Second()\nx = 1 / "
      "0\nEnd Sub");
  // setPlainText leaves the caret at the start, in the comment above First, so that procedure is
  // run. The text has to be handed over before the run, without waiting for a pause in typing.
  press(Qt::Key_F5);
  EXPECT_EQ(texts[1]->toPlainText(), "größer\n");
  EXPECT_EQ(bench.project.modules[0].text, texts[0]->toPlainText().toStdString());

  // In the comment above the second one.
  texts[0]->setTextCursor(QTextCursor(texts[0]->document()->findBlockByNumber(4)));
  press(Qt::Key_F5);
  EXPECT_EQ(texts[0]->textCursor().blockNumber(), 6);
  const auto isTold = [this](const char* text) {
    const auto labels = window->findChildren<QLabel*>();
    return std::any_of(labels.begin(), labels.end(),
                       [text](const QLabel* label) { return label->text() == text; });
  };
  EXPECT_TRUE(isTold("Module1, line 7: Division by zero"));
  // What is written next has another fault, or none.
  texts[0]->insertPlainText("' ");
  EXPECT_FALSE(isTold("Module1, line 7: Division by zero"));
  // save() copies from the project, not from the text field, so saving must hand over the typed
  // text first.
  press(QKeySequence::Save);
  EXPECT_EQ(bench.saved, texts[0]->toPlainText().toStdString());
  EXPECT_TRUE(isTold("\"Drawing\" is saved."));
}

// Empty has no text, so the editor opens at Frames, the first module that has some.
TEST_F(EditorTest, BeginsWithWhatIsWrittenAndTellsWhereItIsLeft) {
  bench.project.modules = {{.name = "Empty"}, {.name = "Frames", .text = "Sub Main()\nEnd Sub\n"}};
  auto* const another = new MacroEditor(bench);
  ASSERT_TRUE(another->open(nullptr));
  // The place is told while the window is being destroyed; the bench has it as soon as this
  // returns.
  another->DestroyWindow();
  EXPECT_EQ(bench.left, "Frames:1");
}

TEST_F(EditorTest, ModulesKeepTheirTexts) {
  auto* const tree = window->findChild<QTreeWidget*>();
  texts[0]->setPlainText("' one");
  for (QAction* action : window->findChildren<QAction*>()) {
    if (action->text() == "New class") action->trigger();
  }
  ASSERT_EQ(bench.project.modules.size(), 2u);
  EXPECT_EQ(bench.project.modules[1].kind, macros::StoredModule::Kind::classModule);
  EXPECT_EQ(texts[0]->toPlainText(), "Option Explicit\n\n");
  // Projects are the top items of the tree, and their modules are the children in the same order.
  tree->setCurrentItem(tree->topLevelItem(0)->child(0));
  EXPECT_EQ(texts[0]->toPlainText(), "' one");

  // Each has its own steps to take back, also where both hold the same text.
  texts[0]->selectAll();
  // Makes both modules hold equal text. If they shared one undo history, undo in the class would
  // bring back "' one".
  texts[0]->insertPlainText("Option Explicit\n\n");
  tree->setCurrentItem(tree->topLevelItem(0)->child(1));
  texts[0]->undo();
  EXPECT_EQ(texts[0]->toPlainText(), "Option Explicit\n\n");
}

TEST_F(EditorTest, WhatIsWrittenGoesIntoTheProjectThatIsShown) {
  texts[0]->moveCursor(QTextCursor::End);
  // A macro has loaded a file meanwhile.
  bench.others = {{"Library", false, {{.name = "Module1", .text = "' others"}}, 7}};
  bench.editor->refresh();
  EXPECT_TRUE(texts[0]->textCursor().atEnd());
  texts[0]->insertPlainText("' mine");
  bench.editor->keepTyped();
  EXPECT_EQ(bench.others[0].modules[0].text, "' others");
  EXPECT_TRUE(bench.project.modules[0].text.ends_with("' mine"));

  auto* const tree = window->findChild<QTreeWidget*>();
  // With the project itself selected, the new module goes into Library and is shown, with the
  // caret behind its first lines.
  tree->setCurrentItem(tree->topLevelItem(0));
  for (QAction* action : window->findChildren<QAction*>()) {
    if (action->text() == "New module") action->trigger();
  }
  ASSERT_EQ(bench.others[0].modules.size(), 2u);
  texts[0]->insertPlainText("Sub Main()");
  bench.editor->keepTyped();
  EXPECT_EQ(bench.others[0].modules[1].text, "Option Explicit\n\nSub Main()");
}

TEST_F(EditorTest, ModulesComeAndGetNamesWhileOthersWriteIntoTheirFile) {
  bench.isShared = true;
  for (QAction* action : window->findChildren<QAction*>()) {
    if (action->text() == "New class") action->trigger();
  }
  EXPECT_EQ(texts[0]->toPlainText(), "Option Explicit\n\n");
  window->findChild<QTreeWidget*>()->topLevelItem(0)->child(1)->setText(0, "Part");
  EXPECT_EQ(bench.project.modules[1].name, "Part");
}

TEST_F(EditorTest, AMacroIsNotGoneWhileItGetsAnotherName) {
  const auto replaceName = [this](int length, const QString& name) {
    // "Sub " has four characters, so the name begins at position 4.
    constexpr int behindSub = 4;
    QTextCursor caret(texts[0]->document());
    caret.setPosition(behindSub);
    caret.setPosition(behindSub + length, QTextCursor::KeepAnchor);
    caret.insertText(name);
    texts[0]->setTextCursor(caret);
    // Longer than the pause after which the text is handed over.
    QEventLoop loop;
    // The loop lets timers run; without it the delayed handing over could not happen.
    QTimer::singleShot(600, &loop, &QEventLoop::quit);
    loop.exec();
  };
  replaceName(4, "");
  // The editor now holds "Sub ()", which names no macro. The project keeps the former text until a
  // name is there again.
  EXPECT_EQ(bench.project.modules[0].text, "Sub Main()\nEnd Sub\n");
  replaceName(0, "Total");
  EXPECT_EQ(bench.project.modules[0].text, "Sub Total()\nEnd Sub\n");
}
