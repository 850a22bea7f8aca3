// Finds out beside the user's work whether links lead anywhere: files on the disk, and pages on
// their servers.
#pragma once

#include <chrono>
#include <list>
#include <optional>

#include "base/Threads.h"
#include "document/PictureLinks.h"
#include "module/links/Links.h"
#include "windows/CWnd.h"
#include "windows/controls/RowModel.h"

namespace links {

struct LinkQuestion {
  RowId row = topRow;
  Link link;
  /// Of an object that follows a file: that file as the drawing knows it.
  std::optional<document::PictureLink> known = {};
};

struct LinkAnswer {
  /// The row may have got another link since.
  LinkQuestion question;
  LinkState state = LinkState::unchecked;
};
/// Posted to the window that has asked, as answers come in, and the other one when all are done.
constexpr MessageWith<std::vector<LinkAnswer>> linksAnswered{0x0403};
constexpr UINT WM_LINKCHECKDONE = 0x0402;

/// Whether servers are asked, and how old their last answers may be.
struct ServerQuestions {
  bool areAsked = false;
  std::chrono::minutes interval{};
};

class LinkCheck {
 public:
  /// Those that are running go on.
  void start(HWND asker, std::vector<LinkQuestion> questions, const ServerQuestions& servers);
  /// What was not answered yet stays unchecked.
  void cancel();
  bool isRunning() const;

 private:
  std::list<Task<bool>> tasks_;
};

/// Of what can be seen without asking anybody.
LinkState stateOfFile(const std::string& path);
LinkState stateOfFollower(const document::PictureLink& known);

}  // namespace links
