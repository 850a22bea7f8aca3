// A texture of the printer's language, with its five numbers.
#pragma once

#include "module/automation/FillSource.h"

class coVGPostScriptFill : public FillPart {
 public:
  explicit coVGPostScriptFill(FillSourcePtr source) : FillPart(type(), std::move(source)) {}
  static const com::Class& type();

  std::string name() const;
  /// Among all, from 1.
  int index() const;
  int property(int index) const;
  void setProperty(int index, int value);
  void setProperties(int first, int second, int third, int fourth, int fifth);
  /// By name or by place. Another one has its own first numbers.
  void select(const VARIANT& texture);

 private:
  fills::PrinterTexture texture() const { return as<fills::PrinterTexture>(); }
};

/// Fails when there is none.
const fills::PrinterTexture& printerTexture(const VARIANT& nameOrPlace);
