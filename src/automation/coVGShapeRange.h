// Shapes of one drawing in an order: a list that a macro fills, and one block for operations.
#pragma once

#include <unordered_set>

#include "module/automation/ShapeSearch.h"
#include "module/automation/coVGShape.h"

class coVGShapeRange : public ShapeMembers {
 public:
  /// An empty one belongs to the drawing of the first shape that it gets.
  explicit coVGShapeRange(std::shared_ptr<BoundDrawing> drawing = {},
                          std::vector<document::NodeId> members = {}, bool isSelection = false);
  static const com::Class& type();
  /// An empty one has nothing that could be gone.
  void checkAlive() const override {
    if (!members_.empty()) ShapeMembers::checkAlive();
  }
  document::Nodes subject() const override;

  // The list: coVGShapeRange.cpp. A deleted shape keeps its place, since undo can bring it back.

  ComPtr<coVGPeer> application() const;
  /// By its place, counted from 1, or by name; null for what is not there.
  ComPtr<coVGShape> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const { return int(members_.size()); }
  /// The selection stands for all that is selected.
  void add(ComPtr<coVGShape> shape);
  void addRange(ComPtr<coVGShapeRange> other);
  void remove(int index);
  void removeRange(ComPtr<coVGShapeRange> other);
  void removeAll();
  void deleteItem(int index);
  /// Counted from 1; 0 for a shape that is not there.
  int indexOf(ComPtr<coVGShape> shape) const;
  ComPtr<coVGShapeRange> range(const com::Rest& list) const;
  ComPtr<coVGShapeRange> all() const;
  ComPtr<coVGShapeRange> allExcluding(const com::Rest& list) const;
  ComPtr<coVGShapeRange> reversed() const;

  // What is for ranges alone: RangeLooks.cpp.

  template <bool on>
  void setLock() {
    lock(on);
  }
  void applyFillOf(ComPtr<coVGFill> fill);
  void applyOutlineOf(ComPtr<coVGOutline> outline);
  /// What their fill or outline as one can do; an empty range has nothing to do.
  template <auto apply, class... Arguments>
  void onFill(Arguments... arguments);
  template <auto apply, class... Arguments>
  void onOutline(Arguments... arguments);
  /// What the clones take over from their masters again, by bits: fill, outline, form, place, and
  /// which colours of a bitmap are hidden.
  void restoreCloneLinks(int parts);
  ComPtr<coVGShapeRange> convertOutlineToObject();

 protected:
  document::NodeId measuredWith() const override {
    return members_.empty() ? document::noNode : members_.front();
  }
  double factorOf(std::int64_t wanted, std::int64_t present) const override;
  Afterwards parted() const override { return Afterwards::asBefore; }
  void take(const document::Nodes& shapes) override;

 private:
  static std::vector<com::Row> listRows();
  static std::vector<com::Row> rangeLookRows();

  void add(const std::shared_ptr<BoundDrawing>& drawing,
           const std::vector<document::NodeId>& shapes);
  std::vector<document::NodeId> named(const com::Rest& list) const;

  coVGShape::Way wayToEach() const {
    return isSelection_ ? coVGShape::Way::bySelection : coVGShape::Way::amongOthers;
  }

  std::vector<document::NodeId> members_;
  /// Until a macro adds others.
  bool isSelection_ = false;
  std::unordered_set<document::NodeId> known_;
};

/// All that is selected, in its order.
ComPtr<coVGShapeRange> selectedShapes(const std::shared_ptr<BoundDrawing>& drawing);
/// What a macro names: shapes and ranges themselves, or names and numbers of those on the active
/// page.
ComPtr<coVGShapeRange> listedShapes(const std::shared_ptr<BoundDrawing>& drawing,
                                    const com::Rest& list);
