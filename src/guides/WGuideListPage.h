// The guidelines of the active page by their values: to add, change and delete them. The drawing
// shows that at once, and gets all of it as one step when the user says OK.
#pragma once

#include <vector>

#include "document/Recipe.h"
#include "document/WNodeHandle.h"
#include "module/frame/TryOut.h"
#include "names/dialogs/GuideListPage.h"
#include "windows/dialogs/CPropertySheet.h"

class WVGDoc;

class WGuideListPage : public CPropertyPage {
 public:
  explicit WGuideListPage(WVGDoc& document);

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  bool OnSetActive() override;
  bool OnKillActive() override;
  void OnOK() override;

 private:
  struct Entry {
    document::GuidelineRecipe guideline;
    /// None for a new one.
    WNodeHandle node;
    /// The other point that the user has typed, or where the line leaves the paper.
    Point second;
    /// By the user, and the drawing doesn't know of it yet.
    bool isChanged = false;
  };
  /// What the boxes say.
  struct Typed {
    document::GuidelineRecipe guideline;
    Point second;
  };

  void OnSelect();
  void OnMode();
  void OnAdd();
  void OnModify();
  void OnRemove();
  void OnRemoveKind();
  void OnRemoveAll();

  bool isByTwoPoints() const;
  void prepareBoxes();
  void fill(int chosen);
  std::string textOf(const document::GuidelineRecipe& guideline) const;
  /// Nothing for two points that are one.
  std::optional<Typed> typed() const;
  bool isThere(const document::GuidelineRecipe& guideline) const;
  void put(Entry entry);
  template <class Test>
  void removeIf(Test isMeant);
  /// The user has changed something.
  void show();
  void write();
  /// Other pages of the options make and delete guidelines too.
  void followDrawing();
  Entry entryOf(const document::GuidelineRecipe& guideline, const WNodeHandle& node) const;

  WVGDoc& document_;
  std::vector<Entry> entries_;
  document::Nodes removed_;
  /// While the page is in front.
  TryOut shown_;
};
