// The drawings that are open, the pages of a drawing and the layers of a page, as lists for macros.
// None keeps anything: each call looks at what is there now.
#pragma once

#include "module/automation/coVGPeer.h"

std::vector<WVGDoc*> openDrawings();
/// A page, a layer or a shape.
ComPtr<IDispatch> objectOf(const std::shared_ptr<BoundDrawing>& drawing, WNodeHandle node);

class coVGDocuments : public com::Object {
 public:
  coVGDocuments() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const { return coVGPeer::instance(); }
  /// Counted from 1, or by the name.
  ComPtr<coVGDocument> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
};

class coVGPages : public DocumentBound {
 public:
  explicit coVGPages(std::shared_ptr<BoundDrawing> drawing)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();
  bool isOfWhole() const override { return true; }

  ComPtr<coVGPeer> application() const { return coVGPeer::instance(); }
  ComPtr<coVGDocument> parent() const { return documentObject(document()); }
  /// Counted from 1; 0 is the master page, which is neither counted nor listed.
  ComPtr<coVGPage> item(int index) const;
  ComPtr<com::Items> each() const;
  int count() const;
};

class coVGLayers : public com::Object {
 public:
  explicit coVGLayers(ComPtr<coVGPage> page) : Object(type()), page_(std::move(page)) {}
  static const com::Class& type();
  void checkAlive() const override { page_->checkAlive(); }

  ComPtr<coVGPeer> application() const { return coVGPeer::instance(); }
  ComPtr<coVGPage> parent() const { return page_; }
  /// By name, or by place: the foremost is 1.
  ComPtr<coVGLayer> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  /// Counted from 1.
  int placeOf(const coVGLayer& layer) const;
  /// Null when no layer has this name.
  ComPtr<coVGLayer> find(const std::string& name) const;

 private:
  std::vector<document::NodeId> layers() const;
  ComPtr<coVGLayer> bound(document::NodeId layer) const;

  ComPtr<coVGPage> page_;
};
