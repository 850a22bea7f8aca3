// What the tools of all live effects share: drag across an object to give it the effect, pull at a
// handle to change it. The drawing shows at once, though roughly, what a release would give.
#pragma once

#include <array>

#include "base/TextId.h"
#include "document/Version.h"
#include "tools/base/ShownDrag.h"
#include "tools/base/ToolboxTool.h"

namespace document {
class Subject;
}

namespace tools {

struct EffectHandle {
  enum class Look { square, round, diamond, slider };

  Point place;
  Look look = Look::square;
};

/// The handles of one effect, with the lines between them.
class EffectHandles : public Tarmis::CBaseTransientObject {
 public:
  std::vector<EffectHandle> all;
  geometry::Path guide;

  void clear() {
    all.clear();
    guide = {};
    changed();
  }
  void add(RealPoint place, EffectHandle::Look look = EffectHandle::Look::square) {
    all.push_back({rounded(place), look});
  }
  void line(RealPoint from, RealPoint to) {
    guide.moveTo(rounded(from));
    guide.lineTo(rounded(to));
  }
  /// The one at a place, or the nearest that is no farther from it than so much.
  std::optional<std::size_t> at(Point place, double within) const;
  /// Whether the line between them has no length there, as that between two rings: who presses in
  /// the middle of these means to move them.
  bool meetAt(Point place, double within) const;

  void Draw(Tarmis::IDrawingSurface& surface) override;
};

class EffectTool : public ToolboxTool {
 public:
  /// `prompt` is the name of a text that says what can be done.
  EffectTool(const ToolId& id, TextId prompt) : ToolboxTool(id), prompt_(prompt) {}

  /// Those of the selected object; none when it does not have the effect.
  EffectHandles handlesFor(const CZozivorDoc& document) const;
  /// Whether the pick tool shows them for an object. One that only controls an effect has handles
  /// enough of its own.
  virtual bool isShownWithFrame(const document::Version& version,
                                const document::Node& object) const;

 protected:
  /// Puts in the handles of the effect that an object has, if it has one.
  virtual void collect(const document::Version& version, const document::Node& object,
                       EffectHandles& handles) const = 0;
  /// The drag began on no handle but on the object. Lengths may be wrong by the tolerance as long
  /// as it goes on.
  virtual Result dragOut(const document::Subject& object, const Pointer& from, const Pointer& to,
                         double tolerance) = 0;
  virtual Result pull(const document::Subject& object, std::size_t handle, const Pointer& to,
                      double tolerance) = 0;
  /// Whether the tool works on an object that was pressed.
  virtual bool takes(const document::Version& version, const document::Node& object) const;
  /// What the effect is put on; null when there is none.
  const document::Node* object(const CZozivorDoc& document) const;
  /// Whether the drag began on a handle.
  bool isPulling() const { return pulled_.has_value(); }

  void start(CZozivorView& view, WPARAM command) override;
  void end(CZozivorView& view) override;
  std::optional<CSnappingManager::How> snapping(CZozivorView&, const Pointer&) override;
  void hover(CZozivorView& view, const Pointer& at) override;
  void press(CZozivorView& view, const Pointer& at) override;
  void drag(CZozivorView& view, const Pointer& from, const Pointer& to) override;
  void release(CZozivorView& view, const Pointer& from, const Pointer& to) override;
  void cancel(CZozivorView& view) override;

 private:
  std::optional<std::size_t> handleAt(CZozivorView& view, const Pointer& at) const;
  Result apply(CZozivorView& view, const Pointer& from, const Pointer& to, double tolerance);
  void refresh(CZozivorView& view);

  TextId prompt_;
  EffectHandles handles_;
  std::optional<std::size_t> pulled_;
  ShownDrag shown_;
  Subscription changed_;
  Subscription selectionChanged_;
};

/// While the pick tool is in use, the handles of a selected effect are shown with its frame, and a
/// press on one is lent to the effect's own tool.
void addEffectCompanion(const ToolId& id, std::unique_ptr<EffectTool> (*make)());
template <class Tool>
void registerEffectTool(const ToolId& id) {
  registerTool<Tool>(id);
  addEffectCompanion(id, []() -> std::unique_ptr<EffectTool> { return std::make_unique<Tool>(); });
}

/// How steps grow, from -100 to 100, when the one in the middle lies at this part of the way; and
/// the other way round.
int accelerationFor(double middle);
double middleFor(int acceleration);

}  // namespace tools
