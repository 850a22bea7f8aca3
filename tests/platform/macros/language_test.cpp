/*
 * Runs small Basic programs and compares all they print with the expected text. A fault while
 * running ends the output as number, procedure and line, such as "11 Main:1"; a fault in the text
 * gives module, line and message instead. check() passes bare statements, which run as the body of
 * Main, while larger programs go to Runs as whole modules. Numbers are printed with a place for
 * the sign before them and a blank behind, texts without either, which explains the blanks in the
 * expected strings.
 */
#include <gtest/gtest.h>

#include "platform/macros/Runs.h"

using macros::Runs;

namespace {

struct Case {
  std::string text;
  const char* printed;
};

// One Runs serves all cases in order, so a case that ends in a fault must not disturb those after
// it.
void check(std::initializer_list<Case> cases) {
  Runs runs;
  for (const auto& [text, printed] : cases) EXPECT_EQ(runs.statements(text), printed) << text;
}

}  // namespace

// The types of the operands decide the type of the result. 200 * 200 overflows because both are
// Integer, which ends at 32767, while 200& makes the product Long. A Variant widens instead of
// failing: v * v gives 40000 as Long. A variable declared As Integer cannot widen, so 32767 + 1 is
// fault 6.
TEST(Basic, CalculatesByTheRulesOfItsTypes) {
  check({
      {"Debug.Print 7 \\ 2; 7 / 2; -7 Mod 3; 2 ^ 10; -2 ^ 2", " 3  3.5 -1  1024 -4 \n"},
      {"Debug.Print 2.5 \\ 1; CInt(2.5); CInt(3.5); Int(-2.5); Fix(-2.5)", " 2  2  4 -3 -2 \n"},
      {"Debug.Print 200 * 200", "6 Main:1"},
      {"Debug.Print 200& * 200", " 40000 \n"},
      {"Dim v: v = 200: v = v * v: Debug.Print v; TypeName(v)", " 40000 Long\n"},
      {"Dim i As Integer: i = 32767: i = i + 1", "6 Main:1"},
      {"Debug.Print 1 / 0", "11 Main:1"},
      {"Debug.Print \"5\" + 3; \"5\" & 3; \"a\" + \"b\"", " 8 53ab\n"},
      {"Debug.Print TypeName(1 + 1#); TypeName(CCur(1) + 1#); TypeName(CCur(1) * 1#)",
       "DoubleCurrencyDouble\n"},
      {"Debug.Print CCur(\"922337203685477.5807\")", " 922337203685477.5807 \n"},
      {"Debug.Print True And 6; Not 5; 5 Xor 1; True Imp False; 6 Eqv 6", " 6 -6  4 False-1 \n"},
      {"Debug.Print Null And False; IsNull(Null And True); IsNull(1 + Null)", "FalseTrueTrue\n"},
      {"Debug.Print 1 = 1; \"a\" < \"B\"; \"abc\" Like \"[a-c]*#\"; \"x9\" Like \"[!a]#\"",
       "TrueFalseFalseTrue\n"},
      {"Debug.Print &HFF; &HFFFF; &HFFFF&; &O17; 1E3; .5", " 255 -1  65535  15  1000  0.5 \n"},
      {"Debug.Print #12/26/2026# + 1; #6:30:00 PM#", "2026-12-2718:30:00\n"},
      {"Debug.Print #1/1/2027# - #12/26/2026#", " 6 \n"},
      {"Dim x As Double: x = 0.1 + 0.2: Debug.Print x; x = 0.3", " 0.3 False\n"},
  });
}

