#include "module/automation/Workspaces.h"

#include "base/Strings.h"
#include "framework/WWorkspaceManager.h"
#include "module/automation/coVGPeer.h"
#include "module/frame/CMainFrame.h"
#include "names/texts/customise.h"
#include "names/texts/macros.h"

namespace {

WWorkspaceManager& manager() {
  auto* const frame = dynamic_cast<CMainFrame*>(AfxGetMainWnd());
  if (!frame) throw com::Error(E_FAIL);
  return frame->GetWorkspaceManager();
}

}  // namespace

void coVGWorkspace::checkAlive() const {
  const std::vector<std::string> names = manager().names();
  if (std::ranges::find(names, name_) == names.end()) failAsGone();
}
ComPtr<coVGPeer> coVGWorkspace::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGWorkspaces> coVGWorkspace::parent() const {
  return makeCom<coVGWorkspaces>();
}
bool coVGWorkspace::isDefault() const {
  return name_ == loadString(texts::workspaceStandard);
}
bool coVGWorkspace::isActive() const {
  return name_ == manager()._GetCurrentWorkspaceName();
}
void coVGWorkspace::activate() {
  need(manager()._SetCurrentWorkspace(name_));
}

ComPtr<coVGPeer> coVGWorkspaces::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGWorkspace> coVGWorkspaces::item(const VARIANT& index) const {
  const std::vector<std::string> names = manager().names();
  if (index.type() != VT_BSTR) {
    needWithin("Index", index.toInteger(), 1, int(names.size()));
    return makeCom<coVGWorkspace>(names[std::size_t(index.toInteger()) - 1]);
  }
  const auto found = std::ranges::find(names, index.toText());
  if (found == names.end()) com::fail(E_INVALIDARG, texts::automationNoWorkspace, {index.toText()});
  return makeCom<coVGWorkspace>(*found);
}
ComPtr<com::Items> coVGWorkspaces::each() const {
  return com::itemsOf(manager().names(),
                      [&](const std::string& name) { return makeCom<coVGWorkspace>(name); });
}
int coVGWorkspaces::count() const {
  return int(manager().names().size());
}

const com::Class& coVGWorkspace::type() {
  using W = coVGWorkspace;
  using com::property;
  static const com::Class type("Workspace",
                               {
                                   property("Application", &W::application, "", com::unchecked),
                                   property("Parent", &W::parent),
                                   property("Name", &W::name, "", com::isDefault),
                                   property("Description", &W::description),
                                   property("Default", &W::isDefault),
                                   property("Active", &W::isActive),
                                   com::method("Activate", &W::activate, "", com::ungrouped),
                               });
  return type;
}

const com::Class& coVGWorkspaces::type() {
  using W = coVGWorkspaces;
  using com::property;
  static const com::Class type("Workspaces",
                               {
                                   property("Application", &W::application),
                                   property("Parent", &W::application),
                                   property("Item", &W::item, "Index", com::isDefault),
                                   property("_NewEnum", &W::each),
                                   property("Count", &W::count),
                               });
  return type;
}
