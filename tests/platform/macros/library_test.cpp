/*
 * Runs small Basic macros and compares what they print, character by character, with expected
 * text. Tables of expressions go through check, while files, settings and host dialogs are tested
 * with whole procedures. An untrapped fault ends the same text with its error number, procedure
 * and line, as in "53 Main:43", so the output before it is checked too. Tests that need a settings
 * file or dialogs build their own Runtime with callbacks.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

#include "base/Files.h"
#include "platform/macros/Runs.h"

using macros::Runs;

namespace {

struct Case {
  const char* expression;
  const char* value;
};

// One Runs serves the whole table, so the rows run one after another on the same runtime. A row
// that fails is reported with its expression, and the rows after it still run.
void check(std::initializer_list<Case> cases) {
  Runs runs;
  for (const auto& [expression, value] : cases) {
    // CStr makes the value a text first, because Debug.Print puts blanks around a bare number. The
    // line feed is what Debug.Print adds.
    EXPECT_EQ(runs.statements("Debug.Print CStr(" + std::string(expression) + ")"),
              std::string(value) + "\n")
        << expression;
  }
}

}  // namespace

TEST(Library, Texts) {
  // Positions count from 1, and 0 means not found. InStr finds an empty text at the start, giving
  // 1, and InStrRev at the end, giving 3 for "abc". An empty text splits into no elements, so
  // UBound is -1.
  check({
      {"Left(\"Schraube\", 3) & Right(\"M8x20\", 2) & Mid$(\"abcdef\", 2, 3)", "Sch20bcd"},
      {"Len(\"Größe\") & UCase(\"größe\") & \"[\" & Trim(\"  a b \") & \"]\"", "5GRÖSSE[a b]"},
      {"InStr(\"abcabc\", \"c\") & InStr(4, \"abcabc\", \"c\") & InStr(1, \"ABC\", \"b\", "
       "vbTextCompare)",
       "362"},
      {"InStrRev(\"a/b/c\", \"/\") & InStr(\"a\", \"x\") & InStr(\"a\", \"\") & "
       "InStrRev(\"abc\", \"\")",
       "4013"},
      {"Replace(\"a-b-c\", \"-\", \"+\", , 1) & Replace(\"aXbx\", \"x\", \"\", , , 1)", "a+b-cab"},
      {"Join(Split(\"a,b,c\", \",\", 2), \"|\") & UBound(Split(\"\", \",\"))", "a|b,c-1"},
      {"Join(Filter(Array(\"ab\", \"cd\", \"bc\"), \"b\"), \"\")", "abbc"},
      {"StrComp(\"a\", \"B\") & StrComp(\"a\", \"B\", 1) & StrReverse(\"abc\")", "1-1cba"},
      {"StrConv(\"two small WORDS\", vbProperCase) & String(3, \"x\") & Space(1) & \"|\"",
       "Two Small Wordsxxx |"},
      {"Asc(\"A\") & Chr(66) & ChrW(8364) & Hex(255) & Hex(-1) & Oct(8)", "65B€FFFFFF10"},
      {"Val(\" 12.5 mm\") & Val(\"&HFF\") & Val(\"x\") & Str(5) & Str(-0.5)", "12.52550 5-.5"},
  });
}

TEST(Library, Numbers) {
  // Round takes the even neighbour on a tie: 2.5 gives 2, 3.5 gives 4 and -1.25 gives -1.2. For
  // -1.5, Int goes down to -2 and Fix towards zero to -1. RGB has red in the lowest byte: 255 +
  // 128 * 256 = 33023.
  check({
      {"Round(2.5) & Round(3.5) & Round(2.345, 2) & Round(-1.25, 1)", "242.35-1.2"},
      {"Int(-1.5) & Fix(-1.5) & Sgn(-3) & Abs(-7) & Sqr(16)", "-2-1-174"},
      {"TypeName(Abs(-7)) & TypeName(Int(2.5)) & TypeName(CCur(1))", "IntegerDoubleCurrency"},
      {"Format(Atn(1) * 4, \"0.0000\") & Format(Exp(1), \"0.000\") & Log(1)", "3.14162.7180"},
      {"RGB(255, 128, 0) & IIf(1 > 2, \"a\", \"b\") & Choose(2, \"x\", \"y\") & Switch(False, 1, "
       "True, 2)",
       "33023by2"},
      {"CBool(\"True\") & CByte(200) & CLng(\"1e3\") & CDbl(\"0.5\") & CDate(1.5)",
       "True20010000.51899-12-31 12:00:00"},
      {"IsNumeric(\"1e5\") & IsNumeric(\"1x\") & IsDate(\"26 Dec 2026\") & IsEmpty(x)",
       "TrueFalseTrueTrue"},
      {"VarType(1) & VarType(\"\") & VarType(Array(1)) & TypeName(Nothing) & TypeName(Array())",
       "288204NothingVariant()"},
  });
  Runs runs;
  // Two plain calls give different numbers, the same negative argument gives the same number
  // again, and 0 repeats the last one.
  EXPECT_EQ(runs.statements("Debug.Print Rnd() = Rnd(); Rnd(-1) = Rnd(-1); Rnd(0) = Rnd(0)"),
            "FalseTrueTrue\n");
  EXPECT_EQ(runs.statements("Debug.Print Rnd(-5) < 1\nDebug.Print Sqr(-1)"), "True\n5 Main:2");
}

TEST(Library, Dates) {
  // Parts out of range carry over: month 14 of 2026 is February 2027. DateAdd stops at the end of
  // the month instead, so a month after January 31 is February 28. DateDiff counts boundaries
  // crossed, not time passed: from 0:59 to 1:01 is one hour.
  check({
      {"DateSerial(2024, 2, 30)", "2024-03-01"},
      {"DateSerial(2026, 14, 1) & TimeSerial(6, 90, 0)", "2027-02-0107:30:00"},
      {"DateAdd(\"m\", 1, #1/31/2026#) & DateAdd(\"n\", 90, #1/1/2026 23:00#)",
       "2026-02-282026-01-02 00:30:00"},
      {"DateDiff(\"d\", #1/1/2026#, #12/26/2026#) & DateDiff(\"m\", #1/31/2026#, #2/1/2026#)",
       "3591"},
      {"DateDiff(\"h\", #1/1/2026 0:59#, #1/1/2026 1:01#) & DateDiff(\"ww\", #12/26/2026#, "
       "#12/27/2026#)",
       "11"},
      {"Weekday(#12/26/2026#) & WeekdayName(1) & MonthName(12, True)", "7SundayDec"},
      {"Year(#12/26/2026#) & Month(#12/26/2026#) & Day(#12/26/2026#) & Hour(#18:30#) & "
       "Minute(#18:30#)",
       "202612261830"},
      {"DatePart(\"q\", #12/26/2026#) & DatePart(\"y\", #12/26/2026#) & DatePart(\"ww\", "
       "#12/26/2026#)",
       "436052"},
      {"DateValue(\"12/26/2026 18:00\") & (Now >= Date) & (Timer > 0)", "2026-12-26TrueTrue"},
  });
}

TEST(Library, Formats) {
  // Unlike Round, Format takes 2.5 up to 3. A comma after the last digit place divides by a
  // thousand, so 1234567 becomes 1,235. After an hour mm means minutes, elsewhere months.
  check({
      {"Format(1234.567, \"#,##0.00\") & Format(0.5, \"0%\") & Format(-3, \"0;(0);zero\")",
       "1,234.5750%(3)"},
      {"Format(0, \"0;(0);zero\") & Format(5, \"000\") & Format(1234567, \"#,##0,\")",
       "zero0051,235"},
      {"Format(0.256, \"#.##\") & Format(12, \"#.##\") & Format(12345, \"0.00E+00\")",
       ".2612.1.23E+04"},
      {"Format(1234.5, \"Standard\") & Format(2, \"Fixed\") & Format(1, \"Yes/No\")",
       "1,234.502.00Yes"},
      {"Format(7, \"\"\"M\"\"0 \\m\\m\") & Format(1.005, \"0.00\") & Format(2.5, \"0\")",
       "M7 mm1.013"},
      {"Format(#12/26/2026 18:05:09#, \"yyyy-mm-dd hh:nn:ss\")", "2026-12-26 18:05:09"},
      {"Format(#12/26/2026 18:05:09#, \"ddd d mmm yy h:mm AM/PM\")", "Sat 26 Dec 26 6:05 PM"},
      {"Format(#12/26/2026#, \"Long Date\") & Format(#18:05#, \"Short Time\")",
       "Saturday, December 26, 202618:05"},
      {"Format(\"ab\", \"@@@@\") & Format(\"ab\", \">&&&\") & Format(\"1234\", \"@@-@@\")",
       "  abAB12-34"},
      {"Format(\"abc\") & Format(5) & Format(Null) & Format(1e10, \"#,##0\")",
       "abc510,000,000,000"},
      {"FormatNumber(1234.5, 1) & FormatPercent(0.123, 0)", "1,234.512%"},
  });
}

TEST(Library, FilesAreWrittenAndReadBack) {
  const std::string folder =
      std::filesystem::temp_directory_path() / ("macros-" + std::to_string(::getpid()));
  std::filesystem::create_directories(folder);
  Runs runs;
  const std::string head = "Const folder = \"" + folder +
                           "\"\nType Part\n  Count As Integer\n  Name As "
                           "String * 4\nEnd Type\nSub Main()\n";
  // Text is stored as UTF-8 with two bytes for a line end, so "more" takes list.txt from 49 to 55
  // bytes. After "fir", 52 characters are asked for but 50 come, since ö and ß take two bytes
  // each. Record 2 starts at byte 7, where the 3 and the 98 of "b" are found. The bytes 228, 147,
  // 33 are no valid UTF-8 and are read as Windows-1252. Brackets are no pattern for Kill: a1.txt
  // stays.
  EXPECT_EQ(runs(head + R"(Dim f, a$, b%, c(1) As String, d, p As Part, bytes(2) As Byte
f = FreeFile
Open folder & "\list.txt" For Output As #f
Print #f, "first"; 2
Write #f, "a,b", 7, True, #12/26/2026#
Print #f, "größer"
Close #f
Open folder & "/list.txt" For Input As f
Line Input #f, c(1)
Input #f, a, b, d
Debug.Print c(1); "|"; a; b; d;
Input #f, d: Debug.Print d;
Line Input #f, a
Debug.Print a; EOF(f); LOF(f)
Close
Open folder & "/list.txt" For Append As 1: Print #1, "more": Close 1
Debug.Print FileLen(folder & "/list.txt"); Dir(folder & "/*.TXT"); Len(Dir)
p.Count = 3: p.Name = "bolt"
Open folder & "/parts.dat" For Random As #1 Len = 6
Put #1, 2, p: p.Count = 0: p.Name = "": Get #1, 2, p
Debug.Print p.Count; p.Name; Seek(1)
Close
Open folder & "/parts.dat" For Binary As #1: Get #1, 7, bytes: Debug.Print bytes(0); bytes(2): Close
Open folder & "/list.txt" For Binary As 1: a = Space(LOF(1)): Get #1, , a: Close
Debug.Print InStr(a, "größer") > 0;
Open folder & "/list.txt" For Input As #1: Debug.Print Input(3, #1); Len(Input(LOF(1) - 3, #1));: Close
bytes(0) = 228: bytes(1) = 147: bytes(2) = 33
Open folder & "/a[1].txt" For Binary As #1: Put #1, , bytes: Close
Open folder & "/a1.txt" For Output As #1: Close
Open folder & "/any.dat" For Binary As #1: Put #1, , d: d = Array("x", 7.5): Put #1, , d: Seek #1, 1
Get #1, , d: Debug.Print TypeName(d); d;: Get #1, , d: Debug.Print d(0); d(1): Close
Open folder & "/a[1].txt" For Input As #1: Line Input #1, a: Debug.Print a = "ä" & ChrW(8220) & "!";: Close
Kill folder & "/a[1].txt": Debug.Print Dir(folder & "/a*")
Name folder & "/parts.dat" As folder & "/old.dat"
Kill folder & "/*.*"
Debug.Print Dir(folder & "/*"); "."
Open folder & "/none" For Input As #1
End Sub)"),
            "first 2 |a,b 7 True2026-12-26größerTrue 49 \n 55 list.txt 0 \n 3 bolt 3 \n 3  98 "
            "\nTruefir 50 Date2026-12-26x 7.5 \nTruea1.txt\n.\n53 Main:43");
  std::filesystem::remove_all(folder);
}

TEST(Library, AFileIsWholeWhenItsMacroHasEndedWithoutClosingIt) {
  const TemporaryFile file = *TemporaryFile::create();
  Runs runs;
  EXPECT_EQ(runs.statements("Open \"" + file.path().string() +
                            "\" For Output As #1: Print #1, \"last\";"),
            "");
  // Runs still exists here, so the four bytes must be written when the macro ends, not when the
  // runtime is destroyed.
  EXPECT_EQ(std::filesystem::file_size(file.path()), 4u);
}

TEST(Library, NumbersBeyondTheCalendarAreNoDates) {
  const TemporaryFile file = *TemporaryFile::create();
  Runs runs;
  // Put stores the 8 bytes of the Double and Get reads them as a Date, so the value meets no
  // conversion before that. Err.Clear ensures that the second 6 comes from Format, whose failed
  // Debug.Print prints nothing.
  EXPECT_EQ(runs("Sub Main()\nDim n As Double, d As Date\nOn Error Resume Next\nOpen \"" +
                 file.path().string() + R"(" For Binary As #1
n = 1E300: Put #1, , n: Get #1, 1, d: Debug.Print Err.Number;: Close
Err.Clear: Debug.Print Format(n, "yyyy"): Debug.Print Err.Number
End Sub)"),
            " 6  6 \n");
}

TEST(Library, OlderFunctions) {
  // A single comma groups thousands in "1,234" but is the decimal sign in "12,5", and also in
  // "-0,125", where three digits follow a 0. Val stops at the comma and gives 1. Dates with dots
  // begin with the day, dates with slashes with the month.
  check({
      {"CDbl(\"1,234.5\") & \"/\" & CCur(\"$1,000.25\") & IsNumeric(\"1,2x\") & Val(\"1,234\")",
       "1234.5/1000.25False1"},
      {"CDbl(\"12,5\") & \"/\" & CDbl(\"-0,125\") & \"/\" & CDbl(\"1.234,5\") & \"/\" & "
       "CDbl(\"1,234\")",
       "12.5/-0.125/1234.5/1234"},
      {"CDate(\"5.4.2026\") & CDate(\"5/4/2026\") & CDate(\"2026.4.5\")",
       "2026-04-052026-05-042026-04-05"},
      {"QBColor(12) & Partition(7, 0, 99, 5) & \"|\" & Error(11) & vbKeyF2 & vbKeyA & vbKeyEscape",
       "255  5:  9|Division by zero1136527"},
      {"VBA.Strings.Left(\"abc\", 2) & VBA.Len(\"ab\") & TypeName(Date$) & Len(Time$)",
       "ab2String8"},
      {"Format(#12/26/2026 18:05#, \"d \"\"de\"\" mm, hh\\hnn\")", "26 de 12, 18h05"},
      {"Format(#12/26/2026 18:05#, \"General Date\") & Format(#12/26/2026#, \"Short Date\")",
       "2026-12-26 18:05:002026-12-26"},
  });
}

TEST(Library, KeepsSettings) {
  const auto file = std::filesystem::temp_directory_path() /
                    ("macro-settings-" + std::to_string(::getpid()) + ".ini");
  std::string printed;
  // The callback writes to printed by reference, so printed is declared before the runtime and
  // outlives it.
  macros::Runtime runtime(
      {.print = [&](const std::string& text) { printed += text; }, .settingsFile = file});
  macros::Project project(runtime);
  // The slash in the section and the line feed in the value must survive the settings file. Two
  // settings give UBound 1. With "Size" gone, row 0 holds "Kind", whose 3 comes back as text and
  // prints without blanks.
  ASSERT_FALSE(project.compile({{.name = "M", .text = R"(Sub Main()
  SaveSetting "Tools", "Last/One", "Size", "a" & vbLf & "b"
  SaveSetting "Tools", "Last/One", "Kind", 3
  Debug.Print GetSetting("Tools", "Last/One", "Size") = "a" & vbLf & "b"; GetSetting("Tools", "x", "y", "none");
  Debug.Print UBound(GetAllSettings("Tools", "Last/One"));
  DeleteSetting "Tools", "Last/One", "Size": Debug.Print GetAllSettings("Tools", "Last/One")(0, 1);
  DeleteSetting "Tools": Debug.Print IsEmpty(GetAllSettings("Tools", "Last/One"))
End Sub)"}}));
  const auto outcome = project.run("M", "Main");
  EXPECT_FALSE(outcome.fault) << outcome.fault->text;
  EXPECT_EQ(printed, "Truenone 1 3True\n");
  std::filesystem::remove(file);
}

TEST(Library, AsksTheHost) {
  std::string asked;
  // The host answers 6, the value of vbYes, which leads the macro on to InputBox. MsgBox gets no
  // title, so the runtime's own is passed, and vbYesNo arrives as 4.
  macros::Runtime runtime({
      .messageBox =
          [&](const std::string& text, int buttons, const std::string& title) {
            asked = text + std::to_string(buttons) + title;
            return 6;
          },
      .inputBox = [](const std::string&, const std::string&,
                     const std::string& preset) { return std::optional(preset + "!"); },
      .title = "Host",
  });
  macros::Project project(runtime);
  ASSERT_FALSE(project.compile({{.name = "M", .text = R"(Function Ask()
  If MsgBox("Sure?", vbYesNo) = vbYes Then Ask = InputBox("Name", , "Axle")
End Function)"}}));
  EXPECT_EQ(project.run("M", "Ask").result.toText(), "Axle!");
  EXPECT_EQ(asked, "Sure?4Host");
}
