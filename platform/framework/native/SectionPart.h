// A section of a panel: its heading, and below it rows of fields and buttons, or a page.
#pragma once

#include <QLabel>

#include "framework/WSectionPanel.h"
#include "framework/native/Actions.h"
#include "framework/native/FieldControls.h"

class QVBoxLayout;
class WCmnUI_MDIFrameWnd;

namespace framework {

class SectionPart {
 public:
  /// It stands in `place`; `panel` is the parent of its page.
  SectionPart(const Section& section, WSectionPanel& panel, QWidget& place, Actions& actions);
  ~SectionPart();
  SectionPart(const SectionPart&) = delete;
  SectionPart& operator=(const SectionPart&) = delete;

  int number() const { return number_; }
  QWidget& frame() const { return *frame_; }
  /// Null for a section of rows.
  WDrawDockPPage* page() const { return page_ && *page_ ? page_.get() : nullptr; }
  const std::vector<QLabel*>& labels() const { return labels_; }
  void refresh() const;

 private:
  void addRows(const std::vector<SectionRow>& rows, QVBoxLayout& column, Actions& actions);
  QWidget* contentOf(const SectionRow& row, const Command& command, WCmnUI_MDIFrameWnd& frame,
                     Actions& actions);

  int number_;
  WaitingChanges& waiting_;
  QWidget* frame_;
  std::vector<FieldControl> controls_;
  std::vector<QLabel*> labels_;
  std::unique_ptr<WDrawDockPPage> page_;
};

}  // namespace framework
