/*
 * Runs the panel that lists colour styles and lets the user make, edit, sort, convert, delete,
 * drag and apply them. A change is worked out on a ColourStyleDraft of one drawing; most handlers
 * pass it to keep, which either logs it to the document or warns and drops it, then reloads the
 * tree and selects the style concerned. Rows may belong to the active drawing or to another open
 * one, so handlers turn a row into a style with styleAt and into a document with drawingOf.
 * Pointers to styles lead into rows_ and hold only until Refresh replaces its content.
 */
#include "module/styles/ColourStylesPanel.h"

#include <algorithm>

#include "application/Status.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "colour/Black.h"
#include "colour/WClrPaletteMgr.h"
#include "document/DocumentData.h"
#include "document/Reach.h"
#include "framework/Commands.h"
#include "module/app/Messages.h"
#include "module/app/WVGApp.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/ColourDrop.h"
#include "module/frame/DockerEvents.h"
#include "module/frame/Palettes.h"
#include "module/frame/PropertyFields.h"
#include "module/states/SelectionDrag.h"
#include "module/styles/ColourStyleDialogs.h"
#include "module/styles/Styles.h"
#include "names/commands.h"
#include "names/texts/styles.h"
#include "panels/ColourDialog.h"
#include "panels/Palettes.h"
#include "panels/Swatch.h"
#include "panels/WCuiOspManager.h"
#include "tools/base/Creation.h"
#include "windows/Keys.h"
#include "windows/controls/CButton.h"

using colour::Colour;
using colour::Model;

namespace {

bool hasColours(const WVGDoc& document) {
  const document::Version& version = document.version();
  // Looks at the objects that a change of the selection would reach, and is content with one that
  // has a fill with colours or a visible outline.
  const auto objects = objectsMeant(version, document.selection().ids(), document::toChange);
  return std::ranges::any_of(objects, [&](document::NodeId id) {
    const document::Node& node = *version.find(id);
    return (node.fill && !node.fill->colours().empty()) ||
           (node.outline && !node.outline->isNone());
  });
}

/// Of the other drawings that are open: also one that has none can get some.
std::vector<ColourStyleRows::Drawing> stylesOfOthers(const WVGDoc* active) {
  std::vector<ColourStyleRows::Drawing> others;
  for (CDocument* each : g_pVGApp->documents()) {
    auto* const document = dynamic_cast<WVGDoc*>(each);
    if (document && document != active)
      others.push_back({document, document->GetTitle(), *document->version().data().colourStyles});
  }
  return others;
}

Model modelOf(UINT command) {
  return command == cmd::colourStyleToRgb ? Model::rgb : Model::cmyk;
}

}  // namespace

WColorStylesPage::WColorStylesPage() : WDrawDockPPage(dialogs::colourStyles) {}

