/*
 * Answers what macros ask of one drawing: its pages, selection, windows, units, history and the
 * user's clicks. Getters read the current version of the document or hand out objects bound to the
 * same shared drawing, while changes go through logged operations, the transaction manager or the
 * settings that the shared drawing keeps. That drawing also holds the one automation object, so a
 * setting or event sink given through one reference is there for the next. The class table at the
 * end ties the names that macros use to these methods, so a changed signature needs its row
 * changed too.
 */
#include "module/automation/coVGDocument.h"

#include "base/Strings.h"
#include "com/CallSite.h"
#include "document/DocumentData.h"
#include "document/OneStep.h"
#include "document/OpenSteps.h"
#include "document/PageTree.h"
#include "document/Paper.h"
#include "document/PaperTypes.h"
#include "document/operations/Layers.h"
#include "document/operations/Pages.h"
#include "module/automation/Collections.h"
#include "module/automation/Components.h"
#include "module/automation/GridAndRulers.h"
#include "module/automation/HatchLibraries.h"
#include "module/automation/ObjectData.h"
#include "module/automation/PageSizes.h"
#include "module/automation/SavedViews.h"
#include "module/automation/coVGOutline.h"
#include "module/automation/coVGProperties.h"
#include "module/automation/coVGWindow.h"
#include "module/automation/curves/coVGCurve.h"
#include "module/automation/special/Symbols.h"
#include "module/automation/special/coVGInsetra.h"
#include "module/automation/special/coVGSelectionInformation.h"
#include "module/display/RulerUnits.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"
#include "module/macros/DocumentProject.h"
#include "module/macros/ProgramEvents.h"
#include "module/macros/UserInput.h"
#include "module/macros/WVBAApp.h"
#include "names/commands.h"
#include "names/texts/macros.h"

namespace {

// Starts the macro system on demand, so the module name can be asked for before any macro has run.
// A failed start ends the call with E_FAIL, and callers can use the reference without a check.
macros::HostedProject& projectOf(WVGDoc& document) {
  if (!WVBAApp::instance().InitVBA(true)) throw com::Error(E_FAIL);
  return WVBAApp::instance().projectOf(document);
}
/// The place of the drawing's own module.
std::size_t moduleIn(const macros::HostedProject& project) {
  using macros::StoredModule;
  // The result is a place and not a pointer, because moduleName applies it to the project's own
  // list and setModuleName to a copy of that list. The order is the same in both, so one place
  // fits both.
  const std::vector<StoredModule>& modules = project.content().modules;
  const auto own = std::ranges::find(modules, StoredModule::Kind::document, &StoredModule::kind);
  // Without this the place would be one past the last module, and both callers index with it
  // unchecked.
  if (own == modules.end()) throw com::Error(E_FAIL);
  return std::size_t(own - modules.begin());
}

/// From a place so far from the corner of the page, of whatever size.
void countFrom(BoundDrawing& drawing, Point way) {
  // The active page has to be in this version, since what find returns is dereferenced at once.
  const document::Version& version = drawing.document->version();
  const Rect paper = paperOf(version, *version.find(version.data().activePage));
  // The way is added to the left and bottom edges of the paper. With left -100, bottom -150 and a
  // way of (10, 20), the origin becomes (-90, -130); an empty way gives the corner itself.
  drawing.setOrigin({paper.left + way.x, paper.bottom + way.y});
}

}  // namespace

// The object is made at the first request and kept in the bound drawing, so later requests get the
// same one. The sinks of adviseEvents are members of that object, and a cookie stays usable
// through a reference fetched later.
ComPtr<coVGDocument> documentObject(WVGDoc& document) {
  const std::shared_ptr<BoundDrawing> drawing = BoundDrawing::of(document);
  if (!drawing->object) drawing->object = makeCom<coVGDocument>(drawing);
  // The cast relies on nothing but a coVGDocument being put into this slot, as the line above
  // does.
  return ComPtr<coVGDocument>(static_cast<coVGDocument*>(drawing->object.get()));
}

