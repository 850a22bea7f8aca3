// Text objects as a whole: with and without a frame, linked frames, text on other objects.

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "base/Strings.h"
#include "document/OneStep.h"
#include "document/Reach.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "module/app/WVGApp.h"
#include "module/docview/SelectionTests.h"
#include "module/selection/text/EditedText.h"
#include "module/selection/text/TextAttributes.h"
#include "module/text/TextAndPath.h"
#include "module/text/TextCommands.h"
#include "module/text/TextValues.h"
#include "module/text/TextWrap.h"
#include "module/text/ZAdadTextCommands.h"
#include "names/commands.h"
#include "names/texts/status.h"
#include "tools/base/Creation.h"
#include "tools/base/StateMachine.h"
#include "tools/text/TextTargets.h"

namespace {

using document::Node;
using document::PathType;

// Handles commands on whole text objects: switching between free and framed text, joining frames,
// fitting text to a frame or a path, and letting text flow around an object. Nothing is kept
// between calls, so handlers read the selection afresh. A handler that changes the document itself
// hands the result of the operation to tools::report, while a matching update function decides
// whether the menu item can be used. The function at the end ties both to their command numbers.
constexpr GUID pathPick = stateClass(0xEB);

bool isFramed(const document::Version&, const Node& node) {
  return node.pathType == PathType::paragraphText;
}

// The first text alone decides the direction, so a mix of free and framed texts goes the one way
// that the first needs.
void convert(WVGDoc& document) {
  const document::Nodes texts = currentText(document).texts;
  if (texts.empty()) return;
  const bool isFree = texts.front().GetPathType() == PathType::artisticText;
  tools::report(isFree ? LogTextConvertToParagraph(document) : LogTextConvertToArtistic(document));
}

void updateConvert(WVGDoc& document, CCmdUI& ui) {
  const document::Nodes texts = currentText(document).texts;
  // The count is tested first, since front() needs a text to be there. Being both the first and
  // the last frame means that the text stands alone in its story; linked frames, text on a path
  // and text that fills a shape cannot be switched.
  ui.Enable(texts.size() == 1 && document.selection().size() == 1 &&
            !document.GetSelectionInfo().IsDimensionTextSelected() &&
            !isFittedText(texts.front()) && !shapeFilledBy(texts.front()) &&
            texts.front() == lastFrameOf(texts.front()) &&
            texts.front() == firstFrameOf(texts.front()));
  if (!ui.isEnabled()) return;
  const bool isFree = texts.front().GetPathType() == document::PathType::artisticText;
  ui.SetText(loadString(isFree ? texts::convertToFramedText : texts::convertToFreeText));
}

void editInWindow(WVGDoc& document) {
  const document::Nodes texts = currentText(document).texts;
  if (texts.empty()) return;
  ZAdadTextCommands::instance().EditTextInDialog(texts.front(), IVGTextCommands::Age::old);
}

void updateEdit(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(currentText(document).texts.size() == 1);
}

/// Each frame goes on in the one that was selected after it. One that belongs to a story already
/// is taken out of that with the words that it shows.
void linkFrames(WVGDoc& document) {
  document::Nodes texts = currentText(document).texts;
  std::erase_if(
      texts, [](const WNodeHandle& text) { return text.GetPathType() != PathType::paragraphText; });
  // The list comes with the latest selected first; turned round, texts[i - 1] is the one that was
  // selected before texts[i].
  std::ranges::reverse(texts);
  const auto framesWith = [&](const WNodeHandle& text) {
    // Read from the present version on every call, because each link made in the loop changes the
    // stories.
    return framesOf(document.version(), *document.version().find(text.GetStaticID()));
  };
  tools::report(document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(document::Operation::linkFrames);
    Result linked;
    // Frames A, B and C give the pairs A-B and B-C; with fewer than two frames the loop does
    // nothing. The first failure ends it and becomes the result of the whole step.
    for (std::size_t i = 1; i < texts.size() && linked; ++i) {
      const std::vector<document::NodeId> story = framesWith(texts[i - 1]);
      const auto before = std::ranges::find(story, texts[i - 1].GetStaticID());
      // A pair that is linked already stays as it is: with A-B linked and C selected last, only
      // B-C is made. The test for the end has to come before before[1] is read.
      if (before + 1 != story.end() && before[1] == texts[i].GetStaticID()) continue;
      if (framesWith(texts[i]).size() > 1) linked = LogTextSeparateFrames({document, {texts[i]}});
      if (linked) linked = LogTextLinkFrames(texts[i - 1], texts[i]);
    }
    return linked;
  }));
}

void separateFrames(WVGDoc& document) {
  tools::report(LogTextSeparateFrames(document));
}

