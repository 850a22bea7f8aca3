// The window that stays open beside the drawing and leads through what a search has found. There is
// one at a time. It looks again whenever the drawing has changed since, so what is deleted or
// undone meanwhile is never shown.
#pragma once

#include "base/Event.h"
#include "module/finding/FoundObjects.h"
#include "module/finding/Replacement.h"
#include "windows/dialogs/WTrackingDlg.h"

class CFRWFindPage : public WTrackingDlg {
 public:
  CFRWFindPage();

  /// With the first object selected.
  static void OpenFindPage(const CFindInfo& info);
  /// For objects that a replacement would change; of the selected ones alone if the user wants so.
  static void OpenFindPage(const finding::Replacement& replacement, bool inSelection);
  /// Null while it is closed.
  static CFRWFindPage* GetFindPage();
  static bool IsFindPageOpen() { return GetFindPage() != nullptr; }
  /// In this run of the program; a search forgets it.
  static const std::optional<finding::Replacement>& lastReplacement();
  /// Null while something is replaced.
  const CFindInfo* search() const { return replacement_ ? nullptr : &info_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override { OnFindNext(); }
  void OnCancel() override;

 private:
  enum class Way { forwards, backwards };

  void begin();
  void showMode();
  void OnFindNext() { step(Way::forwards); }
  void OnFindPrevious() { step(Way::backwards); }
  void OnSelectAllFound();
  void OnEditSearch();
  void OnReplace();
  void OnReplaceAll();

  /// Null without a drawing. Brings what was found up to date.
  WVGDoc* look();
  void forget();
  std::size_t countOfOwnContainers(const WVGDoc& document) const;
  /// The first object on the active page, or on one behind it.
  std::size_t firstFromHere() const;
  finding::ObjectTest test(const document::Version& version) const;
  void step(Way way);
  void show(WVGDoc& document, document::NodeId object);
  bool hasPrevious() const { return !found_.objects.empty() && (!isShown_ || place_ > 0); }
  void tellPlace();
  void tell(const std::string& answer);
  void tellOfReach(std::string answer);
  void tellReplaced(const finding::Replaced& replaced);

  CFindInfo info_;
  std::optional<finding::Replacement> replacement_;
  bool isInSelection_ = false;

  /// The drawing in which was searched last, and how it was then.
  WNodeHandle searched_;
  std::optional<document::Version> version_;
  finding::FoundObjects found_;
  /// Containers that the user has opened. The search opens and closes those in them.
  std::size_t openBefore_ = 0;
  /// By the search, in whichever drawing: they stay open for the user to work in, and are no limit
  /// for what is found next.
  document::Nodes opened_;
  /// What was selected when the search began.
  std::vector<document::NodeId> scope_;
  /// The object that is shown lies here; or else the next one, and none is shown.
  std::size_t place_ = 0;
  bool isShown_ = false;
  /// That the search has shown; on another one it goes on from there.
  document::NodeId page_ = document::noNode;
  Subscription closedHeard_;
};
