/*
 * Implements the services that components call on the program: finding nodes and the objects for
 * them, converting colours, lengths, points and curves, and keeping a selection. The calls test
 * their arguments before they write a result, and report a bad one as a failed HRESULT, mostly
 * E_POINTER. Drawings arrive as IDispatch and pass through drawingOf. GetPage, GetLayer and
 * GetShape share the private find with a test of their own, and CreateShapeRange and GetEffect
 * build on GetShape.
 */
#include "module/automation/AppServices.h"

#include "module/app/ComponentObjects.h"
#include "module/app/ComponentPaths.h"
#include "module/automation/Collections.h"
#include "module/automation/coVGColor.h"
#include "module/automation/coVGDocument.h"
#include "module/automation/coVGEffect.h"
#include "module/automation/coVGWindow.h"
#include "module/automation/curves/coVGCurve.h"
#include "module/docview/SelectionTests.h"
#include "module/docview/WVGDoc.h"
#include "module/docview/WVGView.h"

namespace {

// The values serve as indexes too: IsLengthValid reads units().factor[across], the first factor.
enum Axis { across, up };

/// Null for what is no drawing, or was closed.
coVGDocument* drawingOf(IDispatch* object) {
  // A null object fails the cast as well, so callers need no test of their own for it.
  auto* const drawing = dynamic_cast<coVGDocument*>(object);
  return drawing && drawing->drawing()->document ? drawing : nullptr;
}

/// Keeps the objects that were selected, and selects those again that are still there. The leading
/// one, which comes first here, is chosen last.
class KeptSelection final : public Implements<IUnknown> {
 public:
  explicit KeptSelection(const std::shared_ptr<BoundDrawing>& drawing)
      : drawing_(drawing),
        objects_(drawing->document->handles(drawing->document->selection().ids())) {
    // Leading object A with B and C after it is kept as C, B, A, so that A is chosen last.
    std::ranges::reverse(objects_);
  }
  // The selection comes back when the last reference to this object is released; there is no other
  // call for it.
  ~KeptSelection() override {
    // The shared BoundDrawing can outlast its document, so holding it does not mean that there is
    // still a selection to restore.
    if (!drawing_->document) return;
    const document::Version& version = drawing_->document->version();
    // Handles are looked up in the version of this moment, which drops objects deleted since. If
    // none is left, choose gets an empty list.
    std::erase_if(objects_,
                  [&](const WNodeHandle& each) { return !version.find(each.GetStaticID()); });
    selection::choose(*drawing_->document, objects_);
  }

 private:
  const std::shared_ptr<BoundDrawing> drawing_;
  document::Nodes objects_;
};

class AppServices final : public Implements<IDcaAppServices> {
 public:
  HRESULT GetNode(IDispatch* object, Node* node, ComPtr<IDispatch>* drawing) override {
    const auto* const bound = dynamic_cast<const DocumentBound*>(object);
    const auto* const place = dynamic_cast<const NodeBound*>(object);
    const auto* const shape = dynamic_cast<const coVGShape*>(object);
    // bound is read without a test of its own: this relies on node-bound objects and shapes being
    // document-bound too. A closed drawing fails here, before anything is written.
    if ((!place && !shape) || !bound->drawing()->document) return E_POINTER;
    // Both results are optional; a null pointer means that the caller does not want that one.
    if (node) *node = Node((place ? place->node() : shape->node()).GetStaticID());
    if (drawing) *drawing = documentObject(bound->document());
    return S_OK;
  }

  HRESULT GetPage(IDispatch* drawing, Node node, ComPtr<IDispatch>* page) override {
    return find(drawing, node, page,
                [](document::TreeNodeType type) { return type == document::TreeNodeType::page; });
  }
  HRESULT GetLayer(IDispatch* drawing, Node node, ComPtr<IDispatch>* layer) override {
    return find(drawing, node, layer,
                [](document::TreeNodeType type) { return type == document::TreeNodeType::layer; });
  }
  // Whatever is neither page nor layer counts as a shape, so a new tree node type would be
  // accepted here without further change.
  HRESULT GetShape(IDispatch* drawing, Node node, ComPtr<IDispatch>* shape) override {
    return find(drawing, node, shape, [](document::TreeNodeType type) {
      return type != document::TreeNodeType::page && type != document::TreeNodeType::layer;
    });
  }

