// Text objects: frames that show one story. Artistic text has one frame; the story of a paragraph
// text may run on through others, on any page.
#pragma once

#include <memory>
#include <vector>

#include "document/Draft.h"
#include "document/WNodeHandle.h"
#include "text/Frame.h"
#include "text/Story.h"

namespace document {

/// Whether an object shows text.
inline bool isText(const Node& node) {
  return node.details && node.details->layout;
}
/// The text behind a handle; null when it is gone or no text.
const Node* findText(WNodeHandle object);
/// The frame that a text stands in.
const text::Frame& frameOf(const Node& text);
/// Over what the gradients of an object are laid, in its own coordinates: of a text its letters,
/// however it lies and whatever it becomes.
Rect fillBoxOf(const Node& object);

/// The kind follows from the frame: a free one is artistic text, the others are paragraph text.
NodeId addText(Draft& draft, std::shared_ptr<const text::Story> story, text::Frame frame,
               const Matrix& transformation, const Spot& spot);

/// All frames of the story that a text shows, the first one first.
std::vector<NodeId> framesOf(const Version& version, const Node& text);

/// The characters that belong to a frame: those that it shows, and with the last one all that have
/// no room.
text::Range rangeOfFrame(const Node& text);

/// Every frame of the text shows the new story.
void setStory(Draft& draft, NodeId text, std::shared_ptr<const text::Story> story);
/// Sets the text anew, with the fonts that are there now.
void setAnew(Draft& draft, NodeId text);
/// Another size, shape or number of columns; the story flows anew through all its frames.
void setFrame(Draft& draft, NodeId text, text::Frame frame);

/// Lets the story of one text go on behind a frame in the frames of another, whose own text comes
/// to its end. Nothing happens where the two are one story already.
void linkFrames(Draft& draft, NodeId from, NodeId to);
/// The story ends before a frame, with which another one begins that has all the rest.
void splitStory(Draft& draft, NodeId at);
/// Gives each of these frames a story of its own with what it shows; the last frame of a story
/// keeps what does not fit. The other frames stay linked.
void separateFrames(Draft& draft, const std::vector<NodeId>& texts);

/// Roughly what the history has to keep of a text because of a change.
std::size_t changedTextBytes(const Node* before, const Node& text);

/// For the texts of a drawing that was read: frames that don't belong together as they say become
/// texts of their own.
void mendFrames(const std::vector<Node*>& texts);

/// The story goes on without a frame that is about to be deleted.
void leaveStory(Draft& draft, NodeId text);
/// Copies of some frames of a story, but not of all, keep what those show, and go on flowing where
/// they did from one to the next.
void settleCopiedTexts(Draft& draft, const std::vector<NodeId>& copies);

}  // namespace document
