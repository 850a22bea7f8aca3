// The hatches that the program offers, and the user's own.
#pragma once

#include "module/automation/coVGFill.h"

class coVGHatchFills;
namespace fills {
struct HatchLibrary;
}

/// One that is looked up by its place at each call.
class coVGHatchLibrary : public DocumentBound {
 public:
  /// Counted from 0.
  coVGHatchLibrary(std::shared_ptr<BoundDrawing> drawing, std::size_t place)
      : DocumentBound(type(), std::move(drawing)), place_(place) {}
  static const com::Class& type();

  std::string name() const;
  std::string description() const;
  int index() const { return int(place_) + 1; }
  bool isCurrent() const;
  void makeCurrent();
  ComPtr<coVGHatchFills> hatches();

  const fills::HatchLibrary& library() const;

 private:
  std::size_t place_;
};

/// Copies: what is changed in one changes nothing here.
class coVGHatchFills : public com::Object {
 public:
  explicit coVGHatchFills(ComPtr<coVGHatchLibrary> library)
      : Object(type()), library_(std::move(library)) {}
  static const com::Class& type();
  void checkAlive() const override { library_->checkAlive(); }

  /// By place, counted from 1, or by name.
  ComPtr<coVGFill> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  /// Null when there is none.
  ComPtr<coVGFill> find(const std::string& name) const;

 private:
  ComPtr<coVGHatchLibrary> library_;
};

class coVGHatchLibraries : public DocumentBound {
 public:
  explicit coVGHatchLibraries(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();

  ComPtr<coVGHatchLibrary> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  ComPtr<coVGHatchLibrary> find(const std::string& name) const;
  ComPtr<coVGHatchLibrary> current() const;
  /// That which comes with the program.
  ComPtr<coVGHatchLibrary> technical() const;
};
