#include "module/docview/WVGDoc.h"

#include "base/Strings.h"
#include "document/operations/Pages.h"
#include "module/app/WVGApp.h"
#include "module/docservices/DocumentFile.h"
#include "module/docview/DocumentCommands.h"
#include "module/selection/SelectionRules.h"
#include "module/states/TargetPicking.h"
#include "tools/base/Creation.h"

WVGDoc::WVGDoc()
    : file_(std::make_unique<DocumentFile>(*this)),
      backup_(g_pVGApp->backups()),
      changes_(changed.listen(
          [this](const Changed&) { backup_.changed(std::chrono::system_clock::now()); })) {}

WVGDoc::~WVGDoc() = default;

void WVGDoc::SetModifiedFlag(bool modified) {
  CZozivorDoc::SetModifiedFlag(modified);
  const auto now = std::chrono::system_clock::now();
  modified ? backup_.changed(now) : backup_.saved(now);
}

const MessageMap& WVGDoc::GetMessageMap() const {
  static const auto map = [this] {
    DocumentCommands map(CZozivorDoc::GetMessageMap());
    addArrangeCommands(map);
    addClipboardCommands(map);
    addEditCommands(map);
    addExchangeCommands(map);
    addFileCommands(map);
    addHistoryCommands(map);
    addLayerCommands(map);
    addPageCommands(map);
    addPreferenceCommands(map);
    addPrintCommands(map);
    addShapingCommands(map);
    addTargetCommands(map);
    addToolSettingCommands(map);
    addTransformCommands(map);
    addTextFormatCommands(map);
    addTextObjectCommands(map);
    addSelectionRules(map);
    return map;
  }();
  return map;
}

void WVGDoc::GoToPage(int page) {
  const std::vector<const document::Node*> pages = version().pages();
  if (page < 0 || page >= int(pages.size())) return;
  TreeMgr()->ClearSel();
  tools::report(LogPageCleanupDesktop(*this, handle(*pages[page])));
}

std::string WVGDoc::pageName(int page) const {
  const std::string& own = version().pages()[page]->name();
  return own.empty() ? loadString(29591) + std::to_string(page + 1) : own;
}