ComPtr<coVGPeer> coVGDocument::application() const {
  return coVGPeer::instance();
}
// A new collection object at each call, unlike pages(), which asks the drawing for a part that it
// keeps. Scripts can't compare two of these by identity.
ComPtr<coVGDocuments> coVGDocument::parent() const {
  return makeCom<coVGDocuments>();
}

// ---- What is in it

ComPtr<coVGPages> coVGDocument::pages() const {
  return drawing()->part<coVGPages>();
}
ComPtr<coVGPage> coVGDocument::activePage() const {
  return boundTo<coVGPage>(drawing(), document().handle(document().version().data().activePage));
}
ComPtr<coVGPage> coVGDocument::masterPage() const {
  return boundTo<coVGPage>(drawing(), document().handle(document().version().masterPage()));
}
ComPtr<coVGLayer> coVGDocument::activeLayer() const {
  return boundTo<coVGLayer>(drawing(), document().handle(document().version().data().activeLayer));
}

// The common end of the four public ways to add pages. Those without a size pass 0 for width and
// height, and those that append pass the last page with isBefore off.
ComPtr<coVGPage> coVGDocument::insert(int count, bool isBefore, int page, std::int32_t width,
                                      std::int32_t height) {
  // Comes before the range check, so a count of 0 or less gives null even when the page number is
  // wrong.
  if (count < 1) return nullptr;
  // Page numbers count from 1, and the page has to exist already. In a drawing of 5 pages, 6 is
  // refused, also with isBefore on; to append, tell page 5 with isBefore off.
  needWithin("Page", page, 1, int(document().version().pages().size()));
  // Null when no known paper has this size; the paper type is then 0 and the width and height
  // alone describe the page.
  const document::PaperType* const paper = document::paperOfSize(width, height);
  // The operation is told not to go to the new page, because this method makes it the current one
  // itself further down.
  const auto made = LogPageCreate(document(), {.count = count,
                                               .isBefore = isBefore,
                                               .page = page,
                                               .goesThere = false,
                                               .width = width,
                                               .height = height,
                                               .paperType = paper ? paper->number : 0});
  // Has to come before the uses of made below, which read the list of new pages without asking
  // whether there is one.
  need(made.result());
  // What is drawn next lies on the new page, as it does for the user.
  need(document().SetCurrentPage(made->front()));
  return boundTo<coVGPage>(drawing(), made->front());
}
// With 5 pages and a count of 2, this inserts after page 5: the new pages are 6 and 7, and page 6
// is returned.
ComPtr<coVGPage> coVGDocument::addPages(int count) {
  return insert(count, false, int(document().version().pages().size()), 0, 0);
}
ComPtr<coVGPage> coVGDocument::addPagesOfSize(int count, com::Width width, com::Height height) {
  return insert(count, false, int(document().version().pages().size()), width, height);
}
ComPtr<coVGPage> coVGDocument::insertPages(int count, bool isBefore, int page) {
  return insert(count, isBefore, page, 0, 0);
}
ComPtr<coVGPage> coVGDocument::insertPagesOfSize(int count, bool isBefore, int page,
                                                 com::Width width, com::Height height) {
  return insert(count, isBefore, page, width, height);
}