  HRESULT CreateShapeRange(IDispatch* drawing, Node shape, ComPtr<IDispatch>* range) override {
    coVGDocument* const document = drawingOf(drawing);
    if (!document || !range) return E_POINTER;
    ComPtr<IDispatch> first;
    // Node 0 asks for an empty range. Any other number must name a shape of this drawing, or the
    // call fails and leaves the result untouched.
    if (shape != 0 && FAILED(GetShape(drawing, shape, &first))) return E_POINTER;
    const auto made = makeCom<coVGShapeRange>(document->drawing());
    // The unchecked cast rests on GetShape: it has ruled out pages and layers, and objectOf must
    // give a coVGShape for what remains.
    if (first) made->add(ComPtr<coVGShape>(static_cast<coVGShape*>(first.get())));
    *range = made;
    return S_OK;
  }

  HRESULT GetEffect(IDispatch* drawing, Node shape, std::int32_t type,
                    ComPtr<IDispatch>* effect) override {
    ComPtr<IDispatch> owner;
    if (!effect || FAILED(GetShape(drawing, shape, &owner))) return E_POINTER;
    const auto& object = static_cast<const coVGShape&>(*owner);
    auto found = findEffect(object.document(), object.node(), kvtEffectType(type));
    // A shape that lacks an effect of this type is reported just like a bad argument.
    if (!found) return E_POINTER;
    *effect = makeCom<coVGEffect>(object.drawing(), std::move(*found));
    return S_OK;
  }

  HRESULT GetMaker(IDispatch* shape, std::string* component) override {
    const auto* const known = dynamic_cast<const coVGShape*>(shape);
    // Stays null for an object that is no shape, a closed drawing, the selection object, or a node
    // that the version no longer has. The tests run from left to right, so each one guards the
    // reads after it.
    const document::Node* const node =
        known && known->drawing()->document && !known->isSelection()
            ? known->document().version().find(known->node().GetStaticID())
            : nullptr;
    if (!node || !component) return E_POINTER;
    // No name is not a failure: the caller gets an empty string and S_OK.
    const std::string* const name = ofComponents::nameOfMaker(ofComponents::Kind::shape, *node);
    *component = name ? *name : "";
    return S_OK;
  }

  HRESULT GetColour(IDispatch* colour, Colour* record) override {
    const auto* const known = dynamic_cast<const coVGColor*>(colour);
    if (!known || !record) return E_POINTER;
    auto& parts = record->parts;
    // Writes straight into the caller's record. The order of model, palette and six parts must
    // stay the same as in CreateColour, or a colour would not survive the way there and back.
    known->getScriptValues(record->model, record->palette, parts[0], parts[1], parts[2], parts[3],
                           parts[4], parts[5]);
    return S_OK;
  }
  HRESULT CreateColour(const Colour& record, ComPtr<IDispatch>* colour) override {
    if (!colour) return E_POINTER;
    const auto made = makeCom<coVGColor>();
    const auto& parts = record.parts;
    made->assignScript(record.model, record.palette, parts[0], parts[1], parts[2], parts[3],
                       parts[4], parts[5]);
    *colour = made;
    return S_OK;
  }

