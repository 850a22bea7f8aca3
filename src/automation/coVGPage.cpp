/*
 * Lets a macro read and change a page: its name, layers, paper, background and place among the
 * others. The master page is served by the same class, so many methods branch on isMaster(); its
 * size is that of the pages which have none of their own. Width, height and paper meet in
 * resize(), background and colour in setBackground(), and both can end in apply(), which hands
 * over a whole page setup. Some operations work on the active page, so the methods that use them
 * call activate() first, which fails for the master page.
 */
#include "module/automation/coVGPage.h"

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/HelpLayers.h"
#include "document/Node.h"
#include "document/PageTree.h"
#include "document/PaperTypes.h"
#include "document/operations/Layers.h"
#include "document/operations/Pages.h"
#include "module/automation/Collections.h"
#include "module/automation/coVGProperties.h"
#include "module/docview/PageCommands.h"
#include "module/docview/PageSetup.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"
#include "names/texts/objectmanager.h"
#include "names/texts/status.h"

namespace {

constexpr std::size_t longestPageName = 31;
constexpr std::size_t longestLayerName = 65;

// Counts code points and not bytes, so no UTF-8 sequence is split: with a length of 31, 31 letters
// of two bytes each stay whole, though they take 62 bytes. A shorter name comes back unchanged.
std::string cutTo(std::size_t length, const std::string& name) {
  return toUtf8(toUtf32(name).substr(0, length));
}

}  // namespace

ComPtr<coVGPeer> coVGPage::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGPages> coVGPage::parent() const {
  return documentObject(document())->pages();
}
bool coVGPage::isMaster() const {
  return data().flags.master;
}
const document::PageData& coVGPage::page() const {
  return *data().details->page;
}

ComPtr<coVGProperties> coVGPage::properties() const {
  return makeCom<coVGProperties>(drawing(), node());
}
std::string coVGPage::name() const {
  if (isMaster()) return loadString(texts::objectsMasterPage);
  const std::string own = node().GetName();
  // A page without a name of its own is named after its place. pageName() counts from 0, index()
  // from 1.
  return own.empty() ? document().pageName(index() - 1) : own;
}
void coVGPage::setName(const std::string& name) {
  // Refused before activate(), which would fail for the master page without a text. Renaming
  // leaves the page as the active one.
  if (isMaster()) com::fail(E_FAIL, texts::automationMasterPage);
  activate();
  need(RenamePage(document(), node(), cutTo(longestPageName, name)));
}
int coVGPage::index() const {
  const auto pages = document().version().pages();
  const auto found = std::ranges::find(pages, node().GetStaticID(), &document::Node::id);
  // 0 means that the page is not in the list; previous() and moveTo() rely on it.
  return found == pages.end() ? 0 : int(found - pages.begin()) + 1;
}

// ---- Layers

ComPtr<coVGLayers> coVGPage::layers() {
  return makeCom<coVGLayers>(ComPtr<coVGPage>(this));
}
ComPtr<coVGLayer> coVGPage::activeLayer() const {
  const document::Version& version = document().version();
  const document::Node& active = *version.find(version.data().activeLayer);
  // The document has a single active layer, which may lie on another page. What is wanted is its
  // counterpart on this page, found through onMasterPage.
  const document::Node* here =
      document::layerOnPage(version, data(), active.details->layer->onMasterPage);
  if (!here) throw com::Error(E_FAIL);
  // What is drawn on the master page is for all pages.
  if (isMaster() && document::isOrdinaryLayer(*here) && !here->flags.master) {
    // The loop runs through to the end, so of several such layers the last one visited is taken.
    // If there is none, the layer found above stays.
    version.forEachChild(data(), [&](const document::Node& layer) {
      if (document::isOrdinaryLayer(layer) && layer.flags.master) here = &layer;
    });
  }
  return boundTo<coVGLayer>(drawing(), document().handle(*here));
}
ComPtr<coVGLayer> coVGPage::helpLayer(document::PathType kind) const {
  const document::Node* const layer = document::helpLayer(document().version(), data(), kind);
  if (!layer) throw com::Error(E_FAIL);
  return boundTo<coVGLayer>(drawing(), document().handle(*layer));
}
ComPtr<coVGLayer> coVGPage::createLayer(const std::string& wanted) {
  // LogLayerCreate() is told whether the layer is for the master page, but not which page is
  // meant, so an ordinary page has to be active by then.
  if (!isMaster()) activate();
  // Cut before the search for duplicates: two names that differ only after the 65th character
  // count as the same, and the second is refused. An empty name skips the search and gets a unique
  // one.
  const std::string name = cutTo(longestLayerName, wanted);
  const document::Version& version = document().version();
  if (!name.empty() && document::layerNamed(version, data(), name))
    com::fail(E_FAIL, texts::automationLayerExists, {name});
  const auto made = LogLayerCreate(
      document(), {.name = name.empty() ? document::GetUniqueLayerName(version) : name,
                   .isMaster = isMaster()});
  need(made.result());
  return boundTo<coVGLayer>(drawing(), *made);
}

