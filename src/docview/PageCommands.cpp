// Insert, delete, turn and name pages, and go from one to the other.

#include "base/Strings.h"
#include "document/DocumentData.h"
#include "document/operations/Arranging.h"
#include "document/operations/Layers.h"
#include "document/operations/Objects.h"
#include "document/operations/Pages.h"
#include "geometry/Shapes.h"
#include "module/dialogs/PageSetupDialog.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/PageCopy.h"
#include "module/docview/PageSetup.h"
#include "tools/base/Creation.h"

namespace {

using document::Node;
using document::Version;

constexpr UINT insertBefore = 34011;
constexpr UINT askBefore = 33883;

int pageCount(const WVGDoc& document) {
  return int(document.version().pages().size());
}

/// Counted from 1.
int activePage(const WVGDoc& document) {
  const auto pages = document.version().pages();
  const auto found = std::ranges::find(pages, document.version().data().activePage, &Node::id);
  return int(found - pages.begin()) + 1;
}

const document::PageData& dataOf(const Version& version, document::NodeId page) {
  return *version.find(page)->details->page;
}

Unit unitOf(const WVGDoc& document) {
  return document.version().preferences().GetXRulerUnits();
}

void insertPage(WVGDoc& document, UINT command) {
  IDrawPageCreateData data{.isBefore = command == insertBefore, .page = activePage(document)};
  tools::report(LogPageCreate(document, data).result());
}

void askForPages(WVGDoc& document, UINT command) {
  const document::PageData& page = dataOf(document.version(), document.version().data().activePage);
  const WResizePageDialog size(page.width, page.height, unitOf(document));
  WInsertPageDialog dialog(size, activePage(document), pageCount(document), unitOf(document));
  dialog.before = command == askBefore;
  if (dialog.DoModal() != IDOK) return;
  IDrawPageCreateData data{.count = dialog.count,
                           .isBefore = dialog.before,
                           .page = dialog.page,
                           .width = dialog.width,
                           .height = dialog.height};
  tools::report(LogPageCreate(document, data).result());
}

void updateInsert(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(pageCount(document) < mostPages);
}

void deletePage(WVGDoc& document) {
  tools::report(LogPageDelete(document, activePage(document)));
}

void askForDeletion(WVGDoc& document) {
  WDeletePageDialog dialog(activePage(document), pageCount(document));
  if (dialog.DoModal() != IDOK) return;
  tools::report(LogPageDelete(document, dialog.first, dialog.last - dialog.first + 1));
}

void updateWithSeveral(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(pageCount(document) > 1);
}

void renamePage(WVGDoc& document) {
  const document::NodeId page = document.version().data().activePage;
  WRenamePageDialog dialog(document.version().find(page)->name());
  if (dialog.DoModal() != IDOK) return;
  tools::report(LogLayerRename(document, document.handle(page), dialog.name));
}

void askForPage(WVGDoc& document) {
  WGotoPageDialog dialog(activePage(document), pageCount(document));
  if (dialog.DoModal() == IDOK) document.GoToPage(dialog.page - 1);
}

void goToPrevious(WVGDoc& document) {
  document.GoToPage(activePage(document) - 2);
}

void goToNext(WVGDoc& document) {
  document.GoToPage(activePage(document));
}

void updatePrevious(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(activePage(document) > 1);
}

void updateNext(WVGDoc& document, CCmdUI& ui) {
  ui.Enable(activePage(document) < pageCount(document));
}

void resizePage(WVGDoc& document) {
  const document::NodeId page = document.version().data().activePage;
  const document::PageData& before = dataOf(document.version(), page);
  WResizePageDialog dialog(before.width, before.height, unitOf(document));
  if (dialog.DoModal() != IDOK) return;
  tools::report(LogPageSize(document, dialog.width, dialog.height, 0, document.handle(page)));
}

void setUpPages(WVGDoc& document) {
  WPageSetupDialog dialog(pageSetupOf(document));
  if (dialog.DoModal() == IDOK) tools::report(LogPageSetup(document, dialog.setup));
}

void choosePageBackground(WVGDoc& document) {
  IDrawPageSetupData setup = pageSetupOf(document);
  WPageBackgroundDialog dialog(setup.background, setup.printsBackground, unitOf(document));
  if (dialog.DoModal() != IDOK) return;
  setup.background = dialog.background;
  setup.printsBackground = dialog.isPrinted;
  tools::report(LogPageSetup(document, setup));
}

void turnPage(WVGDoc& document) {
  const document::NodeId page = document.version().data().activePage;
  const document::PageData& before = dataOf(document.version(), page);
  tools::report(LogPageOrientation(document, before.width < before.height, document.handle(page)));
}

void duplicatePage(WVGDoc& document) {
  tools::report(copyPage(document));
}

/// A rectangle as large as the page, behind everything on the active layer.
void addPageFrame(WVGDoc& document) {
  const Version& version = document.version();
  const Rect area = dataOf(version, version.data().activePage).area();
  document::Node frame =
      tools::shapeOf(document::PathType::rectangle,
                     document::Recipe(document::RectangleRecipe{std::int32_t(area.width()),
                                                                std::int32_t(area.height())}),
                     Matrix::translation(area.left, area.bottom));
  frame.outline = std::make_shared<fills::Outline>();
  document::NodeId made = document::noNode;
  const Result added = document.edit([&](document::Draft& draft) {
    made = draft.add(std::move(frame), document::Spot::backOf(draft.version().data().activeLayer));
    return Result();
  });
  if (!added) return tools::report(added);
  document.TreeMgr()->ClearSel();
  document.TreeMgr()->SelectNode(document.handle(made));
  tools::report(LogObjectCreate(document));
}

}  // namespace

void addPageCommands(DocumentCommands& map) {
  for (const UINT command : {34010u, insertBefore}) map.command(command, &insertPage);
  for (const UINT command : {33567u, 33884u, askBefore}) map.command(command, &askForPages);
  for (const UINT command : {34010u, insertBefore, 33567u, 33884u, askBefore, 36905u}) {
    map.update(command, &updateInsert);
  }
  map.command(34012, &deletePage).command(33568, &askForDeletion);
  for (const UINT command : {34012u, 33568u, 33569u}) map.update(command, &updateWithSeveral);
  map.command(34015, &renamePage)
      .command(33569, &askForPage)
      .command(36903, &goToPrevious)
      .update(36903, &updatePrevious)
      .command(36904, &goToNext)
      .update(36904, &updateNext)
      .command(36905, &duplicatePage)
      .command(34018, &resizePage)
      .command(33570, &setUpPages)
      .command(33727, &choosePageBackground)
      .command(34017, &turnPage)
      .command(33808, &addPageFrame);
}
