/*
 * Lays a grid of coloured nodes over an object and lets the user move the nodes, bend the lines
 * between them and change their colours. meant() finds the object for each event; an edit changes
 * a copy of its mesh and hands it to log(). When the document or the selection changes, refresh()
 * rebuilds marks_, which both draws the grid and tells gripAt() what lies under the pointer. The
 * choice and the held grip are node indices, so they have meaning only for the mesh as it is now,
 * and edits that renumber nodes clear the choice first.
 */
#include "tools/meshfill/MeshFillTool.h"

#include <algorithm>
#include <optional>
#include <set>

#include "application/CZozivorDoc.h"
#include "application/CZozivorView.h"
#include "application/Status.h"
#include "application/transient/CTransientObjectMgr.h"
#include "base/Strings.h"
#include "document/MeshObjects.h"
#include "document/Reach.h"
#include "document/operations/Meshes.h"
#include "fills/Placement.h"
#include "geometry/Bounds.h"
#include "names/commands.h"
#include "names/texts/tools.h"
#include "panels/ColourDialog.h"
#include "tools/base/Creation.h"
#include "tools/base/FilledShape.h"
#include "tools/base/Pointing.h"
#include "tools/base/ShownColour.h"
#include "tools/base/ShownDrag.h"
#include "tools/base/StateMachine.h"
#include "tools/base/ToolboxTool.h"
#include "windows/Keys.h"

namespace {

using document::Node;
using fills::Mesh;
using fills::MeshNode;
using tools::Pointer;

constexpr tools::ToolId id{.number = 117,
                           .distinct = 0xDC,
                           .command = cmd::meshFillTool,
                           .cursor = Cursor::gradient,
                           .group = cmd::fillTools,
                           .bar = "Mesh fill",
                           .barName = texts::barMesh,
                           .hasBarForSelectionOnly = true,
                           .staysWhenAllIsSelected = true};
/// How near to a node one has to press, in pixels.
constexpr double nearness = 6;

/// From the coordinates of a mesh to the page.
Matrix meshToPage(const CZozivorDoc& document, const Node& object) {
  // Spreads 0 to 1 over the bounding box of the path: with a left edge at 10 and a width of 200, x
  // = 0.5 lands on 110, before the fill's own matrix takes it to the page. A box without width or
  // height gives a matrix that has no inverse, which is why callers test for it before going back
  // from the page.
  const Rect box = geometry::bounds(*object.path);
  return then(
      {double(box.width()), 0, double(box.left), 0, double(box.height()), double(box.bottom)},
      tools::fillToPage(document.version(), object));
}

// A way that points out of the grid has no neighbour to lead to, so it gets no grip. In a grid of
// 2 columns, the nodes of column 0 have no left way and those of column 2 no right one.
bool isWayInside(const Mesh& mesh, int column, int row, std::size_t way) {
  switch (way) {
    case MeshNode::right:
      return column < mesh.columns;
    case MeshNode::up:
      return row < mesh.rows;
    case MeshNode::left:
      return column > 0;
    default:
      return row > 0;
  }
}

/// Either a node, or the end of one of its ways.
struct Grip {
  // Counts row by row from 0, with columns + 1 nodes in a row.
  std::size_t node = 0;
  std::optional<std::size_t> way;
  Point place;
};

/// The lines of the grid and its nodes in their colours; of a chosen node also where its lines
/// lead.
class MeshMarks : public Tarmis::CBaseTransientObject {
 public:
  void show(const Mesh& mesh, const Matrix& toPage, const std::set<std::size_t>& chosen) {
    lines_ = {};
    grips_.clear();
    ends_.clear();
    colours_.clear();
    const auto onPage = [&](RealPoint place) { return rounded(toPage.map(place)); };
    const auto line = [&](const MeshNode& from, std::size_t way, const MeshNode& to,
                          std::size_t back) {
      lines_.moveTo(onPage(from.place));
      // Ways are offsets from their node, not places, so moving a node takes its ends along.
      lines_.curveTo(onPage(from.place + from.ways[way]), onPage(to.place + to.ways[back]),
                     onPage(to.place));
    };
    // Visits the nodes in the order of their indices, so that grips_[n] and colours_[n] belong to
    // node n. Draw() looks both up by index and relies on this.
    for (int row = 0; row <= mesh.rows; ++row) {
      for (int column = 0; column <= mesh.columns; ++column) {
        const std::size_t index = mesh.index(column, row);
        const MeshNode& node = mesh.nodes[index];
        // Going only right and up draws each line once: a grid of 2 by 2 has 9 nodes and 12 lines.
        if (column < mesh.columns)
          line(node, MeshNode::right, mesh.at(column + 1, row), MeshNode::left);
        if (row < mesh.rows) line(node, MeshNode::up, mesh.at(column, row + 1), MeshNode::down);
        grips_.push_back({index, {}, onPage(node.place)});
        colours_.push_back(tools::pixelOf(node.colour));
        if (!chosen.contains(index)) continue;
        for (std::size_t way = 0; way < node.ways.size(); ++way) {
          if (!isWayInside(mesh, column, row, way)) continue;
          ends_.push_back({index, way, onPage(node.place + node.ways[way])});
        }
      }
    }
    chosen_ = chosen;
    changed();
  }