// ---- Paper

IDrawPageSetupData coVGPage::setup() const {
  IDrawPageSetupData setup = pageSetupOf(document());
  // Whatever the user changes with his next choice: a macro changes this page.
  const document::PageData& size = isMaster() ? document().version().data().newPage : page();
  // Taken from the master page even when this page has a background of its own; setBackground()
  // replaces it before the setup is applied.
  const auto& background = document().version().masterPage().details->page->background;
  setup.width = size.width;
  setup.height = size.height;
  setup.paperType = size.paperType;
  setup.background = background ? *background : document::PageBackground();
  setup.forCurrentPage = !isMaster();
  return setup;
}

// The setup names no page, so for an ordinary page the caller has to activate it first, as
// setBackground() does.
void coVGPage::apply(const IDrawPageSetupData& setup) {
  const document::NodeId active = document().version().data().activePage;
  // A copy and not a reference, because the old size is needed after LogPageSetup() has changed
  // the document. If the active page has its own width of 200 and the master page is set to 300,
  // the active page is given its 200 again.
  const document::PageData before = *document().version().find(active)->details->page;
  need(LogPageSetup(document(), setup));
  // The page that the user looks at has to keep a size of its own.
  if (isMaster() && before.hasOwnSize) {
    need(LogPageSize(document(), before.width, before.height, before.paperType,
                     document().handle(active)));
  }
}

void coVGPage::resize(std::int32_t width, std::int32_t height, std::int32_t paper) {
  // A negative paper asks for the number to be found from the size; 0 is used when no known paper
  // has that size.
  if (paper < 0) {
    const document::PaperType* const known = document::paperOfSize(width, height);
    paper = known ? known->number : 0;
  }
  // An ordinary page is named by its node, so it need not be active and the other pages are left
  // alone.
  if (!isMaster()) return need(LogPageSize(document(), width, height, paper, node()));
  // That of all pages which have none of their own.
  IDrawPageSetupData general = setup();
  general.width = width;
  general.height = height;
  general.paperType = paper;
  apply(general);
}
com::Width coVGPage::width() const {
  return page().width;
}
com::Height coVGPage::height() const {
  return page().height;
}
void coVGPage::setWidth(com::Width width) {
  resize(width, page().height);
}
void coVGPage::setHeight(com::Height height) {
  resize(page().width, height);
}
void coVGPage::getSize(com::Width& width, com::Height& height) const {
  width = page().width;
  height = page().height;
}
void coVGPage::setSize(com::Width width, com::Height height) {
  resize(width, height);
}
std::string coVGPage::paper() const {
  // Looked up by the present size and not by the stored paperType, so the name fits the page even
  // after its width or height was set singly.
  const document::PaperType* const paper = document::paperOfSize(page().width, page().height);
  return paper ? paper->name : loadString(texts::barOwnSize);
}
void coVGPage::setPaper(const std::string& name, bool isLandscape) {
  for (const document::PaperType& paper : document::paperTypes()) {
    if (!equalsIgnoringCase(paper.name, name)) continue;
    // The sides are chosen by length, so it doesn't matter which way round the table holds a
    // paper. Its number goes along, which spares resize() the search by size.
    return isLandscape ? resize(paper.longSide(), paper.shortSide(), paper.number)
                       : resize(paper.shortSide(), paper.longSide(), paper.number);
  }
  com::fail(E_INVALIDARG, texts::automationNoPaper, {name});
}
kvtPageOrientation coVGPage::orientation() const {
  // A square page counts as portrait.
  return page().width > page().height ? kvtPageOrientation::landscape
                                      : kvtPageOrientation::portrait;
}
void coVGPage::setOrientation(kvtPageOrientation orientation) {
  if (!isMaster()) activate();
  const bool isLandscape = orientation != kvtPageOrientation::portrait;
  // Nothing is logged when the page already lies that way, though an ordinary one has been made
  // active by now.
  if (isLandscape == (this->orientation() == kvtPageOrientation::landscape)) return;
  // The master page is turned by swapping its sides, with the paper kept: 210 by 297 becomes 297
  // by 210.
  if (isMaster()) return resize(page().height, page().width, page().paperType);
  need(LogPageOrientation(document(), isLandscape, node()));
}
int coVGPage::resolution() const {
  // Only the horizontal resolution is read; setResolution() sets both directions to the same
  // value.
  return dotsPerInch(document().version().preferences().GetHPixelResolution());
}
void coVGPage::setResolution(int dots) {
  setDotsPerInch(document(), dots, dots);
}
com::Width coVGPage::bleed() const {
  return document().version().preferences().GetBleed();
}
void coVGPage::setBleed(com::Width bleed) {
  if (!document().GetDocPrefs()->SetBleed(bleed)) throw com::Error(E_INVALIDARG);
}

