/*
 * Carries out the text commands that other parts call through one shared object, mostly by handing
 * them to free functions. The larger part is editing in a dialog: EditTextInDialog records the
 * text, lets WTextEditor change it directly, and then either commit logs the outcome or the
 * changes are taken back. Undo rests on records: each is made before a change and logged after it,
 * so the order of recording, changing and logging matters throughout. Editing on the drawing is
 * ended before the dialog opens, so that two editors never hold the same text.
 */
#include "module/text/ZAdadTextCommands.h"

#include "application/text/OnscreenText.h"
#include "application/text/ShownFrames.h"
#include "application/text/TextClipboard.h"
#include "application/text/TextDrop.h"
#include "application/text/TextPreferences.h"
#include "document/BegunText.h"
#include "document/EffectGroups.h"
#include "document/OneStep.h"
#include "document/operations/Objects.h"
#include "document/operations/text/TextLog.h"
#include "document/operations/text/WebCompatible.h"
#include "fonts/CFM.h"
#include "module/docview/WVGView.h"
#include "module/selection/text/EditedText.h"
#include "module/selection/text/OtherWords.h"
#include "module/selection/text/PendingText.h"
#include "module/selection/text/TextAttributes.h"
#include "module/text/TextFormatDialog.h"
#include "module/text/WTextEditor.h"
#include "names/commands.h"
#include "text/Sizes.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "tools/text/LetterEditing.h"
#include "tools/text/TextEditing.h"

namespace {

Result logEdit(const TEXT_GLOBALUNDORECORD& before) {
  const bool isFree = before.frame.GetPathType() == document::PathType::artisticText;
  return isFree ? LogArtisticTextEdit(before) : LogTextEdit(before);
}

/// The four ways, in the order of their commands.
std::int32_t nextSize(std::int32_t size, unsigned way) {
  // At least one point, so that a preference of 0 still changes the size.
  const std::int32_t step =
      toUnit(std::max(1, textPreferences().GetFontSizeIncrement()) * (unitsPerInch / 72.0));
  // Ways 0 and 1 enlarge, 2 and 3 reduce. The even ones move by the step, the odd ones go to the
  // next size of the list.
  const bool isLarger = way < 2;
  return way % 2 == 0 ? text::steppedSize(size, isLarger ? step : -step)
                      : text::nextListedSize(size, isLarger);
}

// Logs what editing has made of a text. An old text with the same words logs nothing, and free
// text left empty without effects is handed to logOtherWords. Otherwise a new text is logged as
// created and an old one as edited.
Result commit(const TEXT_GLOBALUNDORECORD& before, bool isNew, document::BegunText& begun) {
  const WNodeHandle node = before.frame;
  ZAdadTransDoc& document = *node.GetDocument();
  TEXT& text = *textOf(node);
  const bool isFree = text.LineBreaksAreCharacters();
  // Free text without letters could not be seen any more; an effect waits for the next ones.
  const document::Version& version = document.version();
  const bool hasEffects = !effectsOn(version, *version.find(node.GetStaticID())).empty();
  const bool isGone = isFree && text.IsEmpty() && !hasEffects;
  if (isNew ? isGone : *text.story() == *before.story) begun.takeBack();
  if (!text.IsThere() || (!isNew && *text.story() == *before.story)) return {};
  if (isGone) return logOtherWords(node, text.story());
  // Done before logging, so that the step includes the new size of the frame.
  if (textPreferences().GetExpandShrinkTxtFrame()) fitFrameToText(text.GetLastFrame());
  if (!isNew) return logEdit(before);
  document.TreeMgr()->restore(document::Selection({node.GetStaticID()}));
  // Creation and conversion for the web make one step: if the conversion fails, the creation is
  // undone with it.
  return document::allOrNothing(document, [&] {
    const Result created = LogObjectCreate({document, {node}});
    const bool isForWeb = textPreferences().GetAutoHTMLText() && !isFree && canBeWebText(node);
    return created && isForWeb ? SetTextWebCompatible(document, {node}, true) : created;
  });
}

/// A step that was made beside the window has taken the words along.
Result takeBackKept(const TEXT_GLOBALUNDORECORD& before, bool isNew) {
  const auto now = recordOfText(before.frame);
  if (!now) return {};
  if (isNew) return LogObjectDelete({*before.frame.GetDocument(), {before.frame}});
  // The restored words are logged as an edit that starts from `now`, because the step made beside
  // the window has already recorded those. If the words are equal or cannot be restored, there is
  // nothing to log.
  return *now->story == *before.story || !restoreText(before) ? Result() : logEdit(*now);
}

}  // namespace