ComPtr<coVGShape> coVGDocument::firstSelected() const {
  return coVGShape::reached(drawing(), document().TreeMgr()->FirstSelected(),
                            coVGShape::Way::bySelection);
}
ComPtr<coVGShape> coVGDocument::selection() const {
  return boundTo<coVGShape>(drawing(), document().TreeMgr()->GetSelector());
}
ComPtr<coVGShapeRange> coVGDocument::selectionRange() const {
  return selectedShapes(drawing());
}
ComPtr<coVGSelectionInformation> coVGDocument::selectionInfo() const {
  return makeCom<coVGSelectionInformation>(drawing());
}
ComPtr<coVGSymbolLibrary> coVGDocument::symbolLibrary() const {
  return makeCom<coVGSymbolLibrary>(drawing());
}
ComPtr<coVGInsetra> coVGDocument::activeInsetra() const {
  const auto& open = document().version().data().openContainers;
  // back() on an empty list is undefined, so the case of nothing being open is settled first.
  if (open.empty()) return nullptr;
  auto insetra = makeCom<coVGInsetra>(drawing(), document().handle(open.back()));
  // The handle may lead to something that this class can't stand for. The object is asked itself,
  // and the macro gets null in place of one that isn't there.
  return insetra->isThere() ? insetra : nullptr;
}
ComPtr<coVGShapes> coVGDocument::selectableShapes() const {
  return makeCom<coVGShapes>(drawing(), WNodeHandle(), true);
}
void coVGDocument::createSelection(const com::Rest& list) {
  const auto shapes = listedShapes(drawing(), list);
  // An empty list is a valid wish here: it leaves nothing selected. Adding or removing an empty
  // list has no such special case.
  shapes->count() > 0 ? shapes->createSelection() : clearSelection();
}
void coVGDocument::addToSelection(const com::Rest& list) {
  listedShapes(drawing(), list)->addToSelection();
}
void coVGDocument::removeFromSelection(const com::Rest& list) {
  listedShapes(drawing(), list)->removeFromSelection();
}
ComPtr<coVGFill> coVGDocument::createFill(const std::optional<VARIANT>&) const {
  return makeCom<coVGFill>(freeFill(document()));
}
ComPtr<coVGOutline> coVGDocument::createOutline(const std::optional<VARIANT>&) const {
  return makeCom<coVGOutline>(freeOutline(document()));
}
std::string coVGDocument::moduleName() const {
  const macros::HostedProject& project = projectOf(document());
  return project.content().modules[moduleIn(project)].name;
}
// Checks first, then changes a copy of the module list, and hands the whole list back to the
// project. A refused name therefore leaves the project as it was.
void coVGDocument::setModuleName(const std::string& name) {
  // Stands before the list is copied, so that the copy is taken from the content as it is after
  // this call.
  WVBAApp::instance().keepTyped();
  macros::HostedProject& project = projectOf(document());
  // Checked ahead of the name, so a locked project refuses even the name that it already has.
  if (project.isLocked()) com::fail(E_ACCESSDENIED, texts::macrosReadOnly, {project.title()});
  std::vector<macros::StoredModule> modules = project.content().modules;
  const std::size_t place = moduleIn(project);
  // Gets the whole list and the place, so the name can be judged against the other modules as well
  // as by itself.
  if (!canBeCalled(modules, place, name)) com::fail(E_INVALIDARG, texts::macrosNoName);
  // exchange puts the new name into the copy and returns the old one. If they are equal, the copy
  // is dropped and neither the project nor the macro system hears of a change.
  if (std::exchange(modules[place].name, name) == name) return;
  project.change(std::move(modules));
  // Follows the change, so whoever reads the projects on this call finds the new name.
  WVBAApp::instance().projectsChanged();
}
ComPtr<coVGHatchLibraries> coVGDocument::hatchLibraries() const {
  return makeCom<coVGHatchLibraries>(drawing());
}
void coVGDocument::clearSelection() {
  document().TreeMgr()->ClearSel();
}
bool coVGDocument::editsAllLayers() const {
  return document().version().data().editsAllLayers;
}
void coVGDocument::editAllLayers(bool on) {
  // The operation isn't told which state is wanted, so it runs just when the present state
  // differs. Setting True twice makes one step and not two.
  if (on != editsAllLayers()) need(LogLayerMulti(document()));
}

// ---- Its windows

ComPtr<coVGWindows> coVGDocument::windows() const {
  return makeCom<coVGWindows>(drawing());
}
ComPtr<coVGWindow> coVGDocument::activeWindow() const {
  // The active view belongs to whichever drawing is in front, so it is asked for only after this
  // drawing is known to be that one. Otherwise a macro could get the window of another drawing.
  return isActive() ? windowObject(*GetActiveVGView()) : nullptr;
}
void coVGDocument::activate() {
  // Takes the first window, as the collection counts from 1. A drawing without windows stays
  // inactive and no error is raised, so activeWindow() can still be null afterwards.
  if (!isActive() && windows()->count() > 0) windows()->item(1)->activate();
}
bool coVGDocument::isActive() const {
  return GetActiveVGDoc() == &document();
}
int coVGDocument::index() const {
  const auto open = openDrawings();
  // Macros count from 1: the second of three open drawings is at offset 1 and gives 2. The number
  // is worked out at each call, and can change as drawings are opened or closed.
  return int(std::ranges::find(open, &document()) - open.begin()) + 1;
}

