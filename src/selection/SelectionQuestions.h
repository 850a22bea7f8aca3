// What can be done with the selection. The answers rest on WSelectionInfo and on the statistics of
// the drawing, so they cost next to nothing however much is selected.
#pragma once

#include "document/Effect.h"
#include "document/Node.h"
#include "windows/Message.h"

class WVGDoc;

namespace selection {

bool drawingHasObjects(const WVGDoc& document);
bool drawingHasLockedObjects(const WVGDoc& document);
bool drawingHasText(const WVGDoc& document);
/// Not on sheets of labels, and not where pages face each other or share a sheet.
bool CanPagesDiffer(const WVGDoc& document);

/// Whether it has a place and a size that the user may change.
bool canTransform(const WVGDoc& document);
/// The same for typed values, which must not reach into what a tool is changing at the moment.
/// Guides can only be moved and turned.
bool canTransformByValue(const WVGDoc& document);
bool CanUnlock(const WVGDoc& document);
bool isOnPrintableLayer(const WVGDoc& document);
/// For the commands that weld, trim and intersect, among the selected objects or with a clicked
/// one.
bool CanShapeSelection(const WVGDoc& document, UINT command);
bool CanConvertOutlineToObject(const WVGDoc& document);
bool CanConvertToBitmap(const WVGDoc& document);
/// An arrowhead, or a sign of a font.
bool CanMakeSymbolOfObject(const WVGDoc& document);

bool CanPlaceInside(const WVGDoc& document);
/// Alone, or with effects that are made from it; null for none.
const document::Node* selectedContainer(const WVGDoc& document);
bool CanEditContents(const WVGDoc& document);
/// From another object, which the user is going to click.
/// Whether there is another effect of a kind to be clicked. A clone keeps that of its original, and
/// an original can't become a clone.
bool CanCopyEffect(const WVGDoc& document, document::PathType kind, bool isClone);
bool CanCopyBend(const WVGDoc& document, document::EffectKind kind);
bool CanCopyLens(const WVGDoc& document);
bool CanCopyContents(const WVGDoc& document);

/// A text is selected, or being edited.
bool hasText(const WVGDoc& document);
/// In a framed text that is being edited, letters must be selected.
bool CanEditParagraphTextNow(const WVGDoc& document);
bool CanStraightenText(const WVGDoc& document);
bool CanConvertText(const WVGDoc& document);
bool CanFitTextToPath(const WVGDoc& document);
/// Also for the text that the text tool is going to write.
bool CanSetSpacing(const WVGDoc& document);
bool CanSetParagraphSpacing(const WVGDoc& document);

}  // namespace selection