// Variables that are not declared start as Empty, which counts as 0 and as false. After a complete
// For the variable stands one step behind the limit, so 1 To 3 leaves 4, while Exit For leaves it
// as it was.
TEST(Basic, LoopsAndBranches) {
  // In an If on one line, statements behind the colon still belong to Else, so both 2 and 3 are
  // printed. Next j, i closes the inner loop first. On n GoTo with n = 3 and only two labels goes
  // on with the next statement, which prints 0.
  check({
      {"For i = 1 To 3: Debug.Print i;: Next: Debug.Print i", " 1  2  3  4 \n"},
      {"For i = 5 To 1 Step -2: Debug.Print i;: Next", " 5  3  1 "},
      {"For x = 0 To 1 Step 0.25: Debug.Print x;: Next", " 0  0.25  0.5  0.75  1 "},
      {"Dim i As Long, j As Long\nFor i = 1 To 2\nFor j = 1 To 2\nDebug.Print i * j;\nNext j, i",
       " 1  2  2  4 "},
      {"For i = 1 To 9\nIf i = 3 Then Exit For\nNext\nDebug.Print i", " 3 \n"},
      {"Do While n < 3: n = n + 1: Loop: Debug.Print n", " 3 \n"},
      {"Do: n = n + 1: Loop Until n >= 5: Debug.Print n", " 5 \n"},
      {"While n < 2: n = n + 1: Wend: Debug.Print n", " 2 \n"},
      {"If n Then Debug.Print 1 Else Debug.Print 2: Debug.Print 3", " 2 \n 3 \n"},
      {"n = 7\nIf n < 5 Then\nDebug.Print 1\nElseIf n < 9 Then\nDebug.Print 2\nElse\nDebug.Print 3"
       "\nEnd If",
       " 2 \n"},
      {"For Each w In Split(\"a b c\"): Debug.Print w;: Next", "abc"},
      {"For n = 1 To 6\nSelect Case n\nCase 1, 2: Debug.Print \"a\";\nCase 3 To 4\nDebug.Print "
       "\"b\";\nCase Is > 5\nDebug.Print \"c\";\nCase Else\nDebug.Print \"d\";\nEnd Select\nNext",
       "aabbdc"},
      {"n = 1\nAgain:\nn = n * 2\nIf n < 50 Then GoTo Again\nDebug.Print n", " 64 \n"},
      {"GoSub Part: Debug.Print 2;: Exit Sub\nPart: Debug.Print 1;\nReturn", " 1  2 "},
      {"For n = 1 To 3\nOn n GoTo One, Two\nDebug.Print 0;: GoTo Past\nOne: Debug.Print 1;: GoTo "
       "Past\nTwo: Debug.Print 2;\nPast: Next",
       " 1  2  0 "},
  });
}

// Dim a(2) has the places 0 to 2, so a(3) is fault 9, and what was printed before stays in front
// of it. Assigning an array copies it: b(0) = 9 leaves a(0) at 1. Erase on an array of fixed size
// clears the elements but keeps the bounds. A size that memory cannot hold must end in fault 7,
// not end the test program.
TEST(Basic, ArraysAndRecords) {
  check({
      {"Dim a(2) As Long: a(1) = 5: Debug.Print a(0); a(1); UBound(a): Debug.Print a(3)",
       " 0  5  2 \n9 Main:1"},
      {"Dim a(1 To 2, -1 To 1) As String: a(2, 1) = \"x\": Debug.Print a(2, 1); LBound(a, 2)",
       "x-1 \n"},
      {"Dim a(): ReDim a(1): a(1) = \"k\": ReDim Preserve a(3): Debug.Print a(1); UBound(a)",
       "k 3 \n"},
      {"Dim a, b: a = Array(1, 2, 3): b = a: b(0) = 9: Debug.Print a(0); b(0)", " 1  9 \n"},
      {"Dim a() As Long: Debug.Print UBound(a)", "9 Main:1"},
      {"Dim a(3) As Integer: a(1) = 4: Erase a: Debug.Print a(1); UBound(a)", " 0  3 \n"},
      {"ReDim a(2000000000) As Double", "7 Main:1"},
      {"Dim s As String * 4: s = \"ab\": Debug.Print \"[\" & s & \"]\": s = \"abcdef\": "
       "Debug.Print s",
       "[ab  ]\nabcd\n"},
  });
  Runs runs;
  // Records are copied as a whole, with the arrays inside them: b counts up to 3 while a keeps 2.
  // With works on the element itself, so doubling gives 6 in many(2) and leaves b at 3. Move gets
  // the element ByRef and makes it 6.5. Made fills its own result member by member before it
  // returns.
  EXPECT_EQ(runs(R"(Type Place
  X As Double
  Tags(2) As String
End Type
Type Line
  Ends(1) As Place
End Type
Sub Main()
  Dim a As Line, b As Line, many() As Line
  a.Ends(1).X = 2
  a.Ends(1).Tags(0) = "t"
  b = a
  b.Ends(1).X = b.Ends(1).X + 1
  Debug.Print a.Ends(1).X; b.Ends(1).X; b.Ends(1).Tags(0)
  ReDim many(3)
  many(2) = b
  With many(2).Ends(1)
    .X = .X * 2
    Debug.Print .X; many(2).Ends(1).X; b.Ends(1).X
  End With
  Move many(2).Ends(1), 0.5
  Debug.Print many(2).Ends(1).X; Made(7).X; Made(7).Tags(2)
End Sub
Function Made(x) As Place
  Made.X = x: Made.Tags(2) = "m"
End Function
Sub Move(p As Place, ByVal by As Double)
  p.X = p.X + by
End Sub
)"),
            " 2  3 t\n 6  6  3 \n 6.5  7 m\n");
}

