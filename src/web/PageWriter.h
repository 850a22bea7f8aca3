// Makes one web page of one page of a drawing.
#pragma once

#include <map>
#include <set>
#include <tuple>

#include "module/web/ApartObjects.h"
#include "module/web/ClickAreas.h"
#include "module/web/PageImage.h"
#include "module/web/Publishing.h"
#include "module/web/TextMarkup.h"

namespace web {

class PageWriter {
 public:
  PageWriter(const Publication& publication, const PageLinks& links, const PageToPublish& page,
             OutputFolder& folder, const Progress& progress);

  Outcome<PageReport> write();

 private:
  PageImage render(const filters::Seen& seen, const std::vector<document::NodeId>& apart) const;
  /// None where a colour does, or white paper.
  std::optional<display::Decoration> backgroundPicture() const;
  /// Of the whole page, to lie behind everything.
  Result writeBackground();
  std::vector<PixelRect> partsOf(const PageImage& image) const;

  /// All pictures of the page at once, on as many threads as there are.
  Result writeParts(const PageImage& image, const std::vector<PixelRect>& parts,
                    const std::vector<ClickArea>& areas);
  /// What a text in a picture says to those who cannot see it.
  static void addWords(const document::Node& text, std::string& known);
  /// What can be read so in each part of the page's picture.
  std::vector<std::string> wordsIn(const std::vector<PixelRect>& parts) const;
  /// Where they lie in the page's picture.
  std::vector<PixelRect> photographs() const;
  /// `image` shows what lies behind them.
  Result writeObjects(const PageImage& image, const std::vector<ClickArea>& areas);
  /// Whether an object has no link itself, but lies on something that answers the pointer.
  bool leavesPointer(const ApartObject& object, const std::vector<ClickArea>& areas);
  Result writeFonts();

  struct NewPicture {
    raster::ImagePtr image;
    std::string bytes;
    PictureChoice choice;
    /// By the user, for this one.
    bool isChosen = false;
    std::string name;
    PictureId id;
  };
  /// Photographs get the format that suits them, unless the user has chosen one.
  Result writeBytes(NewPicture& picture, bool mayBePhotograph) const;
  /// Its address in the page.
  Outcome<std::string> keep(NewPicture picture);
  Outcome<std::string> keepPicture(const raster::ImagePtr& image, const PixelRect& place,
                                   bool mayBePhotograph = false);
  /// Of a rollover, in one format. The user knows them by the first one.
  Outcome<std::vector<std::string>> keepStates(const std::vector<raster::ImagePtr>& images,
                                               const PixelRect& place);
  Result keepFile(const std::string& name, std::string_view bytes);
  /// Of a file of the user; its address in the page.
  Outcome<std::string> keepCopy(const std::string& file, std::string_view bytes);
  NewPicture namedPicture(raster::ImagePtr image, const PixelRect& place);
  /// Whether a picture has that name already, in whatever format.
  bool isTaken(const std::string& name) const;
  /// Whether the page showed that file the last time it was published.
  bool hadBefore(const std::string& name) const;

  std::string fromOrigin(const document::Node& text, const PixelRect& box,
                         const std::string& markup) const;
  Outcome<std::string> bitmapMarkup(const ApartObject& object);
  /// Draws the page with all rollovers in each of their states.
  void renderStates();
  Outcome<std::string> activeMarkup(const ApartObject& object);
  /// What lies in front of it is seen in its pictures, and can be clicked there.
  Outcome<std::string> rolloverMarkup(const ApartObject& object,
                                      const std::vector<ClickArea>& areas);
  /// Of the A element around an object; empty for one without an address.
  std::string linkAttributes(const document::Node& node);
  std::string linkAround(const document::Node& node, const std::string& markup);
  void noteLink(const std::string& address);

  std::string head() const;
  std::string anchors() const;
  std::string body();
  std::string styledBody();

  const Publication& publication_;
  const WHTMLExportSettings& settings_;
  const PageLinks& links_;
  const PageToPublish& page_;
  const document::Version& version_;
  const document::Node& node_;
  OutputFolder& folder_;
  const Progress& progress_;
  PixelSize size_;
  Matrix toPixels_;
  /// Of the paper; none where a picture covers it.
  std::optional<colour::Rgb> background_;
  /// That picture lies behind the page, instead of being a part of all others.
  bool hasOwnBackground_ = false;
  std::string backgroundAddress_;
  std::string pictureFolder_;
  /// The file that the page takes the place of.
  std::string before_;
  /// How many pictures have been made for a place.
  std::map<PictureId, int> pictureCounts_;
  int lastNameNumber_ = 0;
  /// Of pictures whose files may not be there yet, without their endings.
  std::set<std::string> givenNames_;
  /// Addresses of bitmaps, by the pixels that they had and those that they got: several objects may
  /// show the same.
  std::map<std::tuple<raster::ImagePtr, int, int>, std::string> bitmaps_;
  PageObjects objects_;
  /// The page with rollovers that do not touch each other, all in each of their states.
  struct States {
    std::vector<document::NodeId> rollovers;
    std::vector<PixelRect> places;
    std::vector<PageImage> images;
  };
  std::vector<States> states_;
  TextNeeds texts_;
  PageReport report_;

  /// What stands on the page, the hindmost first.
  struct Block {
    PixelRect place;
    std::string markup;
    bool isText = false;
  };
  std::vector<Block> blocks_;
  std::string maps_;
  std::string styles_;
};

}  // namespace web
