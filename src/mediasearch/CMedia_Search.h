// The page of the scrapbook on which the user looks for pictures by words. It shows what is looked
// for, or what was found, a page at a time.
#pragma once

#include "folders/Errand.h"
#include "medialibrary/RunSearch.h"
#include "module/mediasearch/SearchProfile.h"
#include "module/scrapbook/FolderView.h"

class CMedia_Search : public CDialog {
 public:
  CMedia_Search();
  ~CMedia_Search() override;

  void RunSearch(const std::string& keywords);
  void ShowCriteria(bool show);

  const medialibrary::Libraries& libraries() const { return libraries_; }
  scrapbook::FolderView& files() { return *files_; }

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool PreTranslateMessage(MSG& message) override;

 private:
  struct Inbox;

  void readLibraries();
  void OnLibraries();
  void showLibraries();
  void showKinds();
  void OnLibraryTicked();
  void OnKindTicked();
  void OnSearch();
  void OnMore();
  void OnDetails();
  void OnOptions();
  void find();
  void showPage(std::size_t page);
  std::size_t pageCount() const;
  void showState();

  mediasearch::SearchProfile profile_;
  medialibrary::Libraries libraries_;
  std::shared_ptr<Inbox> inbox_;
  Errand reading_;
  bool isReady_ = false;
  Subscription made_, discs_;
  std::vector<Subscription> watched_;

  medialibrary::WSearchQuery query_;
  std::shared_ptr<const medialibrary::ResultList> results_;
  std::size_t page_ = 0;
  std::unique_ptr<scrapbook::FolderView> files_;
};