int coVGDocument::adviseEvents(ComPtr<IDispatch> sink) {
  return sinks_.advise(*this, sink);
}
void coVGDocument::unadviseEvents(int cookie) {
  sinks_.unadvise(*this, cookie);
}

// ---- How macros measure in it

kvtReferencePoint coVGDocument::referencePoint() const {
  return kvtReferencePoint(setting<&AutomationSettings::referencePoint>());
}
void coVGDocument::setReferencePoint(kvtReferencePoint point) {
  setSetting<&AutomationSettings::referencePoint>(int(point));
}

void coVGDocument::setLengthPrecision(int precision) {
  // The limits themselves are allowed. The check precedes the store, so a refused value leaves the
  // old precision in force.
  needWithin("LengthPrecision", precision, 2, 1'000'000);
  setSetting<&AutomationSettings::lengthPrecision>(precision);
}
com::Width coVGDocument::originX() const {
  return zeroOf(document().version()).x;
}
com::Height coVGDocument::originY() const {
  return zeroOf(document().version()).y;
}
void coVGDocument::setOriginX(com::Width x) {
  // The origin is set as a whole point, so the other coordinate is read back and passed along.
  // Setting X and then Y takes two calls of setOrigin.
  drawing()->setOrigin({x, originY()});
}
void coVGDocument::setOriginY(com::Height y) {
  drawing()->setOrigin({originX(), y});
}
int coVGDocument::resolutionX() const {
  return dotsPerInch(document().version().preferences().GetHPixelResolution());
}
int coVGDocument::resolutionY() const {
  return dotsPerInch(document().version().preferences().GetVPixelResolution());
}
// Sets both directions, although the Resolution property reads back just the horizontal one. After
// ResolutionY alone is changed, Resolution still gives the old number.
void coVGDocument::setResolution(int dots) {
  setDotsPerInch(document(), dots, dots);
}
void coVGDocument::setResolutionX(int dots) {
  setDotsPerInch(document(), dots, {});
}
void coVGDocument::setResolutionY(int dots) {
  setDotsPerInch(document(), {}, dots);
}
double coVGDocument::worldScale() const {
  return document().version().preferences().GetWorldScale();
}
void coVGDocument::setWorldScale(double scale) {
  // Written as a negation so that NaN is refused along with zero and negative numbers: every
  // comparison with NaN is false, and "scale <= 0" would let it through.
  if (!(scale > 0)) com::fail(E_INVALIDARG, texts::automationNotPositive, {"WorldScale"});
  need(setDrawingScale(document(), scale));
}
// Goes from the given unit to the drawing's by the ratio of their factors. If the given unit has
// factor 10 and the drawing's 2.5, a value of 3 becomes 3 * 10 / 2.5 = 12. The horizontal
// resolution is passed along for the unit's factor, whichever direction is measured.
double coVGDocument::fromUnits(double value, int unit) const {
  return value * GetUnitFactor(unit, resolutionX()) / units().factor[0];
}
// The inverse of fromUnits for the same unit and resolution: with factors 10 and 2.5, 12 becomes
// 12 * 2.5 / 10 = 3. A change to one formula needs the mirrored change in the other.
double coVGDocument::toUnits(double value, int unit) const {
  return value * units().factor[0] / GetUnitFactor(unit, resolutionX());
}