// Covers ByRef and ByVal, optional, named and gathered arguments, recursion, Static variables and
// properties with arguments.
TEST(Basic, ProceduresAndTheirArguments) {
  Runs runs;
  EXPECT_EQ(runs(R"(Dim total As Long
Const Factor = 3
Enum Colours
  Red = 4
  Green
End Enum
Sub Main()
  Dim n As Long, v
  n = 1: Change n, n: Debug.Print n;
  Change (n), n: Debug.Print n;
  v = 5: Anything v: Debug.Print v;
  Anything n: Debug.Print n
  Debug.Print Optionals(1); Optionals(1, c:=7); Optionals(b:=2, a:=3)
  Debug.Print Sum(1, 2, 3); Sum(); Factorial(10)
  Call Counts: Counts: Debug.Print Counts(); total
  Twice(4) = 20: Debug.Print total; Twice(2); Green; Colours.Red * Factor
End Sub
Sub Change(a As Long, b As Long)
  a = 10: b = b + 1
End Sub
Sub Anything(x)
  x = x & "1"
End Sub
Function Optionals(a, Optional b = 5, Optional c)
  Optionals = a & "/" & b & "/" & IsMissing(c)
End Function
Function Sum(ParamArray all())
  Dim one
  For Each one In all: Sum = Sum + one: Next
End Function
Function Factorial(ByVal n As Integer) As Double
  If n < 2 Then Factorial = 1 Else Factorial = n * Factorial(n - 1)
End Function
Function Counts() As Integer
  Static calls As Integer
  calls = calls + 1: total = total + calls: Counts = calls
End Function
Property Get Twice(by As Integer) As Long
  Twice = total * by
End Property
Property Let Twice(by As Integer, value As Long)
  total = value \ by
End Property
)"),
            " 11  12 51 121 \n1/5/True1/5/False3/2/True\n 6  3628800 \n 3  6 \n 5  10  5  12 \n");
}

TEST(Basic, ClassesImplementRaiseAndEnd) {
  Runs runs;
  // The attribute makes Value the default member, so printing the object alone prints its count.
  // Add reads cancel only after RaiseEvent has returned, because the handler sets it ByRef.
  const std::string counter = R"(Implements Named
Public Event Changed(ByVal now As Long, cancel As Boolean)
Private count As Long
Public Tag
Private Sub Class_Initialize()
  Debug.Print "born"
End Sub
Private Sub Class_Terminate()
  Debug.Print "gone " & Tag
End Sub
Public Property Get Value() As Long
Attribute Value.VB_UserMemId = 0
  Value = count
End Property
Public Sub Add(Optional ByVal by As Long = 1)
  Dim cancel As Boolean
  RaiseEvent Changed(count + by, cancel)
  If Not cancel Then count = count + by
End Sub
Private Function Named_Name() As String
  Named_Name = "counter"
End Function
)";
  // The handler is bound by its name: the WithEvents variable, an underscore and the event. The
  // variable also holds a reference, which keeps the counter alive.
  const std::string watcher = R"(Private WithEvents it As Counter
