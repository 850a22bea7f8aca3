// Whatever a macro calls, and with whatever values: it may fail, and the program goes on. What
// fails has changed nothing, and what doesn't is a step.
#include <gtest/gtest.h>

#include <fstream>
#include <random>

#include "com/Dispatch.h"
#include "document/StoredValues.h"
#include "document/Within.h"
#include "harness/Laws.h"
#include "harness/Seeds.h"
#include "module/filters/Importing.h"
#include "module/macros/Automation.h"
#include "names/commands.h"
#include "platform/document/Shown.h"
#include "src/automation/MacroAnswer.h"

namespace {

// Walks at random through the objects that macros can reach. The macro below fills a drawing with
// many kinds of shapes; AnyCalls then draws an object, a member and values from a seeded generator
// and collects the objects that come back as targets for later calls. MacroCallWalk asks the laws
// of the drawing in front after its calls, refused ones included. Session plays a seed once with
// its drawing in front and once behind another, and the two records must agree step by step. A
// walk needs beginWith() before its first draw, since it picks from a list that may not be empty.
constexpr auto content = R"(Dim a As Shape, b As Shape, c As Shape
If ActiveDocument Is Nothing Then CreateDocument
Set a = ActiveLayer.CreateRectangle(0, 10, 10, 0): Set b = ActiveLayer.CreateEllipse(50, 10, 60, 0)
a.CreateBlend b, 3: ActiveLayer.CreatePolygon(80, 10, 90, 0, 6).CreateDropShadow
ActiveLayer.CreateArtisticText(0, 40, "Screw").CreateContour kvtContourOutside, 2, 2
ActiveLayer.CreateParagraphText 0, 90, 50, 50, "one two three"
Set c = ActiveLayer.CreateRectangle(100, 10, 110, 0): c.CreatePushPullDistortion 100, 5, 40
c.Fill.ApplyFountainFill: ActiveLayer.CreateConnector a.SnapPoints(1), c.SnapPoints(1)
ActiveLayer.CreateLinearDimension 0, a.SnapPoints(1), c.SnapPoints(1)
ActiveLayer.CreateRectangle(100, 50, 110, 40).Fill.ApplyTextureFill "Water"
ActiveLayer.CreateRectangle(120, 50, 130, 40).ConvertToBitmap 24
ActiveLayer.CreateEllipse(100, 90, 110, 80).ConvertToSymbol "Bolt"
ActiveLayer.CreateEllipse(131, 85, 140, 75).AddToInsetra ActiveLayer.CreateRectangle(130, 90, 150, 70)
)";

/// They wait for the user, or end what the walk stands on. A drawing that hears of events would be
/// closed by them.
constexpr std::string_view leftOut[] = {"AdviseEvents",
                                        "AssignFromDialog",
                                        "AssignFromDialogEx",
                                        "Close",
                                        "CloseAll",
                                        "Copy",
                                        "Cut",
                                        "DoVerb",
                                        "Edit",
                                        "Export",
                                        "ExportBitmap",
                                        "ExportEx",
                                        "GetUserArea",
                                        "GetUserClick",
                                        "Import",
                                        "ImportEx",
                                        "Open",
                                        "OpenDocument",
                                        "Paste",
                                        "PrintOut",
                                        "Quit",
                                        "ResolveLink",
                                        "Revert",
                                        "Save",
                                        "SaveAs",
                                        "Show",
                                        "ShowDialog",
                                        "UserAssign"};

/// These are about what the user has in front.
constexpr std::string_view ofTheUser[] = {"Document.Activate", "Document.Active"};
/// And these belong to the program, which goes on from test to test.
bool leadsElsewhere(const com::Class& type) {
  // Objects of these classes are not kept by Session, so its walk doesn't go on from them. The
  // names are compared whole: "Window" does not cover "Windows", which is why both are listed.
  constexpr std::string_view others[] = {"Application",    "Documents", "Window",
                                         "Windows",        "AppWindow", "HatchLibrary",
                                         "HatchLibraries", "PageSize",  "PageSizes"};
  return std::ranges::find(others, type.name()) != std::end(others);
}

/// Tools for scripts show dialogs, and projects of macros can lie in the program's own folder.
bool isLeftOut(const com::Class& type) {
  // Such an object may still be drawn from the list; next() then returns a call without a member.
  return type.name() == "NubixScriptTools" || type.name().starts_with("GMP");
}

