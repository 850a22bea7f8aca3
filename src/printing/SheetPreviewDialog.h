// A dialog that shows the sheets of a print job, one at a time. Its file has a label for the
// picture (200), one for what it is (201), and buttons for the sheet before and the next (202,
// 203). With a list (204) it shows single inks, too.
#pragma once

#include "folders/Errand.h"
#include "module/printing/Printing.h"
#include "print/SheetPicture.h"
#include "windows/dialogs/CDialog.h"

class SheetPreviewDialog : public CDialog {
 protected:
  SheetPreviewDialog(int templateId, const PrintDescription& described)
      : CDialog(templateId), description(described) {}

  const MessageMap& GetMessageMap() const override;

  /// Shows the sheets, or why there are none; and answers the same.
  Result showSheets(const Outcome<print::Job>& job, const print::Stock& stock);
  const std::vector<print::Sheet>& sheets() const { return sheets_; }

  const PrintDescription& description;

 private:
  void turn(int by);
  /// After the hand has come to rest: a large drawing takes a while.
  void paintSoon();
  void paint();
  /// Pages that are made from files come when these have been read.
  struct Painted {
    int number = 0;
    PixelSize room = {};
    double scale = 1;
    std::shared_ptr<const raster::Picture> sheet = {};
    /// Of a job for a press.
    std::shared_ptr<const std::vector<print::PlatePicture>> plates = {};
  };
  static constexpr MessageWith<Painted> painted{0x0475};
  void show(const Painted& picture);
  void listPlates();
  /// The ink that is chosen, or all.
  void showPlate();
  std::string captionOf(const print::Sheet& sheet) const;

  print::Job job_;
  std::vector<print::Sheet> sheets_;
  int shown_ = 0;
  int paintings_ = 0;
  Painted painted_;
  Errand painting_;
};
