// Text objects as the program asks for them and changes them.
//
// What changes here shows at once and becomes a part of the next step that is logged. Take a record
// first to make a step of it by itself (TextLog.h). Objects that are no texts answer "no" and stay
// as they are.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "document/TEXT.h"
#include "document/TextShapes.h"

/// Null for objects without a text.
TEXT* TUSRGetTextStreamPtr(WNodeHandle object);

// New ones. They look as the default style of their kind says, and lie in front of the active layer
// unless another parent is named. None when the layer is locked or the place is out of range.

WNodeHandle TUSRCreateArtisticTextObject(ZAdadTransDoc& document, Point baseline,
                                         std::string_view words = {}, WNodeHandle parent = {});
WNodeHandle TUSRCreateBulkTextObject(ZAdadTransDoc& document, const Rect& frame,
                                     WNodeHandle parent = {});

// Their frames

WNodeHandle TUSRGetFirstTextFrame(WNodeHandle frame);
WNodeHandle TUSRGetLastTextFrame(WNodeHandle frame);
WNodeHandle TUSRGetNextTextFrame(WNodeHandle frame);
WNodeHandle TUSRGetPrevTextFrame(WNodeHandle frame);
/// From the coordinates of the frame to those of the page.
Matrix TUSRGetTextMatrix(WNodeHandle frame);
/// Around the letters, in the coordinates of the frame.
Rect TUSRGetBBox(WNodeHandle frame);
std::optional<text::Frame> TUSRGetFrameAttributes(WNodeHandle frame);
bool TUSRSetFrameData(WNodeHandle frame, const TXT_Columns& columns);
/// Makes the last box of a story just as high as its text, or as wide where the lines are vertical.
bool TUSRAdjustFrameHeight(WNodeHandle frame);

// Their text

std::string TUSRGetTextString(WNodeHandle text);
/// In the look of the text that was there.
bool TUSRReplaceText(WNodeHandle text, std::string_view words);
/// Everywhere in the text; answers how often.
int TUSRReplaceTextInObject(WNodeHandle text, std::string_view wanted, std::string_view words,
                            bool matchesCase);
int TUSRNumPrintableCharacters(WNodeHandle text);
/// What the text of a frame has in common.
TXT_Attributes TUSRGetFrameTextAttributes(WNodeHandle frame);
/// Changes the text of a frame, from there to the end, or all of the story.
enum class TextScope { frame, onwards, story };
bool TUSRChangeFrameTextAttributes(WNodeHandle frame, const TXT_SetAttributes& change,
                                   TextScope scope);

/// Sets all texts of a document anew after fonts were installed or removed (CFMWndFontMessage). The
/// document counts as modified only if it was so before.
void TUSRReformatAllText(ZAdadTransDoc& document);

// Questions for the states of commands

bool TUSRTextIsFullyContained(WNodeHandle text);
bool TUSRIsFrameRectangular(WNodeHandle frame);
bool TUSRIsVerticalTextFrame(WNodeHandle frame);
bool TUSRIsRTLTextFrame(WNodeHandle frame);
/// Whether its characters have fills of their own.
bool TUSRIsMultiColored(WNodeHandle text);
bool TUSRCanTextBeBrokenApart(WNodeHandle text);
bool TUSRDoesFrameContainStyle(WNodeHandle frame, std::string_view style);
bool TUSRObjectHasClosedPath(WNodeHandle object);
/// Framed text on a layer for the web, where it stays text.
bool TUSRIsHTMLText(WNodeHandle frame);
/// Framed text that could do so: upright, in one rectangular column.
bool TUSRIsValidHTMLTextNode(WNodeHandle frame);

// Records

/// The text as it is; log it after the change.
std::optional<TEXT_GLOBALUNDORECORD> TUSRCreateUndoRecord(WNodeHandle text);
/// Puts the text back as it was, without a step.
bool TUSRUseUndoRecord(const TEXT_GLOBALUNDORECORD& record);

// Texts on objects

bool WKNFTIsFittedText(WNodeHandle text);
FITTEXTDATA WKNLoadFitTextParams(WNodeHandle text);
/// The object that the text runs along; none when it was deleted.
WNodeHandle LNKGetFittedTextPath(WNodeHandle text);
/// The object that the text fills.
WNodeHandle LNKGetTextTypeInsidePath(WNodeHandle text);
/// Takes a text off the object that it runs along or fills.
bool LNKDelete(WNodeHandle text);

/// How text flows around an object; nothing when it does not.
std::optional<CTxtRepelInfo> TUSRGetRepelTextInfo(WNodeHandle object);
