// Lets a test run a few lines of Basic in the whole program.
#pragma once

#include "harness/RunningProgram.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/WVBAApp.h"

struct MacroTest : testing::Test {
  RunningProgram program;

  /// What the lines leave in the variable Answer, or the line that went wrong, and why. They find
  /// the drawing measured in millimetres.
  std::string answerOf(const std::string& lines, std::vector<macros::StoredModule> others = {}) {
    WVBAApp& host = WVBAApp::instance();
    EXPECT_TRUE(host.InitVBA(true));
    macros::HostedProject& project = *host.globals().all().front();
    std::vector<macros::StoredModule> modules{project.content().modules.front()};
    std::ranges::move(others, std::back_inserter(modules));
    modules.push_back({.name = "Tests",
                       .text = "Function Answer()\nActiveDocument.Unit = kvtMillimeter\n" + lines +
                               "\nEnd Function\n"});
    project.change(std::move(modules));
    const auto outcome = host.run(project, "Tests", "Answer");
    if (!outcome.fault) return outcome.result.toText();
    return std::to_string(outcome.fault->at.line - 2) + ": " + outcome.fault->text;
  }
};
