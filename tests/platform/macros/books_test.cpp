// What macros do that people have, or copy from a book: one line for each.
#include <gtest/gtest.h>

#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "base/Files.h"
#include "platform/macros/Runs.h"

using macros::Runs;

namespace {

/// Statements of a function, or whole modules: each begins with "[Name]" or "[class Name]".
struct Case {
  // Plain statements become the body of Function Main and give their result by assigning to Main.
  // A text that contains "Function Main" anywhere is taken as it is, so it must bring the End
  // Function too.
  const char* text;
  /// What Main returns behind what it prints, or what is wrong.
  const char* gives;
};

std::vector<macros::Source> modulesOf(std::string text) {
  using Kind = macros::Source::Kind;
  // This comes before the heading is added; the other way round, the heading would end up inside
  // the function.
  if (text.find("Function Main") == text.npos) text = "Function Main()\n" + text + "\nEnd Function";
  // Texts that bring their own Function Main but no heading, such as the one with Option Base 1,
  // get the name M here as well.
  if (!text.starts_with('[')) text.insert(0, "[M]\n");
  std::vector<macros::Source> modules;
  for (std::size_t at = 0; at < text.size();) {
    // The search for the next heading starts behind the name of this one. For the last module it
    // finds nothing, and the end of the text takes its place.
    const std::size_t head = text.find("]\n", at),
                      end = std::min(text.find("\n[", head), text.size());
    const std::string name = text.substr(at + 1, head - at - 1);
    const bool isClass = name.starts_with("class ");
    // A class loses the six characters of "class " from its name, so "[class K]" gives a class
    // module K. The text starts two characters behind the bracket, after the line break, and so
    // its lines count from 1.
    modules.push_back({.name = name.substr(isClass ? 6 : 0),
                       .text = text.substr(head + 2, end - head - 2),
                       .kind = isClass ? Kind::classModule : Kind::standard});
    // The end is the line break before the next heading, so one further stands its bracket. After
    // the last module this leads past the size and ends the loop.
    at = end + 1;
  }
  return modules;
}

// Turns one run into a single text that a case can compare: a fault of compiling with module and
// line, or what was printed, followed by "error" and its number or by the value of Main. It goes
// to the project directly because calling Runs would give only what is printed and would look for
// Main in the first module. Each call has its own runtime and project, so no variable of one case
// reaches the next.
std::string resultOf(const char* text) {
  Runs runs;
  const auto modules = modulesOf(text);
  // A fault here ends the case before anything runs, so nothing printed can stand before it.
  if (const auto fault = runs.project.compile(modules))
    return "compile " + fault->module + ":" + std::to_string(fault->at.line) + " " + fault->text;
  const auto isMain = [](const macros::Source& each) {
    return each.text.find("Function Main") != each.text.npos;
  };
  // Main may stand in any module, often behind the classes it uses. The search cannot come back
  // empty, since modulesOf wraps every text that lacks the function.
  const auto outcome = runs.project.run(std::ranges::find_if(modules, isMain)->name, "Main");
  // What was printed before the error is kept in front of it.
  if (outcome.fault) return runs.printed + "error " + std::to_string(outcome.fault->number);
  return runs.printed + outcome.result.toText();
}

// Many results join several values without a gap. In the case that gives 268, S is called twice: n
// counts to 2, b(0) goes from 3 to 6 and k from 4 to 8, which also shows that a ParamArray writes
// back to its arguments. The size 14 is 2 bytes for the number of dimensions, 8 for the bounds and
// 2 * 2 for the Integers. "&HF060" is 61536 as a Long, but -4000 as an Integer, as 61536 - 65536.
// Cases may use the same file names, since each one runs in a folder of its own.
constexpr Case cases[] = {
    {"[class K]\nPrivate m\nPublic Function F(): m = 3: F = m: End Function\n[M]\nFunction "
     "Main()\nMain = K.F\nEnd Function",
     "compile M:2 K is a class: make an object of it first, by New."},
    {"[class K]\nVERSION 1.0 CLASS\nBEGIN\n  MultiUse = -1\nEND\nPublic x\n[M]\nFunction "
     "Main()\nMain = 1\nEnd Function",
     "1"},
    {"[class K]\nPublic Items As New Collection\n[M]\nFunction Main()\nDim a As New K\na.Items.Add "
     "1\nMain = a.Items.Count\nEnd Function",
     "1"},
    {"[class Src]\nPublic Event E()\nPublic Sub Go(): RaiseEvent E: End Sub\n[class K]\nPublic "
     "WithEvents App As Src\nPrivate Sub App_E(): Debug.Print \"heard\": End Sub\n[M]\nFunction "
     "Main()\nDim s As New Src, a As New K\nSet a.App = s\ns.Go\nEnd Function",
     "heard\n"},
    {"[M]\nOption Private Module\nPublic Function F(): F = 1: End Function\n[M2]\nFunction "
     "Main()\nMain = F\nEnd Function",
     "1"},
    {"[class K]\nPublic Enum Colour\n red = 5\nEnd Enum\n[M]\nFunction Main()\nMain = red\nEnd "
     "Function",
     "5"},
    {"Main = 2^10", "1024"},
    {"Main = Round(2.345, 2)", "2.35"},
    {"Option Base 1\nFunction Main()\nMain = LBound(Array(7, 8))\nEnd Function", "1"},
    {"Open \"q\" For Output As #1: Print #1, \"5,abc\": Close\nOpen \"q\" For Input As #1\nInput "
     "#1, v: Input #1, v\nMain = v",
     "abc"},
    {"Dim b As Byte\nOpen \"q\" For Binary As 1\nPut 1, , b\nMain = LOF(1)", "1"},
    {"f = \"q\"\nOpen (f) For Output As #1\nMain = 1", "1"},
    {"Open \"q\" For Output As #1: Print #1, \"x\";\nClose: Main = FileLen(\"q\")", "1"},
    {"Open \"q\" For Output As #1\nWrite #1, \"a\"; 5\nClose: Open \"q\" For Input As #1: Line "
     "Input #1, s\nMain = s",
     "\"a\",5"},
    {"Main = FormatNumber(1234.5, 1, vbTrue, vbFalse, vbFalse)", "1234.5"},
    {"Main = Format(#1/5/2010#, \"ww\", vbMonday, vbFirstFourDays)", "1"},
    {"Main = Format(#3/4/2005#, \"0\")", "38415"},
    {"Main = Format(#3/4/2005 5:06:07 PM#, \"yyyy-mm-ddThh:nn:ss\")", "2005-03-04T17:06:07"},
    {"Main = Format(\"abc\", \"0.00\")", "abc"},
    {"Main = Format(5901234123457#, \"0\") & Format(62345678901.23, \" #,##0.00\") & "
     "Format(CDec(\"123456789012345678\"), \" 0\") & Format(99900000000#, \" 0.0E+0\") & "
     "Format(Null, \"0;-0;0;\\n\\o\\n\\e\")",
     "5901234123457 62,345,678,901.23 123456789012345678 1.0E+11none"},
    {"Main = CLng(\"&HF060\")", "61536"},
    {"Main = Val(\"&HFFFF&\")", "65535"},
    {"Main = 0.00001 & \" \" & 1 / 70", "0.00001 1.42857142857143E-02"},
    {"Function Left(s, n)\nLeft = VBA.Left(s, n)\nEnd Function\nFunction Main()\nMain = "
     "Left(\"abc\", 2)\nEnd Function",
     "ab"},
    {"On Error Resume Next\n10 x = 1 / 0\nMain = Erl", "10"},
    {"Dim b As Byte\nOpen \"q\" For Output As #1: Print #1, \"AB\";: Close\nOpen \"q\" For Binary "
     "As #1\nDo\nGet #1, , b\nIf EOF(1) Then Exit Do\nMain = Main & Chr(b)\nLoop",
     "AB"},
    {"Dim b As Byte\nb = 1\nb = Not b\nMain = b", "254"},
    {"[M]\nPublic Node As Node\n[class Node]\nPublic N\n[M2]\nFunction Main()\nSet Node = New "
     "Node\nMain = TypeName(Node)\nEnd Function",
     "Node"},
    {"Main = AscW(Chr(149)) & \" \" & Asc(\"€\")", "8226 128"},
    {"MkDir \"e\"\nMain = Dir(\"e/\", vbDirectory)", "."},
    {"For i = 1 To 3\nOpen i & \".d\" For Output As #1: Close\nNext\nf = Dir(\"*.d\")\n"
     "Do Until f = \"\"\nKill f: Main = Main + 1: f = Dir\nLoop",
     "3"},
    {"Private Type A\n x As Long\nEnd Type\nPrivate Type B\n l As Integer\n h As Integer\nEnd "
     "Type\nFunction Main()\nDim a As A, b As B\na.x = &H20003\nLSet b = a\nMain = b.l & b.h\nEnd "
     "Function",
     "32"},
    {"Main = IsNull(Trim(Null))", "True"},
    {"Sub S(ParamArray a())\na(0) = 9\nEnd Sub\nFunction Main()\nx = 1\nS x\nMain = x\nEnd "
     "Function",
     "9"},
    {"[class K]\nPublic Value\nAttribute Value.VB_VarUserMemId = 0\n[M]\nFunction Main()\nDim a As "
     "New K\na = 5\nMain = a.Value\nEnd Function",
     "5"},
    {"Dim s As String * 3\nMain = Asc(s)", "0"},
    {"Dim b As Byte\nb = True\nMain = b", "255"},
    {"Main = CDbl(\"(5)\") & CDbl(\"5-\")", "-5-5"},
    {"Main = CByte(200) + CByte(100)", "error 6"},
    {"Main = TypeName(Asc(\"a\")) & TypeName(Year(1)) & TypeName(Sgn(1))", "IntegerIntegerInteger"},
    {"Main = StrComp(\"é\", \"f\", vbTextCompare)", "-1"},
    {"s = \"ab\": s = s & \"-\" & s: Main = s", "ab-ab"},
    {"[M]\nFunction Following(n)\nn = n + 1: Following = n\nEnd Function\nFunction Main()\nn = 1: "
     "Main = "
     "\"x\": Main = Main & n & Following(n)\nEnd Function",
     "x12"},
    {"[M]\nDim s As String\nFunction Taken()\nTaken = s: s = \"\"\nEnd Function\nFunction Main()\n"
     "s = \"ab\": s = s & Taken(): Main = s\nEnd Function",
     "abab"},
    {"Main = Format(\"ab\", \"@@°\")", "ab°"},
    {"Open \"q\" For Output As #1\nWrite #1, \"3/4\"\" pipe\", \"\", \"\"\"a\"\"\", 5\nClose\n"
     "Open \"q\" For Input As #1\nInput #1, a, b, c, d\nMain = a & \"|\" & b & \"|\" & c & d",
     "3/4\" pipe||\"a\"5"},
    {"Open \"q\" For Output As #1\nWrite #1, Empty, 5\nClose\nOpen \"q\" For Input As #1: Line "
     "Input #1, s\nMain = s",
     ",5"},
    {"Open \"q\" For Output As #1\nWrite #1, 5, #3/4/2005#\nClose\nOpen \"q\" For Input As #1: "
     "Line "
     "Input #1, s\nMain = s",
     "5,#2005-03-04#"},
    {"Open \"q\" For Output As #1\nWrite #1, CVErr(5)\nClose\nOpen \"q\" For Input As #1: Line "
     "Input #1, s\nMain = s",
     "#ERROR 5#"},
    {"Debug.Print \"a\"; Tab; \"b\"", "a             b\n"},
    {"Open \"q\" For Output As #1: Width #1, 5\nFor i = 0 To 9: Print #1, Chr(48 + i);: "
     "Next\nClose\nOpen \"q\" For Input As #1: Line Input #1, s\nMain = s",
     "01234"},
    {"Private Type T\n a() As Integer\nEnd Type\nFunction Main()\nDim t As T\nReDim t.a(1)\nOpen "
     "\"q\" For Binary As #1\nPut #1, , t\nMain = LOF(1)\nEnd Function",
     "14"},
    {"On Error Resume Next\nOpen \"no/such\" For Output As #1\nMain = Err.Number", "76"},
    {"Dim c As New Collection\nOn Error Resume Next\nx = c(1)\nMain = Err.Number", "5"},
    {"Dim a()\nReDim a(1 To 2)\nReDim Preserve a(0 To 2)", "error 9"},
    {"Main = Error(380) & \"/\" & Error(429)",
     "Invalid property value/ActiveX component can't create object"},
    {"On Local Error Resume Next\nMain = 1", "1"},
    {"Go To a\na: Main = 1", "1"},
    {"Main = &17", "15"},
    {"Main = Format(#3/4/2005#, \"aaaa\")", "Friday"},
    {"[M]\nPublic Function F(): F = 1: End Function\n[M2]\nFunction Main()\nMain = "
     "VBAProject.M.F\nEnd Function",
     "1"},
    {"[class K]\nPublic Property Get V()\nAttribute V.VB_UserMemId = 0\nV = \"x\"\nEnd "
     "Property\n[M]\nFunction Main()\nDim a As New K\nMain = VarType(a)\nEnd Function",
     "8"},
    // Also these, by the same rules
    {"[class K]\nAttribute VB_PredeclaredId = True\nPrivate m\nPublic Function F(): m = m + 3: F = "
     "m: End Function\n[M]\nFunction Main()\nMain = K.F + K.F\nEnd Function",
     "9"},
    {"[class K]\nPublic Enum Colour\n red = 5\nEnd Enum\n[M]\nFunction Main()\nMain = "
     "Colour.red\nEnd Function",
     "5"},
    {"n = 3: Main = 2^n & 2^-1 & (2^(1)) & TypeName(5^) & 5^ - 1", "80.52LongLong4"},
    {"Main = Round(8.345, 2) & Round(1.255, 2) & Round(5.015, 2) & Round(10.005, 2)",
     "8.351.255.0110.01"},
    {"Open \"a\" For Output As 1: Close 1\nf = \"a\": Name (f) As \"b\"\nOn Error Resume "
     "Next\nError (5)\nMain = Err & Dir(\"b\")",
     "5b"},
    {"[class K]\nPublic Path\nFunction Size()\nOpen Me.Path For Output As #1: Close #1\nWith "
     "Me\nOpen .Path For Append As #1: Print #1, 1;: Close #1\nEnd With\nSize = FileLen(Path)\nEnd "
     "Function\n[M]\nFunction Main()\nDim a As New K\na.Path = \"q\"\nMain = a.Size\nEnd Function",
     "3"},
    {"Main = FormatNumber(0.5, , vbFalse) & FormatCurrency(-5, , , vbTrue) & FormatPercent(-0.5, "
     "0, vbUseDefault, vbTrue)",
     ".50($5.00)(50%)"},
    {"Main = CInt(\"&HF060\") & Val(\"&HFFFF\") & Val(\"5-3\") & Val(\"-1.5e1x\")", "-4000-15-15"},
    {"Main = 0.1 + 0.2 & \" \" & 1E+15 & \" \" & -1 / 3 & \" \" & CSng(0.1) & \" \" & 1E-20 & \" "
     "\" & 123456.789",
     "0.3 1E+15 -0.333333333333333 0.1 1E-20 123456.789"},
    {"[M]\nFunction Main()\nMain = VBA.Strings.Left(\"abc\", 2) & Left(\"abc\", 2)\nEnd "
     "Function\n[Other]\nPublic Function Left(s, n)\nLeft = \"own\"\nEnd Function",
     "abown"},
    {"x = 1 / 1\n20 x = 2\nOn Error Resume Next\nx = 1 / 0\nMain = Erl", "20"},
    {"Main = Left(Null, 1) & \"a\" & IsNull(Len(Null)) & IsNull(Year(Null)) & IsNull(Hex(Null)) & "
     "IsNull(Round(Null))",
     "aTrueTrueTrueTrue"},
    {"Main = Trim$(Null)", "error 94"},
    {"[M]\nPublic n\nSub S(ParamArray a())\nn = n + 1: a(1) = a(1) * 2\nEnd Sub\nFunction "
     "Main()\nDim b(1) As Long, k As Integer\nb(0) = 3: k = 4\nS n, b(0): S n, k\nMain = n & b(0) "
     "& k\nEnd Function",
     "268"},
    {"Main = CInt(32767) + CInt(1)", "error 6"},
    {"Main = IsNumeric(\"(5)\") & CDbl(\"($1,000.50)\") & IsNumeric(\"(5\")", "True-1000.5False"},
    {"Main = StrComp(\"Ähre\", \"ahse\", 1) & StrComp(\"É\", \"é\", 1) & StrComp(\"e\", \"é\", 1)",
     "-10-1"},
    {"Dim a()\nReDim a(-1)", "error 9"},
    {"Dim a(): ReDim a(1, 1): a(1, 1) = 7: ReDim Preserve a(1, 2): Main = a(1, 1) & UBound(a, 2)",
     "72"},
    {"Go Sub a: Main = Main & 2: Exit Function\na: Main = 1: Return", "12"},
    {"Main = \"a\" &1 & &O17 & &HFFFFFFFFF^", "a11568719476735"},
    {"Private Type T\n a() As Integer\n n As Long\nEnd Type\nFunction Main()\nDim t As T, u As "
     "T\nReDim t.a(1 To 3): t.a(3) = 8: t.n = 9\nOpen \"q\" For Binary As #1\nPut #1, , t: Get #1, "
     "1, u\nMain = UBound(u.a) & u.a(3) & u.n\nEnd Function",
     "389"},
    {"Private Type T\n s As String * 4\nEnd Type\nFunction Main()\nDim t As T, u As T\nt.s = "
     "\"äöüß\"\nOpen \"q\" For Binary As #1\nPut #1, , t: Get #1, 1, u\nMain = u.s & LOF(1)\n"
     "End Function",
     "äöüß4"},
    {"Open \"q\" For Output As #1: Print #1, \"Größe12\": Close\nOpen \"q\" For Input As #1\n"
     "Main = Input(5, #1) & \"|\" & Input(2, #1)",
     "Größe|12"},
    {"Open \"q\" For Output As #1: Print #1, \"Größe\"; Tab(8); \"x\", \"y\": Close\nOpen \"q\" "
     "For "
     "Input As #1\nLine Input #1, s\nMain = s",
     "Größe  x      y"},
    // Decimals and long whole numbers
    {"Main = CDec(\"79228162514264337593543950335\") & \" \" & CDec(1) / 3 & \" \" & "
     "TypeName(CDec(1) + 1.5) & VarType(CDec(1))",
     "79228162514264337593543950335 0.3333333333333333333333333333 Decimal14"},
    {"Main = CDec(\"0.1\") + CDec(\"0.2\") = CDec(\"0.3\")", "True"},
    {"Main = CDec(\"12345678901234567890.5\") * 10 - 1 & \" \" & -CDec(\"1.50\") & \" \" & "
     "Int(CDec(\"-2.5\")) & Fix(CDec(\"-2.5\")) & Round(CDec(\"2.45\"), 1)",
     "123456789012345678904 -1.5 -3-22.4"},
    {"Main = CDec(\"79228162514264337593543950335\") + 1", "error 6"},
    {"Main = CDec(1) / 0", "error 11"},
    {"Dim s As String, n As Long: s = \"Größe\"\nOpen \"q\" For Binary As #1\nPut #1, , s: n = 7: "
     "Put #1, , n\nn = 0: Get #1, 1, s: Get #1, , n\nMain = s & n",
     "Größe7"},
    {"Dim v, w: v = CDec(\"-1.25\"): Open \"q\" For Binary As #1\nPut #1, , v: Get #1, 1, w\nMain "
     "= LOF(1) & w",
     "16-1.25"},
    {"Dim a As LongLong, b(1) As LongLong\na = CLngLng(\"9007199254740993\"): b(1) = a + 2: Main = "
     "b(1) & a \\ 2 & (a Mod 10) & (a And 3) & (b(1) > a)",
     "9007199254740995450359962737049631True"},
    {"Main = 9223372036854775807^ + 1", "error 6"},
    // Loans and savings
    {"Main = Format(Pmt(0.1 / 12, 12, 1000), \"0.0000\") & Format(FV(0.06 / 12, 10, -200, -500, "
     "1), \" 0.00\") & Format(PV(0.08 / 12, 240, 500), \" 0.00\")",
     "-87.9159 2581.40- 59777.15"},
    {"Main = Format(NPer(0.01, -100, -1000, 10000, 1), \"0.0000\") & Format(Rate(48, -200, 8000), "
     "\" 0.000000\") & Format(IPmt(0.1 / 12, 1, 36, 8000), \" 0.00\") & Format(PPmt(0.1 / 12, 1, "
     "24, 2000), \" 0.00\")",
     "59.6739 0.007701- 66.67- 75.62"},
    {"Main = Format(NPV(0.1, Array(-10000, 3000, 4200, 6800)), \"0.00\") & "
     "Format(IRR(Array(-70000, 12000, 15000, 18000, 21000, 26000)), \" 0.0000\") & "
     "Format(MIRR(Array(-120000, 39000, 30000, 21000, 37000, 46000), 0.1, 0.12), \" 0.0000\")",
     "1188.44 0.0866 0.1261"},
    {"Main = SLN(30000, 7500, 10) & Format(SYD(30000, 7500, 10, 1), \" 0.00\") & \" \" & DDB(2400, "
     "300, 10, 1) & Format(DDB(2400, 300, 10, 10), \" 0.00\")",
     "2250 4090.91 480 22.12"},
    {"Main = IRR(Array(1, 2))", "error 5"},
    {"Set v = 1 + 2", "error 424"},
    // What is declared from libraries
    {"Private Declare PtrSafe Function Beep Lib \"kernel32\" (ByVal f As Long, ByVal d As Long) As "
     "Long\nFunction Main()\nOn Error Resume Next\nx = Beep(1, 2)\nMain = Err.Number\nEnd Function",
     "53"},
    {"Private Declare Sub Wait Lib \"kernel32\" Alias \"Sleep\" (ByVal ms As Long)\nPrivate "
     "Declare Function GetTickCount Lib \"kernel32\" () As Long\nFunction Main()\nt = "
     "GetTickCount: Wait 20\nMain = GetTickCount - t >= 20\nEnd Function",
     "True"},
    {"Dim a, s As String, c As New Collection, d As Object\nSet d = c: p = VarPtr(a): a = 5\nMain "
     "= (VarPtr(a) = p) & (VarPtr(s) <> p) & (ObjPtr(c) = ObjPtr(d)) & ObjPtr(Nothing) & "
     "StrPtr(vbNullString)",
     "TrueTrueTrue00"},
    {"Dim b(3) As Byte\nMain = VarPtr(b(2)) - VarPtr(b(0))", "2"},
    {"Main = StrConv(\"a 1\", vbWide) & StrConv(\"ａ　ガ\", vbNarrow) & StrConv(\"ｶﾞ\", vbWide + "
     "vbHiragana) & StrConv(\"ab\", vbUpperCase, 1031)",
     "ａ　１a ｶﾞがAB"},
    {"[M]\nOption Explicit\nFunction Main()\nMain = vbButtonFace & vbCalGreg & Calendar & "
     "IMEStatus & vbUseDefault & vbAlias\nEnd Function",
     "-2147483633000-264"},
};

}  // namespace

