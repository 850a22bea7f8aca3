// Steps that macros open and close by two calls. Whoever else makes one of several operations says
// so in one: see OneStep.h.
#pragma once

class ZAdadTransDoc;

namespace document {

struct OpenSteps {
  /// All that is logged until the end is one step. They lie within each other; the outermost
  /// counts. Each call of a member is one, too, so they begin with their first change: who only
  /// looks ends nothing that the user has under way (UnderWay.h).
  static void begin(ZAdadTransDoc& document);
  /// Nothing happens when none is open. One that changed nothing leaves no trace.
  static void end(ZAdadTransDoc& document);
};

}  // namespace document
