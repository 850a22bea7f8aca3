// The words of clones, and the frames and outlines that they stand in.
#include "document/Bends.h"
#include "document/ClonedParts.h"
#include "document/Clones.h"
#include "document/FrameChains.h"
#include "document/Masters.h"
#include "document/TextFrames.h"
#include "document/TextPlace.h"
#include "document/TextShapes.h"
#include "text/Rewording.h"

namespace document {

namespace {

/// Of the frames of the master's story those that the same clone has. Who has copied one in the
/// clone has a text of its own there.
std::vector<NodeId> framesLikeMaster(const Version& version, const Node& clone,
                                     const Node& master) {
  const Node& whole = wholeOf(version, clone, master);
  if (likenessOf(version, whole, master.id) != clone.id) return {clone.id};
  std::vector<NodeId> frames;
  for (const NodeId frame : framesOf(version, master)) {
    const NodeId id = likenessOf(version, whole, frame);
    if (id != noNode && isText(*version.find(id))) frames.push_back(id);
  }
  return frames;
}

/// A text that was cloned without its outline runs along the same one where it lies itself. False
/// when it does so.
bool takeOutline(Draft& draft, NodeId clone, const Node& master) {
  const Node* const before = draft.before().find(master.id);
  const text::Frame& theirs = frameOf(master);
  text::Frame frame = frameOf(*draft.find(clone));
  // Who has laid it otherwise on the clone keeps that.
  if (frame.kind != theirs.kind || (before && frame.fit == frameOf(*before).fit))
    frame.fit = theirs.fit;
  frame.kind = theirs.kind;
  frame.path = theirs.path;
  frame.isEndless = theirs.isEndless;
  if (frame == frameOf(*draft.find(clone))) return false;
  setFrame(draft, clone, std::move(frame));
  return true;
}

}  // namespace

bool isTextConverted(const Draft& draft, const Node& clone, const Node& master) {
  const Node* const before = draft.before().find(master.id);
  return isText(clone) && isText(master) && clone.pathType != master.pathType &&
         frameOf(clone).kind != text::Frame::Kind::curve &&
         (!before || before->pathType == clone.pathType);
}

void takeWords(Draft& draft, NodeId clone, const Node& master) {
  const Node node = *draft.find(clone);
  const std::vector<NodeId> frames = framesLikeMaster(draft.version(), node, master);
  const std::vector<NodeId> own = framesOf(draft.version(), node);
  const bool isCopyOfAll = std::ranges::equal(own, framesOf(draft.version(), master), {},
                                              [&](NodeId id) { return masterOf(*draft.find(id)); });
  const bool isLinkedAlike =
      (own == frames || isCopyOfAll) && node.details->layout->frames().size() == own.size();
  const auto& story = master.details->story;
  if (!isLinkedAlike)
    return show(draft, frames, text::Layout::of(story, shapesOf(draft.version(), frames)));
  const bool liesLikeMaster =
      !node.details->links.own.transformation && wayAround(draft.version(), node, master);
  setStory(draft, clone, story);
  if (liesLikeMaster) return;
  stayInPlace(draft, node);
  // What bends the master has followed its letters already.
  if (node.details->bends)
    draft.changeDetails(clone, [&](Details& details) { details.bends = node.details->bends; });
}

void followFigure(Draft& draft, NodeId clone, const Node& master) {
  const Node node = *draft.find(clone);
  const Node* const was = draft.before().find(clone);
  const Node* const before = draft.before().find(master.id);
  if (!node.details->links.own.shape || !isText(node) || !isText(master) || !was || !before ||
      !isDimension(*draft.version().parent(node)) || was->details->story != node.details->story)
    return;
  const auto& own = node.details->story;
  const text::Story& figure = *before->details->story;
  const text::Rewording said = text::rewording(figure, *master.details->story);
  if (said.isEmpty() || own->text() != figure.text()) return;
  const auto look = own->typingFormat(said.replaced.begin + (said.replaced.isEmpty() ? 0 : 1));
  const text::Edit edit = own->replace(said.replaced, master.details->story->copy(said.inserted));
  const auto lookHere = [&](text::CharacterFormat& format) { format = *look; };
  setStory(draft, clone, edit.story->reformat(edit.inserted, lookHere).story);
  stayInPlace(draft, node);
}

bool takePath(Draft& draft, NodeId clone, const Node& master) {
  const Node& node = *draft.find(clone);
  const Node* const before = draft.before().find(master.id);
  if (!isText(node) || !isText(master)) return false;
  const NodeId theirs = shapeOf(master), was = before ? shapeOf(*before) : noNode;
  const NodeId own = shapeOf(node);
  const text::Frame frame = frameOf(master);
  const NodeId like = likenessOf(draft.version(), wholeOf(draft.version(), node, master), theirs);
  if (frame.kind == text::Frame::Kind::curve && like == noNode && own == noNode)
    return takeOutline(draft, clone, master);
  const auto isLaidAlike = [&](const text::Frame& old) {
    return old.kind == frame.kind && old.fit == frame.fit;
  };
  if (theirs == was && (theirs == noNode || isLaidAlike(frameOf(*before)))) return false;
  if (like == noNode) {
    if (own == noNode || theirs != noNode || masterOf(*draft.find(own)) != was) return false;
    standAlone(draft, clone);
    (void)layLikeMaster(draft, clone, master.id);
  } else if (frame.kind == text::Frame::Kind::shape) {
    fillShape(draft, clone, like);
  } else {
    runAlong(draft, clone, like, {});
    text::Frame along = frameOf(*draft.find(clone));
    along.fit = frame.fit;
    setFrame(draft, clone, std::move(along));
    // Framed text has lost its size and rotation.
    (void)layLikeMaster(draft, clone, master.id);
  }
  return false;
}

void takeFrame(Draft& draft, NodeId clone, const Node& master) {
  const Node& node = *draft.find(clone);
  const Node* const before = draft.before().find(master.id);
  if (!isText(node) || !isText(master) || !before || !isText(*before)) return;
  text::Frame frame = frameOf(node);
  const text::Frame &was = frameOf(*before), &is = frameOf(master);
  const auto follow = [&](auto text::Frame::*value) {
    if (frame.*value == was.*value) frame.*value = is.*value;
  };
  // Others are as large as their shapes.
  if (frame.kind == text::Frame::Kind::box && is.kind == frame.kind) {
    follow(&text::Frame::width);
    follow(&text::Frame::height);
    follow(&text::Frame::slant);
  }
  follow(&text::Frame::columns);
  follow(&text::Frame::verticalAlignment);
  if (frame != frameOf(node)) setFrame(draft, clone, std::move(frame));
}

}  // namespace document
