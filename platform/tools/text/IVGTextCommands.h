// What the program does with texts for its tools and for whoever steers it from outside. Objects
// that are no texts answer "no" and stay as they are.
#pragma once

#include <optional>
#include <string_view>

#include "document/TEXT.h"

class COleDataObject;
class CZozivorDoc;
class CZozivorView;

class IVGTextCommands {
 public:
  virtual ~IVGTextCommands() = default;

  // Editing

  /// A new text is no step of the history yet. It becomes one, or goes without a trace when it is
  /// left empty or, unless it is to be kept, given up.
  enum class Age { old, fresh, freshAndKept };
  /// Lets the user change the words in a window of their own. False when that did not open.
  virtual bool EditTextInDialog(WNodeHandle text, Age age) = 0;
  /// In the drawing that the user works in, wherever the text stands: free, framed or on a curve.
  virtual bool BeginOnscreenTextEdit(WNodeHandle text) = 0;
  virtual void EndOnscreenTextEdit() = 0;
  /// The same for text on a curve alone; afterwards the curve is selected with it.
  virtual bool BeginFittedTextEdit(WNodeHandle text) = 0;
  virtual void EndFittedTextEdit() = 0;
  /// Puts words from elsewhere into the text at a place of the view, as one step.
  virtual bool DropTextDataAtPoint(const COleDataObject& data, CZozivorView& view, Point place) = 0;

  // The look

  /// Of one text, or else of the current ones, by cmd::increaseFontSize to nextSmallerFontSize, or
  /// firstFontSizeStep to lastFontSizeStep. False when no letter has changed.
  virtual bool StepFontSize(CZozivorDoc& document, WNodeHandle text, unsigned command) = 0;
  struct FontInfo {
    int number = -1;  ///< see fonts/CFM.h
    std::int32_t size = 0;
    fonts::Style style;
    std::string language;
  };
  /// At the caret of a text that is being edited, else of its first letter.
  virtual std::optional<FontInfo> GetTextFontInfo(WNodeHandle text) const = 0;
  /// Brings it to the front if it is open.
  virtual void OpenFormatTextDialog() = 0;
  virtual Result ApplyFitTextToPathWithSettings(WNodeHandle text, WNodeHandle path,
                                                const FITTEXTDATA& fit) = 0;

  /// All letters of a text on a curve follow the pointer from a pixel of the view on, until the
  /// button is let go. False for other texts.
  virtual bool BeginTextLetterMove(CZozivorView& view, WNodeHandle text, PixelPoint from) = 0;
  /// In the place of the text on a curve that is selected, its curve is.
  virtual void SelectFittedTextPath(CZozivorView& view) = 0;

  // Frames on the page that a view shows

  virtual WNodeHandle FindTextFrameAtPoint(const CZozivorView& view, const TEXT& text,
                                           Point place) const = 0;
  virtual bool IsPointInTextFrame(const CZozivorView& view, WNodeHandle frame,
                                  Point place) const = 0;
  virtual WNodeHandle GetEditedTextFrameAtPoint(const CZozivorView& view, Point place) const = 0;
  /// Whether a frame is linked through that handle: 2 and 6 where lines run across, 4 and 8 where
  /// they run down.
  virtual bool IsLinkDirectionValid(WNodeHandle frame, int direction) const = 0;

  // Objects and steps: see document/TUSR.h

  virtual TEXT* GetTextStream(WNodeHandle text) const = 0;
  virtual WNodeHandle CreateArtisticTextObject(CZozivorDoc& document, Point baseline,
                                               std::string_view words, WNodeHandle parent) = 0;
  virtual WNodeHandle CreateParagraphTextObject(CZozivorDoc& document, const Rect& frame,
                                                WNodeHandle parent) = 0;
  virtual std::optional<TEXT_GLOBALUNDORECORD> CreateTextUndoRecord(WNodeHandle text) const = 0;
  /// Makes a step of what was changed since, and uses the record up. False without one.
  virtual bool LogTextUndoRecord(std::optional<TEXT_GLOBALUNDORECORD>& record) = 0;
};