// ---- What is behind the drawing

kvtPageBackground coVGPage::background() const {
  const auto& own = page().background;
  // The page's own background wins, then that of the master page. When neither has one, the answer
  // is none.
  const auto& background = own ? own : document().version().masterPage().details->page->background;
  return background ? kvtPageBackground(background->kind) : kvtPageBackground::none;
}
void coVGPage::setBackground(document::PageBackground background) {
  if (!isMaster()) activate();
  IDrawPageSetupData changed = setup();
  changed.background = std::move(background);
  // setup() has filled in the size as well, but here only the background is meant to change.
  changed.changesSize = false;
  apply(changed);
}
void coVGPage::setBackground(kvtPageBackground background) {
  using enum document::PageBackground::Kind;
  // A picture needs more than a word.
  if (background == kvtPageBackground::bitmap) return;
  // Whatever is neither solid nor a bitmap takes the background away. A solid one starts out
  // white, until setColor() gives it another colour.
  const bool isSolid = background == kvtPageBackground::solid;
  setBackground(document::PageBackground{.kind = isSolid ? colour : none,
                                         .colour = colour::Colour::rgb(255, 255, 255)});
}
ComPtr<coVGColor> coVGPage::color() {
  const ComPtr<coVGPage> page(this);
  // The colour object stays tied to the page: it reads the background at each question and writes
  // changes back through setColor(). It holds a reference to this object, but the page itself may
  // have been deleted from the document meanwhile, hence checkAlive() in both functions.
  const auto now = [page] {
    page->checkAlive();
    const auto& own = page->page().background;
    const auto& shown =
        own ? own : page->document().version().masterPage().details->page->background;
    return shown ? shown->colour : colour::Colour();
  };
  const auto change = [page](const colour::Colour& colour) {
    page->checkAlive();
    page->setColor(makeCom<coVGColor>(colour));
  };
  return makeCom<coVGColor>(page, now, change);
}
void coVGPage::setColor(ComPtr<coVGColor> color) {
  // Having no colour is not a way to remove the background; that is done with the kind none.
  if (!color || color->colour().isNone()) com::fail(E_FAIL, texts::automationNoColour);
  setBackground(document::PageBackground{.kind = document::PageBackground::Kind::colour,
                                         .colour = color->colour()});
}
bool coVGPage::printsBackground() const {
  return document().version().preferences().GetPrintAndExportPageBackground();
}
void coVGPage::printBackground(bool on) {
  document().GetDocPrefs()->SetPrintAndExportPageBackground(on);
}

