// What is printed, where, and on which paper.
#pragma once

#include "print/Printers.h"
#include "print/Sheets.h"
#include "windows/dialogs/CDialog.h"

/// Kept from one job to the next.
struct PrintSettings {
  enum class Range { all, current, selection, pages };

  /// Empty for a file.
  std::string printer;
  int copies = 1;
  bool isCollated = true;
  Range range = Range::all;
  std::string pages;
  print::SheetLayout layout;
};

class PrintDialog : public CDialog {
 public:
  PrintDialog(PrintSettings settings, int pageCount, bool hasSelection)
      : CDialog(7071),
        settings(std::move(settings)),
        pageCount_(pageCount),
        hasSelection_(hasSelection) {}
  PrintSettings settings;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  void showPrinters();
  void showPapers();
  void OnPaper();

  std::vector<print::Printer> printers_;
  int pageCount_;
  bool hasSelection_;
};