void updateFrames(WVGDoc& document, CCmdUI& ui) {
  const auto isMeant = [&](document::NodeId id) {
    return isFramed(document.version(), *document.version().find(id));
  };
  ui.Enable(std::ranges::count_if(document.selection().ids(), isMeant) >= 2);
}

void fitToFrame(WVGDoc& document) {
  OnscreenText* const edited = OnscreenText::of(document);
  // Text being edited on the drawing is settled before the operation works on it and shown anew
  // afterwards; the pointer is null while none is edited.
  if (edited) edited->settle();
  tools::report(LogTextFitToFrame(document));
  if (edited) edited->refreshInPlace();
}

/// Frames that grow with their text have always room for it.
void updateFitToFrame(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(!g_pVGApp->GetAppPrefs().GetExpandShrinkTxtFrame() &&
            selection::any(document, [](const document::Version& version, const Node& node) {
              return isFramed(version, node) && isFree(version, node, document::toChange) &&
                     !node.details->story->isEmpty();
            }));
}

// Text on a path

void fitText(WVGDoc& document) {
  // With a text and a path selected the fit is made at once. With only text a state starts in
  // which the path is picked, and with no text the text tool takes over.
  if (const auto pair = selectedTextAndPath(document)) {
    tools::report(ZAdadTextCommands::instance().ApplyFitTextToPathWithSettings(
        pair->text, pair->path, tools::fitFor(pair->text, pair->path)));
  } else if (!currentText(document).texts.empty()) {
    tools::report(SMCallState(pathPick, document::Ground::selection));
  } else if (SMStartAtState(tools::findTool(cmd::textTool)->state())) {
    // The text tool takes it for "write on the selected object".
    SMDispatchMessage(cmd::fitTextToPath);
  }
}

void updateFit(WVGDoc& document, CCmdUI& ui) {
  const bool isOne =
      document.selection().size() == 1 && !document.GetSelectionInfo().IsDimensionTextSelected();
  // Mirrors the cases of fitText: a pair, or one object that is a text or can carry one.
  ui.Enable(selectedTextAndPath(document).has_value() ||
            (isOne && selection::any(document, [](const document::Version&, const Node& node) {
               return document::isText(node) || tools::canCarryText(node);
             })));
}

void turnSide(WVGDoc&) {
  const text_values::Switch side = text_values::otherSide();
  // An unknown side counts as off, so the first use turns it on; updateSide shows no tick in that
  // case, which agrees.
  side.change(!side.value().value_or(false));
}

void updateOnPath(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(bool(currentText(document).fitted));
}

void updateSide(WVGDoc& document, CCmdUI& ui) {
  updateOnPath(document, ui);
  ui.SetCheck(text_values::otherSide().value().value_or(false));
}

// Text around objects

void wrapText(WVGDoc& document) {
  // A wrap found in the selection makes the command remove it; otherwise the default one is given.
  // updateWrap ticks the item by the same test.
  const bool isOn = wrapOfSelection(document).has_value();
  using Wrap = Each<CTxtRepelInfo>;
  tools::report(LogTextRepel(document, isOn ? Wrap::gone() : Wrap::alike({})));
}

void updateWrap(WVGDoc& document, CCmdUI& ui) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  ui.Enable(info.single() && info.GetNumSelected() > 0 && !info.IsEditingText() &&
            !info.HasLinkGroup() && !info.HasGuideline() && !info.HasForeignObject());
  ui.SetCheck(wrapOfSelection(document).has_value());
}

}  // namespace

void addTextObjectCommands(DocumentCommands& map) {
  map.command(cmd::switchFreeAndFramedText, &convert)
      .update(cmd::switchFreeAndFramedText, &updateConvert)
      .command(cmd::editText, &editInWindow)
      .update(cmd::editText, &updateEdit)
      .command(cmd::fitTextToFrame, &fitToFrame)
      .update(cmd::fitTextToFrame, &updateFitToFrame)
      .command(cmd::linkTextFrames, &linkFrames)
      .update(cmd::linkTextFrames, &updateFrames)
      .command(cmd::separateTextFrames, &separateFrames)
      .update(cmd::separateTextFrames, &updateFrames)
      .command(cmd::fitTextToPath, &fitText)
      .update(cmd::fitTextToPath, &updateFit)
      .command(cmd::wrapText, &wrapText)
      .update(cmd::wrapText, &updateWrap)
      .command(cmd::textWrap, &wrapText)
      .update(cmd::textWrap, &updateWrap)
      .command(cmd::textOnOtherSideOfPath, &turnSide)
      .update(cmd::textOnOtherSideOfPath, &updateSide)
      .updates(cmd::firstTextOnPathItem, cmd::lastTextOnPathItem, &updateOnPath);
}
