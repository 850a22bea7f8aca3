// A program with a few rectangles in its drawing.
#pragma once

#include <gtest/gtest.h>

#include "base/Files.h"
#include "document/DocumentData.h"
#include "harness/RunningProgram.h"
#include "module/frame/CMainFrame.h"
#include "names/commands.h"
#include "tools/base/Creation.h"
#include "windows/dialogs/CPropertySheet.h"

// Runs a whole program in a folder of its own and gives tests short ways to draw, select, read
// commands and work in dialogs. Actions settle the program before they return, so results can be
// read at once. Objects are passed around as ids and looked up in the present version on each
// call.
struct WithShapes : testing::Test {
  static constexpr std::int32_t mm = unitsPerMillimetre;
  static constexpr UINT undo = cmd::undo;

  /// It is then the only one that is selected.
  document::NodeId draw(Point at = {}) {
    const document::Recipe recipe(document::RectangleRecipe{40 * mm, 20 * mm});
    EXPECT_TRUE(tools::create(program->view(), tools::shapeOf(document::PathType::rectangle, recipe,
                                                              Matrix::translation(at.x, at.y))));
    program->settle();
    return drawing().GetSelectionInfo().single()->id;
  }

  void select(std::initializer_list<document::NodeId> ids) {
    drawing().TreeMgr()->ClearSel();
    for (const document::NodeId id : ids) drawing().TreeMgr()->SelectNode(drawing().handle(id));
    program->settle();
  }

  WVGDoc& drawing() { return program->document(); }
  CMainFrame& frame() { return program->frame(); }
  const document::Node& node(document::NodeId id) { return *drawing().version().find(id); }
  // An object without a fill gives a default one, so tests need not check for null.
  fills::Fill fillOf(document::NodeId id) { return node(id).fill ? *node(id).fill : fills::Fill(); }

  CCmdUI state(UINT command) {
    CCmdUI ui(command);
    ui.DoUpdate(frame());
    return ui;
  }

  /// Ends the program without saving, and starts it again for the same user.
  void restart(std::vector<std::string> arguments = {}) {
    // With nothing marked as modified, quitting has no reason to ask about saving.
    for (CDocument* each : program->app().documents()) each->SetModifiedFlag(false);
    program->quit();
    // The old program is destroyed before the new one is made, while the folder stays for both.
    program.reset();
    program.emplace(std::move(arguments), home->path());
  }

  /// Starts a command, lets `use` work with the dialog that opens, and leaves that by `button`.
  void inDialog(UINT command, std::function<void(CDialog&)> use, int button = IDOK) {
    // A window that does its work on a posted message. The command does not return while the
    // dialog is open, so the work has to come from the dialog's own message loop.
    struct User : CWnd {
      std::function<void()> act;
      LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message == WM_USER) act();
        return CWnd::WindowProc(message, wParam, lParam);
      }
    } user;
    bool wasOpen = false;
    user.act = [&] {
      auto* dialog = dynamic_cast<CDialog*>(test_input::modalDialog());
      // Without a dialog nothing is used or pressed, and the check at the end reports it.
      if (!(wasOpen = dialog != nullptr)) return;
      use(*dialog);
      dialog->SendMessage(WM_COMMAND, button);
    };
    user.Create(&frame(), {0, 0, 1, 1});
    // Posted before the command starts and not sent, so that it waits in the queue until the
    // dialog is there.
    user.PostMessage(WM_USER);
    EXPECT_TRUE(program->command(command));
    program->settle();
    EXPECT_TRUE(wasOpen) << command;
  }

  /// Gives a numeric box a value as if the user had entered it.
  static void enter(CDialog& dialog, int box, const std::string& text) {
    auto& field = *dialog.GetDlgItem<WNumbox>(box);
    // The text must be one that can be read as a number. It is read in the box's unit and divided
    // by its scale, as the box holds scaled values.
    field.SetValue(*units::parse(text, field.format().unit) / field.format().scale);
    dialog.SendMessage(WM_COMMAND, {box, NBN_CHANGE});
  }

  template <class List>
  static void choose(CDialog& dialog, int list, int place, int code) {
    dialog.GetDlgItem<List>(list)->SetCurSel(place);
    dialog.SendMessage(WM_COMMAND, {list, code});
  }

  // Declared before the program, so it is made first and removed last: the program has its folder
  // for as long as it lives.
  Outcome<TemporaryFile> home = TemporaryFile::createFolder();
  std::optional<RunningProgram> program{std::in_place, std::vector<std::string>(), home->path()};
};
