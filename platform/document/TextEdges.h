// The edges of framed text, which the mouse finds and drags: those of the frame and of its columns.
#pragma once

#include <optional>

#include "document/Draft.h"
#include "document/WNodeHandle.h"
#include "geometry/Path.h"

namespace document {

struct TextEdge {
  /// The numbers pass between the program and its texts.
  enum class Zone : std::uint8_t {
    top = 0,
    bottom = 1,
    start = 2,  ///< of the first column
    end = 3,    ///< of the last column
    columnEnd = 4,
    columnStart = 5  ///< of the column behind `column`
  };

  Zone zone = Zone::top;
  int column = 0;

  friend bool operator==(const TextEdge&, const TextEdge&) = default;
};

/// Whether the lines of a text are straight on the page: neither along a curve nor bent by an
/// effect.
bool hasStraightLines(const Node& text);

/// Whether a point of the page lies in a text's frame, or in the box around text without one.
bool isInTextFrame(WNodeHandle text, Point point, double margin = 0);
/// The edge that meets a rectangle on the page. Nothing where the text itself is, since the mouse
/// goes into the text there.
std::optional<TextEdge> textEdgeAt(WNodeHandle text, const Rect& area);

/// On the page, and bent as the letters are. Empty for text without a frame.
geometry::Path outlineOfFrame(const Node& text);
/// The same with the edges of its columns.
geometry::Path outlineWithColumns(const Node& text);
/// The frame as it would be after an edge was dragged so far on the page: what the user is shown.
geometry::Path draggedFrame(WNodeHandle text, TextEdge edge, Point offset);
/// Moves the edge. Neither frames nor columns get narrower than nothing.
bool dragTextEdge(Draft& draft, NodeId text, TextEdge edge, Point offset);

/// Gives a box another size without changing its letters. The matrix scales the frame's own
/// coordinates and does not mirror them.
bool stretchFrame(Draft& draft, NodeId text, const Matrix& scaling);

}  // namespace document