ZAdadTextCommands& ZAdadTextCommands::instance() {
  static ZAdadTextCommands commands;
  return commands;
}

// Editing

bool ZAdadTextCommands::EditTextInDialog(WNodeHandle node, Age age) {
  // Only one text at a time can be in the dialog; a call while it is open changes nothing.
  if (textInDialog()) return false;
  TEXT* const text = textOf(node);
  const OnscreenText* const edited = OnscreenText::current();
  // Read before editing on the drawing ends, so that the dialog opens with the same letters
  // selected. For any other text the selection starts out empty.
  const text::Range chosen =
      edited && &edited->stream() == text ? text->GetSelection() : text::Range();
  EndOnscreenTextEdit();
  // Taken after the other editing has ended, so that its changes do not belong to the step of the
  // dialog.
  const auto before = recordOfText(node);
  if (!before || !text->BeginEdit(TEXT::EditState::byProgram)) return false;
  text->Select(chosen);
  ZAdadTransDoc& document = *node.GetDocument();
  const bool isNew = age != Age::old;
  auto kept = before;
  document::BegunText begun(document, [&] {
    const auto now = recordOfText(node);
    if (isNew)
      tools::report(LogObjectCreate({document, {node}}));
    else if (now && *now->story != *kept->story)
      tools::report(logEdit(*kept));
    // For an old text, OK then logs only what came after this step. `before` stays as it was at
    // opening, for taking everything back.
    kept = now;
  });
  textInDialog() = node;
  const int answer = WTextEditor(*text).DoModal();
  textInDialog() = {};
  text->EndEdit();
  // The single records of the typing go; what follows logs the outcome as a whole.
  text->ClearUndoRecords();
  begun.finish();
  if (answer == IDOK) {
    tools::report(commit(*kept, isNew, begun));
  } else if (age == Age::freshAndKept && restoreText(*before)) {
    tools::report(commit(*before, true, begun));
  } else {
    begun.takeBack();
    tools::report(takeBackKept(*before, isNew));
  }
  // -1 is the answer of a dialog that could not be opened. Cancel therefore counts as success
  // here.
  return answer != -1;
}

bool ZAdadTextCommands::BeginOnscreenTextEdit(WNodeHandle text) {
  WVGDoc* const document = GetActiveVGDoc();
  if (!textOf(text) || text.GetDocument() != document || isWebText(text)) {
    return false;
  }
  EndOnscreenTextEdit();
  return tools::editText({text});
}

void ZAdadTextCommands::EndOnscreenTextEdit() {
  tools::endTextEditing();
}

bool ZAdadTextCommands::BeginFittedTextEdit(WNodeHandle text) {
  return isFittedText(text) && BeginOnscreenTextEdit(text);
}

void ZAdadTextCommands::EndFittedTextEdit() {
  WVGDoc* const document = GetActiveVGDoc();
  // Asked before the editing ends, since afterwards no text is being edited. Without a document
  // the handle stays empty.
  const WNodeHandle text = document ? GetTextObjectBeingEdited(*document) : WNodeHandle();
  EndOnscreenTextEdit();
  const WNodeHandle path = pathOfText(text);
  if (!path) return;
  document->TreeMgr()->ClearSel();
  // The path is selected first, and SelectFittedTextPath accepts up to two selected objects, so
  // this pair passes there.
  for (const WNodeHandle& each : {path, text}) document->TreeMgr()->SelectNode(each);
}

bool ZAdadTextCommands::DropTextDataAtPoint(const COleDataObject& data, CZozivorView& view,
                                            Point place) {
  TextDrop target(view);
  // The callback gets the text that the target has found, so the place must be set before the
  // drop.
  return target.pointAt(place) && target.drop([&](TEXT& text) { return insertText(text, data); });
}

// The look

bool ZAdadTextCommands::StepFontSize(CZozivorDoc& given, WNodeHandle text, unsigned command) {
  const bool isOfText = command >= cmd::firstFontSizeStep;
  const unsigned way = command - (isOfText ? cmd::firstFontSizeStep : cmd::increaseFontSize);
  // The commands come in two runs of the same order, and `way` is the place within either. A
  // command below the first run wraps around to a huge unsigned number and is refused here too.
  if (way > cmd::lastFontSizeStep - cmd::firstFontSizeStep) return false;
  auto& document = static_cast<WVGDoc&>(given);
  // Applied before `before` is taken: the new size then starts from the waiting changes, and these
  // alone do not make the result true.
  tools::report(PendingText::apply(document));
  const document::Version before = document.latest();
  const auto next = [&](std::int32_t size) { return nextSize(size, way); };
  tools::report(::StepFontSize(document, next, text ? document::Nodes{text} : document::Nodes()));
  return !document.version().isSameAs(before);
}

