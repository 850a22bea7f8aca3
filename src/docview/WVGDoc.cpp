#include "module/docview/WVGDoc.h"

#include "module/app/WVGApp.h"
#include "module/docview/DocumentCommands.h"

WVGDoc::WVGDoc()
    : backup_(g_pVGApp->backups()), changes_(changed.listen([this](const Changed&) {
        backup_.changed(std::chrono::system_clock::now());
      })) {}

bool WVGDoc::OnSaveDocument(const std::string& path) {
  if (!CZozivorDoc::OnSaveDocument(path)) return false;
  backup_.saved(std::chrono::system_clock::now());
  return true;
}

void WVGDoc::SetModifiedFlag(bool modified) {
  CZozivorDoc::SetModifiedFlag(modified);
  const auto now = std::chrono::system_clock::now();
  modified ? backup_.changed(now) : backup_.saved(now);
}

const MessageMap& WVGDoc::GetMessageMap() const {
  static const auto map = [this] {
    DocumentCommands map(CZozivorDoc::GetMessageMap());
    addHistoryCommands(map);
    return map;
  }();
  return map;
}