TEST(Language, MacrosFromBooksRunUnchanged) {
  // The macros open files by bare names such as "q", so they must run inside a folder made for
  // them. The working directory belongs to the whole process: nothing else that depends on it may
  // run at the same time.
  const auto before = std::filesystem::current_path();
  for (const auto& [text, gives] : cases) {
    // A new folder for each case keeps files apart. Cases that read LOF after opening "q" for
    // Binary, or count the files "*.d", give the right number only if nothing was there before.
    const TemporaryFile folder = *TemporaryFile::createFolder();
    std::filesystem::current_path(folder.path());
    // A failed expectation does not leave the loop, so the directory is still put back and the
    // other cases still run. The text of the macro is shown because the cases have no names.
    EXPECT_EQ(resultOf(text), gives) << text;
    // The old directory is restored before folder goes out of scope at the end of the round, so
    // that the process no longer stands in it then.
    std::filesystem::current_path(before);
  }
}

// A limit of 0 bytes on the size of files stands in for a full disk. The file can still be
// created, but no byte can be written to it. Printing only puts the words in a buffer, so the
// failure first shows when the file is closed, and the macro must hear of it there.
TEST(Language, ClosingAFileTellsThatItsLastWordsHaveNoRoom) {
  const TemporaryFile folder = *TemporaryFile::createFolder();
  rlimit before{};
  ASSERT_EQ(::getrlimit(RLIMIT_FSIZE, &before), 0);
  // Only the soft limit is lowered. The hard limit stays as it was, because a process without
  // special rights could not raise it again afterwards.
  const rlimit none{0, before.rlim_max};
  // Writing past the limit sends SIGXFSZ, which by default ends the process. Ignored, it lets the
  // write fail with an error instead, so this has to come before the limit is set.
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  ASSERT_EQ(::setrlimit(RLIMIT_FSIZE, &none), 0);
  // The path is written out in full, so this test leaves the working directory alone. Under On
  // Error Resume Next the macro goes on after the failure and can put both error numbers into its
  // result.
  const std::string text = "On Error Resume Next\nOpen \"" + (folder.path() / "q").string() +
                           "\" For Output As #1\nPrint #1, \"x\"\nMain = Err.Number\nClose #1\n"
                           "Main = Main & Err.Number";
  // The macro runs while the limit holds. The result is kept and compared only after limit and
  // handler are back, so that the test's own report can be written even if it goes to a file.
  const std::string result = resultOf(text.c_str());
  ::setrlimit(RLIMIT_FSIZE, &before);
  std::signal(SIGXFSZ, handler);
  // 0 after Print, then 61 after Close, the number for a full disk, joined as text.
  EXPECT_EQ(result, "061");
}

