// The actions of a frame, an object or a state of a rollover. Nothing of the drawing changes before
// OK.
#pragma once

#include "module/movies/ActionLists.h"
#include "panels/ColourComboBox.h"
#include "windows/dialogs/CDialog.h"

class WBehaviorsDlg : public CDialog {
 public:
  WBehaviorsDlg(WVGDoc& document, const movies::ActionOwner& owner);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void showTitle();
  /// Nothing while none is selected.
  BEHAVIORITEM* selected();

  void OnActionSelChange();
  void OnListSelChange();
  void OnWayChange();
  void OnBrowse();
  void OnAddOrUpdate() { takeAction(); }
  /// False when it can't be, and the user has heard why.
  bool takeAction();
  void OnDeleteEntry();
  void OnMoveUp() { move(-1); }
  void OnMoveDown() { move(1); }
  void move(int places);

  /// The list with one of its entries selected; -1 for none.
  void showList(int selection);
  /// The fields that the action has, with its values.
  void showAction(const BEHAVIORITEM& action);
  void showFields();
  void UpdateListButtons();
  BEHAVIORITEM actionInFields();
  void showLinkLook();
  movies::LinkLook linkLookInFields();
  panels::ColourComboBox colourBox(int control);
  void chooseColour(int control, colour::Colour& colour);
  std::vector<std::string> choicesFor(movies::Content field);
  int shownFrame() const;
  std::vector<std::string> loadedMovies() const;

  WVGDoc& document_;
  movies::ActionOwner owner_;
  BEHAVIOR_LIST_PROP list_;
  /// What the fields show.
  BEHAVIORITEM shown_;
  /// The user has picked it, and not added it yet.
  bool isChosen_ = false;
  /// As it was, but for the colours, which are the chosen ones.
  movies::LinkLook link_;
};

namespace movies {

/// Asks the user, and changes the drawing.
void EditActions(WVGDoc& document, const ActionOwner& owner);

}  // namespace movies
