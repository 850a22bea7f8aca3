// Plays a drawing in its window, one frame after the other.
#pragma once

#include "module/docview/DocumentCommands.h"

namespace animation {

struct PlayedFrame {
  WVGDoc& document;
  int before = 1;
  int now = 1;
};
/// Told when playing has come to a frame. Whoever hears it may go to another one, or stop. Of the
/// frame in which it begins, both numbers are the same.
Event<const PlayedFrame&>& framePlayed();
/// However it ended, also with the drawing.
Event<>& playingEnded();

/// The user wants to see what the active frame does, whatever is selected.
Event<WVGDoc&>& frameActionsWanted();

/// Begins in the frame that the user looks at. Nothing happens while a drawing is playing, or for
/// one that has a single frame.
void play(WVGDoc& document);
void stop(WVGDoc& document);
/// Stops playing. Nothing stays selected, since it may not be seen there.
void goToFrame(WVGDoc& document, int frame);

void addPlayerCommands(DocumentCommands& map);

}  // namespace animation