void coVGDocument::saveSettings(const std::string& tag) {
  AutomationSettings settings = drawing()->settings.get();
  // The origin lives in the document's preferences, so it is copied into the settings at the
  // moment of saving. Without this line a restore would bring back whatever origin the settings
  // object happened to hold.
  settings.drawingOrigin = document().version().preferences().GetDrawingOrigin();
  drawing()->savedSettings.PushAutomationSettings(settings, tag);
}
void coVGDocument::restoreSettings(const std::optional<std::string>& tag) {
  const auto saved = drawing()->savedSettings.PopAutomationSettings(tag);
  // A restore with nothing saved to go back to, or with no match for the tag, is not an error: it
  // gives the defaults.
  if (!saved) return resetSettings();
  drawing()->settings.set(*saved);
  // The saved origin is taken as a distance from the corner of the page that is active now. If a
  // page with other edges has become active since the save, the origin moves with its corner.
  countFrom(*drawing(), saved->drawingOrigin);
}
// Default settings and an origin at the lower left corner of the active page. This is also what
// restoreSettings falls back to.
void coVGDocument::resetSettings() {
  drawing()->settings.set({});
  countFrom(*drawing(), {});
}

// ---- What belongs to it as a whole

ComPtr<coVGDataFields> coVGDocument::dataFields() const {
  return drawing()->part<coVGDataFields>();
}
ComPtr<coVGProperties> coVGDocument::properties() const {
  return drawing()->part<coVGProperties>(document().handle(document::masterPage),
                                         coVGProperties::Owner::drawing);
}
ComPtr<coVGGrid> coVGDocument::grid() const {
  return makeCom<coVGGrid>(drawing());
}
ComPtr<coVGViews> coVGDocument::views() const {
  return makeCom<coVGViews>(drawing());
}
ComPtr<coVGView> coVGDocument::createView(const std::string& name, com::X x, com::Y y, int zoom,
                                          ComPtr<coVGPage> page) {
  // The view is saved from what a window shows, so the drawing has to be in front first. This
  // stays in effect: the macro finds the drawing active and its window moved afterwards.
  activate();
  const ComPtr<coVGWindow> window = activeWindow();
  // A drawing without windows can't be brought to the front. The macro then gets null, and no view
  // is saved.
  if (!window) return nullptr;
  // Has to come before the view is added, which takes over what the window shows at that moment.
  window->activeView()->setViewPoint(x, y, zoom);
  const ComPtr<coVGView> made = views()->add(name);
  if (page)
    made->setPage(std::move(page));
  else
    made->setFlag<&document::SavedView::restoresPage>(false);
  // Independent of the page: with no page and a zoom of 0 both flags are cleared, while a page
  // with a zoom of 0 keeps the page and drops the area.
  if (zoom == 0) made->setFlag<&document::SavedView::restoresArea>(false);
  return made;
}
ComPtr<coVGPageSizes> coVGDocument::pageSizes() const {
  return coVGPeer::instance()->pageSizes();
}
ComPtr<coVGRulers> coVGDocument::rulers() const {
  return makeCom<coVGRulers>(drawing());
}

// ---- Its history

// With nothing left to undo or repeat all is as the macro wants it.

void coVGDocument::undo(int levels) {
  CTransactionMgr& history = *document().GetTransactionMgr();
  // Counts below 1 are taken as 1, so Undo 0 and Undo -3 both take back one step. Asking for 5
  // with 2 steps in the history takes back those 2 and ends without an error. The history is asked
  // again before each step, since every undo shortens what is left.
  for (int i = 0; i < std::max(levels, 1) && history.CanUndoTransaction(); ++i)
    need(history.Undo());
}
void coVGDocument::redo(int levels) {
  CTransactionMgr& history = *document().GetTransactionMgr();
  // The same rule for counts as in undo: at least one step is tried, and the loop ends early when
  // there is nothing more to redo.
  for (int i = 0; i < std::max(levels, 1) && history.CanRedoTransaction(); ++i)
    need(history.Redo());
}
void coVGDocument::repeat() {
  CTransactionMgr& history = *document().GetTransactionMgr();
  if (history.CanRepeatTransaction()) need(history.Repeat());
}
// Needs a matching endGroup. The step is opened first, because the name is given to the step that
// is open at that time.
void coVGDocument::startGroup(const std::optional<std::string>& name) {
  document::OpenSteps::begin(document());
  // The general text is used just when no name was passed; an empty name that the macro did pass
  // is kept as it is.
  document().GetTransactionMgr()->NameStep(name.value_or(loadString(texts::macrosStep)));
}
void coVGDocument::endGroup() {
  document::OpenSteps::end(document());
}