const MessageMap& WColorStylesPage::GetMessageMap() const {
  using Page = WColorStylesPage;
  // Built at the first call and then shared by all pages, so the handlers get their page as an
  // argument instead of capturing one.
  static const auto map = [this] {
    using Test = bool (*)(const Page& page, const ColourStyle& style);
    // Enables a command only when the active drawing is idle, exactly one style is chosen and the
    // extra test holds. Handlers such as OnNewShade and OnEditStyle dereference chosen() at once,
    // so their commands have to pass through this.
    const auto when = [](Test test) {
      return [test](Page& page, CCmdUI& ui) {
        const ColourStyle* const style = GetActiveVGDocIfIdle() ? page.chosen() : nullptr;
        ui.Enable(style && test(page, *style));
      };
    };
    const auto always = when([](const Page&, const ColourStyle&) { return true; });
    MessageMapOf<Page> map(WDrawDockPPage::GetMessageMap());
    map.notify(RWN_SELCHANGED, tree, &Page::OnChoice)
        .notify(RWN_ACTIVATED, tree,
                [](Page& page, NMROWS&) { page.ApplyColorStyle(isKeyDown(VK_SHIFT)); })
        .notify(RWN_DELETE, tree, [](Page& page, NMROWS&) { page.OnDeleteStyle(); })
        .notify(RWN_BEGINDRAG, tree, &Page::OnDrag)
        .message(WM_COLOURFORSTYLES, &Page::OnColour)
        .message(WM_MOUSEMOVE, &Page::OnMouseMove)
        .message(WM_LBUTTONUP, &Page::OnDrop)
        .message(WM_CAPTURECHANGED, [](Page& page) { page.endDrag(); })
        .message(WM_CONTEXTMENU,
                 [](Page& page, WPARAM, LPARAM place) { page.showMenu(place.point()); })
        .command(add, &Page::OnNewStyle)
        .command(create, &Page::OnAutoCreate)
        .command(dialogs::ColourStyles::options,
                 [](Page& page) {
                   const PixelRect button =
                       page.GetDlgItem(dialogs::ColourStyles::options)->GetWindowRect();
                   page.showMenu({button.left, button.bottom});
                 })
        .command(cmd::newShade, &Page::OnNewShade)
        .update(cmd::newShade, always)
        .command(cmd::editColourStyle, &Page::OnEditStyle)
        .update(cmd::editColourStyle, always)
        .command(cmd::deleteColourStyle, &Page::OnDeleteStyle)
        .update(cmd::deleteColourStyle, always)
        .command(cmd::renameColourStyle, &Page::OnRenameStyle)
        .update(cmd::renameColourStyle, always)
        .command(cmd::showInColourPanel, &Page::OnShowInColorDocker)
        .update(cmd::showInColourPanel, always)
        .command(cmd::addColourStyleToPalette, &Page::OnAddToPalette)
        .update(cmd::addColourStyleToPalette, when([](const Page&, const ColourStyle&) {
                  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
                  return !palettes.IsFixedPalette(
                      palettes.GetPaletteFileName(palettes.GetDefaultPalette()));
                }))
        .command(cmd::moveUnderAnotherColour, &Page::OnPickTarget)
        .update(cmd::moveUnderAnotherColour, when([](const Page& page, const ColourStyle& style) {
                  // Only styles of the active drawing can be picked up, since OnChoice looks for
                  // the target among these and moves by plain id.
                  return page.chosenOfThisDrawing() && !style.colour.isSpot();
                }))
        .command(cmd::colourStyleToPaletteColour, &Page::OnConvertToPaletteColor)
        .update(cmd::colourStyleToPaletteColour,
                when([](const Page& page, const ColourStyle& style) {
                  // Shades are left out here and in both conversions of the model: only a style
                  // without a parent can be converted.
                  return !style.colour.isSpot() && !page.parentOf(style);
                }))
        .command(cmd::colourStyleToCmyk, &Page::OnConvertModel)
        .update(cmd::colourStyleToCmyk, when([](const Page& page, const ColourStyle& style) {
                  return !style.colour.isCmyk() && !page.parentOf(style);
                }))
        .command(cmd::colourStyleToRgb, &Page::OnConvertModel)
        .update(cmd::colourStyleToRgb, when([](const Page& page, const ColourStyle& style) {
                  const Model model = style.colour.model();
                  return model != Model::rgb && model != Model::rgb16 && !page.parentOf(style);
                }))
        .commands(cmd::sortByName, cmd::sortColoursWithShadesFirst, &Page::OnSort)
        .updates(cmd::sortByName, cmd::sortColoursWithShadesFirst, [](Page& page, CCmdUI& ui) {
          ui.Enable(GetActiveVGDocIfIdle() && page.rows_->styles().all().size() > 1);
        });
    return map;
  }();
  return map;
}

bool WColorStylesPage::OnInitDialog() {
  colourer_ = makeColourUser();
  // Setting this also makes the cells editable, as ColourStyleRows::cell asks whether it is there.
  // A title or a drawing that is busy or closed yields no style, and the new name is dropped.
  rows_->renamed = [this](RowId row, const std::string& name) {
    WVGDoc* const document = drawingOf(row);
    const ColourStyle* const renamed = document ? styleAt(row) : nullptr;
    if (!renamed) return;
    const ColourStyleId style = renamed->id;
    ColourStyleDraft draft(*document);
    keep(draft, draft.rename(style, name) ? style : 0, &LogColorStylesUpdate, *document);
  };
  styles().SetModel(rows_);
  styles().SetDraggable();
  // These buttons have the ids of commands, so their icons and tooltips come from the command
  // table. The one for shades gets another icon right after.
  for (const int button : {int(shade), int(edit), int(remove)}) {
    const framework::Command& command = *framework::Commands::all().find(UINT(button));
    GetDlgItem<CButton>(button)->SetIcon(command.icon);
    GetDlgItem(button)->SetToolTip(command.caption);
  }
  GetDlgItem<CButton>(shade)->SetIcon("color-gradient");
  GetDlgItem<CButton>(add)->SetIcon("list-add");
  GetDlgItem(add)->SetToolTip(loadString(texts::colourStyleNew));
  GetDlgItem<CButton>(create)->SetIcon("palette");
  GetDlgItem(create)->SetToolTip(loadString(texts::colourStyleFromSelection));
  GetDlgItem<CButton>(dialogs::ColourStyles::options)->SetIcon("overflow-menu");
  drops_.Register(*this);
  return WDrawDockPPage::OnInitDialog();
}

