// What components offer to macros: objects for the program and for drawings, and commands for what
// lies in them.
#pragma once

#include "com/plugins/INubixCmn_Component.h"
#include "module/automation/Bound.h"

class coVGPeer;

/// Core components first. What they offer is one of IDrawComponentAutomation::Offer, or several.
std::vector<IDrawComponentAutomation*> componentsOffering(unsigned offer);
/// Which macros can name.
std::vector<const com::Class*> classesOfComponents();
/// Null when there is none of that name.
IDrawComponentAutomation* componentCalled(std::string_view name, unsigned offer);

/// Of the program, or of a drawing. It looks at each call which components there are.
class coVGComponents : public DocumentBound {
 public:
  explicit coVGComponents(std::shared_ptr<BoundDrawing> drawing = nullptr)
      : DocumentBound(type(), std::move(drawing)) {}
  static const com::Class& type();
  void checkAlive() const override;

  ComPtr<coVGPeer> application() const;
  ComPtr<IDispatch> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
  /// Whether it offers anything to macros at all.
  bool isInstalled(const std::string& name) const;

 private:
  unsigned offer() const;
  std::vector<IDrawComponentAutomation*> members() const;
  ComPtr<IDispatch> objectOf(IDrawComponentAutomation& component) const;
};
