// Moves, turns, scales, flips, skews and projects the selection by typed values, with copies, in
// the plane that the view draws on.
#pragma once

#include <array>
#include <optional>

#include "module/technical/FieldPanel.h"
#include "module/technical/PlaneTransforms.h"
#include "names/dialogs/ExactTransformation.h"

class WTechnicalTransformationDocker : public FieldPanel {
 public:
  enum class Page { move, rotate, scale, flip, skew, project };
  /// With all pages, or with one alone.
  explicit WTechnicalTransformationDocker(std::optional<Page> only = {})
      : FieldPanel(dialogs::exactTransformation), only_(only) {}

  /// The page that was used last.
  static Page page();
  static void setPage(Page page);
  /// When the program starts. What the user sets then goes for all drawings until it ends.
  static void beginAnew();

 protected:
  bool OnInitDialog() override;
  void Refresh() override;
  void apply() override;
  void onButton(UINT control) override;

 private:
  Page shown() const { return only_.value_or(page()); }
  void bindMove();
  void bindChanges();
  void bindProjection();
  void bindCentre();

  std::optional<Page> only_;
  // Looked up once for all fields that show it, and only while these can be seen: among thousands
  // of bodies that takes a while.
  std::optional<technical::AlongAxis> axis_;
  /// From the drawing's origin.
  RealPoint centre_;
};