std::optional<IVGTextCommands::FontInfo> ZAdadTextCommands::GetTextFontInfo(
    WNodeHandle node) const {
  const TEXT* const text = textOf(node);
  if (!text) return std::nullopt;
  const bool isEdited = text->GetEditState() == TEXT::EditState::onScreen;
  // During editing on the drawing the selected letters count, otherwise the text as a whole.
  const text::CharacterFormat look =
      (isEdited ? text->GetSelectionAttributes() : text->GetCharacterAttributes({})).character;
  const text::Type& type = look.type(text::scriptGroup(look.language));
  // The font is the one for the script of the text's language, and the size includes the scale
  // that the object's matrix gives it.
  return FontInfo{type.family.empty() ? defaultFontNumber() : fontNumber(type.family),
                  sizeUnder(matrixOfText(node), type.size, true), type.style, look.language};
}

void ZAdadTextCommands::OpenFormatTextDialog() {
  TextFormatDialog* const shown = TextFormatDialog::shown();
  // Toggling would close a dialog that is already open, so that one is brought to the front
  // instead.
  shown ? shown->SetActiveWindow() : TextFormatDialog::toggle();
}

Result ZAdadTextCommands::ApplyFitTextToPathWithSettings(WNodeHandle text, WNodeHandle path,
                                                         const FITTEXTDATA& fit) {
  return LogTextFitToPath(text, path, fit);
}

// Frames

WNodeHandle ZAdadTextCommands::FindTextFrameAtPoint(const CZozivorView& view, const TEXT& text,
                                                    Point place) const {
  return ::FindTextFrameAtPoint(view, text, place);
}

bool ZAdadTextCommands::IsPointInTextFrame(const CZozivorView& view, WNodeHandle frame,
                                           Point place) const {
  return ::IsPointInTextFrame(view, frame, place);
}

WNodeHandle ZAdadTextCommands::GetEditedTextFrameAtPoint(const CZozivorView& view,
                                                         Point place) const {
  const OnscreenText* const edited = OnscreenText::of(*view.GetDocument());
  // Looks only at the frames of the text being edited in the document of this view; without one
  // the handle is empty.
  return edited ? ::FindTextFrameAtPoint(view, edited->stream(), place) : WNodeHandle();
}

bool ZAdadTextCommands::IsLinkDirectionValid(WNodeHandle frame, int direction) const {
  // Two directions that lie 4 apart are valid: 2 and 6, or 4 and 8 when the text runs down.
  const int first = runsDown(frame) ? 4 : 2;
  return frame && frame.GetPathType() == document::PathType::paragraphText &&
         (direction == first || direction == first + 4);
}

// Objects and steps

TEXT* ZAdadTextCommands::GetTextStream(WNodeHandle text) const {
  return textOf(text);
}

WNodeHandle ZAdadTextCommands::CreateArtisticTextObject(CZozivorDoc& document, Point baseline,
                                                        std::string_view words,
                                                        WNodeHandle parent) {
  return createArtisticText(document, baseline, words, parent);
}

WNodeHandle ZAdadTextCommands::CreateParagraphTextObject(CZozivorDoc& document, const Rect& frame,
                                                         WNodeHandle parent) {
  return createFramedText(document, frame, parent);
}

std::optional<TEXT_GLOBALUNDORECORD> ZAdadTextCommands::CreateTextUndoRecord(
    WNodeHandle text) const {
  return recordOfText(text);
}

bool ZAdadTextCommands::LogTextUndoRecord(std::optional<TEXT_GLOBALUNDORECORD>& record) {
  if (!record || !record->frame) return false;
  // The record is emptied before it is logged, so it serves once, even if logging fails. A record
  // without a frame is refused and left as it is.
  return logEdit(*std::exchange(record, std::nullopt)).ok();
}

bool ZAdadTextCommands::BeginTextLetterMove(CZozivorView& view, WNodeHandle text, PixelPoint from) {
  return tools::dragAllLetters(view, text, from);
}

void ZAdadTextCommands::SelectFittedTextPath(CZozivorView& view) {
  CZozivorDoc& document = *view.GetDocument();
  if (document.selection().size() > 2) return;
  EndOnscreenTextEdit();
  // Read after the editing has ended, as that can change what is selected.
  const WNodeHandle path = pathOfText(document.TreeMgr()->FirstSelected());
  if (path) tools::selectOnly(document, {path.GetStaticID()});
}
