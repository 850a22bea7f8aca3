// A panel of sections, one below the other under headings. A section has rows of the fields that
// bars have too, or it is a page drawn in Qt Designer. The panel's own drawing has a QWidget named
// "sections" with a layout, where they stand, and may have a QScrollArea around that.
#pragma once

#include "framework/Fields.h"
#include "framework/WDrawDockPPage.h"
#include "framework/WaitingChanges.h"

namespace framework {

class Actions;
class SectionPart;

struct SectionRow {
  /// Where it is empty, the caption of the first command.
  std::string label;
  /// Their fields stand in the row; those without any are buttons.
  std::vector<UINT> commands;
  /// Further ones, which no bar shows.
  std::vector<Field> fields = {};
};

struct Section {
  /// Names it.
  int number = 0;
  std::string caption;
  std::vector<SectionRow> rows = {};
  std::function<std::unique_ptr<WDrawDockPPage>()> make = {};
};

}  // namespace framework

class WSectionPanel : public WDrawDockPPage {
 public:
  explicit WSectionPanel(int templateId);
  ~WSectionPanel() override;

  /// Those that were there before stay as they are.
  void SetSections(const std::vector<framework::Section>& sections);
  std::vector<int> sections() const;
  /// The page of a section; null for one of rows.
  WDrawDockPPage* page(int section) const;
  /// Brings it into sight. False when it is not there.
  bool ShowSection(int section);
  /// Those of its fields.
  framework::WaitingChanges& waiting() { return waiting_; }
  /// What a page calls when the user has changed something in its own controls. `apply` follows at
  /// once or, in a panel whose changes wait, when he applies them.
  static std::function<void()> letWait(const WDrawDockPPage& page, std::function<void()> apply);

  /// Pages hear what the panel hears.
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

 protected:
  /// Enter is for the page in which it was pressed.
  void OnOK() override;

 private:
  framework::SectionPart* find(int section) const;
  void noteSight();
  void keepSight();

  framework::WaitingChanges waiting_;
  /// Behind the buttons of the sections.
  std::unique_ptr<framework::Actions> actions_;
  std::vector<std::unique_ptr<framework::SectionPart>> parts_;
  /// The sections that the user last brought into sight, and how far below the upper edge.
  std::vector<std::pair<int, int>> inSight_;
  /// How far down the panel was moved for them.
  int movedTo_ = 0;
};
