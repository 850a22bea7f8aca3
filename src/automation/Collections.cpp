/*
 * Gives macros three lists, the open drawings, the pages of a drawing and the layers of a page,
 * and wraps what they pick in objects. None of the lists stores its members: item, each and count
 * fetch them afresh, so a place number holds only until something is opened, closed, added or
 * moved. Within a class these calls draw on one source and so on one order. Wrong names and
 * numbers reach the macro as COM errors. The type() tables at the end tie the names that macros
 * write to the methods.
 */
#include "module/automation/Collections.h"

#include <filesystem>

#include "document/PageTree.h"
#include "module/app/WVGApp.h"
#include "module/docview/WVGDoc.h"
#include "names/texts/macros.h"

// The pointers are borrowed from the application, so they must not be kept beyond the call that
// asked for them. The order is that of documents(), and Item counts by it.
std::vector<WVGDoc*> openDrawings() {
  std::vector<WVGDoc*> open;
  for (CDocument* const document : g_pVGApp->documents()) {
    // For a document of another kind the cast gives null, and it takes no place in the count.
    if (auto* const drawing = dynamic_cast<WVGDoc*>(document)) open.push_back(drawing);
  }
  return open;
}

ComPtr<IDispatch> objectOf(const std::shared_ptr<BoundDrawing>& drawing, WNodeHandle node) {
  switch (node.GetTreeNodeType()) {
    case document::TreeNodeType::page:
      return boundTo<coVGPage>(drawing, node);
    case document::TreeNodeType::layer:
      return boundTo<coVGLayer>(drawing, node);
    default:
      // Whatever is neither page nor layer is bound as a shape, so a further kind of node needs
      // its own case above.
      return boundTo<coVGShape>(drawing, node);
  }
}

ComPtr<coVGDocument> coVGDocuments::item(const VARIANT& index) const {
  const std::vector<WVGDoc*> open = openDrawings();
  // Asked first, so that with nothing open a macro reads that there is no drawing, not that its
  // name or number is wrong.
  if (open.empty()) com::fail(E_INVALIDARG, texts::automationNoDrawing);
  if (index.type() == VT_BSTR) {
    const std::string name = index.toText();
    const auto isCalled = [&](const WVGDoc* each) {
      const std::filesystem::path path = each->HasPathName() ? each->GetPathName() : "";
      // A name may be the title, the whole path or the last part of the path: for /a/b.c both
      // /a/b.c and b.c match. Of several drawings that match, the first in the order of
      // openDrawings is taken.
      return each->GetTitle() == name || path == name || path.filename() == name;
    };
    const auto found = std::ranges::find_if(open, isCalled);
    if (found == open.end()) com::fail(E_INVALIDARG, texts::automationDrawingNotOpen, {name});
    return documentObject(**found);
  }
  const std::int32_t place = index.toInteger();
  // The check must come before the subscript: with three drawings open, 1 to 3 are in range and 3
  // reads open[2].
  needWithin("Index", place, 1, int(open.size()));
  return documentObject(*open[std::size_t(place - 1)]);
}
ComPtr<com::Items> coVGDocuments::each() const {
  return com::itemsOf(openDrawings(),
                      [&](WVGDoc* const drawing) { return documentObject(*drawing); });
}
int coVGDocuments::count() const {
  return int(openDrawings().size());
}

ComPtr<coVGPage> coVGPages::item(int index) const {
  const std::vector<const document::Node*> pages = document().version().pages();
  // The range starts at 0 to let the master page through; page 1 is then pages[0].
  needWithin("Index", index, 0, int(pages.size()));
  const document::NodeId page =
      index == 0 ? document::masterPage : pages[std::size_t(index - 1)]->id;
  return boundTo<coVGPage>(drawing(), document().handle(page));
}
ComPtr<com::Items> coVGPages::each() const {
  return com::itemsOf(document().version().pages(), [&](const document::Node* const page) {
    return boundTo<coVGPage>(drawing(), document().handle(page->id));
  });
}
int coVGPages::count() const {
  return int(document().version().pages().size());
}

std::vector<document::NodeId> coVGLayers::layers() const {
  std::vector<document::NodeId> layers;
  // The walk starts at the back, so layers A, B, C with C in front arrive in that order and are
  // turned to C, B, A. That makes C number 1 for item and placeOf.
  page_->data().children.fromBack([&](document::NodeId layer) { layers.push_back(layer); });
  std::ranges::reverse(layers);
  return layers;
}
ComPtr<coVGLayer> coVGLayers::bound(document::NodeId layer) const {
  return boundTo<coVGLayer>(page_->drawing(), page_->document().handle(layer));
}
ComPtr<coVGLayer> coVGLayers::item(const VARIANT& index) const {
  if (index.type() == VT_BSTR) {
    const std::string name = index.toText();
    // Item must yield a layer, so the null by which find tells an unknown name becomes an error
    // here.
    if (ComPtr<coVGLayer> layer = find(name)) return layer;
    com::fail(E_INVALIDARG, texts::automationNoLayer, {name});
  }
  // Only whole numbers of 16 or 32 bits count as a place. Another type, such as a Double of 1.0,
  // ends in a type mismatch before any range is checked.
  if (index.type() != VT_I2 && index.type() != VT_I4) throw com::Error(DISP_E_TYPEMISMATCH);
  const std::vector<document::NodeId> all = layers();
  needWithin("Index", index.toInteger(), 1, int(all.size()));
  return bound(all[std::size_t(index.toInteger() - 1)]);
}
ComPtr<com::Items> coVGLayers::each() const {
  return com::itemsOf(layers(), [&](const document::NodeId layer) { return bound(layer); });
}
// The reverse of item with a number: the identifier is looked up in the same front-to-back list.
// For a layer that is not on this page the search ends past the last one, which gives count + 1.
int coVGLayers::placeOf(const coVGLayer& layer) const {
  const std::vector<document::NodeId> all = layers();
  return int(std::ranges::find(all, layer.node().GetStaticID()) - all.begin()) + 1;
}
int coVGLayers::count() const {
  return int(layers().size());
}
ComPtr<coVGLayer> coVGLayers::find(const std::string& name) const {
  const document::Node* const layer =
      document::layerNamed(page_->document().version(), page_->data(), name);
  return layer ? bound(layer->id) : nullptr;
}

const com::Class& coVGDocuments::type() {
  using D = coVGDocuments;
  // Built at the first call and kept for the rest of the run, so all objects of the class share
  // one table.
  static const com::Class type("Documents",
                               {
                                   com::property("Application", &D::application),
                                   com::property("Parent", &D::application),
                                   com::property("Item", &D::item, "Index", com::isDefault),
                                   com::property("_NewEnum", &D::each),
                                   com::property("Count", &D::count),
                               });
  return type;
}

const com::Class& coVGPages::type() {
  using P = coVGPages;
  // Item is the default member, so a macro may write Pages(2) for Pages.Item(2).
  static const com::Class type("Pages",
                               {
                                   com::property("Application", &P::application),
                                   com::property("Parent", &P::parent),
                                   com::property("Item", &P::item, "Index", com::isDefault),
                                   com::property("_NewEnum", &P::each),
                                   com::property("Count", &P::count),
                               });
  return type;
}

const com::Class& coVGLayers::type() {
  using L = coVGLayers;
  static const com::Class type("Layers",
                               {
                                   com::property("Application", &L::application),
                                   com::property("Parent", &L::parent),
                                   com::property("Item", &L::item, "Index", com::isDefault),
                                   com::property("Count", &L::count),
                                   com::property("_NewEnum", &L::each),
                                   com::method("Find", &L::find, "Name"),
                               });
  return type;
}