  std::optional<Grip> at(Point place, double within) const {
    // Nodes come before ends, so a node can still be taken when a very short way leaves its end on
    // top of it. The first grip within reach wins, not the nearest.
    for (const std::vector<Grip>* grips : {&grips_, &ends_}) {
      for (const Grip& grip : *grips) {
        if (length(RealPoint(grip.place) - RealPoint(place)) <= within) return grip;
      }
    }
    return std::nullopt;
  }

  void Draw(Tarmis::IDrawingSurface& surface) override {
    surface.DrawCurve(lines_);
    surface.PushBrushStyle({display::white});
    for (const Grip& end : ends_) {
      // Ends are drawn before the nodes, so that nodes lie on top, just as at() prefers them.
      surface.DrawPolyline(std::array{grips_[end.node].place, end.place});
      surface.DrawEllipseOnPoint(end.place, {7, 7});
    }
    surface.PopBrushStyle();
    for (const Grip& grip : grips_) {
      const int size = chosen_.contains(grip.node) ? 13 : 8;
      surface.PushBrushStyle({colours_[grip.node]});
      surface.DrawRectangleOnPoint(grip.place, {size, size});
      surface.PopBrushStyle();
    }
  }

 private:
  geometry::Path lines_;
  std::vector<Grip> grips_;
  std::vector<Grip> ends_;
  std::vector<display::Pixel> colours_;
  std::set<std::size_t> chosen_;
};

/// Click an object to lay a grid over it. Pull at its nodes and at the lines that leave them; click
/// a node and then a colour; double-click between the nodes for another one.
class MeshFillTool : public tools::ToolboxTool {
 public:
  MeshFillTool() : ToolboxTool(id) {}

  const std::set<std::size_t>& chosen() const { return chosen_; }

 protected:
  void start(CZozivorView& view, WPARAM) override {
    CZozivorDoc& document = *view.GetDocument();
    changed_ = document.changed.listen([this, &view](const auto&) { refresh(view); });
    selectionChanged_ = document.selectionChanged.listen([this, &view] {
      // The indices belong to the object that was selected before and would mean other nodes in
      // the next one.
      chosen_.clear();
      refresh(view);
    });
    // No event need come after the start, so an object that is selected already gets its marks
    // here.
    refresh(view);
  }
  void end(CZozivorView& view) override {
    // The listeners hold this tool and the view, so they go before the marks do; otherwise a later
    // change could call refresh() and bring the marks back.
    changed_ = selectionChanged_ = {};
    chosen_.clear();
    view.GetTransientObjectMgr().RemoveObject(marks_);
  }

  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override {
    return isDragging() && grip_ ? std::optional(CSnappingManager::How()) : std::nullopt;
  }

  void hover(CZozivorView& view, const Pointer& at) override {
    StatusSetCategoryText(loadString(texts::promptMesh), StatusPane::prompt);
    showCursor(view, gripAt(view, at) ? std::optional(Cursor::move) : std::nullopt);
  }

  void press(CZozivorView& view, const Pointer& at) override {
    grip_ = gripAt(view, at);
    // Away from any grip the press selects, so the click() that follows may already find a newly
    // selected object through meant().
    if (!grip_) return tools::selectFilledAt(view, at.place);
    holdBy(view, grip_->place);
    if (grip_->way) return;
    // A press on a chosen node without Shift keeps the whole choice, so that all of it can be
    // dragged together; click() narrows it to the one node if no drag comes of it. Shift adds a
    // node or takes it out, and an unchosen node without Shift replaces the choice.
    const bool wasChosen = chosen_.contains(grip_->node);
    if (at.shift && wasChosen) {
      chosen_.erase(grip_->node);
    } else {
      if (!at.shift && !wasChosen) chosen_.clear();
      chosen_.insert(grip_->node);
    }
    refresh(view);
  }

