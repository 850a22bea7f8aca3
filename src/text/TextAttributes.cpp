#include "module/text/TextAttributes.h"

#include <algorithm>

#include "application/text/OnscreenText.h"
#include "document/DocumentData.h"
#include "document/TUSR.h"
#include "document/TextFrames.h"
#include "document/operations/text/TextLog.h"
#include "styles/WStyleList.h"

using text::Alignment;
using text::Field;

namespace {

/// Where free text of an alignment stands, between the ends of its lines.
double anchorOf(Alignment alignment, double left, double right) {
  return alignment == Alignment::centre  ? (left + right) / 2
         : alignment == Alignment::right ? right
                                         : left;
}

/// Free text is aligned about its own origin: it is moved so that its lines stay where they are.
void keepPlace(ZAdadTransDoc& document, WNodeHandle text, const TXT_SetAttributes& change) {
  if (!change.has(Field::alignment) || text.GetPathType() != document::PathType::artisticText)
    return;
  const document::Node& node = *document.version().find(text.GetStaticID());
  const text::Layout& layout = *node.details->layout;
  if (layout.frames().front().kind != text::Frame::Kind::free) return;
  const auto lines = layout.lines(0);
  if (lines.empty()) return;
  double left = lines.front().start.x;
  double right = lines.front().end.x;
  for (const text::Line& line : lines) {
    left = std::min(left, line.start.x);
    right = std::max(right, line.end.x);
  }
  const Alignment now = layout.story()->paragraph(0).format->alignment;
  const double way = anchorOf(change.paragraph.alignment, left, right) - anchorOf(now, left, right);
  const RealPoint move = node.transformation.mapVector(RealPoint{way, 0});
  (void)document.edit([&](document::Draft& draft) {
    draft.shift(node.id, toUnit(move.x), toUnit(move.y));
    return Result();
  });
}

Result changeText(WNodeHandle text, const TXT_SetAttributes& change) {
  const auto record = TUSRCreateUndoRecord(text);
  if (!record) return {};
  keepPlace(*text.GetDocument(), text, change);
  TUSRChangeFrameTextAttributes(text, change, TextScope::story);
  if (change.has(Field::columns) || change.has(Field::verticalAlignment)) {
    (void)text.GetDocument()->edit([&](document::Draft& draft) {
      text::Frame frame = document::frameOf(*draft.find(text.GetStaticID()));
      if (change.has(Field::columns)) frame.columns = change.columns;
      if (change.has(Field::verticalAlignment)) frame.verticalAlignment = change.verticalAlignment;
      document::setFrame(draft, text.GetStaticID(), std::move(frame));
      return Result();
    });
  }
  return text.GetPathType() == document::PathType::artisticText ? LogArtisticTextEdit(*record)
                                                                : LogTextEdit(*record);
}

}  // namespace

document::Nodes selectedTexts(const WVGDoc& document) {
  document::Nodes texts;
  for (const WNodeHandle& each : document.handles(document.selection().ids())) {
    if (document::isText(*document.version().find(each.GetStaticID()))) texts.push_back(each);
  }
  return texts;
}

TXT_Attributes GetCurrentTextAttributes(const WVGDoc& document, bool framed) {
  if (OnscreenText* edited = OnscreenText::of(document)) {
    return edited->stream().GetSelectionAttributes();
  }
  const document::Nodes texts = selectedTexts(document);
  if (texts.empty()) {
    const auto kind = framed ? styles::Kind::paragraphText : styles::Kind::artisticText;
    TXT_Attributes look = document.version().data().styles->defaultOf(kind)->GetProperties();
    look.set = text::Fields::all();
    return look;
  }
  TXT_Attributes common = TUSRGetFrameTextAttributes(texts.front());
  for (std::size_t i = 1; i < texts.size(); ++i) {
    common.MergeTXTAttribsForAmbigiousState(TUSRGetFrameTextAttributes(texts[i]));
  }
  return common;
}

Result ApplyTextAttributes(WVGDoc& document, const TXT_SetAttributes& change) {
  if (OnscreenText* edited = OnscreenText::of(document)) {
    edited->change([&](TEXT& text) {
      keepPlace(document, text.FirstFrame(), change);
      return text.ApplyAttributes(change);
    });
    return {};
  }
  const document::Nodes texts = selectedTexts(document);
  if (texts.empty()) {
    return document.edit([&](document::Draft& draft) {
      auto styles = std::make_shared<WStyleList>(*draft.data().styles);
      styles->changeDefaults(changesArtisticText | changesParagraphText, change);
      draft.data().styles = std::move(styles);
      return Result();
    });
  }
  CTransactionMgr& history = *document.GetTransactionMgr();
  history.StartGroup();
  Result result;
  for (const WNodeHandle& text : texts) {
    if (Result changed = changeText(text, change); !changed) result = changed;
  }
  history.EndGroup();
  return result;
}
