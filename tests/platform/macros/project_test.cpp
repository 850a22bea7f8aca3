/*
 * Checks how macros and the program that hosts them use each other's objects, and how a project
 * compiles, runs, stops and ends. Document, Shapes and Shape play the program: a Document owns a
 * Shapes with two Shape objects and asks its event sinks before it closes. Tests offer a Document
 * to macros as a global or as the host of a module. The answer of compile counts as true when
 * something is wrong, so most tests assert that it is false before they call run, whose outcome
 * holds the fault, the stop mark and the result.
 */
#include <gtest/gtest.h>

#include <thread>

#include "com/Automation.h"
#include "com/CallSite.h"
#include "com/Events.h"
#include "macros/Completion.h"
#include "macros/MacroList.h"
#include "platform/macros/Runs.h"

using macros::completionsAt;
using macros::macrosIn;
using macros::Runs;
using macros::Source;

namespace {

enum class Unit { inch = 1, millimetre = 3 };
constexpr com::Enumeration::Constant units[] = {{"unitInch", 1}, {"unitMillimetre", 3}};
constexpr com::Enumeration unitNames{"Unit", units};
// The argument's type alone selects this overload; its value is not used.
constexpr const com::Enumeration* enumerationOf(Unit) {
  return &unitNames;
}

class Shape : public com::Object {
 public:
  explicit Shape(std::string name) : Object(type()), name_(std::move(name)) {}
  // The description is built on the first call and shared by all objects of the class, as it is a
  // static local.
  static const com::Class& type() {
    using S = Shape;
    static const com::Class type(
        "Shape", {
                     com::property("Name", &S::name, &S::setName, "", com::isDefault),
                     com::method("GetSize", &S::getSize, "Width, Height"),
                 });
    return type;
  }
  std::string name() const { return name_; }
  void setName(const std::string& name) { name_ = name; }
  void getSize(double& width, double& height) {
    width = 2.5;
    height = 4;
  }

 private:
  std::string name_;
};

class Shapes : public com::Object {
 public:
  Shapes() : Object(type()) {}
  static const com::Class& type() {
    using S = Shapes;
    static const com::Class type("Shapes",
                                 {
                                     com::property("Item", &S::item, "Index", com::isDefault),
                                     com::property("Count", &S::count),
                                     com::property("_NewEnum", &S::all),
                                 });
    return type;
  }
  ComPtr<Shape> item(std::size_t index) {
    // Macros count from 1. An index of 0 or past the end fails here, and the macro sees it as
    // error 9.
    if (index < 1 || index > shapes.size()) com::fail(DISP_E_BADINDEX);
    return shapes[index - 1];
  }
  std::size_t count() const { return shapes.size(); }
  ComPtr<com::Items> all() {
    return makeCom<com::Items>(std::vector<VARIANT>(shapes.begin(), shapes.end()));
  }
  std::vector<ComPtr<Shape>> shapes{makeCom<Shape>("first"), makeCom<Shape>("second")};
};

class Document : public com::Object {
 public:
  Document() : Object(type()) {}
  static const com::Class& type() {
    using D = Document;
    // Events are known by their place in this table, counted from 1, so BeforeClose is the 2 in
    // close(). Moving a row means changing the numbers used with the sinks.
    static constexpr com::EventRow events[] = {{"Opened", ""}, {"BeforeClose", "Cancel"}};
    static const com::Class type("Document",
                                 {
                                     com::property("Shapes", &D::shapes),
                                     com::property("Unit", &D::unit, &D::setUnit),
                                     com::method("Close", &D::close, "", com::ungrouped),
                                 },
                                 events);
    return type;
  }
  com::WEventSinkList* events() override { return &sinks; }
  ComPtr<Shapes> shapes() const { return shapes_; }
  Unit unit() const { return unit_; }
  void setUnit(Unit unit) { unit_ = unit; }
  // True means that the document may close, so a listener that sets Cancel turns the answer to
  // false.
  bool close() { return !sinks.isCancelled(2, {}); }

  com::WEventSinkList sinks;

 private:
  ComPtr<Shapes> shapes_ = makeCom<Shapes>();
  Unit unit_ = Unit::inch;
};

}  // namespace

