// Commands that change what an animation shows: key frames, sequences and whole frames.
#pragma once

#include "module/docview/DocumentCommands.h"

/// Gives the selected objects a key frame in the frame that the user looks at; with `mode` 1 at the
/// end of the first one's time, so that the frames between are made.
Result AnimationInsertKeyFrame(WVGDoc& document, int mode);
/// Takes the selected key frames away that are seen now; with `mode` 1 those of a selected blend.
Result AnimationDeleteKeyFrame(WVGDoc& document, int mode);
/// Lets the selected sequences begin again after their last frame.
Result AnimationSetSelectionLooping(WVGDoc& document, bool isLooping);
bool isSelectionLooping(const WVGDoc& document);
/// The letters of the selected texts come one after the other, each in its frame.
Result LogTextToAnimationSequence(WVGDoc& document);

/// What the steps of a sequence are made from. The numbers are those of macros.
enum class SequenceKind { blend, contour, group, text };
bool IsValidSequenceSelection(const WVGDoc& document, SequenceKind kind);

void addAnimationCommands(DocumentCommands& map);
