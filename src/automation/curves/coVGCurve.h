// A path for macros: that of a shape, or one that they build and make a shape of later.
#pragma once

#include "module/automation/Bound.h"
#include "module/automation/curves/NumberedPath.h"

class coVGDocument;
class coVGNodeRange;
class coVGNodes;
class coVGSegments;
class coVGSubPath;
class coVGSubPaths;

class coVGCurve : public com::Object {
 public:
  /// Whose path it is: its own; the one that a shape was drawn with, or shows; what cuts a bitmap
  /// out, or all of the bitmap.
  enum class Source { own, shape, shown, crop, frame };
  /// What a macro wants to do: some can only be read, or keep as many subpaths as they have.
  enum class Use { read, edit, select, restructure, choose };

  /// Without a drawing it measures in tenths of a micrometre.
  explicit coVGCurve(std::shared_ptr<BoundDrawing> drawing = {}, geometry::Path path = {});
  coVGCurve(std::shared_ptr<BoundDrawing> drawing, WNodeHandle node, Source source);
  /// One of its own, made from another.
  coVGCurve(const coVGCurve& other, geometry::Path onPage);
  static const com::Class& type();
  void checkAlive() const override;
  com::Units units() const override {
    return drawing_ ? drawing_->units(measuredWith()) : com::Units();
  }
  std::shared_ptr<com::Steps> steps() const override {
    return drawing_ ? drawing_->steps() : nullptr;
  }

  // What macros see.

  double length() const;
  ComPtr<coVGSubPaths> subPaths();
  ComPtr<coVGNodes> nodes();
  ComPtr<coVGSegments> segments();
  /// Also when there is nothing in it.
  bool isClosed() const;
  void setClosed(bool on);
  /// The nodes that are chosen for editing.
  ComPtr<coVGNodeRange> selection();
  void clearSelection();
  /// It begins there with the first segment that is appended.
  ComPtr<coVGSubPath> createSubPath(com::X x, com::Y y);
  void reverse();
  /// 0 outside, 1 on the line, 2 inside. A negative size stands for what a click reaches.
  int hitBy(com::X x, com::Y y, double hotArea) const;
  int hitOn(const geometry::Path& onPage, Point place, double hotArea) const;
  void bindTo(ComPtr<coVGDocument> document);
  ComPtr<coVGCurve> copy() const;
  void assign(ComPtr<coVGCurve> source);
  void append(ComPtr<coVGCurve> source);
  ComPtr<coVGSubPath> appendElements(const VARIANT& elements, bool isClosed, int count);
  VARIANT elements() const;
  /// Answers how many subpaths these are.
  int setElements(const VARIANT& elements, int count);

  // For what belongs to it.

  std::shared_ptr<const NumberedPath> path() const;
  /// On the page of another object, as far from the corner as on its own.
  geometry::Path pathFor(const std::shared_ptr<BoundDrawing>& drawing,
                         document::NodeId object) const;
  void mustAllow(Use use) const;
  /// With no node enabled, as functions that change nodes want it.
  geometry::Path pathToChange(Use use) const;
  /// One undoable step. A shape whose path is empty goes.
  Result write(geometry::Path path);
  void keep(geometry::Path path) { need(write(std::move(path))); }
  bool isSameAs(const coVGCurve& other) const;
  /// The nodes that are chosen for editing are those that are enabled.
  void choose(const geometry::Path& marked);
  geometry::Path chosen() const;
  bool isChosen(std::size_t point) const;
  /// The room on the page that a part of its path takes, drawn with the outline of the shape.
  Rect drawnBox(const geometry::Path& part) const;

  const std::shared_ptr<BoundDrawing>& drawing() const { return drawing_; }
  WNodeHandle node() const { return node_; }
  int referencePoint() const;
  /// Effects give the shape another form: the path is the one that they are put on.
  bool isBent() const;

 private:
  const document::Node& data() const;
  void countOnActivePage();
  document::NodeId measuredWith() const {
    return source_ == Source::own ? page_ : node_.GetStaticID();
  }

  std::shared_ptr<BoundDrawing> drawing_;
  WNodeHandle node_;
  Source source_ = Source::own;
  /// For which one of its own was made.
  document::NodeId page_ = document::noNode;
  std::shared_ptr<const geometry::Path> own_;
};
