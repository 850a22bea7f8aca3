// What the objects of macros stand for: a drawing, or a node in it. Each may be gone when a macro
// comes back to it; that is tested before every call. Derive from one of the two, and offer members
// by rows as com/Automation.h shows.
#pragma once

#include <map>
#include <memory>
#include <optional>

#include "com/Automation.h"
#include "com/Events.h"
#include "com/Turn.h"
#include "document/CTransactionMgr.h"
#include "document/WNodeHandle.h"
#include "module/docview/AutomationSettings.h"
#include "module/macros/INubixCmn_ObjectImpl.h"

class WVGDoc;

/// How many tenths of a micrometre make one of the units that macros count in.
double GetUnitFactor(std::int32_t unit, double dotsPerInch = 0);

/// A drawing as macros know it, shared by all objects that stand for parts of it.
class BoundDrawing final : public com::Steps, public std::enable_shared_from_this<BoundDrawing> {
 public:
  explicit BoundDrawing(WVGDoc& document);
  /// Made when a macro first asks; gone with the drawing.
  static std::shared_ptr<BoundDrawing> of(WVGDoc& document);

  /// Null once it was closed.
  WVGDoc* document = nullptr;
  com::Lent<AutomationSettings> settings{{}, com::Leaves::whatItHasSet};
  AutomationSettingsStack savedSettings;
  com::WEventSinkList events;
  /// What plug-ins keep with it.
  const ComPtr<INubixCmn_ObjectImpl> shared = makeCom<INubixCmn_ObjectImpl>(events);
  /// That of the drawing itself; it goes when the drawing does.
  ComPtr<IDispatch> object;
  /// The same for its pages, its properties and their like: one of each, so `Is` compares.
  template <class Part, class... More>
  ComPtr<Part> part(const More&... more) {
    ComPtr<IDispatch>& known = parts_[&Part::type()];
    if (!known) known = makeCom<Part>(shared_from_this(), more...);
    return ComPtr<Part>(static_cast<Part*>(known.get()));
  }

  /// Places count from the corner of the page on which the object lies, or else of the active one.
  com::Units units(document::NodeId object = document::noNode) const;
  /// The place from which macros and rulers count. It stays when a macro comes to its end.
  void setOrigin(Point origin);
  std::shared_ptr<com::Steps> steps() { return document ? shared_from_this() : nullptr; }

  /// About which a macro wants several objects to be turned together, from then on until its end.
  /// Nothing for their middle.
  com::Lent<std::optional<Point>> rotationCentre{std::nullopt, com::Leaves::nothing};

  /// The user had it open with changes that are in no file when macros opened it: only he gives
  /// them up.
  com::Lent<bool> holdsUsersChanges{false, com::Leaves::nothing};

  /// One object for each node, as long as a macro holds it: so `Is` compares.
  std::map<document::NodeId, IDispatch*> objects;

  /// The drawing has been read from that file again. Those of other programs number their objects
  /// anew, so nothing that a macro holds stands for the same any more.
  void readAgain(const std::string& file);
  int readings() const { return readings_; }

 private:
  void StartGroup() override;
  void EndGroup() override;

  int readings_ = 0;
  std::map<const com::Class*, ComPtr<IDispatch>> parts_;
};

class DocumentBound : public com::Object {
 public:
  void checkAlive() const override;
  com::Units units() const override {
    return drawing_ ? drawing_->units(measuredWith()) : com::Units();
  }
  std::shared_ptr<com::Steps> steps() const override {
    return drawing_ ? drawing_->steps() : nullptr;
  }

  /// Null for an empty range of shapes, which may belong to any.
  const std::shared_ptr<BoundDrawing>& drawing() const { return drawing_; }
  /// Only after checkAlive().
  WVGDoc& document() const { return *drawing_->document; }

 protected:
  DocumentBound(const com::Class& type, std::shared_ptr<BoundDrawing> drawing) : Object(type) {
    bindTo(std::move(drawing));
  }

  /// The object by whose page its places count.
  virtual document::NodeId measuredWith() const { return document::noNode; }

  void bindTo(std::shared_ptr<BoundDrawing> drawing) {
    drawing_ = std::move(drawing);
    reading_ = drawing_ ? drawing_->readings() : 0;
  }
  /// Whether it stands for the drawing alone, and for nothing in it.
  virtual bool isOfWhole() const { return false; }

 private:
  std::shared_ptr<BoundDrawing> drawing_;
  int reading_ = 0;
};

/// A node, and the one object that stands for it as long as a macro holds that.
class KnownNode {
 public:
  KnownNode(BoundDrawing& drawing, WNodeHandle node, IDispatch& object);
  ~KnownNode();
  KnownNode(const KnownNode&) = delete;

  const WNodeHandle node;

 private:
  BoundDrawing& drawing_;
  const IDispatch& object_;
};

class NodeBound : public DocumentBound {
 public:
  void checkAlive() const override;

  /// Without one of its own it stands for the layer that the user works on.
  WNodeHandle node() const;
  const document::Node& data() const;
  /// For operations, which work on it without selecting it.
  document::Nodes subject() const { return {node()}; }
  /// A component works on it, and says what it gives back (Components.h).
  VARIANT customCommand(const std::string& component, const VARIANT& command,
                        const VARIANT& parameters);

 protected:
  NodeBound(const com::Class& type, std::shared_ptr<BoundDrawing> drawing, WNodeHandle node)
      : DocumentBound(type, std::move(drawing)), known_(*this->drawing(), node, *this) {}

  document::NodeId measuredWith() const override { return known_.node.GetStaticID(); }

 private:
  KnownNode known_;
};

/// The object that a macro holds already, or a new one.
template <class Type>
ComPtr<Type> boundTo(const std::shared_ptr<BoundDrawing>& drawing, WNodeHandle node) {
  if (!node) return nullptr;
  const auto known = drawing->objects.find(node.GetStaticID());
  if (known != drawing->objects.end()) return ComPtr<Type>(static_cast<Type*>(known->second));
  return makeCom<Type>(drawing, node);
}

/// What a class offers: the rows of all its groups.
std::vector<com::Row> joined(std::initializer_list<std::vector<com::Row>> groups);

/// How far from a line a place still lies on it. Below 0 it is what a click reaches.
double hitReach(const IDispatch& self, const WVGDoc* document, double tolerance);

// What a macro can catch.

/// When an operation did not happen.
void need(const Result& result);
void needWithin(std::string_view name, int value, int lowest, int highest);
void needPositive(std::string_view name, std::int32_t length);
[[noreturn]] void failAsGone();
/// Refuses what is no number.
void needFinite(std::initializer_list<double> values);
/// Degrees; whole turns are left out.
Angle angleOf(double degrees);
/// Refuses places and lengths that no drawing has.
std::int32_t inRange(std::int64_t units);

/// Drawings keep their resolution in thousandths of dots per metre.
int dotsPerInch(double resolution);
/// What is not given stays as it is.
void setDotsPerInch(WVGDoc& document, std::optional<int> across, std::optional<int> up);
