// The program's side of IVGTextCommands.
#pragma once

#include "tools/text/IVGTextCommands.h"

class ZAdadTextCommands : public IVGTextCommands {
 public:
  static ZAdadTextCommands& instance();

  bool EditTextInDialog(WNodeHandle text, Age age) override;
  bool BeginOnscreenTextEdit(WNodeHandle text) override;
  void EndOnscreenTextEdit() override;
  bool BeginFittedTextEdit(WNodeHandle text) override;
  void EndFittedTextEdit() override;
  bool DropTextDataAtPoint(const COleDataObject& data, CZozivorView& view, Point place) override;

  bool StepFontSize(CZozivorDoc& document, WNodeHandle text, unsigned command) override;
  std::optional<FontInfo> GetTextFontInfo(WNodeHandle text) const override;
  void OpenFormatTextDialog() override;
  Result ApplyFitTextToPathWithSettings(WNodeHandle text, WNodeHandle path,
                                        const FITTEXTDATA& fit) override;
  bool BeginTextLetterMove(CZozivorView& view, WNodeHandle text, PixelPoint from) override;
  void SelectFittedTextPath(CZozivorView& view) override;

  WNodeHandle FindTextFrameAtPoint(const CZozivorView& view, const TEXT& text,
                                   Point place) const override;
  bool IsPointInTextFrame(const CZozivorView& view, WNodeHandle frame, Point place) const override;
  WNodeHandle GetEditedTextFrameAtPoint(const CZozivorView& view, Point place) const override;
  bool IsLinkDirectionValid(WNodeHandle frame, int direction) const override;

  TEXT* GetTextStream(WNodeHandle text) const override;
  WNodeHandle CreateArtisticTextObject(CZozivorDoc& document, Point baseline,
                                       std::string_view words, WNodeHandle parent) override;
  WNodeHandle CreateParagraphTextObject(CZozivorDoc& document, const Rect& frame,
                                        WNodeHandle parent) override;
  std::optional<TEXT_GLOBALUNDORECORD> CreateTextUndoRecord(WNodeHandle text) const override;
  bool LogTextUndoRecord(std::optional<TEXT_GLOBALUNDORECORD>& record) override;
};
