// The page of the drawing on the web: its title, its file and what it says to search engines.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/dockers/WebPage.h"

class WCtrlContainerList;
struct NMGRID;

class WMetaPropPage : public WDrawDockPPage {
 public:
  WMetaPropPage();

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;
  void Refresh() override;

 private:
  WCtrlContainerList& list();
  void showEntries();
  /// What the controls hold.
  WebPage typed();
  /// At once, or when the user applies what he has set in the panel around it.
  void change();
  void apply();

  void OnTitle();
  void OnFileName();
  LRESULT OnKey(NMGRID& pressed);

  /// The page that the controls show. What is typed belongs to it, wherever the user is now.
  WNodeHandle page_;
  WebPage shown_;
  std::function<void()> waiting_;
};
