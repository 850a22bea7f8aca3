// What the panel of the object's properties shows: a section for each thing that can be said about
// what is selected. Every feature adds the sections of its own objects. Most are rows of the fields
// that bars have too:
//
//   registerPropertyPage({.number = propertiesOf::shape + 7, .caption = texts::barSpiral,
//                         .suits = &isSpiral, .rows = {{cmd::spiralTurns}, {cmd::spiralGrowth}}});
#pragma once

#include "base/TextId.h"
#include "framework/Fields.h"
#include "framework/WDrawDockPPage.h"

class WSelectionInfo;

/// Sections stand in the order of their numbers.
namespace propertiesOf {

/// First what there is with nothing selected too, so that it keeps its place.
constexpr int outline = 0;
constexpr int fill = 1;
constexpr int transparency = 2;
constexpr int style = 3;
constexpr int geometry = 4;
constexpr int measures = 5;
/// Of shapes that components make, one for each component.
constexpr int firstOfComponents = 10;
constexpr int lastOfComponents = 29;
/// From here on each kind of object has one of its own, by features.
constexpr int shape = 30;
constexpr int text = 50;
constexpr int bitmap = 60;
constexpr int effect = 70;
/// What can be said of any object.
constexpr int object = 100;
constexpr int textWrap = 101;
/// Why nothing can be changed.
constexpr int locked = 102;
/// Of the page, while nothing is selected.
constexpr int webPage = 110;

}  // namespace propertiesOf

struct PropertyRow {
  UINT command = 0;
  /// Where the caption of the command says too much.
  TextId label = {};
  /// Stand in the same row.
  std::vector<UINT> more = {};
  /// What no bar shows. Asked when the section is made.
  std::function<std::vector<framework::Field>()> fields = {};
};

struct PropertyPage {
  /// Names it.
  int number = 0;
  TextId caption;
  /// Without a drawing there are none.
  std::function<bool(const WSelectionInfo&)> suits = {};
  std::vector<PropertyRow> rows = {};
  /// For what rows cannot show. It looks again by WDrawDockPPage::Refresh.
  std::function<std::unique_ptr<WDrawDockPPage>()> make = {};
  /// In place of the caption, for what is not the program's.
  std::string title = {};
};

void registerPropertyPage(PropertyPage page);
void withdrawPropertyPage(int number);

/// Those that suit what is selected in the active drawing.
std::vector<const PropertyPage*> GetPropertyPages();