// ---- What the user shows

int coVGDocument::getUserClick(VARIANT& x, VARIANT& y, int& shift, int timeOut, bool snap,
                               std::optional<int> cursor) {
  // The click is awaited in a window of this drawing, so it is brought to the front before the
  // wait begins.
  activate();
  CGetUserClick runner(document(), std::chrono::seconds(timeOut), cursor, snap);
  const auto answer = runner.Run();
  // The drawing can be closed while the macro waits. This check stands between the wait and the
  // conversions below, which need the drawing again.
  checkAlive();
  // Set for every outcome, also after Escape or a timeout, unlike the coordinates.
  shift = runner.keys;
  if (answer != UserAnswer::given) return int(answer);
  // The runner's places are in internal units; the conversion goes by this drawing's settings. The
  // 0 and the 1 in the next line tell the horizontal from the vertical direction, so they must not
  // be swapped.
  x = com::fromInternal(*this, runner.first.x, 0, true);
  y = com::fromInternal(*this, runner.first.y, 1, true);
  return 0;
}

// Follows the same order as getUserClick, with two corners. They are passed on as first and
// second, without sorting, so x1 may be greater than x2 if the runner gives them so.
int coVGDocument::getUserArea(VARIANT& x1, VARIANT& y1, VARIANT& x2, VARIANT& y2, int& shift,
                              int timeOut, bool snap, std::optional<int> cursor) {
  activate();
  CGetUserArea runner(document(), std::chrono::seconds(timeOut), cursor, snap);
  const auto answer = runner.Run();
  checkAlive();
  shift = runner.keys;
  if (answer != UserAnswer::given) return int(answer);
  x1 = com::fromInternal(*this, runner.first.x, 0, true);
  y1 = com::fromInternal(*this, runner.first.y, 1, true);
  x2 = com::fromInternal(*this, runner.second.x, 0, true);
  y2 = com::fromInternal(*this, runner.second.y, 1, true);
  return 0;
}

