// Whatever goes through all of a drawing does the same to an object wherever that lies.
#include <gmock/gmock.h>

#include "document/DocumentData.h"
#include "document/Reach.h"
#include "document/operations/Arranging.h"
#include "document/operations/Containers.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Rollovers.h"
#include "document/operations/Symbols.h"
#include "document/operations/TimeLines.h"
#include "effects/contour/Contour.h"
#include "module/finding/FoundObjects.h"
#include "module/finding/LikeSelected.h"
#include "module/finding/Replacement.h"
#include "module/styles/ColourStyleMaking.h"
#include "module/styles/FindStyle.h"
#include "module/writing/FindTextDialog.h"
#include "module/writing/TextMerge.h"
#include "module/writing/WritingScope.h"
#include "names/dialogs/FindText.h"
#include "platform/document/Drawing.h"
#include "src/text/Writing.h"
#include "text/MergeFile.h"
#include "windows/controls/CButton.h"

namespace writing {
namespace {

// Gives a place something to be made with: a second object in a group, a container or what a
// rollover shows. It is logged as created, so the undo loop of the test removes it too.
WNodeHandle another(ZAdadTransDoc& drawing) {
  const WNodeHandle object = drawing.handle(drawing::add(drawing, {drawing::curve({})}).front());
  EXPECT_TRUE(LogObjectCreate({drawing, {object}}));
  return object;
}

// The function put moves a text that lies on its layer into the place. The list in reachedBy is
// compared as one string with what reach() returns, so its words need the same order and single
// spaces.
struct Place {
  const char* name;
  std::function<Result(ZAdadTransDoc& drawing, WNodeHandle text)> put;
  const char* reachedBy;
};
// Locked objects can be found, translated and selected by style but are not checked, replaced or
// recoloured. On a hidden layer only translation reaches them.
const Place places[] = {
    {"on its layer", [](auto&, auto) { return Result(); },
     "find check replace recolour translate style"},
    {"in a group",
     [](auto& drawing, auto text) {
       return LogGroup({drawing, {text, another(drawing)}}).result();
     },
     "find check replace recolour translate style"},
    {"in a container",
     [](auto& drawing, auto text) {
       return LogInsetraPlaceInside({drawing, {text}}, another(drawing), false);
     },
     "find check replace recolour translate style"},
    {"in a rollover",
     [](auto& drawing, auto text) {
       return LogROCreate({drawing, {text}});
     },
     "find check replace recolour translate style"},
    {"in a state that a rollover doesn't show",
     [](auto& drawing, auto text) {
       // Another object is what the rollover is made from, so the text can go into the over state
       // alone while normal is shown.
       const WNodeHandle shown = another(drawing);
       const Result made = LogROCreate({drawing, {shown}});
       // After a rollover is made, it lies three levels above the object it was made from. If
       // making it failed, that result is passed on, so the test shows the first reason.
       return made ? LogROContents({drawing, {text}}, shown.GetAbove().GetAbove().GetAbove(),
                                   document::MouseState::over)
                   : made;
     },
     "find check replace recolour translate style"},
    // For people who work elsewhere, its words stay as they are.
    {"in a symbol",
     [](auto& drawing, auto text) {
       return LogSymbolCreate({drawing, {text}}, "").result();
     },
     "find check replace recolour style"},
    {"on a layer of all pages",
     [](auto& drawing, auto text) { return LogLayerOnAllPages(drawing, text.GetAbove(), true); },
     "find check replace recolour translate style"},
    {"in another frame",
     [](auto&, auto text) {
       // The text now exists in frames 5 to 9 only, and the active frame isn't changed.
       return LogObjectTimeLine(text, {5, 9});
     },
     "find check replace recolour translate style"},
    {"locked",
     [](auto& drawing, auto text) {
       return LogObjectLock({drawing, {text}});
     },
     "find translate style"},
    {"in a locked group",
     [](auto& drawing, auto text) {
       const auto group = LogGroup({drawing, {text, another(drawing)}});
       // The lock is on the group and not on the text, so whoever asks only the text itself would
       // miss it.
       return group ? LogObjectLock({drawing, {*group}}) : group.result();
     },
     "find translate style"},
    {"on a hidden layer",
     [](auto& drawing, auto text) { return LogLayerVisible(drawing, text.GetAbove(), false); },
     "translate"},
};

// Tries six ways of going through a whole drawing on the one text and notes which of them get to
// it.
class Reaching : public Writing {
 protected:
  /// How many objects have got another colour.
  std::size_t recolour(const finding::ColourReplacement& colours) {
    // The search runs on this fixed version and is finished before the document is changed, so the
    // replacement can't disturb what it goes through.
    const document::Version version = document().latest();
    const auto found =
        finding::GatherFoundObjects(version, finding::changes(colours, version)).objects;
    const auto replaced = finding::ApplyReplacement(document(), colours, found);
    EXPECT_TRUE(replaced) << replaced.reason();
    return replaced->count;
  }
  CDialog& search() { return *FindTextDialog::shown(); }
  void press(int button) {
    search().GetDlgItem<CButton>(button)->Click();
    program.settle();
  }
  std::string answer() { return search().GetDlgItemText(dialogs::FindText::answer); }