// ---- Among the others

void coVGPage::activate() {
  if (isMaster()) throw com::Error(E_FAIL);
  // Returning early makes it cheap for other methods to call this before each change.
  if (document().version().data().activePage == node().GetStaticID()) return;
  need(document().SetCurrentPage(node()));
}
void coVGPage::remove() {
  // A document keeps at least one ordinary page.
  if (isMaster() || document().version().pages().size() < 2)
    com::fail(E_FAIL, texts::automationOnlyPage);
  need(LogPageDelete(document(), index()));
}
void coVGPage::moveTo(int target) {
  const auto pages = document().version().pages();
  needWithin("Index", target, 1, int(pages.size()));
  const int now = index();
  if (now == 0 || now == target) return;
  // The last argument tells on which side of the target page to land. Of A B C D, moving A to 3
  // puts it behind C and gives B C A D; moving D to 2 puts it before B and gives A D B C. Either
  // way the page ends up at the index asked for.
  need(LogPageMove(document(), node(), document().handle(*pages[std::size_t(target - 1)]),
                   target < now));
}
ComPtr<coVGPage> coVGPage::previous() const {
  // Below 2 are the first page, with 1, and the master page, with 0 as it is not in the list.
  return index() < 2 ? nullptr : boundTo<coVGPage>(drawing(), node().GetPrev());
}
ComPtr<coVGPage> coVGPage::next() const {
  return isMaster() ? nullptr : boundTo<coVGPage>(drawing(), node().GetNext());
}

const com::Class& coVGPage::type() {
  using P = coVGPage;
  using com::method;
  using com::property;
  using enum document::PathType;
  // setBackground() is overloaded, so the exact pointer type is needed to pick the one that takes
  // a kind; the bare name would be ambiguous in the table.
  constexpr void (P::*setKind)(kvtPageBackground) = &P::setBackground;
  // Built once, at the first call, from the rows shared with other classes and the page's own.
  static const com::Class type(
      "Page", joined({shapeRows(),
                      nodeRows(),
                      searchRows(),
                      {
                          property("Name", &P::name, &P::setName, "", com::isDefault),
                          property("Properties", &P::properties),
                          property("Application", &P::application, "", com::unchecked),
                          property("Parent", &P::parent),
                          property("Layers", &P::layers),
                          property("ActiveLayer", &P::activeLayer),
                          property("Paper", &P::paper),
                          property("SizeWidth", &P::width, &P::setWidth),
                          property("SizeHeight", &P::height, &P::setHeight),
                          property("Resolution", &P::resolution, &P::setResolution, "", com::lasts),
                          property("Bleed", &P::bleed, &P::setBleed, "", com::lasts),
                          property("Orientation", &P::orientation, &P::setOrientation),
                          property("Index", &P::index),
                          method("Activate", &P::activate),
                          method("Delete", &P::remove),
                          method("CustomCommand", &P::customCommand,
                                 "ComponentID, CommandID, Parameters=Nothing"),
                          method("CreateLayer", &P::createLayer, "LayerName=\"\""),
                          property("Background", &P::background, setKind),
                          property("Color", &P::color, &P::setColor),
                          property("PrintExportBackground", &P::printsBackground,
                                   &P::printBackground, "", com::lasts),
                          method("MoveTo", &P::moveTo, "Index"),
                          method("GetSize", &P::getSize, "Width, Height"),
                          method("SetSize", &P::setSize, "Width, Height"),
                          property("OriginX", &P::originX),
                          property("OriginY", &P::originY),
                          property("Previous", &P::previous),
                          property("Next", &P::next),
                          method("GetOriginPosition", &P::getOrigin, "X, Y"),
                          method("SetPaper", &P::setPaper, "Name, Landscape=False"),
                          property("GuidesLayer", &P::layerOf<guidesLayer>),
                          property("DesktopLayer", &P::layerOf<desktopLayer>),
                          property("GridLayer", &P::layerOf<gridLayer>),
                      }}));
  return type;
}