// The constructor hands this to its base, so it has to work before any object of the class exists.
const com::Class& coVGDocument::type() {
  using D = coVGDocument;
  using S = AutomationSettings;
  using com::method;
  using com::property;
  // For rows that can be both read and written and need no further flags. It hides the member
  // template of the same name, which is why the rows write D:: before setting.
  const auto setting = [](const char* name, com::AnyMember get, com::AnyMember put) {
    return property(name, get, put);
  };
  // Built at the first call and shared by all drawings; C++ makes the set-up of a local static run
  // once, even with several threads. The parameter texts follow the order of the C++ parameters,
  // and defaults stand in them, as in "Levels=1", since the methods declare none. Two names can
  // share a method: VBAItemName and ProjectItemName read the same module name, but only the second
  // can be set.
  static const com::Class type(
      "Document",
      joined(
          {fileRows(),
           treeRows(),
           {
               property("Application", &D::application, "", com::unchecked),
               property("Parent", &D::parent),
               property("Pages", &D::pages),
               property("Components", &D::components),
               property("ComponentObject", &D::componentObject),
               property("ActivePage", &D::activePage),
               property("MasterPage", &D::masterPage),
               property("ActiveLayer", &D::activeLayer),
               method("AddPages", &D::addPages, "NumberOfPages"),
               method("AddPagesEx", &D::addPagesOfSize, "NumberOfPages, Width, Height"),
               method("InsertPages", &D::insertPages, "NumberOfPages, BeforePage, Page"),
               method("InsertPagesEx", &D::insertPagesOfSize,
                      "NumberOfPages, BeforePage, Page, Width, Height"),
               property("Selection", &D::selection),
               property("SelectionRange", &D::selectionRange),
               property("FirstSelectedShape", &D::firstSelected),
               property("SelectableShapes", &D::selectableShapes),
               method("CreateSelection", &D::createSelection, "ShapeList"),
               method("AddToSelection", &D::addToSelection, "ShapeList"),
               method("RemoveFromSelection", &D::removeFromSelection, "ShapeList"),
               method("CreateCurve", &D::createCurve, "", com::ungrouped),
               method("CreateCurveFromArray", &D::createCurveFromArray, "Source, NumElements=-1",
                      com::ungrouped),
               property("DataFields", &D::dataFields),
               property("Properties", &D::properties),
               property("Grid", &D::grid),
               property("Rulers", &D::rulers),
               property("Views", &D::views),
               method("CreateView", &D::createView,
                      "Name, OriginX=0, OriginY=0, Zoom=0, Page=Nothing"),
               property("PageSizes", &D::pageSizes),
               property("SelectionInfo", &D::selectionInfo),
               property("SymbolLibrary", &D::symbolLibrary),
               property("ActiveInsetra", &D::activeInsetra),
               method("CreateFill", &D::createFill, "Source"),
               method("CreateOutline", &D::createOutline, "Source"),
               property("HatchLibraries", &D::hatchLibraries),
               property("VBAItemName", &D::moduleName),
               property("ProjectItemName", &D::moduleName, &D::setModuleName, "", com::lasts),
               method("ClearSelection", &D::clearSelection),
               property("EditAcrossLayers", &D::editsAllLayers, &D::editAllLayers),

               property("Windows", &D::windows),
               property("ActiveWindow", &D::activeWindow),
               method("Activate", &D::activate, "", com::ungrouped),
               property("Active", &D::isActive),
               property("Index", &D::index),
               method("AdviseEvents", &D::adviseEvents, "Sink", com::ungrouped | com::unchecked),
               method("UnadviseEvents", &D::unadviseEvents, "Cookie",
                      com::ungrouped | com::unchecked),

               setting("Unit", &D::setting<&S::unit>, &D::setSetting<&S::unit>),
               setting("ReferencePoint", &D::referencePoint, &D::setReferencePoint),
               setting("TransformFlag", &D::setting<&S::transformFlag>,
                       &D::setSetting<&S::transformFlag>),
               setting("ShapeIndexOrder", &D::setting<&S::shapeIndexOrder>,
                       &D::setSetting<&S::shapeIndexOrder>),
               setting("StoredFlag", &D::setting<&S::storedFlag>, &D::setSetting<&S::storedFlag>),
               setting("LengthPrecision", &D::setting<&S::lengthPrecision>, &D::setLengthPrecision),
               property("DrawingOriginX", &D::originX, &D::setOriginX),
               property("DrawingOriginY", &D::originY, &D::setOriginY),
               property("Resolution", &D::resolutionX, &D::setResolution, "", com::lasts),
               property("ResolutionX", &D::resolutionX, &D::setResolutionX, "", com::lasts),
               property("ResolutionY", &D::resolutionY, &D::setResolutionY, "", com::lasts),
               property("WorldScale", &D::worldScale, &D::setWorldScale),
               method("FromUnits", &D::fromUnits, "Value, FromUnit"),
               method("ToUnits", &D::toUnits, "Value, ToUnit"),
               method("SaveSettings", &D::saveSettings, "Tag=\"\""),
               method("RestoreSettings", &D::restoreSettings, "Tag"),
               method("ResetSettings", &D::resetSettings),

               method("Undo", &D::undo, "Levels=1", com::ungrouped),
               method("Redo", &D::redo, "Levels=1", com::ungrouped),
               method("Repeat", &D::repeat, "", com::ungrouped),
               method("StartTransactionGroup", &D::startGroup, "Name", com::ungrouped),
               method("EndTransactionGroup", &D::endGroup, "", com::ungrouped),

               method("GetUserClick", &D::getUserClick,
                      "X, Y, ShiftState, TimeOut=10, Snap=True, CursorShape", com::ungrouped),
               method("GetUserArea", &D::getUserArea,
                      "X1, Y1, X2, Y2, ShiftState, TimeOut=10, Snap=True, CursorShape",
                      com::ungrouped),
           }}),
      macros::documentEvents());
  return type;
}
