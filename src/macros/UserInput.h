// Lets a macro wait until the user has clicked into the drawing, or has dragged out an area there.
// Meanwhile all else works as ever.
//
//   CGetUserClick runner(document, std::chrono::seconds(10));
//   if (runner.Run() == UserAnswer::given) use(runner.first);
#pragma once

#include <chrono>
#include <optional>

#include "base/Event.h"
#include "base/Geometry.h"
#include "base/TextId.h"
#include "document/NodeTypes.h"
#include "windows/CWnd.h"

class WVGDoc;
class WVGView;

enum class UserAnswer { given = 0, cancelled = 1, timedOut = 2 };

class CVBAUserScriptCommandRunner {
 public:
  /// `cursor` is one of the numbers that macros know; without one the pointer stays as it is.
  CVBAUserScriptCommandRunner(WVGDoc& document, std::chrono::milliseconds timeLimit,
                              std::optional<int> cursor = {}, bool snaps = false);
  virtual ~CVBAUserScriptCommandRunner();
  CVBAUserScriptCommandRunner(const CVBAUserScriptCommandRunner&) = delete;

  /// The drawing may be closed meanwhile: that counts as cancelled.
  UserAnswer Run();

  /// Where the click was, or the area began.
  Point first;
  /// 1 for Shift, 2 for Ctrl, 4 for Alt, added up.
  int keys = 0;

 protected:
  /// A mouse message for the drawing, while it shows the page of the beginning. True: nobody else
  /// gets it.
  virtual bool TreatMouse(WVGView& view, const MSG& message) = 0;
  /// What the user is to do, for the status bar.
  virtual TextId prompt() const = 0;
  /// The wait is over, in the middle of a drag perhaps.
  virtual void letGo() {}
  void end(UserAnswer answer);
  Point placeOf(WVGView& view, const MSG& message) const;
  void noteKeys(const MSG& message);

 private:
  bool TreatMessage(const MSG& message);

  WVGDoc* document_;
  document::NodeId page_;
  std::chrono::milliseconds timeLimit_;
  std::optional<int> cursor_;
  bool snaps_;
  std::optional<UserAnswer> answer_;
  Subscription closing_;
};

class CGetUserClick : public CVBAUserScriptCommandRunner {
 public:
  using CVBAUserScriptCommandRunner::CVBAUserScriptCommandRunner;

 protected:
  bool TreatMouse(WVGView& view, const MSG& message) override;
  TextId prompt() const override;
};

class CGetUserArea : public CVBAUserScriptCommandRunner {
 public:
  CGetUserArea(WVGDoc& document, std::chrono::milliseconds timeLimit,
               std::optional<int> cursor = {}, bool snaps = false);
  ~CGetUserArea() override;

  Point second;

 protected:
  bool TreatMouse(WVGView& view, const MSG& message) override;
  TextId prompt() const override;
  void letGo() override;

 private:
  struct Band;
  std::unique_ptr<Band> band_;
};