void WColorStylesPage::Refresh() {
  const WVGDoc* const document = GetActiveVGDoc();
  const styles::ColourStyles now =
      document ? *document->version().data().colourStyles : styles::ColourStyles();
  std::vector<ColourStyleRows::Drawing> others = stylesOfOthers(document);
  // The tree is reloaded only when something differs, so a Refresh without changes leaves its rows
  // alone and just draws the cells again.
  if (!(now == rows_->styles()) || others != rows_->others()) {
    rows_->show(now);
    rows_->showOthers(std::move(others));
    styles().Refresh();
  }
  // Colours may look otherwise by new profiles.
  styles().RefreshCells();
  enableItem(add, document != nullptr);
  enableItem(create, document && hasColours(*document));
}

const ColourStyle* WColorStylesPage::chosen() const {
  const std::vector<RowId> rows = styles().selectedRows();
  // Null when no row or several are selected, for the title of a drawing, and for a style whose
  // drawing is busy or no longer open.
  return rows.size() == 1 && drawingOf(rows.front()) ? styleAt(rows.front()) : nullptr;
}

const ColourStyle* WColorStylesPage::chosenOfThisDrawing() const {
  const std::vector<RowId> rows = styles().selectedRows();
  return rows.size() == 1 ? rows_->styles().find(rows.front()) : nullptr;
}

WVGDoc& WColorStylesPage::drawing() const {
  const std::vector<RowId> rows = styles().selectedRows();
  // The first selected row decides, and a title is enough: with the title of another drawing
  // selected, a new style goes there. Without a usable row it is the active drawing, which then
  // has to exist.
  WVGDoc* const drawing = rows.empty() ? nullptr : drawingOf(rows.front());
  return drawing ? *drawing : *GetActiveVGDoc();
}

const ColourStyle* WColorStylesPage::parentOf(const ColourStyle& style) const {
  const std::vector<RowId> rows = styles().selectedRows();
  // Looks in the drawing of the first selected row, not in one derived from the style, so the
  // style has to come from that same drawing.
  return rows_->stylesAround(rows.empty() ? topRow : rows.front()).parentOf(style.id);
}

// An id of 0 says that the draft refused the change. Then nothing of the draft reaches the
// document, not even earlier steps that worked, and the style that draft.twin() names is selected
// instead. Returns whether the change was kept.
bool WColorStylesPage::keep(const ColourStyleDraft& draft, ColourStyleId style, Log log,
                            WVGDoc& document) {
  const bool isRefused = style == 0;
  if (isRefused) {
    ShowWarningText(loadString(texts::colourStyleTwin));
    style = draft.twin();
  } else {
    tools::report(log({document, {}}, draft.take()));
  }
  // Has to come before rowOf and SelectRows, because a style just made has no row until the tree
  // is loaded again.
  Refresh();
  if (style != 0) {
    const RowId row = rows_->rowOf(document, style);
    styles().SelectRows({row}, true);
    styles().EnsureVisible(row);
  }
  return !isRefused;
}

void WColorStylesPage::OnNewStyle() {
  const ColourStyle* const like = chosen();
  const Colour colour = like ? like->colour : Colour::black();
  // Another colour of the same ink would print like that.
  ColourDialog dialog(colour.ink() ? Colour(colour.ink()->look) : colour);
  // The target drawing is asked for only after the dialog, by the selection as it is then.
  if (dialog.DoModal() != IDOK) return;
  ColourStyleDraft draft(drawing());
  keep(draft, draft.add(dialog.colour), &LogColorStylesUpdate);
}

