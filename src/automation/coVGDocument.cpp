#include "module/automation/coVGDocument.h"

#include "document/DocumentData.h"
#include "module/automation/Collections.h"
#include "module/docview/WVGDoc.h"
#include "module/macros/ProgramEvents.h"
#include "module/macros/UserInput.h"

namespace {

double across(const com::Units& units, std::int32_t x) {
  return (x - units.origin[0]) / units.factor[0];
}
double up(const com::Units& units, std::int32_t y) {
  return (y - units.origin[1]) / units.factor[1];
}

}  // namespace

ComPtr<coVGDocument> documentObject(WVGDoc& document) {
  const std::shared_ptr<BoundDrawing> drawing = BoundDrawing::of(document);
  if (!drawing->object) drawing->object = makeCom<coVGDocument>(drawing);
  return ComPtr<coVGDocument>(static_cast<coVGDocument*>(drawing->object.get()));
}

std::string coVGDocument::title() const {
  return document().GetTitle();
}
std::string coVGDocument::fullFileName() const {
  return document().GetPathName();
}
bool coVGDocument::isModified() const {
  return document().IsModified();
}
ComPtr<coVGDocuments> coVGDocument::parent() const {
  return makeCom<coVGDocuments>();
}
ComPtr<coVGPages> coVGDocument::pages() const {
  if (!drawing()->pages) drawing()->pages = makeCom<coVGPages>(drawing());
  return ComPtr<coVGPages>(static_cast<coVGPages*>(drawing()->pages.get()));
}
ComPtr<coVGPage> coVGDocument::activePage() const {
  return boundTo<coVGPage>(drawing(), document().handle(document().version().data().activePage));
}
ComPtr<coVGLayer> coVGDocument::activeLayer() const {
  return boundTo<coVGLayer>(drawing(), document().handle(document().version().data().activeLayer));
}

void coVGDocument::undo(int levels) {
  for (int i = 0; i < std::max(levels, 1); ++i) need(document().GetTransactionMgr()->Undo());
}
void coVGDocument::redo(int levels) {
  for (int i = 0; i < std::max(levels, 1); ++i) need(document().GetTransactionMgr()->Redo());
}
void coVGDocument::startGroup(const std::string& name) {
  document().GetTransactionMgr()->StartGroup();
  if (!name.empty()) document().GetTransactionMgr()->NameStep(name);
}
void coVGDocument::endGroup() {
  document().GetTransactionMgr()->EndGroup();
}

int coVGDocument::getUserClick(double& x, double& y, int& shift, int timeOut, bool snap,
                               int cursor) {
  CGetUserClick runner(document(), std::chrono::seconds(timeOut), cursor, snap);
  const auto answer = runner.Run();
  checkAlive();
  x = across(units(), runner.first.x);
  y = up(units(), runner.first.y);
  shift = runner.keys;
  return int(answer);
}

int coVGDocument::getUserArea(double& x1, double& y1, double& x2, double& y2, int& shift,
                              int timeOut, bool snap, int cursor) {
  CGetUserArea runner(document(), std::chrono::seconds(timeOut), cursor, snap);
  const auto answer = runner.Run();
  checkAlive();
  x1 = across(units(), runner.first.x);
  y1 = up(units(), runner.first.y);
  x2 = across(units(), runner.second.x);
  y2 = up(units(), runner.second.y);
  shift = runner.keys;
  return int(answer);
}

ComPtr<coVGPages> coVGPage::parent() const {
  return documentObject(document())->pages();
}
ComPtr<coVGLayers> coVGPage::layers() {
  return makeCom<coVGLayers>(ComPtr<coVGPage>(this));
}

const com::Class& coVGPage::type() {
  using P = coVGPage;
  static const com::Class type("Page", {
                                           com::property("Name", &P::name),
                                           com::property("Parent", &P::parent),
                                           com::property("Layers", &P::layers),
                                       });
  return type;
}

const com::Class& coVGDocument::type() {
  using D = coVGDocument;
  static const com::Class type(
      "Document",
      {
          com::property("Title", &D::title),
          com::property("Name", &D::title),
          com::property("FullFileName", &D::fullFileName),
          com::property("Modified", &D::isModified),
          com::property("Unit", &D::unit, &D::setUnit),
          com::property("Parent", &D::parent),
          com::property("Pages", &D::pages),
          com::property("ActivePage", &D::activePage),
          com::property("ActiveLayer", &D::activeLayer),
          com::method("Undo", &D::undo, "Levels=1", com::ungrouped),
          com::method("Redo", &D::redo, "Levels=1", com::ungrouped),
          com::method("StartTransactionGroup", &D::startGroup, "Name=\"\"", com::ungrouped),
          com::method("EndTransactionGroup", &D::endGroup, "", com::ungrouped),
          com::method("GetUserClick", &D::getUserClick,
                      "X, Y, ShiftState, TimeOut=10, Snap=True, CursorShape=0", com::ungrouped),
          com::method("GetUserArea", &D::getUserArea,
                      "X1, Y1, X2, Y2, ShiftState, TimeOut=10, Snap=True, CursorShape=0",
                      com::ungrouped),
      },
      macros::documentEvents());
  return type;
}
