// The macros that a drawing brings along. They stand in its file, and as long as nobody changes
// them they go back there as they came, whether they may run or not.
#pragma once

#include "module/macros/HostedProject.h"

class WVGDoc;

namespace macros {

class DocumentProject : public HostedProject {
 public:
  DocumentProject(WVBAApp& host, WVGDoc& document);

  static bool hasMacros(WVGDoc& document);

  /// After the drawing has been read again.
  void load();
  WVGDoc& document() const { return document_; }
  /// Macros that a newer program has written are kept, and can't be changed here.
  bool isLocked() const override { return isKeptAsItCame_; }
  std::string title() const override;
  bool save() override;

  void saveBegins() { staysKnown(); }

 protected:
  bool keep() override;
  ComPtr<IDispatch> self() override;
  const char* handlers() const override { return "Document"; }
  bool isOpenedByMacro() const override;

 private:
  WVGDoc& document_;
  bool isKeptAsItCame_ = false;
};

}  // namespace macros
