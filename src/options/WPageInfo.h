// What the pages for paper, layout and background change together, in one step that can be undone.
#pragma once

#include "document/LabelTemplates.h"
#include "document/operations/Pages.h"
#include "windows/controls/WNumbox.h"
#include "windows/dialogs/CPropertySheet.h"

struct WPageInfo {
  IDrawPageSetupData setup;
  LabelSheet labels;
  /// For sizes in pixels, across and up.
  Resolution resolution, resolutionUp;
  bool addsFrame = false;

  /// How boxes show lengths in the unit of the pages.
  NumberFormat lengths(double lowest, double highest) const {
    return {.range = {lowest, highest},
            .unit = setup.horizontalUnits,
            .resolution = resolution,
            .units = units::lengths()};
  }

  /// Whether the drawing would stay as it is.
  bool IsEqual(const WPageInfo& other) const;

  bool isForLabels() const;
  /// The pages become labels.
  void useLabel(const LabelTemplate& label);
  /// On normal paper the last one that there was; without a size when there was none.
  LabelTemplate label() const;
  /// The paper is again what it was before the labels.
  void useNormalPaper();

  /// The sheet that the layout divides into pages, all of one size.
  struct Paper {
    std::int32_t width = 0, height = 0;
  };
  Paper paper() const;
  /// Drawings that have divided an envelope may go on with it.
  bool canHaveLayout() const;
  /// Normal paper of another size; labels have theirs from their sheet.
  void usePaper(const Paper& paper);
  /// The paper stays, and the pages become as large as their part of it.
  void useLayout(int layout);
  /// The paper becomes as large as pages of this size need.
  void resizePages(std::int32_t width, std::int32_t height);

 private:
  /// What the pages were like that became labels.
  std::int32_t widthBefore_ = 0, heightBefore_ = 0;
  bool hadFacingPages_ = false;
  std::int32_t labelWidth_ = 0, labelHeight_ = 0;
};

/// A page that changes some of it. The last one that takes its values after OK changes the drawing.
class WSPageInfoPageBase : public CPropertyPage {
 public:
  using CPropertyPage::CPropertyPage;

 protected:
  const MessageMap& GetMessageMap() const override;
  bool OnInitDialog() override;
  void OnOK() override;

  /// Once for each of them, as soon as the page is seen.
  void tellOfDamaged(const std::vector<std::string>& files);

  WPageInfo& GetPageInfo() const;
  /// The rulers of the drawing get it, too.
  void chooseUnit(Unit unit);
  /// Their page may have got another one since this was seen.
  void followRulers();
  /// Labels are all of one size: those that are chosen already can be left.
  bool canBeLabels() const;

 private:
  struct Shared;
  void OnTellOfDamaged();

  std::shared_ptr<Shared> shared_;
  /// One a line.
  std::string damaged_;
};