TEST(Project, MacrosUseWhatTheProgramOffers) {
  Runs runs;
  // As a global, the Document lends its members to macros by their bare names, so Shapes and Unit
  // need no object before them.
  runs.runtime.surroundings().addGlobal(makeCom<Document>());
  // Name is the default property, so Debug.Print s prints it and Shapes(2) = "wheel" sets it.
  // GetSize fills both a Double and an untyped variable. In a Print list, Unit = unitMillimetre is
  // a comparison and gives True.
  EXPECT_EQ(runs(R"(Sub Main()
  Dim s As Shape, w As Double, h, one
  Set s = Shapes(2)
  s.GetSize w, h
  Debug.Print s; w; h; Shapes.Count
  Shapes(1).Name = "axle": Shapes(2) = "wheel"
  For Each one In Shapes: Debug.Print one & "," ;: Next
  Unit = unitMillimetre
  Debug.Print Unit; Unit = unitMillimetre; TypeName(s)
  With Shapes(1)
    .Name = .Name & "!": Debug.Print .Name
  End With
  Debug.Print Shapes(3)
End Sub)"),
            "second 2.5  4  2 \naxle,wheel, 3 TrueShape\naxle!\n9 Main:13");
  EXPECT_EQ(runs("Sub Main()\nDim s As Shape\nSet s = Shapes\nEnd Sub"), "13 Main:3");
  // The variable is still Nothing, yet the message is about the member: the declared class is
  // enough to know that Colour does not exist.
  EXPECT_EQ(runs("Sub Main()\nDim s As Shape\ns.Colour = 1\nEnd Sub"),
            "Module1:3 There is no such member: Colour");
}

TEST(Project, ADocumentsModuleHearsItsEvents) {
  Runs runs;
  const auto document = makeCom<Document>();
  // The handlers prefix ties Document_BeforeClose to the host's event, and the host's members are
  // reachable bare, through Me and through the module's name.
  const Source module{.name = "ThisDocument",
                      .text = R"(Dim closes
Sub Main()
  Debug.Print Shapes.Count; Me.Shapes.Count; ThisDocument.Shapes.Count
End Sub
Private Sub Document_BeforeClose(Cancel As Boolean)
  closes = closes + 1
  Cancel = closes < 3
End Sub)",
                      .kind = Source::Kind::document,
                      .host = document,
                      .handlers = "Document"};
  EXPECT_EQ(runs({module}), " 2  2  2 \n");
  // A reset leaves the module connected to its document: BeforeClose is still heard, while Opened
  // has no handler. The handler cancels while closes is below 3, so the first two attempts fail
  // and the third succeeds.
  runs.project.reset();
  EXPECT_FALSE(document->sinks.isHeard(1));
  EXPECT_FALSE(document->close());
  EXPECT_FALSE(document->close());
  EXPECT_TRUE(document->close());
  // Compiling an empty set of modules removes the old one, and with it the connection to the
  // document.
  EXPECT_FALSE(runs.project.compile({}));
  EXPECT_FALSE(document->sinks.isHeard(2));
}

TEST(Project, ObjectsOfMacrosAreUsedByTheProgram) {
  Runs runs;
  ASSERT_FALSE(runs.project.compile(
      {{.name = "M", .text = "Function Make()\nSet Make = New Adder\nEnd Function"},
       {.name = "Adder",
        .text = "Public Total As Long\nPublic Function Add(a, Optional b = 1)\nTotal = Total + a * "
                "b\nAdd = Total\nEnd Function",
        .kind = Source::Kind::classModule}}));
  const VARIANT adder = runs.project.run("M", "Make").result;
  IDispatch& object = *adder.object();
  // Total gathers the products: 2 * 3 gives 6, then 4 times the default 1 gives 10. The second
  // call also shows that case doesn't matter in member names.
  EXPECT_EQ(com::call(object, "Add", {2, 3}).toInteger(), 6);
  EXPECT_EQ(com::call(object, "add", {4}).toInteger(), 10);
  com::put(object, "Total", "5");
  // The text "5" was converted on assignment, because Total is declared As Long.
  EXPECT_EQ(com::get(object, "Total").type(), VT_I4);
  // It ends with its project, whoever still holds it.
  runs.project.reset();
  EXPECT_THROW(com::call(object, "Add", {1}), com::Error);
}

