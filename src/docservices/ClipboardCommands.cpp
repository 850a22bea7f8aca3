/*
 * Puts objects on the clipboard, deletes them as well for a cut, and brings data back by plain or
 * special paste. Copying and cutting share copy(), which answers what really went out, and a cut
 * deletes just that. The clipboard is asked afresh at every step, so what an update handler has
 * found can be outdated when the command runs. Failures come back as results, which the menu
 * commands hand to tools::report().
 */
#include "module/docservices/ClipboardCommands.h"

#include "base/Strings.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/operations/Objects.h"
#include "module/app/Occasions.h"
#include "module/docservices/PasteSpecialDialog.h"
#include "module/docservices/Pasting.h"
#include "module/docview/CommandSteps.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WTransactionManagerUser.h"
#include "module/docview/transfer/ZAdadSrvrItem.h"
#include "names/commands.h"
#include "names/texts/docservices.h"
#include "names/texts/editing.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"

namespace {

bool isForWebPages(const document::Version&, const document::Node& node) {
  return node.pathType == document::PathType::formObject ||
         node.pathType == document::PathType::activeObject;
}

/// Answers the objects that went there.
Outcome<document::Nodes> copy(const document::Subject& objects,
                              document::Bars keptBack = {document::Bar::holder},
                              bool isCut = false) {
  // Throws if the subject belongs to a document of another class.
  const WVGDoc& document = dynamic_cast<const WVGDoc&>(objects.document());
  // Objects for web pages may go alone, and so may all others; two form fields together with a
  // rectangle are refused.
  const std::vector<document::NodeId> ids = selection::idsOf(objects);
  // Controls of web pages lie on a layer of their own.
  if (selection::any(document.version(), ids, &isForWebPages) &&
      !selection::all(document.version(), ids, &isForWebPages))
    return Result::failure(texts::copyMixedWithWeb);
  const auto item = std::make_shared<const ZAdadSrvrItem>(document, ids, keptBack, isCut);
  // Tested before SetClipboard(), so that a copy of nothing leaves the clipboard alone. The item
  // can hold fewer objects than were selected, because of keptBack.
  if (item->objects().empty()) return Result::failure(texts::pasteNothingToCopy);
  GetClipboardData(item).SetClipboard();
  return document.handles(item->objects());
}

Result pasteSpecial(WVGDoc& document) {
  const std::vector<const PasteFormat*> offered = pasteFormatsOf(COleDataObject::clipboard());
  if (offered.empty()) return Result::failure(texts::clipboardNotUsable);
  PasteSpecialDialog dialog(offered);
  // Cancelling counts as success without a paste, and leaves before restartBaseState() is reached.
  if (dialog.DoModal() != IDOK) return {};
  restartBaseState();
  // The clipboard may have got other data meanwhile.
  const PasteFormat& format = dialog.chosen();
  const Result pasted = PasteDataObjectFormat(document, format, COleDataObject::clipboard());
  if (pasted) announce({Occasion::pasted, &document, std::string(format.format)});
  return pasted;
}

template <auto work>
void run(WVGDoc& document) {
  restartBaseState();
  tools::report(work(document));
}

void updatePaste(WVGDoc&, CCmdUI& ui) {
  ui.Enable(CanPasteFromClipboard());
}

/// Of its own objects the program always takes the best format.
bool IsNativeDataAvailable() {
  return COleDataObject::clipboard().IsDataAvailable(formats::drawing);
}

void updatePasteSpecial(WVGDoc&, CCmdUI& ui) {
  ui.Enable(CanPasteFromClipboard() && !IsNativeDataAvailable());
}

}  // namespace

Result copyToClipboard(const document::Subject& objects) {
  return copy(objects).result();
}

Result cutToClipboard(const document::Subject& objects) {
  ZAdadTransDoc& document = objects.document();
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::pasteCut));
    // Comes before the copy: if this fails, the clipboard hasn't been touched yet.
    if (Result separated = separateFromOthers(objects); !separated) return separated;
    // What is locked stays, and would come twice.
    const auto copied = copy(objects, {document::Bar::holder, document::Bar::locked}, true);
    // Of five objects with two locked, three are copied and the same three deleted. If all are
    // locked, copy() fails and nothing is deleted.
    return copied ? LogObjectDelete({document, *copied}) : copied.result();
  });
}

Result PasteFromClipboard(WVGDoc& document) {
  const Result pasted = pasteData(document, COleDataObject::clipboard());
  return pasted;
}

bool CanPasteFromClipboard() {
  // Asks for the same formats that pasteSpecial() offers, so the two agree as long as the
  // clipboard doesn't change.
  return !pasteFormatsOf(COleDataObject::clipboard()).empty();
}

void addClipboardCommands(DocumentCommands& map) {
  map.command(cmd::cut, &run<cutToClipboard>)
      .command(cmd::copy, &run<copyToClipboard>)
      .command(cmd::paste, [](WVGDoc& document) { tools::report(PasteFromClipboard(document)); })
      .update(cmd::paste, &updatePaste)
      .command(cmd::pasteSpecial, [](WVGDoc& document) { tools::report(pasteSpecial(document)); })
      .update(cmd::pasteSpecial, &updatePasteSpecial);
}