// Serves both the drag and the drop of a colour. While it hovers, only the mark and the status
// text change; a message without a colour removes the mark. When dropped on a style it recolours
// that one, and elsewhere it becomes a new style.
void WColorStylesPage::OnColour(WPARAM isDropped, LPARAM given) {
  const auto* const use = given.record<panels::ColourUse>();
  const RowSpot spot = use ? styles().GetSpot(styles().ScreenToClient(*use->at)) : RowSpot();
  const ColourStyle* const style = use ? styleMeant(spot) : nullptr;
  if (!use || isDropped) {
    styles().ShowSpot({});
  } else {
    styles().ShowSpot(spot);
    StatusSetCategoryText(style ? filled(loadString(texts::colourStyleRecolour), {style->name})
                                : loadString(texts::colourStyleNew),
                          StatusPane::information);
  }
  WVGDoc* const document = drawingAt(spot);
  if (!isDropped || !use || !document) return;
  ColourStyleDraft draft(*document);
  if (style) {
    // A shade does not take the dropped colour as it is, but one worked out from its parent's
    // colour and the dropped one, so that it remains a shade of that parent.
    const ColourStyle* const above = draft.all().parentOf(style->id);
    const Colour colour =
        above ? styles::shadeOf(above->colour, use->colour, swatches::conversion()) : use->colour;
    const bool isDone = draft.recolour(style->id, colour);
    keep(draft, isDone ? style->id : 0, &LogColorStylesUpdate, *document);
    return;
  }
  ColourStyleId made = draft.add(use->colour);
  const Place place = placeOf(spot, *document);
  // Without a parent or a neighbour the style stays where add put it. If the move is refused, 0
  // makes keep drop the whole draft, so no style is left behind in the wrong place.
  if (made && (place.parent || place.before) && !draft.move(made, place.parent, place.before))
    made = 0;
  keep(draft, made, &LogColorStylesUpdate, *document);
}

const ColourStyle* WColorStylesPage::styleMeant(const RowSpot& spot) const {
  // Only a spot on the row itself means its style; above or below it means a place between rows.
  return spot.side == RowSpot::Side::on ? styleAt(spot.row) : nullptr;
}

unsigned WColorStylesPage::Objects::OnDragOver(CWnd& panel, const COleDataObject&, UINT,
                                               PixelPoint at) {
  const WVGDoc* const document = GetActiveVGDocIfIdle();
  // Takes only objects dragged out of the active drawing, since OnAutoCreate makes its styles of
  // the selection there.
  if (!document || !isDraggedFrom(*document) || !hasColours(*document)) return DROPEFFECT_NONE;
  CRowsCtrl& styles = static_cast<WColorStylesPage&>(panel).styles();
  styles.ShowSpot(styles.GetSpot(styles.ScreenToClient(panel.ClientToScreen(at)), true));
  return DROPEFFECT_COPY;
}

void WColorStylesPage::Objects::OnDragLeave(CWnd& panel) {
  static_cast<WColorStylesPage&>(panel).styles().ShowSpot({});
}

bool WColorStylesPage::Objects::OnDrop(CWnd& window, const COleDataObject&, unsigned,
                                       PixelPoint at) {
  auto& panel = static_cast<WColorStylesPage&>(window);
  CRowsCtrl& styles = panel.styles();
  styles.ShowSpot({});
  const RowSpot spot = styles.GetSpot(styles.ScreenToClient(panel.ClientToScreen(at)), true);
  const Place place = panel.placeOf(spot, *GetActiveVGDoc());
  // Those of a whole selection stand beside the style whose shades they were dropped among.
  panel.newBefore_ = place.parent ? place.parent : place.before;
  // The drag has to be over before a dialog can open.
  panel.PostMessage(WM_COMMAND, create);
  return true;
}

void WColorStylesPage::OnNewShade() {
  // Copied, because chosen() points into rows_ and the tree may be reloaded while the dialog is
  // open.
  const ColourStyle start = *chosen();
  const ColourStyle* const above = parentOf(start);
  // With a shade selected, the new ones become its siblings under the same parent but start from
  // the colour of the shade.
  const ColourStyle parent = above ? *above : start;
  const auto choice = askForShades(parent, start.colour);
  if (!choice) return;
  ColourStyleDraft draft(drawing());
  if (choice->series.number == 1) {
    keep(draft, draft.add(choice->colour, choice->name, parent.id), &LogColorStylesUpdate);
    return;
  }
  draft.addShades(parent.id, shadesOf(start.colour, choice->series, swatches::conversion()));
  const auto& shades = draft.find(parent.id)->shades;
  // Selects the first shade of the parent, or the parent itself if it has none, so keep has a
  // style to show and does not take the series for refused.
  keep(draft, shades.empty() ? parent.id : shades.front().id, &LogColorStylesUpdate);
}