  // Lengths are converted with false as the last argument and points with true; both directions
  // must agree on it, or a value would not come back as it was. A length has no direction of its
  // own and is measured by the horizontal axis.
  HRESULT LengthToInternal(IDispatch* drawing, double length, std::int32_t* internal) override {
    if (!drawingOf(drawing) || !internal) return E_POINTER;
    *internal = com::toInternal(*drawing, length, across, false);
    return S_OK;
  }
  HRESULT LengthFromInternal(IDispatch* drawing, std::int32_t internal, double* length) override {
    if (!drawingOf(drawing) || !length) return E_POINTER;
    *length = com::fromInternal(*drawing, internal, across, false);
    return S_OK;
  }
  HRESULT PointToInternal(IDispatch* drawing, double x, double y, std::int32_t* internalX,
                          std::int32_t* internalY) override {
    if (!drawingOf(drawing) || !internalX || !internalY) return E_POINTER;
    *internalX = com::toInternal(*drawing, x, across, true);
    *internalY = com::toInternal(*drawing, y, up, true);
    return S_OK;
  }
  HRESULT PointFromInternal(IDispatch* drawing, std::int32_t internalX, std::int32_t internalY,
                            double* x, double* y) override {
    if (!drawingOf(drawing) || !x || !y) return E_POINTER;
    *x = com::fromInternal(*drawing, internalX, across, true);
    *y = com::fromInternal(*drawing, internalY, up, true);
    return S_OK;
  }
  // Tests the scaled length as a double, before it is forced into 32 bits. With a factor of 10000,
  // a length of 200000 gives 2000000000 and is valid, while 220000 gives 2200000000, above
  // INT32_MAX, and is not. The sign does not matter, and a NaN fails the comparison.
  HRESULT IsLengthValid(IDispatch* drawing, double length, bool* isValid) override {
    if (!drawingOf(drawing) || !isValid) return E_POINTER;
    *isValid = std::abs(length * drawing->units().factor[across]) <= INT32_MAX;
    return S_OK;
  }

  // The caller holds the result for as long as the selection may change, and releases it to get
  // the old one back.
  HRESULT KeepSelection(IDispatch* drawing, ComPtr<IUnknown>* kept) override {
    const coVGDocument* const document = drawingOf(drawing);
    if (!document || !kept) return E_POINTER;
    *kept = makeCom<KeptSelection>(document->drawing());
    return S_OK;
  }

  HRESULT GetFirstView(IDispatch* drawing, ComPtr<IDispatch>* window) override {
    const coVGDocument* const document = drawingOf(drawing);
    if (!document || !window) return E_POINTER;
    const auto& views = document->document().views();
    auto* const view = views.empty() ? nullptr : dynamic_cast<WVGView*>(views.front());
    // No view at all, or a first view of another class, is told apart from a bad argument by its
    // own code.
    if (!view) return E_NOINTERFACE;
    *window = windowObject(*view);
    return S_OK;
  }

  HRESULT GetCurvePoints(IDispatch* curve, ComponentPath* points) override {
    const auto* const known = dynamic_cast<const coVGCurve*>(curve);
    if (!known || !points) return E_POINTER;
    known->checkAlive();
    *points = componentPathOf(known->path()->onPage());
    return S_OK;
  }
  HRESULT CreateCurve(IDispatch* drawing, const ComponentPath& points,
                      ComPtr<IDispatch>* curve) override {
    const coVGDocument* const document = drawingOf(drawing);
    if (!document || !curve) return E_POINTER;
    geometry::Path path = pathOf(points);
    // An empty path is an error only if points were given, since then they could not be turned
    // into one. No points at all make an empty curve.
    if (path.isEmpty() && !points.empty()) return E_INVALIDARG;
    *curve = makeCom<coVGCurve>(document->drawing(), std::move(path));
    return S_OK;
  }

 private:
  // Looks the node up in the present version and hands out its object if the type suits. A number
  // that exists but is of another type fails like an unknown one: GetPage with the number of a
  // layer gives E_POINTER. The tests are plain function pointers, so the lambdas passed in cannot
  // capture anything.
  static HRESULT find(IDispatch* drawing, Node node, ComPtr<IDispatch>* object,
                      bool (*isWanted)(document::TreeNodeType)) {
    const coVGDocument* const document = drawingOf(drawing);
    if (!document || !object) return E_POINTER;
    const WVGDoc& holder = document->document();
    const document::Node* const found = holder.version().find(document::NodeId(node));
    if (!found || !isWanted(found->treeNodeType)) return E_POINTER;
    *object = objectOf(document->drawing(), holder.handle(found->id));
    return S_OK;
  }
};

}  // namespace

const ComPtr<IDcaAppServices>& appServices() {
  // Made on the first call and shared by all later ones.
  static const ComPtr<IDcaAppServices> services = makeCom<AppServices>();
  return services;
}