Public Sub Watch(c As Counter)
  Set it = c
End Sub
Private Sub it_Changed(ByVal now As Long, cancel As Boolean)
  Debug.Print "now" & now
  cancel = now > 5
End Sub
)";
  using enum macros::Source::Kind;
  // As New makes the counter at its first use, in w.Watch c. The counts 1 and 4 are accepted; 7 is
  // above 5 and cancelled, so 4 stays. Keys ignore case, so "FIRST" finds "first". After the
  // complete For Each, one is Nothing and holds no object, so all.Remove 2 ends the second counter
  // at once. The first outlives both Set statements because the watcher still holds it, and prints
  // "gone x" only when Main ends.
  EXPECT_EQ(
      runs({{.name = "Module1", .text = R"(Sub Main()
  Dim c As New Counter, w As New Watcher, all As New Collection, one As Object
  w.Watch c
  c.Add: c.Add 3: c.Add 3
  Debug.Print c; c.Value; TypeOf c Is Counter; TypeOf c Is Named; TypeName(c)
  c.Tag = "x"
  all.Add c, "first": all.Add New Counter
  For Each one In all: Debug.Print one.Value;: Next
  Debug.Print all("FIRST").Tag; all.Count
  all.Remove 2
  Set all = Nothing: Set c = Nothing
  Debug.Print one Is Nothing
End Sub
)"},
            {.name = "Counter", .text = counter, .kind = classModule},
            {.name = "Named",
             .text = "Public Function Name() As String\nEnd Function\n",
             .kind = classModule},
            {.name = "Watcher", .text = watcher, .kind = classModule}}),
      "born\nnow1\nnow4\nnow7\n 4  4 TrueTrueCounter\nborn\n 4  0 x 2 \ngone \nTrue\ngone x\n");
}

// Resume repeats the statement that failed: with n set to 4, 10 / n gives 2.5. Resume Next goes on
// behind it. For a failed If condition or For Each, that is the first statement inside the block,
// hence "in" and a single count of n.
TEST(Basic, ErrorsAreHandledWhereTheProgramSays) {
  // A missing member of a variable declared As Collection is found before running; through As
  // Object it is fault 438 at run time. Jumping into a For Each skips its start, so its Next is
  // fault 92. After On Error GoTo 0 the handler no longer catches, and vbObjectError + 5 leaves
  // Main as -2147221499.
  check({
      {"On Error Resume Next: x = 1 / 0: Debug.Print Err.Number; Err.Description: Err.Clear: "
       "Debug.Print Err",
       " 11 Division by zero\n 0 \n"},
      {"On Error GoTo Bad\nx = 1\nx = 1 / 0\nDebug.Print x\nExit Sub\nBad: Debug.Print Err & \" \" "
       "& "
       "Erl\nResume Next",
       "11 0\n 1 \n"},
      {"On Error GoTo Bad\nDebug.Print 10 / n\nExit Sub\nBad: n = 4: Resume", " 2.5 \n"},
      {"On Error GoTo Bad\nErr.Raise 1000, \"me\", \"text\"\nBad: Debug.Print Err.Source & "
       "Err.Description: On Error GoTo 0: Err.Raise vbObjectError + 5",
       "metext\n-2147221499 Main:3"},
      {"On Error Resume Next\nIf 1 / 0 > 1 Then\nDebug.Print \"in\"\nElse\nDebug.Print "
       "\"out\"\nEnd "
       "If\nDebug.Print 2",
       "in\n 2 \n"},
      {"On Error Resume Next\nFor Each v In Nothing\nn = n + 1\nNext\nDebug.Print n", " 1 \n"},
      {"Dim o As Object: o.Go", "91 Main:1"},
      {"Dim c As New Collection: c.Go", "Module1:1 There is no such member: Go"},
      {"Dim c As Object: Set c = New Collection: c.Go", "438 Main:1"},
      {"Resume Next", "20 Main:1"},
      {"GoTo Inside\nFor Each v In Array(1)\nInside: n = 1\nNext", "92 Main:4"},
      {"Dim o As Collection\nOn Error Resume Next\nWith o.Item(1)\n.Add 1\nEnd With\nDebug.Print "
       "Err",
       " 91 \n"},
  });
  Runs runs;
  // The error arises in the innermost call of Deep, which has no handler, so it goes up to Main.
  // Resume Next then continues behind Deep 3 in Main, not inside Deep, and prints 1.
  EXPECT_EQ(
      runs("Sub Main()\nOn Error GoTo Bad\nDeep 3\nDebug.Print 1\nExit Sub\nBad: Debug.Print "
           "Err;\nResume Next\nEnd Sub\nSub Deep(n)\nIf n = 0 Then Error 6\nDeep n - 1\nEnd Sub"),
      " 6  1 \n");
  // Recursion without end must become fault 28 before the native stack runs out.
  EXPECT_EQ(runs("Sub Main()\nMain\nEnd Sub"), "28 Main:2");
}