/// Any member of any object that has come up so far.
class AnyCalls {
 public:
  // The seed settles the whole sequence of draws. Two walks with one seed make the same calls as
  // long as the same objects are kept, which is what Session builds on.
  explicit AnyCalls(int seed) : random_(std::mt19937::result_type(seed)) {}

  // Drops what an earlier walk collected. The object given here takes place 0, which keep() never
  // overwrites.
  void beginWith(ComPtr<IDispatch> object) { objects_.assign(1, std::move(object)); }

  struct Call {
    ComPtr<IDispatch> object;
    const com::Member* member = nullptr;  ///< none where nothing can be called
    std::string name;
  };
  // Draws the object first, then one of its members, evenly among those of its class. A call that
  // must not be made still uses up its draws, and the caller recognises it by the null member.
  Call next() {
    // A reference of its own: keep() may put another object in that place of the list while the
    // call is still in use.
    Call call{.object = anyObject()};
    const com::Class& type = call.object->GetTypeInfo();
    if (type.members().empty() || isLeftOut(type)) return call;
    const com::Member& member = type.members()[std::size_t(any(0, int(type.members().size()) - 1))];
    // Compared without the class, so "Close" or "Save" is left out wherever it occurs.
    if (std::ranges::find(leftOut, member.name) != std::end(leftOut)) return call;
    call.member = &member;
    call.name = std::string(type.name()) + "." + std::string(member.name);
    return call;
  }
  /// What it gives back, if anything.
  VARIANT make(const Call& call) {
    const com::Member& member = *call.member;
    // A member that can be written is written one time in three and otherwise read. The draw is
    // made for writable members alone.
    if (member.put && any(0, 2) == 0) {
      com::put(*call.object, member.name, anyValue());
      return {};
    }
    // A member that can only be written ends here two times in three, with nothing done.
    if (!member.get) return {};
    constexpr int mostGiven = 8;
    std::vector<VARIANT> given;
    // The count is drawn once, before the values. It runs from none to all parameters, with 8 as
    // the limit, so a member with 12 parameters gets 0 to 8 values, and calls with too few are
    // part of the walk.
    for (int i = any(0, std::min(int(member.get.signature->parameters.size()), mostGiven)); i > 0;
         --i)
      given.push_back(anyValue());
    return member.isMethod ? com::call(*call.object, member.name, std::move(given))
                           : com::get(*call.object, member.name, std::move(given));
  }
  // Only objects are worth keeping, as only they can be called again; plain values and null
  // objects are passed over.
  void keep(const VARIANT& result) {
    // Up to 400 objects the list grows. After that a newcomer replaces one at a random place from
    // 1 to 399, so that the walk can always return to the object it began with.
    constexpr std::size_t most = 400;
    if (result.type() != VT_DISPATCH || !result.object()) return;
    const ComPtr<IDispatch> object(result.object());
    if (objects_.size() < most)
      objects_.push_back(object);
    else
      objects_[std::size_t(any(1, most - 1))] = object;
  }

 private:
  // Both ends are included, so callers that pick a place pass the size less one.
  int any(int least, int most) { return std::uniform_int_distribution(least, most)(random_); }
  const ComPtr<IDispatch>& anyObject() {
    return objects_[std::size_t(any(0, int(objects_.size()) - 1))];
  }
  VARIANT anyValue() {
    // Values at the edges of what members expect: nothing, negative, zero, very large, fractional
    // and a null object. "Bolt" is also the name of the symbol in the drawing, so that some calls
    // by name find something.
    const VARIANT plain[] = {std::string(), std::string("Bolt"), -1, 0, 1, 3, INT32_MAX, 2.5, 1e12,
                             true,          ComPtr<IDispatch>()};
    // The upper end is deliberately one past the array. With 11 plain values, places 0 to 10 pick
    // one of them and place 11 stands for any object collected so far.
    const int place = any(0, int(std::size(plain)));
    return place < int(std::size(plain)) ? plain[place] : VARIANT(anyObject());
  }

  std::mt19937 random_;
  std::vector<ComPtr<IDispatch>> objects_;
};

class MacroCallWalk : public MacroTest, public testing::WithParamInterface<int> {
 protected:
  // Relative file names that a call makes up, such as "Bolt", are then resolved in the program's
  // home folder.
  void SetUp() override { std::filesystem::current_path(program.home()); }

