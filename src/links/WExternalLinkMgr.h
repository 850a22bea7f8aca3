// The panel with all links of the drawing: tells good ones from broken ones, and mends them.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/links/LinkCheck.h"
#include "module/links/LinkList.h"
#include "windows/controls/CRowsCtrl.h"

namespace links {

class WExternalLinkMgr : public WDrawDockPPage {
 public:
  static constexpr GUID id = "687241b9-d7af-425d-ad8e-f93482890e3a"_guid;
  /// Null when the user has not opened it.
  static WExternalLinkMgr* present();

  WExternalLinkMgr();

  const LinkList& shown() const { return *rows_; }
  bool isChecking() const { return check_.isRunning(); }
  void StopChecking() { check_.cancel(); }
  /// Looks whether their files have changed, such as in the program from which the user comes.
  void RefreshLinkedBitmaps();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void Refresh() override;

 private:
  CRowsCtrl& list() const;
  /// Null unless exactly one is chosen.
  const LinkList::Entry* chosen() const;
  /// The objects of all chosen links that are in such a state: those that follow files, and symbols
  /// of libraries.
  document::Nodes followers(std::optional<LinkState> state = {}) const;
  document::Nodes symbols(std::optional<LinkState> state = {}) const;
  document::Nodes objectsOf(bool (*isWanted)(const Link& link),
                            std::optional<LinkState> state) const;

  void check(const std::vector<RowId>& rows, const ServerQuestions& servers);
  void OnAnswers(std::vector<LinkAnswer>& answers);

  void OnSelect();
  void OnOpen();
  void OnEmbed();
  void OnUpdate();
  void OnFix();
  void OnRefreshList();
  void OnCheckAgain();
  void OnProperties();
  void showPictureSize();

  std::shared_ptr<LinkList> rows_ = std::make_shared<LinkList>();
  LinkCheck check_;
};

}  // namespace links