TEST(Basic, FaultsInTheTextTellTheirLine) {
  Runs runs;
  // The thirtieth of February is no date, so its # is left over as a stray sign. The two constants
  // need each other and are told as a circle instead of being followed forever. A fixed array that
  // is too large is refused here, while the same size in ReDim fails only when run.
  const Case cases[] = {
      {"Option Explicit\nSub Main()\nx = 1\nEnd Sub", "Module1:3 This variable is not declared: x"},
      {"Sub Main()\nIf 1 Then\nEnd Sub", "Module1:3 End If is expected here."},
      {"Sub Main()\nFoo 1\nEnd Sub", "Module1:2 There is no such procedure: Foo"},
      {"Sub Main()\nGoTo Away\nEnd Sub", "Module1:2 There is no such line or label here: Away"},
      {"Sub Main()\nMid(s, , 2) = \"a\"\nEnd Sub", "Module1:2 An argument is missing: "},
      {"Dim a As Nowhere", "Module1:1 This type is not known: Nowhere"},
      {"Const a = b\nConst b = a", "Module1:1 This stands on itself: a"},
      {"Sub Main()\nDim a As Integer: F a\nEnd Sub\nSub F(b As Long)\nEnd Sub",
       "Module1:2 The variable is of another type than the parameter, which is ByRef. Put it in "
       "parentheses to pass its value."},
      {"Sub Main()\nDim a As New Object: a.Add 1\nEnd Sub",
       "Module1:2 This cannot stand here: New"},
      {"Sub Main()\nd = #2/30/2005#\nEnd Sub", "Module1:2 A name is expected here, not this: #"},
      {"Property Let Side\nEnd Property",
       "Module1:1 There are too many or too few arguments: Side"},
      {"Dim a(2000000000) As Long", "Module1:1 This is too large. Use ReDim for large arrays."},
  };
  for (const auto& [text, told] : cases) EXPECT_EQ(runs(text), told) << text;
}

// A blank before the dot decides: d.Add .Count passes the count of the With object c, which is 1.
// After a line continuation the dot belongs to the name before it, so d _ .Item(2) is the second
// item of d, which is 5.
TEST(Basic, ArgumentsMayBeMembersOfWhatWithNames) {
  check({
      {"Dim c As New Collection, d As New Collection: c.Add 5\nWith c\nd.Add .Count\nd.Add "
       ".Item(1)\n"
       "Debug.Print d(1); d _\n  .Item(2)\nEnd With",
       " 1  5 \n"},
      {"Dim s: s = Array(" +
           [] {
             // Builds one zero and 99 ones, so Array gets 100 arguments and UBound is 99.
             std::string many = "0";
             for (int i = 0; i < 99; ++i) many += ",1";
             return many;
           }() +
           "): Debug.Print UBound(s)",
       " 99 \n"},
  });
}

// Err keeps 11 until the next On Error statement of either form, which sets it back to 0.
TEST(Basic, EachOnErrorForgetsTheErrorBefore) {
  check(
      {{"On Error Resume Next: x = 1 / 0: Debug.Print Err.Number;\nOn Error Resume Next: "
        "Debug.Print Err.Number;\nx = 1 / 0: On Error GoTo 0: Debug.Print Err.Number",
        " 11  0  0 \n"}});
}

