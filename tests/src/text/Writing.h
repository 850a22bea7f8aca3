// The whole program with a hand that writes.
#pragma once

#include <gtest/gtest.h>

#include "application/text/OnscreenText.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "module/selection/text/TextAttributes.h"
#include "names/commands.h"
#include "src/states/Hand.h"
#include "tools/text/TextHandles.h"

namespace writing {

using cmd::bold;
using cmd::copy;
using cmd::ellipseTool;
using cmd::italic;
using cmd::paste;
using cmd::pickTool;
using cmd::rectangleTool;
using cmd::redo;
using cmd::selectAll;
using cmd::textTool;
using cmd::undo;
using cmd::wrapText;

// Runs the whole program for a test and acts on it through a hand that clicks, drags and types,
// then looks at the document that results. Writing starts from a cleared selection with the text
// tool and leaves the text in editing, so edited() and handle() asked straight afterwards are
// about that text. Places are given in millimetres around the middle of the page, and the helpers
// that read a text take any of its frames, since linked frames share one story.
class Writing : public testing::Test {
 protected:
  using Kind = tools::TextHandle::Kind;

  // Must be declared before the hand and the middle, which are initialised from it.
  RunningProgram program;
  Hand hand{program};
  /// A place of the page with much room around it.
  Point middle = rounded(program.view().zoom().page().centre());

  WVGDoc& document() { return program.document(); }
  // Ten thousand units make a millimetre and y grows upwards: at(-40, 30) lies 400'000 units left
  // of the middle and 300'000 above it.
  Point at(int xMillimetres, int yMillimetres) const {
    return {middle.x + xMillimetres * 10'000, middle.y + yMillimetres * 10'000};
  }

  void type(std::string_view words) {
    test_input::type(program.view(), words);
    program.settle();
  }

  WPrefsApp& preferences() { return program.app().GetAppPrefs(); }
  // Needs a text that is being edited; without one there is nothing to dereference.
  TEXT& edited() { return OnscreenText::current()->stream(); }

  /// Both leave the text being edited.
  WNodeHandle writeAt(Point place, std::string_view words) {
    beginAnew();
    hand.click(place);
    type(words);
    return OnscreenText::current()->frame();
  }
  WNodeHandle writeIn(Point corner, Point opposite, std::string_view words) {
    beginAnew();
    hand.drag(corner, opposite);
    type(words);
    return OnscreenText::current()->frame();
  }
  void beginAnew() {
    document().TreeMgr()->ClearSel();
    program.settle();
    program.command(textTool);
  }
  // Leaves the pick tool active. An empty list just clears the selection. It does not settle the
  // program, so a caller that depends on pending work does that itself.
  void select(const std::vector<WNodeHandle>& objects) {
    program.command(pickTool);
    document().TreeMgr()->ClearSel();
    for (const WNodeHandle& object : objects) document().TreeMgr()->SelectNode(object);
  }

  /// Of the selected text; the first of its kind, or that at a side.
  Point handle(Kind kind, std::optional<RealPoint> side = {}) {
    for (const tools::TextHandle& each : tools::TextHandles(program.view()).all()) {
      // Without a side the handle is compared with its own side, which always matches, so the kind
      // alone decides.
      if (each.kind == kind && each.side == side.value_or(each.side)) return rounded(each.place);
    }
    // Marks the test as failed but lets it run on, with the origin as the place.
    ADD_FAILURE() << "no such handle";
    return {};
  }
  /// Just behind the caret's place before a character.
  static Point placeOf(WNodeHandle frame, int position) {
    const auto line = textOf(frame)->layout()->caretLine({position});
    // Half way up the caret's line and 0.2 mm further along, so that the place falls on the letter
    // itself. The shift is made before the matrix is applied, so it follows a text that is turned
    // or stretched.
    return rounded(matrixOfText(frame).map((line->foot + line->head) * 0.5 + RealPoint{2'000, 0}));
  }
  static text::CharacterFormat lookAt(WNodeHandle frame, int position) {
    return textOf(frame)->story()->attributes({position, position + 1}).character;
  }

  /// All texts on the page, the hindmost first.
  std::vector<WNodeHandle> textObjects() {
    std::vector<WNodeHandle> found;
    for (const document::Node* node : hand.objects()) {
      if (document::isText(*node)) found.push_back(document().handle(*node));
    }
    return found;
  }
  std::vector<std::string> texts() {
    std::vector<std::string> found;
    for (const WNodeHandle& text : textObjects()) {
      // A story that runs through several frames is counted at its first frame, or its words would
      // be listed once for each of them.
      if (text == firstFrameOf(text)) found.push_back(wordsIn(text));
    }
    return found;
  }
};

using Words = std::vector<std::string>;

}  // namespace writing
