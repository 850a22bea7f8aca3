// The lists that macros walk through: drawings, pages and layers.
#include "harness/RunningProgram.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/WVBAApp.h"
#include "names/commands.h"

namespace {

// Checks how macros find drawings, pages and layers by place and by name, and what they get for
// those that don't exist. The lines of a test become the body of a function in a module of the
// drawing's own project, which is then run, and its result comes back as text. The project's first
// module is kept and the others are replaced, so one program can be asked repeatedly.
std::string answerOf(RunningProgram& program, const std::string& lines) {
  WVBAApp& host = WVBAApp::instance();
  EXPECT_TRUE(host.InitVBA(true));
  macros::HostedProject& project = host.projectOf(program.document());
  std::vector<macros::StoredModule> modules{project.content().modules.front()};
  modules.push_back({.name = "Lists", .text = "Function Answer()\n" + lines + "End Function\n"});
  project.change(std::move(modules));
  return host.run(project, "Lists", "Answer").result.toText();
}

}  // namespace

TEST(AutomationLists, PagesAndLayersAreFoundByPlaceAndName) {
  RunningProgram program;
  ASSERT_TRUE(program.command(cmd::newDrawing));
  // The answer falls into 2, True, True, False, True, True: two drawings, the second in front; the
  // one page is found at place 1; place 0 holds a page too, but not the active one; the layers are
  // counted rightly; and Find gives Nothing for an unknown name.
  EXPECT_EQ(answerOf(program,
                     "Dim d, l, n, p\nFor Each d In Documents\nn = n + 1\nNext\n"
                     "Answer = n & (Documents(2) Is ActiveDocument)\n"
                     "If Not Documents(ActiveDocument.Title) Is ActiveDocument Then Answer = 0\n"
                     "n = 0\nFor Each p In ActiveDocument.Pages\nn = n + 1\n"
                     "Answer = Answer & (p Is ActiveDocument.Pages(n))\nNext\n"
                     "Answer = Answer & (ActiveDocument.Pages(0) Is ActivePage)\n"
                     "n = 0\nFor Each l In ActivePage.Layers\nn = n + 1\n"
                     "If Not l Is ActivePage.Layers(n) Then Answer = Answer & \"other\"\n"
                     "If Not l Is ActivePage.Layers(l.Name) Then Answer = Answer & \"renamed\"\n"
                     "Next\nAnswer = Answer & (n = ActivePage.Layers.Count)\n"
                     "Answer = Answer & (ActivePage.Layers.Find(\"none\") Is Nothing)\n"),
            "2TrueTrueFalseTrueTrue");
}

TEST(AutomationLists, WhatIsNotThereIsAnErrorThatMacrosCanHandle) {
  RunningProgram program;
  for (const char* wrong :
       {"Documents(0)", "Documents(2)", "Documents(\"none\")", "ActiveDocument.Pages(-1)",
        "ActiveDocument.Pages(2)", "ActivePage.Layers(0)", "ActivePage.Layers(99)",
        "ActivePage.Layers(1.0)", "ActivePage.Layers(\"none\")"}) {
    // The failed Set must leave x untouched, hence IsEmpty. Place 0 is an error for drawings and
    // layers but not for pages, and 1.0 is no place, although 1 is.
    EXPECT_EQ(answerOf(program, std::string("Dim x\nOn Error Resume Next\nSet x = ") + wrong +
                                    "\nAnswer = (Err.Number <> 0) & IsEmpty(x)\n"),
              "TrueTrue")
        << wrong;
  }
}