TEST(Basic, CallsThroughAnInterfaceReachWhatImplementsIt) {
  Runs runs;
  using Kind = macros::Source::Kind;
  // Calls through s reach the procedures named IShape_: Side stores 3 and Area gives 3 * 3 * 2 =
  // 18. Square's own public Area would give -1 and must not be taken.
  EXPECT_EQ(runs({{.name = "Main",
                   .text = "Sub Main()\nDim s As IShape\nSet s = New Square\n"
                           "s.Side = 3\nDebug.Print s.Area(2)\nEnd Sub\n"},
                  {.name = "IShape",
                   .text = "Public Function Area(f)\nEnd Function\nPublic Property Let Side(x)\n"
                           "End Property\n",
                   .kind = Kind::classModule},
                  {.name = "Square",
                   .text = "Implements IShape\nPrivate a\nPrivate Function IShape_Area(f)\n"
                           "IShape_Area = a * a * f\nEnd Function\n"
                           "Private Property Let IShape_Side(x)\na = x\nEnd Property\n"
                           "Public Function Area(f)\nArea = -1\nEnd Function\n",
                   .kind = Kind::classModule}}),
            " 18 \n");
}

TEST(Basic, TellsWhereAnEndIsMissing) {
  Runs runs;
  EXPECT_EQ(runs("Sub Main()\nx = 1\n\nPrivate Sub Other()\nEnd Sub\n"),
            "Module1:4 End Sub is expected here.");
}

TEST(Basic, ObjectsOfArraysAndRecordsAreMadeWhenUsed) {
  Runs runs;
  // Each element gets its collection at its first use, even when that only asks for Count, so a(0)
  // gives 0 and no fault 91. Setting a(1) to Nothing lets the next use make a new, empty one.
  EXPECT_EQ(runs(R"(Type Part
  Names As New Collection
End Type
Sub Main()
  Dim a(2) As New Collection, p As Part
  a(1).Add 5: a(1).Add 6: a(2).Add 7
  p.Names.Add "x"
  Debug.Print a(1).Count; a(2).Count; a(0).Count; p.Names.Count; UBound(a)
  Set a(1) = Nothing: Debug.Print a(1).Count
End Sub
)"),
            " 2  1  0  1  2 \n 0 \n");
}

TEST(Basic, ElementsComeBackChangedFromCalls) {
  Runs runs;
  // Elements passed ByRef are changed in place, whether the object is known by type or only as
  // Object. a(1) goes 0, 1, 2, 5, 11, and Kept leaves it there because it takes a copy. v(0) goes
  // 1, 2, 20, 200, and v(1)(1), inside the inner array, becomes 4. An item of a collection is only
  // a value, so c(1) stays 4 whatever the calls do.
  EXPECT_EQ(runs({{.name = "Main", .text = R"(Sub Main()
  Dim o As New Worker, late As Object, a(1) As Long, v, c As New Collection, w
  o.Twice a(1): a(1) = a(1) + 1: o.Twice a(1)
  Set late = o: late.Twice a(1)
  v = Array(1, Array(2, 3)): Increase v(0): o.Any v(0): late.Any v(0)
  v(1)(0) = 9: Increase v(1)(1)
  o.Kept a(1)
  c.Add 4: Set w = c: Increase w(1): o.Any w(1)
  Debug.Print a(1); v(0); v(1)(0); v(1)(1); c(1); Sum(v(1))
End Sub
Sub Increase(x)
  x = x + 1
End Sub
Function Sum(x)
  Sum = x(0) + x(1)
End Function
)"},
                  {.name = "Worker",
                   .text = "Sub Twice(n As Long)\nn = n * 2 + 1\nEnd Sub\n"
                           "Sub Any(x)\nx = x * 10\nEnd Sub\n"
                           "Sub Kept(ByVal n As Long)\nn = 0\nEnd Sub\n",
                   .kind = macros::Source::Kind::classModule}}),
            " 11  200  9  4  4  13 \n");
}

