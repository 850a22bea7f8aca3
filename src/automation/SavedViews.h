// The views that the user has saved in a drawing, as macros know them.
#pragma once

#include "document/SavedViews.h"
#include "module/automation/coVGPage.h"

class coVGDocument;
class coVGViews;

/// By its name, which no other one has.
class coVGView : public DocumentBound {
 public:
  coVGView(std::shared_ptr<BoundDrawing> drawing, std::string name)
      : DocumentBound(type(), std::move(drawing)), name_(std::move(name)) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGViews> parent() const;
  std::string name() const { return name_; }
  void setName(const std::string& name);
  com::X originX() const;
  void setOriginX(com::X x);
  com::Y originY() const;
  void setOriginY(com::Y y);
  template <auto part>
  bool flag() const {
    return view().*part;
  }
  template <auto part>
  void setFlag(bool on) {
    change([on](document::SavedView& view) { view.*part = on; });
  }
  ComPtr<coVGPage> page() const;
  void setPage(ComPtr<coVGPage> page);
  double zoom() const;
  void setZoom(double percent);
  void activate();
  void remove();

 private:
  document::SavedView view() const;
  void change(const std::function<void(document::SavedView&)>& change);

  /// In the list of those that are there now, or behind its end.
  std::size_t place() const;

  std::string name_;
};

class coVGViews : public DocumentBound {
 public:
  explicit coVGViews(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGDocument> parent() const;
  ComPtr<coVGView> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  /// Of what the window shows.
  ComPtr<coVGView> add(const std::string& name);

 private:
  ComPtr<coVGView> bound(std::size_t place) const;
};