  void click(CZozivorView& view, const Pointer& at) override {
    CZozivorDoc& document = *view.GetDocument();
    const Node* const object = meant(document);
    if (grip_) {
      if (!at.shift && !grip_->way) chosen_ = {grip_->node};
    } else if (object && !meshOf(*object)) {
      // An object without a mesh gets one with the columns and rows of newMeshFill(). One that has
      // a mesh only loses its choice of nodes.
      const WPropMeshFill& grid = tools::newMeshFill();
      log(document, newMeshFor(*object, grid.columns, grid.rows));
    } else {
      chosen_.clear();
    }
    refresh(view);
  }

  void doubleClick(CZozivorView& view, const Pointer& at) override {
    CZozivorDoc& document = *view.GetDocument();
    const Node* const object = meant(document);
    const Mesh* const mesh = object ? meshOf(*object) : nullptr;
    if (!mesh) return;
    if (grip_) {
      // A double-click on the end of a way does nothing, but it must not add a node there either.
      if (!grip_->way) colour(document, grip_->node);
      return;
    }
    const Matrix toPage = meshToPage(document, *object);
    if (!toPage.isInvertible()) return;
    // A node between the others brings new lines with it, which shifts the indices that are
    // counted row by row.
    chosen_.clear();
    log(document, mesh->withNode(mesh->gridPlaceOf(toPage.inverted().map(RealPoint(at.place)))));
  }

  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    CZozivorDoc& document = *view.GetDocument();
    // Takes back what the last move showed, so that the mesh read below is the one from before the
    // drag. The whole way from the press is then applied to it: a pointer that goes to 10 and on
    // to 15 moves the node by 15, not by 25.
    shown_.end(false);
    const Node* const object = meant(document);
    const Mesh* const mesh = object ? meshOf(*object) : nullptr;
    if (!grip_ || !mesh || !meshToPage(document, *object).isInvertible()) return;
    // Mapped as a vector, because only the direction and length of the pull count and the offset
    // of the matrix must not enter.
    const RealPoint way =
        meshToPage(document, *object)
            .inverted()
            .mapVector(RealPoint(tools::atSteps(from.place, to)) - RealPoint(from.place));
    Mesh changed = *mesh;
    grip_->way ? bend(changed.nodes[grip_->node], *grip_->way, way, to.alt) : move(changed, way);
    // Begun before the change is logged, so that end() can take that change back or keep it.
    shown_.begin(document);
    log(document, std::move(changed));
  }
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override {
    // Goes through drag() once more, so that the result fits the place of the release and not that
    // of the last move.
    drag(view, from, to);
    shown_.end(true);
  }
  void cancel(CZozivorView&) override { shown_.end(false); }

  bool key(CZozivorView& view, int key) override {
    // Without a choice the key is not used up, Escape included.
    if (chosen_.empty()) return false;
    if (key == VK_ESCAPE) {
      chosen_.clear();
      refresh(view);
      return true;
    }
    return (key == VK_DELETE || key == VK_BACK) && removeNode(*view.GetDocument());
  }
  bool handleCommand(CZozivorView& view, UINT command) override {
    return command == cmd::deleteSelection && removeNode(*view.GetDocument());
  }

 private:
  // Decides which object the tool works on: the first selected one, if it can have a mesh and may
  // be changed. It is looked up again for each event and not kept, since an edit may put another
  // node in its place.
  static const Node* meant(const CZozivorDoc& document) {
    const Node* const object = tools::firstSelected(document);
    const bool isMeant = object && document::canHaveMesh(*object) &&
                         isFree(document.version(), *object, document::toChange);
    return isMeant ? object : nullptr;
  }

  // Each edit ends here with a complete mesh, not with a difference. Nothing happens when no
  // object is meant.
  static void log(CZozivorDoc& document, const Mesh& mesh) {
    if (const Node* const object = meant(document))
      tools::report(LogMeshFill({document, {document.handle(*object)}}, Each<Mesh>::alike(mesh)));
  }