  // Returns the names of the actions that reached every text, in the order in which they run. They
  // build on each other and change the drawing: the replacement has already altered the words when
  // colour, translation and style come. The caller has to undo all of it.
  std::string reach() {
    std::string all;
    // Adds a name only on success, with a space before it unless it is the first.
    const auto note = [&all](const char* who, bool does) {
      if (does) all += (all.empty() ? "" : " ") + std::string(who);
    };
    // A rollover has one for each of its states.
    const std::size_t count = everyText(document().version()).size();
    using namespace dialogs::FindText;
    // The dialog stays open for finding and for replacing all, and is closed before the other
    // actions.
    EXPECT_TRUE(program.command(cmd::replaceText));
    search().SetDlgItemText(wanted, "bolt");
    search().SetDlgItemText(dialogs::FindText::words, "bolts");
    program.settle();
    press(next);
    // An empty answer alone would not do: something must be selected as well.
    note("find", answer().empty() && !document().selection().isEmpty());
    select({});
    // The pieces to check must be as many as the texts. In a rollover a single state left out
    // would already make the numbers differ.
    note("check", piecesOf(document(), WritingScope::drawing).size() == count);
    press(replaceAll);
    const document::Version after = document().latest();
    // One text that still has its old words is enough for failure, wherever it lies.
    const bool isReplaced = std::ranges::all_of(everyText(after), [](const document::Node* text) {
      return text->details->story->text() == "the bolts";
    });
    note("replace", isReplaced);
    // Symbols show it wherever they are.
    EXPECT_THAT(texts(), testing::Each(isReplaced ? "the bolts" : "the bolt"));
    press(dialogs::FindText::close);
    const auto black = colour::Colour::black(), red = colour::Colour::rgb(255, 0, 0);
    // The new text is black, so the number of objects recoloured to red must equal the number of
    // texts.
    note("recolour", recolour({.places = {}, .from = black, .to = red}) == count);
    note("translate", text::readMergeFile(textsForEditing(document()))->texts.size() == count);
    const WStylePtr style =
        document().version().data().styles->defaultOf(styles::Kind::artisticText);
    note("style", selectNextWithStyle(document(), *style) && !document().selection().isEmpty());
    return all;
  }
};

TEST_F(Reaching, DependsOnNoPlaceOfAText) {
  for (const Place& place : places) {
    // Names the place in each failure below, since all places run through the same lines.
    SCOPED_TRACE(place.name);
    const WNodeHandle text = createArtisticText(document(), middle, "the bolt");
    ASSERT_TRUE(LogObjectCreate({document(), {text}}));
    const Result put = place.put(document(), text);
    ASSERT_TRUE(put) << put.reason();
    program.settle();
    // Compares the whole list, so an action that reaches a place it should leave alone fails just
    // like one that misses it.
    EXPECT_EQ(reach(), place.reachedBy);
    // Undoing until the command is refused takes away the text along with its place, so the next
    // place begins with the same drawing.
    select({});
    while (program.command(undo)) program.settle();
  }
}

TEST_F(Reaching, ASearchThatIsOpenedAnewGoesOnBehindWhatItHasFound) {
  // Nobody can write in them where they lie.
  std::vector<document::NodeId> symbols;
  // The texts lie one below the other and become symbols in that order, which is the order the
  // search is expected to take.
  for (const int down : {0, 20, 40}) {
    const WNodeHandle text = createArtisticText(document(), at(0, -down), "bolt");
    ASSERT_TRUE(LogObjectCreate({document(), {text}}));
    symbols.push_back(LogSymbolCreate({document(), {text}}, "")->GetStaticID());
  }
  select({});
  for (const document::NodeId symbol : symbols) {
    // The dialog is closed and opened again for each symbol. The only thing that can tell the
    // search where to go on is the symbol it selected last; starting over would find the first one
    // each time.
    ASSERT_TRUE(program.command(cmd::findText));
    search().SetDlgItemText(dialogs::FindText::wanted, "bolt");
    press(dialogs::FindText::next);
    EXPECT_EQ(document().selection().ids(), std::vector{symbol});
    press(dialogs::FindText::close);
  }
}

TEST_F(Reaching, AnEffectMeansWhatItIsMadeFrom) {
  const auto red = colour::Colour::rgb(255, 0, 0);
  const WNodeHandle plate = another(document());
  ASSERT_TRUE(LogLook({document(), {plate}}, fills::alike(fills::Fill(red))));
  // The contour is an object of its own that depends on the plate. It is fetched from the effects
  // on the plate in order to select it alone.
  ASSERT_TRUE(LogContour({document(), {plate}}, Each<effects::Contour>::alike({.steps = 3})));
  const WNodeHandle contour = document().handle(
      document::effectsOn(document().version(), *document().version().find(plate.GetStaticID()))
          .front());
  select({contour});
  const document::Version version = document().latest();
  const std::vector<document::NodeId> selected = document().selection().ids();
  // There is no colour to change to, because the objects are only gathered and nothing is
  // replaced.
  const finding::ColourReplacement colours{.places = {}, .from = red, .to = {}};
  // The search is limited to the selected contour, yet it yields the plate: the colour has to be
  // changed where the contour comes from.
  EXPECT_THAT(
      finding::GatherFoundObjects(version, finding::changes(colours, version), &selected).objects,
      testing::ElementsAre(plate.GetStaticID()));
  EXPECT_TRUE(finding::TakeCriteriaFromSelection(document()));
  const auto uses = coloursOfSelection(document(), {});
  // Only the red of the plate is listed, once, without further colours for the steps of the
  // contour.
  ASSERT_EQ(uses.process.size(), 1u);
  EXPECT_EQ(uses.process.front().colour, red);
}

}  // namespace
}  // namespace writing