  // The macro creates a drawing only where there is none, so a later round may add its shapes to
  // one that is still open. The list of objects begins again with the application alone.
  void beginAnew() {
    answerOf(content);
    calls_.beginWith(macros::automation().application());
  }

  /// Asks the laws of the drawing that the user has in front.
  void callAnything() {
    // One step of the walk: draw a call, note the state of the drawing, make the call, then judge
    // the drawing. A step whose call must not be made counts as well.
    const AnyCalls::Call call = calls_.next();
    if (!call.member) return;
    SCOPED_TRACE(call.name);
    WVGDoc* const drawing = GetActiveVGDoc();
    // The laws are bound to one drawing and are built anew once another is in front.
    if (drawing != asked_) laws_.reset();
    if (drawing && !laws_) laws_.emplace(*drawing, known_);
    asked_ = drawing;
    // Has to be taken before the call, as it is what a refused call is measured against.
    const document::Version before = drawing ? drawing->latest() : document::Version();
    bool isRefused = false;
    {
      // The scope ends before the laws are asked, so they are asked when the macro is no longer
      // running.
      const WVBAApp::Running macro(com::MacrosTurn::Cause::user);
      try {
        // If make() throws, keep() is not reached. Only com::Error counts as a refusal; any other
        // exception leaves the step and fails the test.
        calls_.keep(calls_.make(call));
      } catch (const com::Error&) {
        isRefused = true;
      }
    }
    // The call may have closed the drawing or brought another to the front. The old pointer is
    // then only compared, not followed, and the next step builds new laws.
    if (!drawing || GetActiveVGDoc() != drawing) return;
    if (isRefused)
      known_.judge(laws::neverHappened, call.name,
                   before.isSameAs(drawing->version()) ? "" : "changed");
    laws_->ask(call.name);
  }

 private:
  // Lives through all rounds, so each round continues the sequence of draws instead of repeating
  // the first.
  AnyCalls calls_{GetParam()};
  // Declared before laws_, which is given it, so that it is destroyed after it.
  KnownBreakers known_{};
  WVGDoc* asked_ = nullptr;
  std::optional<Laws> laws_;
};

/// What macros do to a drawing, and read from it, while the user has that one in front or another.
class Session : public MacroTest {
 public:
  // One step as plain text, so that it can be compared after its program is gone. The reason for a
  // refusal is shown with a failure but not compared.
  struct Done {
    std::string name;
    std::string answer;
    std::vector<std::string> drawing;  ///< what is in it, and how it measures
    std::string why;                   ///< it was refused
  };
  // The session is made by hand and not by the test framework, so playAll() has to prepare
  // everything itself.
  static std::vector<Done> play(int seed, bool isBehind) {
    Session session;
    return session.playAll(seed, isBehind);
  }

 private:
  // Pure virtual in testing::Test; without it no Session could be made by hand.
  void TestBody() override {}

  std::vector<Done> playAll(int seed, bool isBehind) {
    std::filesystem::current_path(program.home());
    EXPECT_EQ(answerOf(content), "");
    // Taken while it is the only one in question; lookAtAnother() later changes which drawing is
    // in front.
    WVGDoc& drawing = program.document();
    AnyCalls calls(seed);
    // The walk begins with the drawing and not with the application, from which it would soon
    // reach whatever is in front.
    const VARIANT shown = com::get(*macros::automation().application(), "ActiveDocument");
    calls.beginWith(ComPtr<IDispatch>(shown.object()));
    // What is near a point is a question of scale, and windows get smaller when there are two.
    EXPECT_TRUE(program.command(cmd::actualSize));
    if (isBehind) lookAtAnother();
    const std::string file = program.home() / "part.svg";
    std::ofstream(file) << R"(<svg xmlns="http://www.w3.org/2000/svg" width="30mm" height="20mm">)"
                        << R"(<rect width="50" height="40"/><text y="60">Lid</text></svg>)";
    std::vector<Done> all;
    // The steps at places 49, 99 and so on to 499 are imports: 10 of the 500.
    constexpr int most = 500, toNextFile = 50;
    while (all.size() < most) {
      if (all.size() % toNextFile == toNextFile - 1) {
        // It was asked for while this drawing was still in front.
        const bool isThere = ImportFileIntoDocument(&drawing, file).ok();
        all.push_back(
            {"a file", isThere ? "imported" : "refused", contentsOf(drawing.version()), {}});
        continue;
      }
      const AnyCalls::Call call = calls.next();
      // A skipped call leaves no entry, so the loop counts steps made and not draws. Both sessions
      // skip the same ones.
      if (!call.member || std::ranges::find(ofTheUser, call.name) != std::end(ofTheUser)) continue;
      const WVBAApp::Running macro(com::MacrosTurn::Cause::user);
      Done done{.name = call.name};
      try {
        const VARIANT result = calls.make(call);
        // Objects can't be compared between two sessions, so they leave the answer empty and show
        // only through later calls.
        if (result.type() != VT_DISPATCH)
          done.answer = result.toText();
        else if (result.object() && !leadsElsewhere(result.object()->GetTypeInfo()))
          calls.keep(result);
      } catch (const com::Error& error) {
        done.answer = "refused";
        done.why = error.text;
      }
      // Also taken after a refusal, so a change that one session alone left behind is noticed.
      done.drawing = contentsOf(drawing.version());
      all.push_back(std::move(done));
    }
    return all;
  }