TEST(Project, ListsItsMacros) {
  const auto macros = macrosIn("Tools", R"(' Of another time

' Frame: draws one
' around everything
Sub Frame()  ' here
End Sub
Public Sub Clean()
Attribute Clean.VB_Description = "Clean up: Deletes what is empty"
End Sub
Private Sub Hidden()
End Sub
Sub WithArguments(a)
End Sub
Sub HalfWritten(
)");
  ASSERT_EQ(macros.size(), 2u);
  EXPECT_EQ(macros[0].description, "Frame: draws one around everything");
  EXPECT_EQ(macros[0].line, 5);
  EXPECT_EQ(macros[1].name, "Clean");
  EXPECT_EQ(macros[1].description, "Clean up: Deletes what is empty");
}

TEST(Project, AFaultStopsOnlyTheProcedureThatHasIt) {
  Runs runs;
  const std::vector<Source> sources{
      {.name = "Good",
       .text = "Sub Main()\nDebug.Print 1\nEnd Sub\nSub Calls()\nOpen 5\nEnd Sub\n"
               "Sub Broken()\nx = Nowhere(1)\nEnd Sub\nSub CallsBroken()\n"
               "Broken\nEnd Sub\n"},
      {.name = "Unfinished", .text = "Sub Half()\nIf x Then\nEnd Sub\n"}};
  ASSERT_TRUE(runs.project.compile({sources[0], sources[1]}));
  // A module that can't be read at all is left out.
  EXPECT_EQ(runs.project.run("Unfinished", "Half").fault->at.line, 3);
  std::vector<Source> readable = sources;
  readable[0].text.replace(readable[0].text.find("Open 5"), 6, "");
  ASSERT_TRUE(runs.project.compile(readable));
  EXPECT_FALSE(runs.project.run("Good", "Main").fault);
  EXPECT_EQ(runs.printed, " 1 \n");
  // CallsBroken itself is in order and starts. The fault is reported for Broken, the procedure it
  // calls.
  const auto outcome = runs.project.run("Good", "CallsBroken");
  ASSERT_TRUE(outcome.fault);
  EXPECT_EQ(outcome.fault->procedure, "Broken");
  EXPECT_EQ(outcome.fault->at.line, 8);
}

TEST(Project, ScriptsHaveStatementsOutsideOfProcedures) {
  Runs runs;
  // The body calls Twice before its definition, and 10 is a line number in front of a statement,
  // not part of it.
  ASSERT_FALSE(runs.project.compile({{.name = "Script",
                                      .text = "REM Adds\nn = 2\n10 Debug.Print Twice(n)\nFunction "
                                              "Twice(x)\nTwice = 2 * x\nEnd Function\n",
                                      .kind = Source::Kind::script}}));
  EXPECT_FALSE(runs.project.run("Script", macros::scriptBody).fault);
  EXPECT_EQ(runs.printed, " 4 \n");
}

TEST(Project, EndlessMacrosCanBeStopped) {
  // These loop in different ways: an empty loop, a step of 0, a jump backwards, errors that are
  // skipped and a statement that is retried without end. Error handling in the macro must not
  // swallow the stop.
  for (const char* text : {"Do: Loop", "For i = 1 To 2 Step 0: Next", "Again: GoTo Again",
                           "On Error Resume Next: Do: x = 1 / 0: Loop",
                           "On Error GoTo Failed\nx = 1 / 0\nFailed: Resume"}) {
    Runs runs;
    ASSERT_FALSE(runs.project.compile(
        {{.name = "M", .text = "Sub Main()\n" + std::string(text) + "\nEnd Sub"}}));
    std::thread user([&] {
      // The pause gives the macro time to get into its loop.
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
      runs.runtime.stop();
    });
    EXPECT_TRUE(runs.project.run("M", "Main").isStopped) << text;
    // The thread refers to runs, so it has to finish before runs goes out of scope at the end of
    // this round.
    user.join();
    EXPECT_FALSE(runs.runtime.isRunning());
  }
}

TEST(Project, EndEndsEverythingAndForgetsTheVariables) {
  Runs runs;
  ASSERT_FALSE(runs.project.compile({{.name = "M", .text = R"(Dim n
Function Count(): n = n + 1: Count = n: End Function
Sub Finish(): Inner: n = 100: End Sub
Sub Inner(): End: End Sub)"}}));
  runs.project.run("M", "Count");
  EXPECT_EQ(runs.project.run("M", "Count").result.toInteger(), 2);
  // End in Inner also ends its caller, so n = 100 is never reached. It counts neither as a fault
  // nor as a stop, but n starts afresh, and the next Count gives 1 rather than 3.
  const auto ended = runs.project.run("M", "Finish");
  EXPECT_FALSE(ended.fault || ended.isStopped);
  EXPECT_EQ(runs.project.run("M", "Count").result.toInteger(), 1);
}

TEST(Project, LongChainsOfValuesEnd) {
  Runs runs;
  // Every round wraps the old value in a new array, so v = 0 releases 200000 nested values at
  // once. Freeing them by plain recursion could exhaust the stack. The linked Node objects below
  // test the same for class modules.
  EXPECT_EQ(runs.statements("For i = 1 To 200000: v = Array(v): Next: v = 0: Debug.Print v"),
            " 0 \n");
  EXPECT_EQ(
      runs({{.name = "M",
             .text = "Sub Main()\nDim first As Node, n As Node\nFor i = 1 To 200000\nSet n = New "
                     "Node: Set n.after = first: Set first = n\nNext\nSet n = Nothing: Set "
                     "first = Nothing: Debug.Print 1\nEnd Sub"},
            {.name = "Node", .text = "Public after As Node", .kind = Source::Kind::classModule}}),
      " 1 \n");
}

TEST(Project, AMacroMayCloseTheDrawingItStandsIn) {
  Runs runs;
  auto project = std::make_unique<macros::Project>(runs.runtime);
  struct Closer : com::Object {
    explicit Closer(std::function<void()> close) : Object(type()), close(std::move(close)) {}
    static const com::Class& type() {
      static const com::Class type("Closer", {com::method("CloseIt", &Closer::run)});
      return type;
    }
    void run() { close(); }
    std::function<void()> close;
  };
  // CloseIt destroys the project while its own macro is running. The run must still finish with
  // its module variable intact, so n goes from 1 to 2 and is printed. The lambda refers to the
  // local pointer, which is null afterwards.
  runs.runtime.surroundings().addGlobal(makeCom<Closer>([&] { project.reset(); }));
  ASSERT_FALSE(project->compile(
      {{.name = "M",
        .text = "Dim n\nSub Main()\nn = 1: CloseIt: n = n + 1: Debug.Print n\nEnd Sub"}}));
  EXPECT_FALSE(project->run("M", "Main").fault);
  EXPECT_EQ(runs.printed, " 2 \n");
}

TEST(Completion, FollowsObjectsByTheirClasses) {
  Runs runs;
  runs.runtime.surroundings().addGlobal(makeCom<Document>());
  const auto words = [&](const char* text) {
    std::string all;
    // The text ends where the cursor would be, and what is typed after the last dot, or as the
    // last word, limits the offers.
    for (const std::string& word : completionsAt(runs.runtime.surroundings(), text).words)
      all += word + " ";
    return all;
  };
  EXPECT_EQ(words("Dim c As New Collection\nc."), "Add Count Item Remove ");
  EXPECT_EQ(words("With Err\nx = .Desc"), "Description ");
  EXPECT_EQ(words("' a comment.\nx = StrRev"), "StrReverse ");
  // An index on Shapes goes through its default property Item, so the members offered are those of
  // Shape. The nested parentheses have to be skipped as a whole.
  EXPECT_EQ(words("Shapes(UBound(a(1)))."), "GetSize Name ");
  // The inner With is closed again, so the dot refers to Shapes, not to a Shape.
  EXPECT_EQ(words("With Shapes\nWith .Item(1)\nEnd With\nx = .Co"), "Count ");
  EXPECT_EQ(words("unknown.Na"), "");
}
