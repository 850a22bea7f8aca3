// The words of clones, and the frames and outlines that they stand in.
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

/// What stands for each frame of the master's story in the same clone.
std::vector<NodeId> framesLikeMaster(const Version& version, const Node& clone,
                                     const Node& master) {
  const Node& whole = wholeOf(version, clone, master);
  std::vector<NodeId> frames;
  for (const NodeId frame : framesOf(version, master)) {
    const NodeId id = likenessOf(version, whole, frame);
    if (id != noNode && isText(*version.find(id))) frames.push_back(id);
  }
  return frames;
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
  const auto& story = master.details->story;
  const std::vector<NodeId> own = framesOf(draft.version(), node);
  const bool isLinkedAlike =
      std::ranges::equal(own, framesOf(draft.version(), master), {},
                         [&](NodeId id) { return masterOf(*draft.find(id)); }) &&
      node.details->layout->frames().size() == own.size();
  if (!isLinkedAlike) {
    std::vector<NodeId> frames = framesLikeMaster(draft.version(), node, master);
    // Who has copied one in the clone has a text of its own there.
    if (std::ranges::count(frames, clone) == 0) frames = {clone};
    return show(draft, frames, text::Layout::of(story, shapesOf(draft.version(), frames)));
  }
  setStory(draft, clone, story);
  if (!staysInPlace(draft.version(), node, master)) return;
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

void takePath(Draft& draft, NodeId clone, const Node& master) {
  const Node& node = *draft.find(clone);
  const Node* const before = draft.before().find(master.id);
  if (!isText(node) || !isText(master)) return;
  const NodeId theirs = shapeOf(master), was = before ? shapeOf(*before) : noNode;
  const text::Frame frame = frameOf(master);
  const bool isAsBefore =
      theirs == was && (theirs == noNode ||
                        (frameOf(*before).kind == frame.kind && frameOf(*before).fit == frame.fit));
  if (isAsBefore) return;
  const NodeId own = shapeOf(node);
  const NodeId like = likenessOf(draft.version(), wholeOf(draft.version(), node, master), theirs);
  if (like == noNode) {
    if (own != noNode && theirs == noNode && masterOf(*draft.find(own)) == was)
      standAlone(draft, clone);
  } else if (frame.kind == text::Frame::Kind::shape) {
    fillShape(draft, clone, like);
  } else {
    runAlong(draft, clone, like, {});
    text::Frame along = frameOf(*draft.find(clone));
    along.fit = frame.fit;
    setFrame(draft, clone, std::move(along));
  }
  // It has lost its size and rotation.
  (void)layLikeMaster(draft, clone, master.id);
}

bool takeFrame(Draft& draft, NodeId clone, const Node& master) {
  const Node& node = *draft.find(clone);
  const Node* const before = draft.before().find(master.id);
  if (!isText(node) || !isText(master) || !before || !isText(*before)) return false;
  text::Frame frame = frameOf(node);
  const text::Frame &was = frameOf(*before), &is = frameOf(master);
  const auto follow = [&](auto... values) {
    ((frame.*values = frame.*values == was.*values ? is.*values : frame.*values), ...);
  };
  using text::Frame;
  follow(&Frame::columns, &Frame::verticalAlignment);
  // Others are as large as their shapes.
  if (frame.kind == Frame::Kind::box && is.kind == frame.kind)
    follow(&Frame::width, &Frame::height, &Frame::slant);
  // A text that was cloned without its outline runs along the same one where it lies itself.
  if (shapeOf(node) == noNode && (is.kind == Frame::Kind::curve || was.kind == Frame::Kind::curve))
    follow(&Frame::kind, &Frame::path, &Frame::isEndless, &Frame::fit);
  if (frame == frameOf(node)) return false;
  const bool isOnOtherLine = frame.path != frameOf(node).path;
  setFrame(draft, clone, std::move(frame));
  return isOnOtherLine;
}

}  // namespace document