void WColorStylesPage::OnEditStyle() {
  const ColourStyle style = *chosen();
  ColourStyleDraft draft(drawing());
  const ColourStyle* const above = parentOf(style);
  // Greys have no hue that their shades could share.
  if (above && !styles::isGrey(above->colour, swatches::conversion())) {
    // The panel may look again while the dialog is open.
    const ColourStyle parent = *above;
    const auto choice = askForShade(parent, style);
    if (!choice) return;
    // An empty name stands here both for one left alone and for one cleared. With "Sky" left as it
    // was, recolour gets "" and nothing more happens; with "Sky" cleared it gets "" too, and the
    // next line then renames the style to "".
    const std::string name = choice->name == style.name ? "" : choice->name;
    bool isDone = draft.recolour(style.id, choice->colour, name);
    if (isDone && choice->name.empty()) isDone = draft.rename(style.id, "");
    keep(draft, isDone ? style.id : 0, &LogColorStylesUpdate);
    return;
  }
  ColourDialog dialog(style.colour);
  dialog.defineInk();
  // Choosing the same colour again ends here, so it makes no change to log.
  if (dialog.DoModal() != IDOK || dialog.colour == style.colour) return;
  recolour(style, dialog.colour);
}

bool WColorStylesPage::recolour(const ColourStyle& style, const Colour& colour) {
  ColourStyleDraft draft(drawing());
  // False when the draft refuses the colour; OnConvertModel then leaves the palette alone.
  return keep(draft, draft.recolour(style.id, colour) ? style.id : 0, &LogColorStylesUpdate);
}

void WColorStylesPage::OnAutoCreate() {
  WVGDoc& document = *GetActiveVGDoc();
  // Taken out before the dialog, so that a place left by a drop is spent even if the user cancels,
  // and the next press of the button does not use it again.
  const ColourStyleId next = std::exchange(newBefore_, 0);
  auto made = askForColourStyles(document);
  if (!made) return;
  // Noted before the change, so that afterwards only the top rows that were not there are
  // expanded.
  const auto known = rows_->rowsIn(topRow);
  styles::ColourStyles all = *made->styles;
  // Goes through the unchanged styles while the copy is rearranged. Only styles that the panel
  // does not know yet are moved, each right before next, which keeps their order: X and then Y
  // before N gives X, N and then X, Y, N.
  for (const ColourStyle& style : made->styles->all()) {
    if (next && !rows_->styles().find(style.id)) all.move(style.id, 0, next);
  }
  made->styles = std::make_shared<const styles::ColourStyles>(std::move(all));
  tools::report(LogColorStylesAutoCreate(document, *made));
  Refresh();
  for (const RowId row : rows_->rowsIn(topRow)) {
    if (!std::ranges::count(known, row)) styles().Expand(row);
  }
}

void WColorStylesPage::OnDeleteStyle() {
  const std::vector<RowId> rows = styles().selectedRows();
  WVGDoc* const document = rows.empty() ? nullptr : drawingOf(rows.front());
  if (!document) return;
  ColourStyleDraft draft(*document);
  // Only styles of the drawing that the first selected row belongs to are removed, since a draft
  // covers one document. Titles and rows of other drawings in the same selection are passed over.
  for (const RowId row : rows) {
    const ColourStyle* const style = drawingOf(row) == document ? styleAt(row) : nullptr;
    if (style) draft.remove(style->id);
  }
  tools::report(LogColorStylesDelete({*document, {}}, draft.take()));
}

void WColorStylesPage::OnRenameStyle() {
  styles().SetFocus();
  // Only opens the cell for editing; the text typed comes back through rows_->renamed.
  styles().EditCell(styles().selectedRows().front());
}

void WColorStylesPage::OnConvertToPaletteColor() {
  const ColourStyle style = *chosen();
  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  const PaletteID own = palettes.GetPaletteID(colour::userPalette);
  if (own == 0) return;
  // A colour that the user's palette already has is used as it stands. Otherwise it is added, the
  // palette is written and shown anew, and the index is looked up again.
  int place = palettes.GetColorIndex(own, style.colour);
  if (place == WClrPaletteMgr::kInvalidColorIndex &&
      palettes.AddColor(own, {style.colour, style.name})) {
    tools::report(palettes.WritePalette(own));
    g_pVGApp->mainFrame()->GetOspManager().RefreshOnScreenPalettes();
    place = palettes.GetColorIndex(own, style.colour);
  }
  // Reached without an index when the colour could not be added; then the style takes the closest
  // colour of the palette.
  if (place == WClrPaletteMgr::kInvalidColorIndex)
    place = palettes.FindClosestColor(own, style.colour, swatches::conversion());
  recolour(style, palettes.GetPaletteColor(own, place));
}

