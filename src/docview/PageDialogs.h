// The dialogs of the page commands. They only ask: the command that opened one does the rest.
#pragma once

#include <string>

#include "module/docview/PaperBoxes.h"
#include "names/dialogs/DeletePages.h"
#include "names/dialogs/GoToPage.h"
#include "names/dialogs/InsertPages.h"
#include "names/dialogs/RenamePage.h"
#include "names/dialogs/ResizePage.h"
#include "windows/dialogs/CDialog.h"

/// Pages are counted from 1.
class WGotoPageDialog : public CDialog {
 public:
  WGotoPageDialog(int page, int pages) : CDialog(dialogs::goToPage), page(page), pages_(pages) {}
  int page;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  int pages_;
};

class WRenamePageDialog : public CDialog {
 public:
  explicit WRenamePageDialog(std::string name)
      : CDialog(dialogs::renamePage), name(std::move(name)) {}
  std::string name;

 protected:
  void DoDataExchange(CDataExchange& dx) override;
};

class WDeletePageDialog : public CDialog {
 public:
  WDeletePageDialog(int page, int pages)
      : CDialog(dialogs::deletePages), first(page), last(page), pages_(pages) {}
  int first;
  int last;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnRange();
  /// Neither page can pass the other.
  void fitRanges();

  int pages_;
};

class WResizePageDialog : public CDialog {
 public:
  /// Measured as the rulers of the active drawing.
  WResizePageDialog(std::int32_t width, std::int32_t height)
      : WResizePageDialog(dialogs::resizePage, width, height) {}
  std::int32_t width;
  std::int32_t height;

 protected:
  WResizePageDialog(int templateId, std::int32_t width, std::int32_t height)
      : CDialog(templateId),
        width(width),
        height(height),
        boxes_(*this, {dialogs::ResizePage::paperList, dialogs::ResizePage::boxWidth,
                       dialogs::ResizePage::boxHeight, dialogs::ResizePage::portrait,
                       dialogs::ResizePage::landscape}) {}

  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void OnSize() { boxes_.takeSize(); }
  /// The height is told in the unit of the width.
  void OnUnit();
  void OnPaper() { boxes_.takePaper(); }
  void OnTurn(UINT way) { boxes_.turn(way == dialogs::ResizePage::landscape); }

  PaperBoxes boxes_;
};

class WInsertPageDialog : public WResizePageDialog {
 public:
  WInsertPageDialog(const WResizePageDialog& size, int page, int pages)
      : WResizePageDialog(dialogs::insertPages, size.width, size.height),
        page(page),
        pages_(pages) {}
  int count = 1;
  int page;
  bool before = false;

 protected:
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  int pages_;
};
