// Operations on objects that change in the course of an animation: their key frames are made, moved
// and taken away, and what is between them follows as the steps of blends.
#pragma once

#include "document/KeyFrames.h"
#include "document/Operation.h"
#include "document/operations/TimeLines.h"
#include "effects/blend/Blend.h"

struct IDrawKeyFrameData {
  static constexpr IID iid = "{9B6A1C50-4D0E-4E6B-9E67-3F1B2A7C0420}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::insertKeyFrame,
                                                       document::Operation::createFramesBetween};
  int frame = 1;
  /// Given back: what has become a key frame.
  WNodeHandle keyFrame{};
};

struct IDrawKeyFrameDeleteData {
  static constexpr IID iid = "{9B6A1C50-4D0E-4E6B-9E67-3F1B2A7C0421}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::deleteKeyFrame,
                                                       document::Operation::removeFramesBetween};
  /// Of a blend, both its ends go as far as others are left beside them.
  bool withInBetweenFrames = false;
};

/// An object that is seen in several frames gets a key frame at one of them, a step between two
/// becomes one, and beside the first or last key frame a further one comes. The history may name it
/// after the frames between.
Outcome<WNodeHandle> LogKeyFrameInsert(const document::Subject& object, int frame,
                                       bool isForFramesBetween = false);
/// Its neighbours are joined. The last one that is left is seen as long as the sequence was.
Result LogKeyFrameDelete(const document::Subject& keyFrame, bool withInBetweenFrames = false);
/// Takes frames away, with all that is seen only in them; the rest moves together.
Result LogFramesDelete(ZAdadTransDoc& document, const IDrawFramesData& frames);

/// Their steps become frames: those of blends and contours, the members of groups. They begin with
/// the frame in which the object is seen first.
Result LogAnimationSequenceFromBlend(const document::Subject& blend);
Result LogAnimationSequenceFromContour(const document::Subject& contour);
Result LogAnimationSequenceFromGroup(const document::Subject& group);

namespace effects {

/// Whether a key frame can be made of what is selected, in a frame.
bool canInsertKeyFrame(const document::Version& version, const document::Node& node, int frame);

/// A blend between two key frames; its steps follow from their times.
void joinKeyFrames(document::Draft& draft, document::NodeId earlier, document::NodeId later,
                   Blend record = {});
/// The new key frame; fails when there is no place for one.
Outcome<document::NodeId> insertKeyFrame(document::Draft& draft, document::NodeId node, int frame);
/// Answers what is left of the object beside it: the nearest key frame, or noNode.
document::NodeId deleteKeyFrame(document::Draft& draft, document::NodeId keyFrame);

/// Makes the operations known; InitializeBlendEffect() does it.
void InitializeKeyFrames();

}  // namespace effects