  /// The lines through it go; none is left without a colour.
  bool removeNode(CZozivorDoc& document) {
    const Node* const object = meant(document);
    const Mesh* const mesh = object ? meshOf(*object) : nullptr;
    // Works on just one chosen node; with none or several it returns false and changes nothing.
    if (!mesh || chosen_.size() != 1) return false;
    // Undoes the counting by rows: in a grid of 2 columns, node 7 lies in row 7 / 3 = 2 and column
    // 7 % 3 = 1.
    const int row = int(*chosen_.begin()) / (mesh->columns + 1);
    const int column = int(*chosen_.begin()) % (mesh->columns + 1);
    chosen_.clear();
    log(document, mesh->withoutNode(column, row));
    return true;
  }

  // The caller must have made sure that an object is meant and has a mesh, as doubleClick() does;
  // neither is tested here.
  static void colour(CZozivorDoc& document, std::size_t node) {
    Mesh mesh = *meshOf(*meant(document));
    ColourDialog dialog(mesh.nodes[node].colour);
    if (dialog.DoModal() != IDOK) return;
    mesh.nodes[node].colour = dialog.colour;
    log(document, std::move(mesh));
  }

  /// Nodes at the border stay there, so that no part of the object is left without colour.
  void move(Mesh& mesh, RealPoint way) const {
    for (const std::size_t index : chosen_) {
      // Each direction is tested by itself. In a grid of 2 by 2, node 4 in the middle moves
      // freely, node 3 on the left border only up and down, and node 0 in the corner not at all.
      const int row = int(index) / (mesh.columns + 1), column = int(index) % (mesh.columns + 1);
      RealPoint& place = mesh.nodes[index].place;
      if (column > 0 && column < mesh.columns) place.x += way.x;
      if (row > 0 && row < mesh.rows) place.y += way.y;
    }
  }

  /// The line goes on smoothly beyond its node, unless Alt makes a corner there.
  static void bend(MeshNode& node, std::size_t way, RealPoint by, bool isCorner) {
    RealPoint& pulled = node.ways[way];
    // Opposite ways lie two apart, which pairs right with left and up with down.
    RealPoint& opposite = node.ways[(way + 2) % node.ways.size()];
    pulled = pulled + by;
    const double size = length(pulled);
    // Turns the opposite way but keeps its length. With pulled at (3, 4), of length 5, and an
    // opposite way of length 10, the factor is -2 and the result (-6, -8), again of length 10. A
    // pulled way of length 0 has no direction to follow and would divide by zero.
    if (!isCorner && size > 0) opposite = pulled * (-length(opposite) / size);
  }

  std::optional<Grip> gripAt(CZozivorView& view, const Pointer& at) const {
    // refresh() takes the marks off the view without emptying them, so the old grips must not
    // count while they are not shown.
    if (!view.GetTransientObjectMgr().HasObject(marks_)) return std::nullopt;
    return marks_.at(at.place, view.zoom().pixelsInDrawing(nearness));
  }

  void refresh(CZozivorView& view) {
    const CZozivorDoc& document = *view.GetDocument();
    const Node* const object = meant(document);
    const Mesh* const mesh = object ? meshOf(*object) : nullptr;
    Tarmis::CTransientObjectMgr& shown = view.GetTransientObjectMgr();
    // Also reached when a change of the document takes the mesh away while the tool is in use.
    if (!mesh) {
      chosen_.clear();
      return shown.RemoveObject(marks_);
    }
    // A change from elsewhere may leave fewer nodes; show() and the edits index the mesh with what
    // remains here.
    std::erase_if(chosen_, [mesh](std::size_t node) { return node >= mesh->nodes.size(); });
    marks_.show(*mesh, meshToPage(document, *object), chosen_);
    shown.AddObject(marks_);
    shown.UpdateObjects();
  }

  MeshMarks marks_;
  std::set<std::size_t> chosen_;
  /// Under the button that is held.
  std::optional<Grip> grip_;
  tools::ShownDrag shown_;
  Subscription changed_;
  Subscription selectionChanged_;
};

}  // namespace

// One grid is shared by all callers, and they get it by reference: what they set holds for the
// next objects that are clicked, until the program ends.
WPropMeshFill& tools::newMeshFill() {
  static WPropMeshFill grid{.columns = 2, .rows = 2};
  return grid;
}

std::vector<std::size_t> tools::chosenMeshNodes() {
  IDrawStateMachine* const machine = SMGetActiveStateMachine();
  const auto* const tool = machine ? dynamic_cast<MeshFillTool*>(machine->GetBaseState()) : nullptr;
  if (!tool) return {};
  // Copied out of a set, hence in ascending order and without duplicates.
  return {tool->chosen().begin(), tool->chosen().end()};
}

void InitializeMeshFillTool() {
  tools::registerTool<MeshFillTool>(id);
}