void WColorStylesPage::OnConvertModel(UINT command) {
  // Copied, as recolour reloads the tree and the old colour is still needed to find it in the
  // palette.
  const ColourStyle style = *chosen();
  if (!recolour(style, colour::inModel(style.colour, modelOf(command), swatches::conversion())))
    return;
  // It may have stood in the user's own palette for the sake of this style alone.
  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  const PaletteID own = palettes.GetPaletteID(colour::userPalette);
  // Only a colour that names the user's palette as its own is looked for there. Otherwise the
  // place stays invalid and no question is asked.
  const int place = style.colour.palette() == colour::userPalette && own
                        ? palettes.GetColorIndex(own, style.colour)
                        : WClrPaletteMgr::kInvalidColorIndex;
  if (place == WClrPaletteMgr::kInvalidColorIndex ||
      AfxMessageBox(loadString(texts::colourStyleRemoveOld), MB_YESNO | MB_ICONQUESTION) != IDYES) {
    return;
  }
  palettes.RemoveColor(own, place);
  tools::report(palettes.WritePalette(own));
  g_pVGApp->mainFrame()->GetOspManager().RefreshOnScreenPalettes();
}

void WColorStylesPage::OnAddToPalette() {
  const ColourStyle& style = *chosen();
  WClrPaletteMgr& palettes = WClrPaletteMgr::Instance();
  const PaletteID palette = palettes.GetDefaultPalette();
  // The palette is written and the palettes on screen are renewed only if the colour was really
  // added.
  if (!palettes.AddColor(palette, {style.colour, style.name})) return;
  tools::report(palettes.WritePalette(palette));
  g_pVGApp->mainFrame()->GetOspManager().RefreshOnScreenPalettes();
}

void WColorStylesPage::OnShowInColorDocker() {
  const Colour colour = chosen()->colour;
  CMainFrame& frame = *g_pVGApp->mainFrame();
  // The docker is shown first, so that the posted colour finds it open.
  frame.showDocker(dockerIds::colour, true);
  frame.PostMessageToDocker(dockerIds::colour, WM_SHOWCOLOUR, {}, LPARAM::given(colour));
}

void WColorStylesPage::OnSort(UINT command) {
  WVGDoc& document = *GetActiveVGDoc();
  const ColourStyle* const style = chosenOfThisDrawing();
  ColourStyleDraft draft(document);
  if (command == cmd::sortByName) {
    // Sorts the shades of the chosen style if it has some, or else the top styles, for which 0
    // stands. So with a shade chosen, which has none of its own, it is the top level that is
    // sorted.
    draft.sort(style && !style->shades.empty() ? style->id : 0,
               [](const ColourStyle& a, const ColourStyle& b) {
                 return compareForUser(a.name, b.name) < 0;
               });
  } else {
    // Compares only whether there are shades; two styles that both have some, or both have none,
    // count as equal.
    draft.sort(0, [](const ColourStyle& a, const ColourStyle& b) {
      return !a.shades.empty() && b.shades.empty();
    });
  }
  tools::report(LogColorStylesMove({document, {}}, draft.take()));
}

panels::ColourUse WColorStylesPage::useOf(const ColourStyle& style) const {
  // The point stays empty for a plain application to the selection; OnMouseMove and OnDrop fill in
  // the screen position before they pass the use on.
  return {.colour = style.colour, .isForOutline = false, .at = {}, .style = style.id};
}

void WColorStylesPage::ApplyColorStyle(bool isForOutline) {
  // Styles of other drawings are not applied, as the use carries a plain id that counts only among
  // the active drawing's styles.
  const ColourStyle* const style = GetActiveVGDocIfIdle() ? chosenOfThisDrawing() : nullptr;
  if (!style) return;
  panels::ColourUse use = useOf(*style);
  use.isForOutline = isForOutline;
  colourer_->use(use);
}

// One style goes under another: by a click on that one, or dragged there.

