// What belongs to a document as a whole and is undone with it.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "document/CDrawingProfile.h"
#include "document/NodeTypes.h"
#include "document/PageData.h"
#include "document/TimeLine.h"

class WStyleList;
namespace colour {
class Profile;
}
namespace styles {
class ColourStyles;
}

namespace document {

struct DataField;

struct DocumentData {
  /// Where the user works. Going elsewhere is no change of the drawing.
  NodeId activePage = noNode;
  NodeId activeLayer = noNode;
  /// Objects of all layers can be edited, not only those of the active one.
  bool editsAllLayers = true;
  /// Containers whose contents are being edited, the outermost first.
  std::vector<NodeId> openContainers;
  /// What a new page gets.
  PageData newPage;
  /// Neither of the two is null.
  std::shared_ptr<const WStyleList> styles;
  std::shared_ptr<const styles::ColourStyles> colourStyles;
  /// What objects can say of themselves; never null.
  std::shared_ptr<const std::vector<DataField>> dataFields;
  /// What the numbers of the drawing's colours mean; null for what the application says.
  std::shared_ptr<const colour::Profile> profile;
  /// Always a valid one.
  CDrawingProfile drawingProfile;
  /// Showing other frames is no change of the drawing.
  ShownFrames shownFrames;
  /// On which the user has chosen the frame. He may have gone on since to one that doesn't move.
  NodeId pageOfFrame = noNode;
  /// It has as many frames at least, whatever its objects need.
  int frames = 1;
  /// Null when there are none.
  std::shared_ptr<const FrameNotes> frameNotes;
  /// Of all nodes; null when none has a time line. Kept by Draft and not stored.
  std::shared_ptr<const TimeLineEnds> timeLineEnds;
  /// No text keeps farther from an object. Kept by Draft and not stored; it only grows.
  std::int32_t widestWrap = 0;
  /// In drawings that are only shown to others: no text is laid out anew. Not stored.
  bool keepsLines = false;
  /// What a newer version has stored with it.
  std::string unknown;

  friend bool operator==(const DocumentData&, const DocumentData&) = default;
};

class Version;

/// Whether the active page and layer, and the open containers, are there. While a container is open
/// its page is the active one; the master page never is.
bool hasActiveLayer(const Version& version, const DocumentData& data);
/// Chooses the first page where the active one is gone, and its frontmost ordinary layer.
void chooseActiveLayer(const Version& version, DocumentData& data);

}  // namespace document
