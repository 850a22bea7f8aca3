// Asks under which name, in which format and with what a drawing is saved. It changes nothing in
// the drawing: all that the user has chosen is in its answer.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "windows/dialogs/CFileDialog.h"

class CComboBox;

struct SaveChoice {
  std::string path;
  /// By the user or a macro, for this one save; otherwise the drawing goes where it always goes.
  bool isNamedAnew = false;
  int filter = 0;
  /// Only where the user was asked for them; otherwise the drawing keeps its own.
  std::optional<std::string> keywords = {};
  std::optional<std::string> notes = {};
  /// 0 none, 1 small, 5 medium, 10 large.
  int thumbnailSize = 0;
  bool onlySelection = false;
  bool keepsMacros = true;
  bool keepsProfile = true;
};

/// The longer side of a thumbnail of that size.
int thumbnailPixels(int size);
/// The sizes as a list to choose from, with one of them chosen.
void fillThumbnailSizes(CComboBox& list, int size);
int thumbnailSizeIn(const CComboBox& list);

class WFltSaveDlg : public CFileDialog {
 public:
  /// What the drawing has, so that there is something to choose.
  struct Offers {
    bool selection = false;
    bool macros = false;
  };

  WFltSaveDlg(SaveChoice choice, Offers offers);

  const SaveChoice& choice() const { return choice_; }

 protected:
  void OnInitDone() override;
  void OnTypeChange() override;
  bool OnFileNameOK(const std::vector<std::string>& paths) override;

 private:
  class Page : public CDialog {
   protected:
    const MessageMap& GetMessageMap() const override;
  };

  /// Those that the chosen type has.
  void enableOptions();

  SaveChoice choice_;
  Offers offers_;
  /// Of each of the types.
  std::vector<int> filters_;
  Page page_;
  /// The user's thumbnail size, while patterns show theirs.
  std::optional<int> sizeOfOthers_;
  /// Where the user was before he chose a template.
  std::string folderOfOthers_;
};