void WColorStylesPage::OnPickTarget() {
  picked_ = chosen()->id;
  StatusSetCategoryText(filled(loadString(texts::colourStylePick), {chosen()->name}),
                        StatusPane::information);
}

void WColorStylesPage::endPick() {
  // The status text is cleared only if a pick was under way, so that other messages in that pane
  // survive a mere change of selection.
  if (std::exchange(picked_, 0) != 0) StatusSetCategoryText({}, StatusPane::information);
}

bool WColorStylesPage::PreTranslateMessage(MSG& message) {
  const bool isEscape = message.message == WM_KEYDOWN && message.wParam.number() == VK_ESCAPE;
  // Returning true ends the handling of the key here, so Escape stops the drag or the pick and
  // does nothing else. A drag goes first if both are under way.
  if (isEscape && dragged_) return endDrag(), true;
  if (isEscape && picked_) return endPick(), true;
  return WDrawDockPPage::PreTranslateMessage(message);
}

void WColorStylesPage::OnChoice(NMROWS& row) {
  // Read before endPick sets it to 0. Any change of the selection ends the pick, also one to a
  // title or to another drawing's style, where nothing is moved.
  const ColourStyleId moved = picked_;
  endPick();
  const ColourStyle* const target = moved ? rows_->styles().find(row.row) : nullptr;
  if (!target) return;
  const ColourStyle* const above = parentOf(*target);
  // A click on a shade means its parent, since shades have none of their own; the moved style
  // becomes a sibling of the one clicked.
  moveUnder(moved, *GetActiveVGDoc(), {above ? above->id : target->id});
}

void WColorStylesPage::moveUnder(RowId style, WVGDoc& drawing, Place place, bool isCopy) {
  const ColourStyle* const known = styleAt(style);
  // It may have gone while its new place was sought.
  if (!known || (!isCopy && known->id == place.parent)) return;
  const ColourStyle& moved = *known;
  ColourStyleDraft draft(drawing);
  const bool isOwn = drawingOf(style) == &drawing;
  // A style of another drawing is copied into this one and stays where it was; one of the same
  // drawing is duplicated if a copy is wanted, or else moved itself.
  const ColourStyleId id = !isOwn ? draft.copy(moved) : isCopy ? draft.duplicate(moved) : moved.id;
  // A copy stays where it comes when no place was meant.
  const bool staysThere = (!isOwn || isCopy) && place.parent == 0 && place.before == 0;
  // If the copy or the move is refused, keep gets 0 and the drawing stays unchanged, so no copy is
  // left without its place.
  const bool isPlaced = id != 0 && (staysThere || draft.move(id, place.parent, place.before));
  keep(draft, isPlaced ? id : 0, &LogColorStylesMove, drawing);
}

const ColourStyle* WColorStylesPage::styleAt(RowId row) const {
  const ColourStyle* const own = rows_->styles().find(row);
  // Null for titles and unknown rows, which callers use to tell styles from the rest.
  return own ? own : rows_->findInOthers(row);
}

WVGDoc* WColorStylesPage::drawingOf(RowId row) const {
  const auto other = rows_->drawingOf(row);
  // Rows of no other drawing, topRow among them, mean the active one, which is null while it is
  // busy.
  if (!other) return GetActiveVGDocIfIdle();
  WVGDoc* const drawing = rows_->others()[*other].document;
  // The rows may still list a drawing that has been closed, so the pointer is compared with the
  // open documents before anything is asked of it.
  const bool isOpen = std::ranges::count(g_pVGApp->documents(), drawing) > 0;
  return isOpen && !drawing->IsExclusiveOperationRunning() ? drawing : nullptr;
}

WVGDoc* WColorStylesPage::drawingAt(const RowSpot& spot) const {
  if (spot.side != RowSpot::Side::above || styleAt(spot.row)) return drawingOf(spot.row);
  // Above the title of a drawing still lies the one before.
  const std::vector<RowId> top = rows_->rowsIn(topRow);
  const auto title = std::ranges::find(top, spot.row);
  // With own styles A and B followed by the titles T1 and T2, a spot above T1 finds B and so the
  // active drawing, while one above T2 finds T1 and so the first other drawing. A title at the
  // very top has nothing before it and gives the active drawing.
  return drawingOf(title == top.begin() || title == top.end() ? topRow : *std::prev(title));
}

void WColorStylesPage::OnDrag(NMROWS& row) {
  if (!GetActiveVGDocIfIdle() || !styleAt(row.row)) return;
  dragged_ = row.row;
  // With the mouse captured, moves and the release reach the panel even over the drawing, where a
  // style can be dropped on objects.
  SetCapture();
}

