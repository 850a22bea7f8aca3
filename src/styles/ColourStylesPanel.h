// The panel with the colour styles of the drawing and their shades. They can be given to the
// selected objects, dragged onto others, and put under one another.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/styles/ColourStyleDraft.h"
#include "module/styles/ColourStyleRows.h"
#include "names/dialogs/ColourStyles.h"
#include "panels/PaletteBar.h"
#include "windows/controls/CRowsCtrl.h"
#include "windows/transfer/COleDropTarget.h"

class WColorStylesPage : public WDrawDockPPage {
 public:
  WColorStylesPage();

  bool PreTranslateMessage(MSG& message) override;

 protected:
  using enum dialogs::ColourStyles::Control;

  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  /// The colours of objects that are dropped here become styles.
  class Objects : public COleDropTarget {
   public:
    unsigned OnDragOver(CWnd&, const COleDataObject&, UINT keys, PixelPoint at) override;
    void OnDragLeave(CWnd& panel) override;
    bool OnDrop(CWnd& panel, const COleDataObject&, unsigned effect, PixelPoint at) override;
  };
  using Log = Result (*)(const document::Subject&, document::ColourStylesData);

  CRowsCtrl& styles() const { return *GetDlgItem<CRowsCtrl>(tree); }
  /// Of this drawing or another one that can be changed.
  const ColourStyle* chosen() const;
  const ColourStyle* chosenOfThisDrawing() const;
  /// Whose style is chosen, or else the active one.
  WVGDoc& drawing() const;
  /// Of the drawing whose style is chosen.
  const ColourStyle* parentOf(const ColourStyle& style) const;
  /// Makes one step of it and chooses a style. Without one, the user is told what stood in the way.
  bool keep(const ColourStyleDraft& draft, ColourStyleId chosen, Log log) {
    return keep(draft, chosen, log, drawing());
  }
  bool keep(const ColourStyleDraft& draft, ColourStyleId chosen, Log log, WVGDoc& document);

  void OnNewStyle();
  /// One that comes from a palette: a style on which it is dropped takes it over, and elsewhere it
  /// becomes a new one.
  void OnColour(WPARAM isDropped, LPARAM use);
  /// Null for a gap between styles, and behind them.
  const ColourStyle* styleMeant(const RowSpot& spot) const;
  void OnNewShade();
  void OnEditStyle();
  void OnAutoCreate();
  void OnDeleteStyle();
  void OnRenameStyle();
  void OnConvertToPaletteColor();
  void OnConvertModel(UINT command);
  void OnAddToPalette();
  void OnShowInColorDocker();
  void OnSort(UINT command);
  /// False where another style has that colour and name.
  bool recolour(const ColourStyle& style, const colour::Colour& colour);

  void ApplyColorStyle(bool isForOutline);
  panels::ColourUse useOf(const ColourStyle& style) const;

  void OnPickTarget();
  void endPick();
  void OnChoice(NMROWS& row);
  /// Of this drawing or another one.
  const ColourStyle* styleAt(RowId row) const;
  /// Whose styles a row is among; null while it cannot be changed.
  WVGDoc* drawingOf(RowId row) const;
  /// The same for what comes there.
  WVGDoc* drawingAt(const RowSpot& spot) const;
  void OnDrag(NMROWS& row);
  void OnMouseMove(WPARAM keys, LPARAM point);
  void OnDrop(WPARAM keys, LPARAM point);
  void endDrag();
  /// Among the shades of a style, or among the styles; before one of them, or at the end.
  struct Place {
    ColourStyleId parent = 0;
    ColourStyleId before = 0;
  };
  /// For what is dropped there; a style that is moved makes room where it was.
  Place placeOf(const RowSpot& spot, const WVGDoc& drawing, RowId moved = topRow) const;
  /// Another drawing than its own gets a copy.
  void moveUnder(RowId style, WVGDoc& drawing, Place place, bool isCopy = false);
  void dropBeside(RowId style, const RowSpot& spot, bool isCopy);

  void showMenu(PixelPoint at);

  std::shared_ptr<ColourStyleRows> rows_ = std::make_shared<ColourStyleRows>();
  std::unique_ptr<panels::ColourUser> colourer_;
  /// Goes under the one that the user clicks next; 0 for none.
  ColourStyleId picked_ = 0;
  RowId dragged_ = 0;
  /// Where the styles of dropped objects come; 0 for the end.
  ColourStyleId newBefore_ = 0;
  Objects drops_;
};
