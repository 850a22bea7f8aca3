// Takes the user to objects, on whichever page they lie and in whichever frame they are seen.
#pragma once

#include "module/docview/WVGDoc.h"

/// What lies on every page, or on none, is seen on the active one.
document::NodeId pageWhereSeen(const document::Version& version, const document::Node& node);

/// The active frame, or the first one in which the object is seen.
int frameWhereSeen(const document::Version& version, const document::Node& node);

/// Where pages are turned or counted, the frames of an animation on a single page take their place;
/// 1 for all other drawings.
int framesAsPages(const document::Version& version);

/// Whether the user can choose it there: it isn't hidden, its layer is shown and not locked, and it
/// lies in the open container.
bool canGoTo(const document::Version& version, const document::Node& node);

/// Fails while a container is open, which keeps the user on its page.
Result goToPageOf(WVGDoc& document, document::NodeId node);
/// And to a frame that shows the object: what is not in sight can't be selected.
Result goTo(WVGDoc& document, document::NodeId node);

/// Also what other frames show, without going there: the timeline gives it other times.
void selectInAnyFrame(WVGDoc& document, const document::Selection& selection);

/// Selects what is in sight, and scrolls to it.
void selectAndShow(WVGDoc& document, const document::Nodes& objects);
