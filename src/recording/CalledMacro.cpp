/*
 * Writes the call of a macro that ran during a recording and brings the record in step with what
 * it left behind. CalledMacro::of notes the drawing, its version and its settings at the start.
 * After the end, lines reads the same things again and returns a function that holds both states.
 * That function writes the call, enters the drawing now in front and, if it is still the same one,
 * names the shapes that are new since the start.
 */
#include "module/recording/CalledMacro.h"

#include "com/Dispatch.h"
#include "document/DocumentData.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/Automation.h"
#include "module/macros/WVBAApp.h"

namespace {

MacroSettings settingsIn(WVGDoc& document) {
  const auto& objectOf = macros::automation().documentOf;
  if (!objectOf) return {};
  const ComPtr<IDispatch> object = objectOf(document);
  return {com::get(*object, "Unit").toInteger(), com::get(*object, "ReferencePoint").toInteger()};
}

}  // namespace

std::optional<CalledMacro> CalledMacro::of(const RecordingTarget& target,
                                           const macros::HostedProject& project,
                                           const std::string& module,
                                           const std::string& procedure) {
  if (target.isMacro(project, module, procedure)) return std::nullopt;
  CalledMacro called{.call = joined(module, ".", procedure), .name = procedure};
  if (!target.isIn(project)) {
    const auto* const forAll = dynamic_cast<const coVGGlobalDocument*>(&project);
    if (!forAll) return std::nullopt;
    // The call made so far, such as Module1.Sort, becomes a quoted argument here.
    called.call = joined("GMPManager.RunMacro ",
                         textLiteral(WVBAApp::instance().globals().callNameOf(*forAll)), ", ",
                         textLiteral(called.call));
  }
  if (WVGDoc* const document = GetActiveVGDoc()) {
    called.drawing = &document->key();
    called.version = document->latest();
    called.found = settingsIn(*document);
  }
  return called;
}

WriteLines CalledMacro::lines() const {
  WVGDoc* const now = GetActiveVGDoc();
  if (!now) {
    return [call = call](VBARecord& macro) {
      macro.WriteLine(call);
      macro.SetActiveDrawing(nullptr);
    };
  }
  const bool isSame = drawing == &now->key();
  // The function keeps copies and does not need this object any more. Only the key is held by
  // reference, so it must outlive the function.
  return [call = call, isSame, found = found, left = settingsIn(*now), &key = now->key(),
          before = version, version = now->latest(),
          selection = now->selection().ids()](VBARecord& macro) {
    const VBARecord::Beginning begun = macro.BeginStatement();
    isSame ? macro.RecordMacroCall(call, found, left) : macro.WriteLine(call);
    enterDrawing(macro, key, version, selection);
    // The version and settings from the start belong to another drawing and cannot be compared
    // with this one.
    if (!isSame) return;
    macro.See(version);
    macro.NameNewShapes(before, begun);
  };
}
