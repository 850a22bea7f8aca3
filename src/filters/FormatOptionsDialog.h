// What can be chosen about a format before a file of it is written, and what it will not hold. The
// dialog shows those controls whose properties the format's options have.
#pragma once

#include "filters/Filter.h"
#include "windows/dialogs/CDialog.h"

class FormatOptionsDialog : public CDialog {
 public:
  /// OK changes the options of the request.
  FormatOptionsDialog(const filters::Filter& filter, const filters::WriteRequest& request,
                      std::string losses);

  /// Whether the user would see any control.
  bool hasChoices() const;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

 private:
  bool offers(std::string_view property) const;
  bool hasLooks() const;
  int valueOf(std::string_view property) const;
  void initializeSize();
  void initializeColours();
  /// Shows the size in pixels that a resolution makes.
  void showSize(double dotsPerInch);
  void OnResolution();
  void OnWidth();
  void OnHeight();
  void OnJpeg();
  /// Many colours need no dithering.
  void OnColours();

  const filters::Filter& filter_;
  IDispatch& options_;
  std::string losses_;
  /// What is painted; empty when a picture is written as it is.
  Rect area_;
  /// The box in which the user has said the size; the others follow from it, also the next time.
  int told_ = 0;
  /// The value of each line in the list of colours.
  std::vector<int> colourValues_;
};
