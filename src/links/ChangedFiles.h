// Files that the drawing follows become others while the user works with other programs. He hears
// of it when he comes back, and may have what is new at once.
#pragma once

#include <optional>
#include <set>
#include <tuple>

#include "base/Threads.h"
#include "module/links/LinkedObjects.h"

namespace links {

class ChangedFiles : public CWnd {
 public:
  static ChangedFiles& instance();

  /// Beside the user's work: drawings may be large, and disks slow.
  void look(const WVGDoc& document);

 private:
  LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;
  void offer(const std::vector<ChangedFile>& changed);

  /// The root of the drawing that is looked through.
  WNodeHandle drawing_;
  std::optional<Task<std::vector<ChangedFile>>> task_;
  /// Each state of a file is offered once.
  std::set<std::tuple<const document::DocumentKey*, std::string, std::int64_t, std::int64_t>> told_;
};

}  // namespace links
