// Modules of macros: they are compiled, and their procedures run for a moment. The files that hold
// them, and files that macros read.
#include <fstream>

#include "base/Files.h"
#include "fuzz/Fuzz.h"
#include "macros/MacroFile.h"
#include "macros/MacroList.h"
#include "macros/Project.h"

namespace {

constexpr int mostPolls = 3;

// What is no module begins with one of these.
constexpr std::string_view fileMark = "GMP", projectMark = "PROJECT", dataMark = "DATA";

void run(const std::string& text) {
  int polls = 0;
  macros::Runtime runtime({.poll = [&] { return ++polls > mostPolls; }});
  macros::Project project(runtime);
  const macros::Source module{.name = "M", .text = text};
  macros::Source type = module;
  type.kind = macros::Source::Kind::classModule;
  (void)project.compile({type});
  (void)project.compile({module});
  for (const macros::Macro& macro : macros::macrosIn("M", text)) (void)project.run("M", macro.name);
}

void readProject(std::string_view bytes) {
  com::Storage storage;
  storage.streams.emplace("Project", com::Stream(std::string(bytes)));
  const auto project = macros::fromStorage(storage);
  if (project && !macros::fromStorage(toStorage(*project))) __builtin_trap();
}

void runWith(std::string_view data) {
  static const TemporaryFile file = *TemporaryFile::create();
  std::ofstream(file.path(), std::ios::binary) << data;
  const std::string open = "  Open \"" + file.path().string() + "\" For ";
  run(R"(Private Type Row
  Number As Integer: Name As String * 3: Text As String: Value
End Type
Sub Main()
  Dim v, d As Date, s As String, r As Row, a(1) As Currency
  On Error Resume Next
)" + open +
      R"(Input As 1
  Do Until EOF(1): Input #1, v, d, s: Line Input #1, s: Loop
  Close 1
)" + open +
      R"(Binary Access Read As 1
  Do Until EOF(1): Get #1, , v: s = v: Get #1, , r: s = r.Value: Get #1, , d: s = d: Get #1, , a: Loop
End Sub
)");
}

}  // namespace

std::vector<std::string> fuzz::examples() {
  const macros::StoredProject project{
      .name = "P", .modules = {{"M", macros::StoredModule::Kind::standard, "x"}}};
  const std::string stored = *toStorage(project).stream("Project")->readAll(1 << 20);
  using namespace std::string_literals;
  return {
      toBytes(macros::MacroFile{.project = project}),
      std::string(projectMark) + stored,
      std::string(dataMark) + "12,\"a, b\",#2026-12-27#\r\nrest\r\n",
      // A variant with a row of two numbers, and one with a text
      std::string(dataMark) + "\2\x20\1\0\2\0\0\0\0\0\0\0\1\0\2\0\x08\0\3\0abc"s,
      R"(Option Explicit
Private Type Place
  X As Double: Name As String * 4: Tags(2) As Integer
End Type
Private Enum Colours: Red = 1: Green: End Enum
Const Most = 3
Dim total As Long, places() As Place
Sub Main()
  Dim i As Long, s As String, v, p As Place
  On Error GoTo Bad
  ReDim places(1 To Most)
  For i = LBound(places) To UBound(places) Step 1
    places(i).X = i * 0.5: places(i).Tags(1) = i
    s = s & Format(places(i).X, "0.00") & Mid$(s, 1, 2)
  Next i
  With places(2)
    .Name = "ab": Debug.Print .Name; .X,
  End With
  v = Array(1, "b", #12/26/2026#, Null)
  For Each v In Array(1, 2): total = total + v: Next
  Select Case total
    Case 1 To 2, Is > 9: GoSub Part
    Case Else: Change total, (i)
  End Select
  ReDim Preserve places(1 To 5)
  Mid(s, 2, 1) = "x"
  If s Like "*[a-z]#" And Not total = 3 Then Exit Sub Else total = total \ 0
  Exit Sub
Part: Return
Bad: Debug.Print Err.Number: Resume Next
End Sub
Function Change(ByRef a As Long, Optional ByVal b = 2, Optional c)
  If IsMissing(c) Then Change = a Mod b ^ 2
  a = a + 1
End Function
)",
      R"(#Const Wide = 1
#If Wide Then
Dim WithEvents it As Object
#Else
Dim it
#End If
Property Get P(i): P = i: End Property
Property Let P(i, v): it = v: End Property
Sub Main()
  Dim c As New Collection, d As Object
  c.Add 1, "a": c.Add c: Set d = c(2)
  Do While d.Count < 5: d.Add d!a: Loop
  P(2) = 4: Debug.Assert d.Count = 5
  On 2 GoTo One, Two
One: ReDim x(2, 3) As Byte: x(1, 2) = 255: Erase x
Two: Dim f: f = FreeFile: Call Main
End Sub
)",
  };
}

void fuzz::read(std::string_view input) {
  if (input.starts_with(fileMark)) {
    (void)macros::readMacroFile(std::string(input));
  } else if (input.starts_with(projectMark)) {
    readProject(input.substr(projectMark.size()));
  } else if (input.starts_with(dataMark)) {
    runWith(input.substr(dataMark.size()));
  } else {
    run(std::string(input));
  }
}
