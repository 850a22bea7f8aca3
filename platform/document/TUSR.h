// Text objects as the program asks for them and changes them.
//
// What changes here is a step of its own, but for texts that are only begun: these become one when
// they have letters, or are finished (BegunText.h). Objects that are no texts answer "no" and stay
// as they are.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "document/TEXT.h"
#include "document/TextShapes.h"

/// Null for objects without a text.
TEXT* textOf(WNodeHandle object);

// New ones. They look as the default style of their kind says, and lie in front of the active layer
// unless another parent is named. None when the layer is locked or the place is out of range.

WNodeHandle createArtisticText(ZAdadTransDoc& document, Point baseline, std::string_view words = {},
                               WNodeHandle parent = {});
WNodeHandle createFramedText(ZAdadTransDoc& document, const Rect& frame, WNodeHandle parent = {});

// Their frames

WNodeHandle firstFrameOf(WNodeHandle frame);
WNodeHandle lastFrameOf(WNodeHandle frame);
WNodeHandle nextFrameOf(WNodeHandle frame);
WNodeHandle previousFrameOf(WNodeHandle frame);
/// From the coordinates of the frame to those of the page.
Matrix matrixOfText(WNodeHandle frame);
std::optional<text::Frame> frameOfText(WNodeHandle frame);
bool setColumns(WNodeHandle frame, const TXT_Columns& columns);
/// Makes the last box of a story just as high as its text, or as wide where the lines are vertical.
bool fitFrameToText(WNodeHandle frame);

// Their text

std::string wordsIn(WNodeHandle text);
/// In the look of the text that was there.
bool setWords(WNodeHandle text, std::string_view words);
/// Everywhere in the text; answers how often.
int replaceWords(WNodeHandle text, std::string_view wanted, std::string_view words,
                 bool matchesCase);
/// What it would say with other words everywhere, and how often they stand there. What a dimension
/// measures stays.
std::pair<std::shared_ptr<const text::Story>, int> withReplacedWords(WNodeHandle text,
                                                                     std::string_view wanted,
                                                                     std::string_view words,
                                                                     bool matchesCase);
int countOfLetters(WNodeHandle text);
/// What the text of a frame has in common.
TXT_Attributes attributesOf(WNodeHandle frame);
/// Changes the text of a frame, from there to the end, or all of the story.
enum class TextScope { frame, onwards, story };

/// Sets all texts of a document anew after fonts were installed or removed (lookForNewFonts). The
/// document counts as modified only if it was so before.
void setAllTextsAnew(ZAdadTransDoc& document);

// Questions for the states of commands

bool fitsItsFrame(WNodeHandle text);
bool isInRectangle(WNodeHandle frame);
bool runsDown(WNodeHandle frame);
bool runsFromRight(WNodeHandle frame);
/// Whether its characters have fills of their own.
bool hasSeveralColours(WNodeHandle text);
bool canBreakTextApart(WNodeHandle text);
bool usesTextStyle(WNodeHandle frame, std::string_view style);
bool canHoldText(WNodeHandle object);
/// Framed text on a layer for the web, where it stays text.
bool isWebText(WNodeHandle frame);
/// Framed text that could do so: upright, in one rectangular column.
bool canBeWebText(WNodeHandle frame);

// Records

/// The text as it is; log it after the change.
std::optional<TEXT_GLOBALUNDORECORD> recordOfText(WNodeHandle text);
/// Puts the text back as it was.
bool restoreText(const TEXT_GLOBALUNDORECORD& record);

// Texts on objects

bool isFittedText(WNodeHandle text);
/// As the page shows it.
FITTEXTDATA fitOfText(WNodeHandle text);
/// The object that the text runs along; none when it was deleted.
WNodeHandle pathOfText(WNodeHandle text);
/// The object that the text fills.
WNodeHandle shapeFilledBy(WNodeHandle text);

/// How text flows around an object; nothing when it does not.
std::optional<CTxtRepelInfo> wrapAround(WNodeHandle object);
