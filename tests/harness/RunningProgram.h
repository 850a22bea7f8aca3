// The whole program, off-screen, used like a person would: tests send commands, keys and mouse, let
// it come to rest, and look at the drawing, the picture and the files.
//
//   RunningProgram program({"drawing.plx"});
//   program.command(cmd::undo);
//   program.settle();
#pragma once

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "module/app/WPelitrexApp.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "windows/CDocTemplate.h"
#include "windows/Keys.h"
#include "windows/native/TestInput.h"

namespace framework {
struct NumberField;
}

class RunningProgram {
 public:
  /// Settings, files of the user and temporary files lie in a folder of this run alone, unless the
  /// test brings one. `answer` is the key for a message that is expected at the start.
  explicit RunningProgram(std::vector<std::string> arguments = {}, std::filesystem::path home = {},
                          std::optional<int> answer = {});
  ~RunningProgram();

  WPelitrexApp& app();
  CMainFrame& frame();
  WVGView& view();
  WVGDoc& document();

  /// Sends a command as a menu would, if it is enabled, and answers whether it was.
  bool command(UINT id);
  /// One of the fields with which a command stands on its bar.
  const framework::NumberField& numberField(UINT command, std::size_t place = 0);
  /// Lets everything happen that waits to happen.
  void settle();
  /// Runs as the program itself does.
  int runUntilClosed();
  /// Closes the main window and answers the exit code.
  int quit();

  const std::filesystem::path& home() const { return home_; }
  bool savePicture(const std::string& path);

 private:
  class Host;
  std::filesystem::path home_;
  bool ownsHome_ = false;
  std::unique_ptr<Host> host_;
  std::unique_ptr<class Program> program_;
};
