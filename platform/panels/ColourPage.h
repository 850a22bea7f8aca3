// One colour: by pointing, by its components in any of the usual models, or from a palette.
#pragma once

#include "fills/Screen.h"
#include "panels/BoundPage.h"
#include "panels/ColourField.h"
#include "panels/PaletteChooser.h"

namespace panels {

class ColourPage : public BoundPage {
 public:
  /// No colour begins as black. With a screen, the user can change that of a spot colour.
  explicit ColourPage(const colour::Colour& before, std::optional<fills::Screen> screen = {});
  /// The same controls, drawn in another way.
  ColourPage(int layout, const colour::Colour& before, std::optional<fills::Screen> screen = {});

  /// The user has chosen a colour by a double click.
  std::function<void()> onDone;
  /// The colour is that of a palette or a style: another look is a new one for the same ink.
  bool definesInk = false;

  const colour::Colour& colour() const { return colour_; }
  /// From elsewhere, while the page is shown.
  void setColour(const colour::Colour& colour);
  /// The user has not come to the end yet: he is pointing, or holds an arrow.
  bool isDragging() const {
    return field_.isDragging() || isStepping() || palettes_.swatches.held();
  }
  /// Colours of the palette can be dragged onto objects.
  void letDragTo(ColourUser& user) { palettes_.swatches.user = &user; }
  const std::optional<fills::Screen>& screen() const { return screen_; }

 protected:
  void bind() override;
  void showRest() override;

 private:
  /// The colour in the model that is shown; of an ink, how it looks at its full strength.
  colour::Colour components() const;
  /// An ink of the user's own stays that ink.
  void setLook(const colour::Colour& look);
  /// What is pointed at or known by its number is another colour. Things that were printed in an
  /// ink would look like it there, and still come out in that ink.
  void chooseLook(const colour::Colour& look);
  void take(const colour::Colour& colour);
  void bindComponent(int component);
  void bindInk();
  void bindPalettes();
  void addToPalette();

  colour::Colour before_;
  colour::Colour colour_;
  std::optional<fills::Screen> screen_;
  /// The place of the model in the list.
  int model_ = 0;
  ColourField field_;
  PaletteChooser palettes_{colour_};
};

}  // namespace panels
