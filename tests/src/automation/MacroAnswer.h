// Lets a test run a few lines of Basic in the whole program.
#pragma once

#include <regex>

#include "harness/RunningProgram.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/WVBAApp.h"

struct MacroTest : testing::Test {
  RunningProgram program;

  /// What the lines leave in the variable Answer, or the line that went wrong, and why. They find
  /// the drawing measured in millimetres, and say what has to be so:
  ///
  ///   Check ActivePage.Shapes.Count, 2
  ///
  /// What isn't is the answer, also where the lines pass over errors.
  std::string answerOf(const std::string& lines, std::vector<macros::StoredModule> others = {}) {
    WVBAApp& host = WVBAApp::instance();
    EXPECT_TRUE(host.InitVBA(true));
    macros::HostedProject& project = *host.globals().all().front();
    std::vector<macros::StoredModule> modules{project.content().modules.front()};
    std::ranges::move(others, std::back_inserter(modules));
    modules.push_back({.name = "Tests",
                       .text = "Dim FailedCheck\nFunction Answer()\nActiveDocument.Unit = "
                               "kvtMillimeter\n" +
                               withNumbers(lines) +
                               "\nIf FailedCheck <> \"\" Then Answer = FailedCheck\n" +
                               "End Function\n" + check});
    project.change(std::move(modules));
    const auto outcome = host.run(project, "Tests", "Answer");
    if (!outcome.fault) return outcome.result.toText();
    if (outcome.fault->procedure == "Check") return outcome.fault->text;
    return std::to_string(outcome.fault->at.line - 3) + ": " + outcome.fault->text;
  }

  /// The lines tell facts: `Fact "steps", e.Steps, 3`. Answers those that are otherwise, or the
  /// line that went wrong.
  std::string wrongIn(const std::string& lines) {
    return answerOf("Wrong = \"\": " + lines + "\nAnswer = Wrong",
                    {{.name = "Facts", .text = R"(Public Wrong As String
Public Sub Fact(ByVal Name, ByVal Found, ByVal Wanted)
If CStr(Found) <> CStr(Wanted) Then Wrong = Wrong & Name & " is " & Found & ", not " & Wanted & "; "
End Sub
)"}});
  }

 private:
  /// Lengths are equal when nobody sees a difference.
  static constexpr char check[] = R"(Sub Check(Place, Found, Wanted)
Dim isSame
If IsNumeric(Found) And IsNumeric(Wanted) Then isSame = Abs(Found - Wanted) < 0.001 Else isSame = Found & "" = Wanted & ""
If isSame Then Exit Sub
If FailedCheck = "" Then FailedCheck = Place & ": " & Found & ", not " & Wanted
Err.Raise 513, , FailedCheck
End Sub
)";

  /// Each check knows its line.
  static std::string withNumbers(const std::string& lines) {
    static const std::regex call("\\bCheck ");
    std::istringstream text(lines);
    std::string numbered;
    int number = 0;
    for (std::string line; std::getline(text, line);)
      numbered += std::regex_replace(line, call, "Check " + std::to_string(++number) + ", ") + "\n";
    return numbered;
  }
};
