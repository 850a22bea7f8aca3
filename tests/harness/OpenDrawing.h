// Opens a drawing, and waits for it: on a slow machine the program lets its user go on meanwhile.
#pragma once

#include <chrono>
#include <filesystem>
#include <thread>

#include "harness/RunningProgram.h"
#include "module/docview/files/Opening.h"

inline bool openDrawing(RunningProgram& program, const std::filesystem::path& path) {
  using namespace std::chrono;
  const std::string file = path.lexically_normal();
  if (!program.app().OpenFile(file)) return false;
  const auto latest = steady_clock::now() + 1min;
  while (!FindDocumentByPathName(file)) {
    if (steady_clock::now() > latest) return false;
    std::this_thread::sleep_for(1ms);
    program.settle();
  }
  return true;
}
