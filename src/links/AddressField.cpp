// The address that the selected objects lead to, on the bar.

#include "document/operations/WebAddresses.h"
#include "module/docview/DocumentCommands.h"
#include "module/frame/PropertyFields.h"
#include "module/links/LinkCommands.h"
#include "names/commands.h"
#include "tools/base/Creation.h"

namespace links {

namespace {

// Asked by the field's state as well as by setAddress, so what is disabled is also refused.
bool canLead(const WVGDoc& document) {
  const WSelectionInfo& info = document.GetSelectionInfo();
  return info.HasSelection() && !info.HasGuideline() && !info.HasInternetObject();
}

/// Empty where the objects differ.
std::string sharedAddress() {
  const WVGDoc* const document = GetActiveVGDoc();
  std::optional<std::string> shared;
  if (!document) return {};
  for (const document::NodeId id : document->selection().ids()) {
    const std::string address = document::webAddressOf(*document->version().find(id)).address;
    // For the first object value_or compares the address with itself, so it passes. After "a" and
    // "a", a "b" ends the search. An empty address counts like any other: "" and "a" differ too.
    if (shared.value_or(address) != address) return {};
    shared = address;
  }
  return shared.value_or("");
}

void setAddress(const std::string& address) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  // An unchanged text makes no update. Where the objects differ the field is empty, and leaving it
  // so keeps their different addresses.
  if (!document || !canLead(*document) || address == sharedAddress()) return;
  tools::report(LogUrlUpdate(*document, {.address = address}));
}

}  // namespace

void registerAddressField(WCmnUI_FrameWrkMgr& frame) {
  constexpr int width = 220;
  // The field reads through sharedAddress and writes through setAddress; it holds no address of
  // its own.
  frame.registerFields(cmd::linkAddress,
                       {framework::TextField{.label = {.text = "", .icon = "link"},
                                             .width = width,
                                             .text = &sharedAddress,
                                             .change = &setAddress}});
}

void addAddressState() {
  addCommands<WVGDoc>([](DocumentCommands& map) {
    map.update(cmd::linkAddress,
               [](WVGDoc& document, CCmdUI& ui) { ui.Enable(canLead(document)); });
  });
}

}  // namespace links