// Replaces the windows and keys of the system by functions that note what they are asked and give
// prepared answers. The functions hold told, answer and written by reference, so the test can
// change an answer between two runs without building a new runtime. These three are declared
// before the runtime and therefore outlive it.
TEST(Language, MacrosAskForKeysWindowsAndTheirWayBehindStop) {
  std::string told;
  // The number the message box returns: 6 is Yes and 7 is No.
  int answer = 6;
  // An empty text means that the user confirmed an empty field; no value at all means that the box
  // was cancelled.
  std::optional<std::string> written = "";
  macros::Runtime runtime({.messageBox =
                               [&](const std::string& text, int, const std::string&) {
                                 told += text;
                                 return answer;
                               },
                           .inputBox = [&](const std::string&, const std::string&,
                                           const std::string&) { return written; },
                           .isKeyDown = [](int key) { return key == 16; },
                           .sendKeys =
                               [&](const std::vector<macros::KeyStroke>& keys, bool waits) {
                                 // Each key is noted as its modifiers (+ for Shift, ^ for Control,
                                 // % for Alt), then its text, then its code unless that is 0, then
                                 // a space. The middle modifier is made a std::string because two
                                 // plain literals cannot be joined by a plus sign.
                                 for (const auto& [key, text, hasShift, hasControl, hasAlt] : keys)
                                   told += (hasShift ? "+" : "") +
                                           std::string(hasControl ? "^" : "") +
                                           (hasAlt ? "%" : "") + text +
                                           (key ? std::to_string(key) : "") + " ";
                                 // The mark at the end shows that the second argument of SendKeys,
                                 // the wish to wait, has arrived.
                                 told += waits ? "!" : "";
                                 return true;
                               },
                           .activate = [](const std::string& title) { return title == "Parts"; }});
  macros::Project project(runtime);
  // Hides the function of the same name above and works on one project, which is compiled anew for
  // each call. The answer has two halves: what the runtime was asked, a bar, then the error number
  // or the value of Main.
  const auto resultOf = [&](const std::string& statements) {
    // Otherwise the notes of the run before would stand in front of these.
    told.clear();
    EXPECT_FALSE(project.compile(
        {{.name = "M",
          .text = "Declare Function GetAsyncKeyState Lib \"user32\" (ByVal k As Long) As "
                  "Integer\nFunction Main()\n" +
                  statements + "\nEnd Function"}}));
    const auto outcome = project.run("M", "Main");
    return told + "|" +
           (outcome.fault ? std::to_string(outcome.fault->number) : outcome.result.toText());
  };
  // Shift holds for the whole group in parentheses, so both a and B carry it. F4 has the code 115,
  // the tilde is Enter with 13, and {LEFT 2} gives 37 twice. Braces turn signs with a meaning of
  // their own, the plus and the closing brace, into plain text.
  EXPECT_EQ(resultOf("SendKeys \"^c+(aB)%{F4}~{LEFT 2}{+}{}}\", True"),
            "^c +a +B %115 13 37 37 + } !|");
  // An unknown key name raises error 5, and nothing before the bar shows that no key was sent.
  EXPECT_EQ(resultOf("SendKeys \"{NOWHERE}\""), "|5");
  EXPECT_EQ(resultOf("AppActivate \"Parts\": Main = 1"), "|1");
  // The function for windows knows only "Parts"; its false becomes error 5 in the macro.
  EXPECT_EQ(resultOf("AppActivate \"Other\""), "|5");
  // A key held down sets the highest bit of the 16-bit result, which makes it negative. The
  // runtime reports only key 16, Shift, as down.
  EXPECT_EQ(resultOf("Main = (GetAsyncKeyState(vbKeyShift) < 0) & GetAsyncKeyState(vbKeyA)"),
            "|True0");
  // Both answers compare equal to an empty string in a macro. Only StrPtr tells them apart: it is
  // 0 after a cancelled box, and not 0 after an empty text was confirmed.
  EXPECT_EQ(resultOf("s = InputBox(\"?\"): Main = StrPtr(s) = 0"), "|False");
  written.reset();
  EXPECT_EQ(resultOf("Dim s As String: s = InputBox(\"?\"): Main = StrPtr(s) = 0"), "|True");
  EXPECT_EQ(resultOf("Main = 1\nStop\nMain = 2"), "The macro has come to Stop in line 4. Go on?|2");
  answer = 7;
  // With No the macro ends at Stop without an error. Main was never assigned, so nothing follows
  // the bar.
  EXPECT_EQ(resultOf("Stop\nMain = 2"), "The macro has come to Stop in line 3. Go on?|");
}
