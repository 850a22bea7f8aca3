/*
 * Puts a drawing together with its helpers for files, backup, long work and undo, and ties them to
 * its events. A change or a raised modified flag reaches the backup with the present time; a
 * lowered flag tells it of a save. Commands find their handlers in one table, built at first use
 * and shared by the drawings. Whether the drawing is busy follows from a counter of guards and
 * from the thread host.
 */
#include "module/docview/WVGDoc.h"

#include "base/Strings.h"
#include "module/app/News.h"
#include "module/app/WVGApp.h"
#include "module/docview/DocumentCommands.h"
#include "module/docview/ProgressStack.h"
#include "module/docview/WDrawingInfo.h"
#include "module/docview/WSmartDupMan.h"
#include "module/docview/WTransactionManagerUser.h"
#include "module/docview/WVGView.h"
#include "module/docview/files/DocumentFile.h"
#include "module/docview/tasks/DocThreadHost.h"
#include "module/selection/SelectionRules.h"
#include "module/states/ShapingPick.h"
#include "module/states/TargetPicking.h"
#include "names/texts/start.h"
#include "tools/base/Creation.h"

WVGDoc::WVGDoc()
    : operations_(std::make_unique<DocThreadHost>(*this)),
      file_(std::make_unique<DocumentFile>(*this)),
      backup_(g_pVGApp->backups()),
      changes_(changed.listen(
          [this](const Changed&) { backup_.changed(std::chrono::system_clock::now()); })),
      statistics_(makeCom<WDrawingInfo>()),
      progress_(std::make_unique<ProgressStack>()),
      smartDupMan_(std::make_unique<WSmartDupMan>(*this)),
      user_(std::make_unique<WTransactionManagerUser>()) {
  GetTransactionMgr()->SetUser(user_.get());
  news_ = news().follow(*this);
}

WVGDoc::~WVGDoc() {
  // The base and its transaction manager outlive the members of this class. Without this the
  // manager would keep a pointer to user_ after that is gone.
  GetTransactionMgr()->SetUser(nullptr);
  news_.reset();
}

bool WVGDoc::IsExclusiveOperationRunning() const {
  // A counter and not a flag, so that guards may nest: with two alive, the end of one leaves 1 and
  // the drawing stays busy.
  return exclusiveOperations_ > 0 || operations_->IsDocThreadHostBusy();
}

WDrawingInfo& WVGDoc::GetDrawingStatistics() const {
  statistics_->Gather(version());
  return *statistics_;
}

WVGDoc* GetActiveVGDocIfIdle() {
  WVGDoc* const document = GetActiveVGDoc();
  return document && !document->IsExclusiveOperationRunning() ? document : nullptr;
}

void WVGDoc::SetModifiedFlag(bool modified) {
  CZozivorDoc::SetModifiedFlag(modified);
  const auto now = std::chrono::system_clock::now();
  modified ? backup_.changed(now) : backup_.saved(now);
}

const MessageMap& WVGDoc::GetMessageMap() const {
  static const auto map = [this] {
    DocumentCommands map(CZozivorDoc::GetMessageMap());
    addArrangeCommands(map);
    addCloneCommands(map);
    addEditCommands(map);
    addHistoryCommands(map);
    addLayerCommands(map);
    addObjectCommands(map);
    addOverprintCommands(map);
    addPageCommands(map);
    addPreferenceCommands(map);
    addShapingCommands(map);
    addTargetCommands(map);
    addShapingPicks(map);
    addToolSettingCommands(map);
    addTransformCommands(map);
    addPropertyBarCommands(map);
    addFeatureCommands(map);
    // These ask the handlers that are there already.
    addEditStates(map);
    addSelectionRules(map);
    return map;
  }();
  return map;
}

std::string WVGDoc::pageName(int page) const {
  const std::string& own = version().pages()[page]->name();
  // The index counts from 0, the shown number from 1: index 2 without a name gives the word and
  // "3".
  return own.empty() ? loadString(texts::pageWord) + std::to_string(page + 1) : own;
}
