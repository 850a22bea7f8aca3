// What is published: pages of a drawing as they are at one moment, and how they become web pages.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "colour/Conversion.h"
#include "filters/Outgoing.h"

class WVGDoc;

namespace web {

/// Where things stand on a page. The numbers stand in drawings and settings.
enum class Layout {
  /// In the cells of a table.
  table = 0,
  /// One over the other.
  styles = 2,
  /// The whole page is one picture.
  picture = 3
};

enum class PictureFormat { jpeg = 0, gif = 1, png = 2 };

/// A format with its settings, as the user knows it by its name.
struct PictureChoice {
  PictureFormat format = PictureFormat::png;
  /// Of JPEG.
  int quality = 90;
  bool isInterlaced = false;

  friend bool operator==(const PictureChoice&, const PictureChoice&) = default;
};

struct WHTMLExportSettings {
  Layout layout = Layout::table;
  PictureChoice pictures;
  /// Of photographs, which become much smaller so; none where the user has said how pictures are.
  std::optional<PictureChoice> photographs;
  int dotsPerInch = 96;
  bool isSmooth = true;
  /// Empty space, in pixels, that parts a picture in two, and that is cut off its edges.
  int splittingSpace = 100;
  int edgeSpace = 4;
  /// Each page has a folder for its pictures, named after it. Otherwise all lie in this one, which
  /// is empty for the folder of the pages.
  bool hasFolderForEachPage = true;
  std::string pictureFolder;
  /// Bitmaps keep their own pixels instead of becoming a part of the page's picture; with the
  /// second as many as the page shows.
  bool keepsBitmaps = true;
  bool resamplesBitmaps = true;
  /// Those that follow files are published as these files.
  bool keepsLinkedFiles = false;
  bool textAsPicture = false;
  /// Edges of objects that lie closer to each other, in pixels, come to lie on one line of a table.
  int tolerance = 0;
  /// As far as their makers allow it.
  bool embedsFonts = true;
  /// Areas to click, in the page and in files for the server.
  bool hasClientMaps = true;
  bool hasServerMaps = false;
  bool areServerMapsCern = false;
  std::optional<colour::Rgb> link, activeLink, visitedLink;
  bool underlinesLinks = true;
  /// Places become named rules instead of standing with each element; text rules go to a file.
  bool hasNamedRules = false;
  bool hasStyleFile = false;
  /// Rollovers change under the pointer; otherwise they show their normal state.
  bool hasScripts = true;
  bool hasStatistics = false;
  std::string generator;
};

/// One that is to be written.
struct PageToPublish {
  document::NodeId page = document::noNode;
  /// Counted from 1.
  int number = 1;
  std::string title;
  /// Never a path.
  std::string fileName;
  /// Names and contents of META entries.
  std::vector<std::pair<std::string, std::string>> entries;
};

/// A picture, whatever it is called: its page, its edges there, and which of several in one place.
using PictureId = std::tuple<document::NodeId, int, int, int, int, int>;

struct Publication {
  /// All of it, or some of its objects.
  filters::Outgoing drawing;
  /// With the whole pictures as soon as it is written.
  filters::Seen seen = {};
  std::vector<PageToPublish> pages;
  /// File names of all pages of the drawing, by their place: links lead there.
  std::vector<std::string> fileNames;
  WHTMLExportSettings settings;
  std::shared_ptr<const colour::Conversion> colours = colour::Conversion::plain();
  double sharpestMitre = display::Look().sharpestMitre;
  /// What the user has changed for single pictures.
  struct OwnPicture {
    /// Without folder and ending; empty for the usual one.
    std::string name;
    std::optional<PictureChoice> choice;
  };
  std::map<PictureId, OwnPicture> ownPictures;

  void showOnly(std::vector<document::NodeId> objects);
};

/// Where the program's settings keep whether rollovers change.
constexpr const char* scriptsKey = "Web Export";
constexpr const char* scriptsName = "Scripts";

/// What the preferences of the drawing and of the program say.
WHTMLExportSettings settingsOf(const WVGDoc& document);

/// Of the drawing as it is now, with what its preferences say.
Publication publicationOf(WVGDoc& document);

/// Whether two pages of these names would write files of the same names: for their pictures, styles
/// or statistics.
bool shareFiles(const std::string& page, const std::string& other);

/// The name of a page's file: what the user has given it, as far as it is a plain name, or one made
/// of the drawing's name. No two pages get the same.
std::vector<std::string> fileNamesOf(const WVGDoc& document);

}  // namespace web
