// Where an exported file goes, in which format, and how much of the drawing is in it.
#pragma once

#include <vector>

#include "module/docview/files/Exporting.h"
#include "windows/dialogs/CFileDialog.h"

class ExportFileDialog : public CFileDialog {
 public:
  /// It begins as the last export ended. With `asksForRange` the user chooses that too.
  ExportFileDialog(WVGDoc& document, std::vector<const filters::Filter*> filters,
                   bool asksForRange);

  const filters::Filter& filter() const { return *filters_[std::size_t(type)]; }
  ExportRange range() const { return range_; }
  /// Whether selected objects end where the page does; asked for animations, whose parts fly in
  /// from outside.
  bool cropsToPage() const { return cropsToPage_; }

 protected:
  void OnInitDone() override;
  void OnTypeChange() override;
  void OnTypeNamed() override;
  bool OnFileNameOK(const std::vector<std::string>& paths) override;

 private:
  std::vector<const filters::Filter*> filters_;
  class RangePage : public CDialog {
   public:
    explicit RangePage(ExportFileDialog& dialog) : dialog_(dialog) {}

   protected:
    const MessageMap& GetMessageMap() const override;

   private:
    ExportFileDialog& dialog_;
  };
  void enableCropping();

  RangePage page_{*this};
  bool hasPages_;
  bool hasSelection_;
  ExportRange range_ = ExportRange::allPages;
  bool cropsToPage_ = false;
};
