// Operations on the frames in which objects are seen.
#pragma once

#include <functional>

#include "com/Guid.h"
#include "document/CTransactionMgr.h"
#include "document/Operation.h"
#include "document/TimeLine.h"

struct IDrawObjectTimeLineData {
  static constexpr IID iid = "{72577C22-DFEF-11D3-B6B6-009027575F64}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::timeLine};
  std::optional<document::TimeLine> timeLine{};
  /// In frames; to an earlier time when it is negative.
  double shift = 0;
  /// By so many frames the objects within are stretched at one end, or shrunk.
  double stretch = 0;
  bool stretchesStart = false;
  bool stretchesEnd = false;
};

struct IDrawObjectTimeLineLoopData {
  static constexpr IID iid = "{927BBC14-C23C-11D4-9D82-00902791042C}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::loop};
  bool isLooping = true;
};

/// All that the object lies in is seen at least as long as it.
Result LogObjectTimeLine(const WNodeHandle& object, const document::TimeLine& timeLine);
/// What lies in groups and rollovers goes along. Fails when nothing would move.
Result LogObjectTimeLineTranslate(const document::Subject& objects, double shift);
/// Gives an object a time line, and stretches what lies in it by as much as that has become longer
/// or shorter at one end.
Result LogObjectTimeLineUpdate(const WNodeHandle& object, const document::TimeLine& timeLine,
                               double stretch, bool stretchesStart, bool stretchesEnd);
/// Lets objects, or the whole sequences that they belong to, begin again after their last frame.
Result LogObjectTimeLineLoop(const document::Subject& objects, bool isLooping);

struct IDrawFramesData {
  static constexpr IID iid = "{9B6A1C50-4D0E-4E6B-9E67-3F1B2A7C0422}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::insertFrames,
                                                       document::Operation::deleteFrames};
  int frame = 1;
  int count = 1;
  /// In place of behind it.
  bool isBefore = false;
};

struct IDrawFrameNoteData {
  static constexpr IID iid = "{9B6A1C50-4D0E-4E6B-9E67-3F1B2A7C0424}"_guid;
  static constexpr document::Operation operations[] = {document::Operation::labelFrame};
  int frame = 1;
  document::FrameNote note{};
};

/// Empty frames: objects seen on both sides stay longer, later ones come later.
Result LogFramesInsert(ZAdadTransDoc& document, const IDrawFramesData& frames);
/// Gives a frame its label and actions.
Result LogFrameNote(ZAdadTransDoc& document, int frame, const document::FrameNote& note);

namespace document {
class Draft;
struct Work;

/// Earliest and last frame of an object and of all that lies in it.
FrameSpan spanWithContents(const Version& version, const Node& node);
/// A node with all below it; never to before the first frame.
void shiftTimes(Draft& draft, NodeId node, int frames);
/// The same for those alone that have times of their own.
void shiftOwnTimes(Draft& draft, NodeId node, int frames);
/// What lies in a node fills other frames in the same way.
void stretchTimesWithin(Draft& draft, NodeId node, const FrameSpan& from, const FrameSpan& to);
/// All on the active page that has times of its own, also on layers that all pages share and in
/// groups and containers; the outermost first. Effects follow what they are made from, and are left
/// out.
std::vector<NodeId> timedNodes(const Version& version);
/// Whether anything on a page has times of its own.
bool isAnimated(const Version& version, const Node& page);
/// To be called after an object's time line has changed: what it lies in is seen as long as the
/// object, and a sequence that loops repeats all of itself.
void settleTimes(Draft& draft, NodeId node);
/// The two halves of that. `frames` are those that what the node lies in has to show, too.
void settleLoops(Draft& draft, NodeId node);
void showAround(Draft& draft, NodeId node, const FrameSpan& frames);
/// To be called before a node leaves something that it lies in: it goes on being seen when it was.
void takeTimesAlong(Draft& draft, NodeId node, NodeId around);
/// Those of something that takes the place of the nodes, beside one of them.
std::optional<TimeLine> timesOfAll(const Version& version, const std::vector<NodeId>& nodes,
                                   NodeId beside);
/// For nodes that were taken from a frame, here or in another animation. In the same frame they
/// keep their times; in others, what had begun last there begins now, and the rest goes along.
void beginAnew(Draft& draft, const std::vector<NodeId>& nodes, int frame);
/// What is said of frames goes with those of the active page, and what leads to frames still does;
/// `placeOf(frame)` answers 0 for one that goes. Where only other pages are animated all stays.
void moveNotes(Draft& draft, const std::function<int(int)>& placeOf);

}  // namespace document
namespace document::operations {

Result changeTimeLine(Work& work, IDrawObjectTimeLineData& data);
Result loopTimeLine(Work& work, IDrawObjectTimeLineLoopData& data);
Result insertFrames(Work& work, IDrawFramesData& data);
Result changeNote(Work& work, IDrawFrameNoteData& data);
/// New and pasted objects are seen from the active frame on.
Result appearNow(Work& work);

}  // namespace document::operations
