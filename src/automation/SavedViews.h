// The views that the user has saved in a drawing, as macros know them.
#pragma once

#include "document/SavedViews.h"
#include "module/automation/coVGPage.h"

class coVGDocument;
class coVGViews;

/// By its place in the list, from 0 on.
class coVGView : public DocumentBound {
 public:
  coVGView(std::shared_ptr<BoundDrawing> drawing, std::size_t place)
      : DocumentBound(type(), std::move(drawing)), place_(place) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<coVGViews> parent() const;
  std::string name() const { return view().name; }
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

  std::size_t place_;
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
};
