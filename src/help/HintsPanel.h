// Tells beside the drawing what the tool in use can do with what is selected. The words are those
// of the manual.
#pragma once

#include "framework/WDrawDockPPage.h"
#include "module/app/HelpTopics.h"

constexpr GUID hintsPanel = "5f0a6f7c-3c1b-4b57-9a0e-7d6f2f8f3a11"_guid;

class HintsPanel : public WDrawDockPPage {
 public:
  HintsPanel();
  ~HintsPanel() override;

  /// Short tasks of a tool are no news to panels, so the panel that is open looks by itself.
  static void followWork();

 protected:
  const MessageMap& GetMessageMap() const override;
  void Refresh() override;

 private:
  void OnLink();

  std::optional<PlaceInManual> shown_;
};
