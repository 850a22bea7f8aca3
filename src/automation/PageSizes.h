// The sizes of paper by name, as macros know them.
#pragma once

#include "document/PaperTypes.h"
#include "module/automation/coVGPeer.h"

class coVGPageSizes;

class coVGPageSize : public com::Object {
 public:
  explicit coVGPageSize(std::string name) : Object(type()), name_(std::move(name)) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPageSizes> parent() const;
  bool isBuiltIn() const;
  const std::string& name() const { return name_; }
  /// Upright, in the unit of the program.
  double width() const;
  void setWidth(double width);
  double height() const;
  void setHeight(double height);
  int index() const;
  void remove();
  /// Each can be turned.
  bool isFixed() const { return false; }
  kvtUnit unit() const;

 private:
  const document::PaperType& paper() const;
  void resize(double width, double height);

  std::string name_;
};

class coVGPageSizes : public com::Object {
 public:
  coVGPageSizes() : Object(type()) {}
  static const com::Class& type();

  ComPtr<coVGPeer> application() const { return coVGPeer::instance(); }
  int count() const;
  ComPtr<coVGPageSize> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  ComPtr<coVGPageSize> add(const std::string& name, double width, double height);
};
