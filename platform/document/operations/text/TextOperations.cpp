#include "document/operations/text/TextOperations.h"

#include <algorithm>
#include <functional>
#include <ranges>

#include "base/Strings.h"
#include "document/EffectGroups.h"
#include "document/Looks.h"
#include "document/NumberedProperties.h"
#include "document/Stacking.h"
#include "document/TextFrames.h"
#include "document/TextMeasures.h"
#include "document/TextShapes.h"
#include "document/ZAdadTransDoc.h"
#include "names/texts/operations.h"
#include "text/EachField.h"
#include "text/WebText.h"

namespace document::operations {

namespace {

bool isFramed(const Node& node) {
  return isText(node) && node.pathType == PathType::paragraphText;
}

/// Closes the step of changes that a text has made by itself. Without a record the change was told
/// together with its name.
Result logged(Work& work, const TEXT_GLOBALUNDORECORD& record) {
  if (!record.story) return {};
  work.nodes = {record.frame.GetStaticID()};
  work.continuesLastStep = record.continuesTyping;
  if (TEXT* const text = work.document.text(record.frame.GetStaticID())) text->ClearUndoRecords();
  return {};
}

/// The first node of each story among the nodes.
template <class Wanted>
std::vector<NodeId> stories(const Work& work, Wanted isWanted) {
  std::vector<NodeId> found;
  // Copies share their layout, but are texts of their own.
  std::vector<NodeId> seen;
  for (const NodeId id : work.nodes) {
    const Node& node = work.node(id);
    if (!isWanted(node)) continue;
    const NodeId first = framesOf(work.version(), node).front();
    if (std::ranges::count(seen, first) > 0) continue;
    seen.push_back(first);
    found.push_back(id);
  }
  return found;
}

/// Text for the web has a layer of its own.
bool isOtherLayer(const Version& version, const Node& one, const Node& other) {
  const Node *const a = version.layerOf(one), *const b = version.layerOf(other);
  const auto isForWeb = [](const Node* layer) {
    return layer && layer->pathType == PathType::webLayer;
  };
  return a != b && (isForWeb(a) || isForWeb(b));
}

Result noText() {
  return Result::failure(texts::operationNoText);
}

}  // namespace

Result textEdit(Work& work, IDrawTextEditData& data) {
  return logged(work, data.record);
}

Result textUndoRedo(Work& work, IDrawTextUndoData& data) {
  return logged(work, data.record);
}

Result changeCase(Work& work, IDrawTextChangeCaseData& data) {
  std::vector<std::pair<text::Range, NodeId>> meant;
  for (const auto& [object, letters] : stretchesIn(work)) {
    const Node& node = work.node(object);
    if (!isText(node)) continue;
    const bool isChosen = letters && !letters->isEmpty();
    meant.emplace_back(isChosen ? *letters : rangeOfFrame(node), object);
  }
  // The last first: a text may get longer.
  std::ranges::stable_sort(meant, std::greater(),
                           [](const auto& each) { return each.first.begin; });
  for (const auto& [letters, id] : meant) {
    const text::Story& story = *work.node(id).details->story;
    setStory(work.draft, id, text::changeCase(story, letters, data.wanted).story);
  }
  return meant.empty() ? noText() : Result();
}

Result linkTextFrames(Work& work, IDrawTextLinkFramesData& data) {
  const NodeId first = data.first.GetStaticID();
  const NodeId second = data.second.GetStaticID();
  const Node* const from = work.draft.find(first);
  const Node* const to = work.draft.find(second);
  if (!from || !to || !isFramed(*from) || !isFramed(*to)) return noText();
  if (!isFree(work.version(), *from, toChange) || !isFree(work.version(), *to, toChange))
    return refused(texts::operationNoObject);
  if (isOtherLayer(work.version(), *from, *to)) return refused(texts::operationWebTextApart);
  work.nodes = {first, second};
  linkFrames(work.draft, first, second);
  return {};
}

Result separateTextFrames(Work& work) {
  std::erase_if(work.nodes, [&](NodeId id) { return !isFramed(work.node(id)); });
  if (work.nodes.empty()) return noText();
  separateFrames(work.draft, work.nodes);
  return {};
}

Result editColumns(Work& work, IDrawTextColumnsData& data) {
  bool isDone = false;
  for (const NodeId id : work.nodes) {
    const Node& node = work.node(id);
    if (!isFramed(node)) continue;
    text::Frame frame = node.details->layout->frames()[node.details->frame];
    const TXT_Columns own = measuredOnPage(frame.columns, node);
    frame.columns = measuredInText(data.each.of(&own).value_or(TXT_Columns()), node);
    setFrame(work.draft, id, std::move(frame));
    isDone = true;
  }
  return isDone ? Result() : noText();
}

Result replaceAttributes(Work& work, IDrawTextReplaceData& data) {
  bool isDone = false;
  for (const NodeId id : stories(work, isText)) {
    const text::Story& story = *work.node(id).details->story;
    const auto replace = [&](text::CharacterFormat& format) {
      bool matches = true;
      text::eachCharacterField([&](text::Field field, auto access) {
        matches = matches && (!data.wanted.has(field) ||
                              text::isSame(access(format), access(data.wanted.character)));
      });
      if (!matches) return;
      text::eachCharacterField([&](text::Field field, auto access) {
        if (data.change.has(field)) access(format) = access(data.change.character);
      });
    };
    const auto replaced = story.reformat({0, story.length()}, replace).story;
    if (*replaced == story) continue;
    setStory(work.draft, id, replaced);
    isDone = true;
  }
  return isDone ? Result() : noText();
}

Result makeWebText(Work& work) {
  const auto texts = stories(work, isFramed);
  for (const NodeId id : texts) {
    setStory(work.draft, id, text::forWeb(*work.node(id).details->story).story);
  }
  return texts.empty() ? noText() : Result();
}

Result repelText(Work& work, IDrawTextRepelData& data) {
  for (const NodeId id : work.nodes) {
    const Node& node = work.node(id);
    const auto own = node.details ? node.details->wrap : nullptr;
    std::optional<CTxtRepelInfo> next = data.each.of(own.get());
    const auto* const offset = findProperty<std::int64_t>(node, formerWrapOffsetProperty);
    if (next && !own && offset) {
      const CTxtRepelInfo former{.offset = std::int32_t(*offset)};
      next = data.each.of(&former);
    }
    if (next) next->offset = std::clamp(next->offset, -greatestWrapOffset, greatestWrapOffset);
    if (next ? own && *next == *own : !own) continue;
    work.draft.changeDetails(id, [&](Details& details) {
      if (next)
        details.properties.erase(formerWrapOffsetProperty);
      else
        details.properties[formerWrapOffsetProperty] = std::int64_t(own->offset);
      details.wrap = next ? std::make_shared<const CTxtRepelInfo>(*next) : nullptr;
    });
  }
  return {};
}

Result fitTextToShape(Work& work, IDrawTextShapeData& data) {
  const Node* const text = work.draft.find(data.text.GetStaticID());
  const Node* const shape = work.draft.find(data.shape.GetStaticID());
  if (!text || !isText(*text) || !shape || !shape->path || shape == text) return noText();
  if (!isFree(work.version(), *text, toChange) || (!data.fit && !isFramed(*text))) return noText();
  // What symbols and effects show is made anew, and would leave the text behind.
  if (!isFree(work.version(), *shape, {Bar::copy, Bar::part}))
    return refused(texts::operationNoObject);
  work.nodes = {text->id, shape->id};
  if (data.fit) {
    runAlong(work.draft, text->id, shape->id, *data.fit);
  } else {
    // The shape would hide words that lie behind it. Those of one page don't go to all pages for
    // it.
    const NodeId words = text->id, around = shape->id;
    if (work.version().pageOf(*text) == work.version().pageOf(*shape) &&
        inStackingOrder(work.version(), {words, around}).back() == around) {
      const auto whole = inStackingOrder(work.version(),
                                         withPartners(work.version(), {words}, Partners::together));
      for (const NodeId part : whole | std::views::reverse)
        work.draft.move(part, Spot::directlyInFrontOf(work.node(around)));
    }
    writeInShape(work.draft, words, around);
  }
  return {};
}

}  // namespace document::operations
