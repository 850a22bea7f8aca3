// What is heard while a drawing plays in its window, and what its frames do there.

#include <set>

#include "document/DocumentData.h"
#include "document/operations/Behaviours.h"
#include "document/operations/Sounds.h"
#include "framework/SoundPlayer.h"
#include "module/animation/Player.h"
#include "module/app/Moments.h"
#include "module/docview/WVGDoc.h"
#include "module/movies/Movies.h"

namespace movies {

namespace {

using Item = BEHAVIORITEM;

/// What follows after a frame's actions: itself, the frame that they lead to, or 0 for the end.
int frameAfter(const document::Version& version, int frame) {
  for (const Item& action : behavioursOfFrame(version, frame).records) {
    if (!action.target.empty()) continue;
    if (action.kind == Item::stop) return 0;
    const int to = action.kind == Item::goTo ? frameLedTo(version, frame, action) : 0;
    if (to > 0) return to;
  }
  return frame;
}

SoundPlayer& player() {
  static SoundPlayer player;
  return player;
}

void follow(const animation::PlayedFrame& played) {
  WVGDoc& document = played.document;
  const document::Version version = document.version();
  int frame = played.now;
  // Who plays on from a frame that stops wants to leave it. Frames that lead to each other are left
  // at the second round.
  const bool hasCome = played.before != played.now;
  for (std::set<int> seen; hasCome && seen.insert(frame).second;) {
    const int next = frameAfter(version, frame);
    if (next == 0) animation::stop(document);
    if (next == 0 || next == frame) break;
    frame = next;
  }
  if (frame != played.now) document.SetActiveFrame(frame);
  if (!document.IsAnimationPlaying()) return;
  for (const document::SoundRecipe* const sound : document::soundsStartingAt(version, frame))
    player().play(*document::playableFile(*sound));
}

}  // namespace

void followFrames() {
  static const Subscription following = animation::framePlayed().listen(&follow);
  static const Subscription ending = animation::playingEnded().listen([] { player().stop(); });
  onMoment(Moment::ended, [] { player().stop(); });
}

}  // namespace movies