  /// Without numbers that are new each time.
  static std::vector<std::string> contentsOf(const document::Version& version) {
    std::vector<std::string> all;
    // Hashes keep 500 records of a whole drawing small. std::hash is bound to agree only within
    // one run of a program, which is enough, as both sessions are played in the same test.
    const auto add = [&](int kind, wire::Writer& out) {
      all.push_back(std::to_string(kind) + " " +
                    std::to_string(std::hash<std::string>()(out.take())));
    };
    for (const auto root : {document::pagesRoot, document::masterRoot, document::symbolRoot}) {
      forEachBelow(version, *version.find(root), [&](const document::Node& node) {
        wire::Writer out;
        out.integer(1, int(node.treeNodeType));
        drawing::dumpLook(out, node);
        add(int(node.pathType), out);
        return true;
      });
    }
    wire::Writer out;
    // The preferences go in under the kind -1, so that changed settings show even where no object
    // differs.
    write(out, 1, version.preferences());
    add(-1, out);
    // Sorted, so the order in which the objects are visited doesn't count.
    std::ranges::sort(all);
    return all;
  }

  /// That is measured, laid out and looked at in other ways.
  void lookAtAnother() {
    ASSERT_TRUE(program.command(cmd::newDrawing));
    ASSERT_TRUE(program.command(cmd::planeXZ));
    program.command(cmd::zoomIn);
    program.document().GetDocPrefs()->SetWorldScale(10);
    program.document().GetDocPrefs()->SetDrawingOrigin({10'000, 0});
  }
};

}  // namespace

TEST_P(MacroCallWalk, LeavesTheProgramRunning) {
  // Makes 3000 steps for each seed. The drawing and what the calls did to it carry over from round
  // to round.
  constexpr int rounds = 5, calls = 600;
  for (int round = 0; round < rounds; ++round) {
    beginAnew();
    for (int i = 0; i < calls; ++i) callAnything();
  }
  // A macro that still computes shows that the program goes on after all of it.
  EXPECT_EQ(answerOf("Answer = 1 + 1"), "2");
}

INSTANTIATE_TEST_SUITE_P(Seeds, MacroCallWalk, seeds(2));

class TwoDrawingsWalk : public testing::TestWithParam<int> {};

TEST_P(TwoDrawingsWalk, ADrawingIsReadAndChangedAlikeWithAnotherOneInFront) {
  // The first session is over before the second begins; they share nothing but the seed.
  const auto alone = Session::play(GetParam(), false), behind = Session::play(GetParam(), true);
  ASSERT_EQ(alone.size(), behind.size());
  for (std::size_t i = 0; i < alone.size(); ++i) {
    // The name comes first: once one session keeps an object that the other doesn't, the later
    // draws part ways, so only the first difference tells anything and the test stops there.
    ASSERT_EQ(alone[i].name, behind[i].name) << i;
    ASSERT_EQ(alone[i].answer, behind[i].answer)
        << alone[i].name << " at " << i << ": " << alone[i].why << behind[i].why;
    ASSERT_EQ(drawing::difference(alone[i].drawing, behind[i].drawing), "")
        << alone[i].name << " at " << i;
  }
}

INSTANTIATE_TEST_SUITE_P(Seeds, TwoDrawingsWalk, seeds(2));