// A text has two bytes for each of these letters, so "aß" fills b(0) to b(3), with ß at b(2).
// vbFromUnicode makes it one byte each, where € is 128 as in Windows-1252. Functions ending in B
// count bytes, so B begins at byte 3. Len gives the size of a typed variable, but for a Variant
// the length of its text: 123 gives 3.
TEST(Basic, TextsAreRowsOfBytesToo) {
  check({
      {"Dim b() As Byte, s As String: b = \"aß\": s = b: Debug.Print UBound(b); b(0); b(2); s; "
       "LenB(s); Len(s)",
       " 3  97  223 aß 4  2 \n"},
      {"Dim b() As Byte: b = StrConv(\"5 €\", vbFromUnicode): Debug.Print LenB(b); b(2); "
       "StrConv(b, "
       "vbUnicode); LenB(StrConv(\"abc\", vbFromUnicode))",
       " 3  128 5 € 3 \n"},
      {"Debug.Print AscB(MidB(\"AB\", 3, 1)); LeftB(\"AB\", 2); InStrB(\"AB\", \"B\")",
       " 66 A 3 \n"},
      {"Dim i As Integer, d As Double, v: v = 123&: Debug.Print Len(i); Len(d); Len(v)",
       " 2  8  3 \n"},
  });
}

// The first letter gives the type where none is declared, for functions too: x is Integer and
// rounds 2.6 to 3, and Sum returns String because of its S. The letter d is in no range, so it
// stays an Empty Variant.
TEST(Basic, NamesGetTheirTypesFromTheirLetters) {
  Runs runs;
  EXPECT_EQ(
      runs("DefInt A-C, X\nDefStr S\nSub Main()\nDim b, d\nx = 2.6: s = 5\nDebug.Print x; s & "
           "TypeName(b) & TypeName(d) & TypeName(Sum(1))\nEnd Sub\nFunction Sum(a)\nSum = "
           "a\nEnd Function\n"),
      " 3 5IntegerEmptyString\n");
}

// Tab counts columns from 1 and fills up with blanks, so b stands in column 5. After the 1 the
// line has already passed column 2, so Tab(2) begins a new line first.
TEST(Basic, PrintsAtPlaces) {
  check({{"Debug.Print \"a\"; Tab(5); \"b\"; Spc(2); \"c\": Debug.Print Tab(3); 1; Tab(2); 2",
          "a   b  c\n   1 \r\n  2 \n"}});
}

// The handler calls functions in the middle of a loop, and the loop's limit or place in the array
// must survive this. The first loop leaves i at 4, which gives ab44 and ab45 in the second. With
// looks up a(i) once at its start, so .Add still reaches a(1) after i has become 2.
TEST(Basic, BlocksKeepTheirValuesWhileOtherStatementsRun) {
  check({
      {"On Error GoTo Bad\nFor i = 1 To 3: x = 1 / 0: Next\nFor Each v In Array(4, 5): x = 1 / 0: "
       "Next\nExit Sub\nBad: Debug.Print Left(\"ab\", 1) & Mid(\"abc\", 2, 1) & i & v;: Resume "
       "Next",
       "ab1ab2ab3ab44ab45"},
      {"For i = 1 To 3: GoSub Part: Next: Exit Sub\nPart: Debug.Print i;: Return", " 1  2  3 "},
      {"Dim a(2), i: Set a(1) = New Collection: i = 1\nWith a(i)\ni = 2: .Add 5\nEnd "
       "With\nDebug.Print a(1).Count",
       " 1 \n"},
  });
}

// Option Compare Text applies where a call names no way of comparing. vbBinaryCompare in the call
// overrides it, so the last InStr finds nothing and gives 0.
TEST(Basic, ComparesTextsAsTheModuleWants) {
  Runs runs;
  EXPECT_EQ(
      runs("Option Compare Text\nSub Main()\nDebug.Print InStr(\"ABC\", \"b\"); Replace(\"ABC\", "
           "\"b\", \"x\"); StrComp(\"a\", \"A\"); InStr(1, \"ABC\", \"b\", vbBinaryCompare)\nEnd "
           "Sub"),
      " 2 AxC 0  0 \n");
}