void WColorStylesPage::OnMouseMove(WPARAM keys, LPARAM point) {
  const ColourStyle* const style = dragged_ ? styleAt(dragged_) : nullptr;
  if (!style) return;
  const PixelPoint at = ClientToScreen(point.point());
  if (GetWindowRect().contains(at)) {
    // Back over the panel the drag means a new place in the tree, so whatever the colourer showed
    // for objects has to go.
    colourer_->endDrag();
    styles().ShowSpot(styles().GetSpot(styles().ScreenToClient(at)));
    return SetCursor(Cursor::grabbing);
  }
  styles().ShowSpot({});
  // Outside the panel a style of another drawing can only be carried along, as its id does not
  // count in the active one.
  if (rows_->findInOthers(dragged_)) return SetCursor(Cursor::grabbing);
  panels::ColourUse use = useOf(*style);
  use.isForOutline = keys.low() & MK_SHIFT;
  use.at = at;
  SetCursor(colourer_->dragOver(use) ? Cursor::bucket : Cursor::grabbing);
}

void WColorStylesPage::OnDrop(WPARAM keys, LPARAM point) {
  // Cleared at once, so that messages handled during the drop, such as a loss of the capture, find
  // no drag under way.
  const RowId row = std::exchange(dragged_, 0);
  const ColourStyle* const style = row ? styleAt(row) : nullptr;
  if (!style) return;
  const PixelPoint at = ClientToScreen(point.point());
  if (GetWindowRect().contains(at)) {
    // Ctrl makes a copy inside the panel, while outside it Shift means the outline instead of the
    // fill.
    dropBeside(row, styles().GetSpot(styles().ScreenToClient(at)), keys.low() & MK_CONTROL);
  } else if (!rows_->findInOthers(row)) {
    panels::ColourUse use = useOf(*style);
    use.isForOutline = keys.low() & MK_SHIFT;
    use.at = at;
    colourer_->use(use);
  }
  endDrag();
}

// Turns a spot into a parent and the style to stand before. A parent of 0 is the top level and a
// before of 0 names no neighbour; with both 0, callers leave a new style or a copy where it came.
// A spot on a row means going under that style, or under its parent if it is a shade.
WColorStylesPage::Place WColorStylesPage::placeOf(const RowSpot& spot, const WVGDoc& drawing,
                                                  RowId moved) const {
  const ColourStyle* const target = styleAt(spot.row);
  if (!target) return {};
  const styles::ColourStyles& around = rows_->stylesAround(spot.row);
  const ColourStyle* const above = around.parentOf(target->id);
  if (spot.side == RowSpot::Side::on) return {above ? above->id : target->id};
  const auto family = above ? std::span<const ColourStyle>(above->shades) : around.all();
  auto next = std::ranges::find(family, target->id, &ColourStyle::id);
  if (spot.side == RowSpot::Side::below) ++next;
  // It leaves the place that it has.
  if (next != family.end() && rows_->rowOf(drawing, next->id) == moved) ++next;
  return {above ? above->id : 0, next == family.end() ? 0 : next->id};
}

void WColorStylesPage::dropBeside(RowId style, const RowSpot& spot, bool isCopy) {
  WVGDoc* const drawing = drawingAt(spot);
  // A style dropped on or beside its own row stays put, unless a copy is wanted.
  if (drawing && (isCopy || spot.row != style))
    moveUnder(style, *drawing, placeOf(spot, *drawing, isCopy ? topRow : style), isCopy);
}

void WColorStylesPage::endDrag() {
  dragged_ = 0;
  styles().ShowSpot({});
  colourer_->endDrag();
  SetCursor(Cursor::arrow);
  // ReleaseCapture sends WM_CAPTURECHANGED, which calls this method again. By then the panel no
  // longer has the capture, so the test ends the recursion.
  if (GetCapture() == this) ReleaseCapture();
}

void WColorStylesPage::showMenu(PixelPoint at) {
  g_pVGApp->mainFrame()->showPanelMenu("Colour styles", at, this);
}

void registerColourStylesPanel(WCmnUI_FrameWrkMgr& frame) {
  frame.registerDocker({.id = dockerIds::colourStyles,
                        .make = framework::panel<WColorStylesPage>(),
                        .command = cmd::colourStyles});
}
