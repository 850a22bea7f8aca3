#include "module/docview/WVGDoc.h"

#include "module/docview/DocumentCommands.h"

const MessageMap& WVGDoc::GetMessageMap() const {
  static const auto map = [this] {
    DocumentCommands map(CZozivorDoc::GetMessageMap());
    addHistoryCommands(map);
    return map;
  }();
  return map;
}
