// Pictures and files of the drawing that the user is working on in other programs. Each time he
// saves there, the drawing takes what is new as one step.
#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "base/Files.h"
#include "module/docview/WVGDoc.h"

namespace links {

class OutsideEditing : public CWnd {
 public:
  static OutsideEditing& instance();

  /// A picture, or a file of another program. The user is asked first: the drawing may come from
  /// anybody.
  void begin(const WNodeHandle& object);
  /// Without a question: what the program has just made itself.
  void open(const WNodeHandle& object);
  bool isOpen(const WNodeHandle& object) const;
  /// Something was saved there that the drawing has not taken over yet.
  bool hasNews(const WNodeHandle& object) const;

  /// Looks whether something was saved. Also called by its own clock.
  void look();
  /// Before the drawing is closed: takes what was saved up to now. False when the user would rather
  /// end his work in the other programs first.
  bool mayEnd(const WVGDoc& document);

 private:
  struct Edit;

  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
  static void take(const std::shared_ptr<Edit>& edit);

  std::vector<std::shared_ptr<Edit>> edits_;
};

}  // namespace links
