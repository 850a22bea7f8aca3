/*
 * Gives macros the text of one shape: its kind, ranges and frames, the start of an edit, and
 * conversions between artistic, framed and path text. Reading goes through the story and stream of
 * the bound node, and the ranges handed out stay tied to that same text. Each changing method
 * first checks the kind and state it depends on and fails with a COM error if they do not fit,
 * then passes the resulting operation to need(). The property table at the end joins these members
 * with those for words and records.
 */
#include "module/automation/text/coVGText.h"

#include <algorithm>

#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "document/operations/text/WebCompatible.h"
#include "module/automation/coVGDocument.h"
#include "module/automation/coVGEffect.h"
#include "module/automation/coVGShape.h"
#include "module/automation/curves/CurvePart.h"
#include "module/automation/text/coVGTextFrames.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macro-text.h"
#include "names/texts/macros.h"
#include "tools/text/TextEditing.h"
#include "tools/text/TextTargets.h"

using text::Range;

// ---- The object

int coVGText::kind() const {
  // The two parts add up: framed text that also runs along a path gives 1 + 2 = 3.
  return (isFramed() ? 1 : 0) + (isFittedText(node()) ? 2 : 0);
}

ComPtr<coVGTextRange> coVGText::wholeStory() const {
  return part({0, story()->length()});
}
ComPtr<coVGTextRange> coVGText::selection() const {
  return part(isEditing() ? stream().GetSelection() : Range());
}
ComPtr<coVGTextRange> coVGText::range(int start, int end) const {
  auto range = part({0, 0});
  // Only -1 may reach setRange() as a negative end, where it means the end of the text. Others are
  // raised to the start or 0: range(4, -5) passes 4 and 4, an empty range, and not all that
  // follows.
  range->setRange(start, end == -1 ? end : std::max({start, end, 0}));
  return range;
}
ComPtr<coVGTextFrame> coVGText::frame() const {
  return makeCom<coVGTextFrame>(*this);
}
ComPtr<coVGTextFrames> coVGText::frames() const {
  return makeCom<coVGTextFrames>(static_cast<const TextBound&>(*this));
}

bool coVGText::isEditing() const {
  return editor() != nullptr;
}
void coVGText::beginEdit() const {
  // The document stays activated even when the edit is then refused.
  documentObject(document())->activate();
  if (!tools::editText({node()})) com::fail(E_FAIL, texts::macroTextRefused);
}

ComPtr<coVGEffect> coVGText::fitToPath(ComPtr<coVGShape> path) const {
  if (isEditing()) com::fail(E_FAIL, texts::macroTextEdited);
  // The null check must come first, since the later checks and the operation all use the path.
  if (!path || !tools::canCarryText(path->data())) com::fail(E_INVALIDARG, texts::macroTextNoPath);
  if (path->drawing() != drawing()) com::fail(E_INVALIDARG, texts::automationOtherDrawing);
  if (isFittedText(node())) com::fail(E_INVALIDARG, texts::macroTextFitted);
  need(LogTextFitToPath(node(), path->target(), fitOfText(node())));
  // Listed only after the operation has succeeded, so that the new effect can be among them. The
  // first text-on-path effect is returned, or null if there is none.
  const auto effects = effectsOf(document(), data());
  const auto made = std::ranges::find(effects, kvtEffectType::textOnPath, &EffectPlace::type);
  return made == effects.end() ? nullptr : makeCom<coVGEffect>(drawing(), *made);
}

void coVGText::convertToArtistic() const {
  needFramed();
  if (isFittedText(node())) com::fail(E_INVALIDARG, texts::macroTextFitted);
  if (stream().ParagraphLength() == 0) com::fail(E_INVALIDARG, texts::macroTextEmpty);
  need(LogTextConvertToArtistic(subject()));
}
void coVGText::convertToParagraph() const {
  // The reverse of convertToArtistic(): here it is text already in frames that is refused, and an
  // empty text is not.
  if (isFramed()) com::fail(E_NOINTERFACE, texts::automationWrongKind);
  if (isFittedText(node())) com::fail(E_INVALIDARG, texts::macroTextFitted);
  need(LogTextConvertToParagraph(subject()));
}
void coVGText::fitToFrame() const {
  need(LogTextFitToFrame(subject()));
}

bool coVGText::isWebCompatible() const {
  return isWebText(node());
}
bool coVGText::makeWebCompatible(bool isCompatible) const {
  // Text that is already compatible skips the second test, so it can be switched back. Other text
  // that cannot become compatible gives false, even when the caller asks for false.
  if (!isWebCompatible() && !canBeWebText(node())) return false;
  // Asking for the state that the text already has changes nothing and still returns true.
  if (isCompatible != isWebCompatible())
    need(SetTextWebCompatible(document(), {node()}, isCompatible));
  return true;
}

std::vector<com::Row> coVGText::objectRows() {
  using T = coVGText;
  using com::method;
  using com::property;
  // The three statistics go through counted(), which calls needFramed() before it reads the
  // layout. ApplyStreamCommand is the name under which macros reach fitToFrame().
  return {property("Type", &T::kind),
          property("Statistic2", &T::counted<&TXT_Statistics::frames>),
          property("Statistic3", &T::counted<&TXT_Statistics::lines>),
          property("StatisticFlag", &T::counted<&TXT_Statistics::overflows>),
          property("Story", &T::wholeStory),
          property("Selection", &T::selection),
          question("Range", &T::range, "Start, End"),
          property("Frame", &T::frame),
          property("Frames", &T::frames),
          property("LineBreaksAreCharacters", &T::lineBreaksAreCharacters),
          property("IsEditing", &T::isEditing),
          question("BeginEdit", &T::beginEdit),
          method("FitToPath", &T::fitToPath, "Path"),
          method("ConvertToArtistic", &T::convertToArtistic),
          method("ConvertToParagraph", &T::convertToParagraph),
          method("ApplyStreamCommand", &T::fitToFrame),
          property("IsHTMLCompatible", &T::isWebCompatible),
          method("MakeHTMLCompatible", &T::makeWebCompatible, "Compatible=True")};
}

const com::Class& coVGText::type() {
  static const com::Class type("Text", joined({objectRows(), wordRows(), recordRows()}));
  return type;
}
