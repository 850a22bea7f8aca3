// Makes one web page of one page of a drawing.
#pragma once

#include "module/web/ApartObjects.h"
#include "module/web/ClickAreas.h"
#include "module/web/PageImage.h"
#include "module/web/Publishing.h"

namespace web {

class PageWriter {
 public:
  PageWriter(const Publication& publication, const PageLinks& links, const PageToPublish& page,
             OutputFolder& folder);

  Outcome<PageReport> write();

 private:
  PageImage render(const document::Version& version,
                   const std::vector<document::NodeId>& apart) const;
  std::vector<PixelRect> partsOf(const PageImage& image) const;

  /// All pictures of the page at once, on as many threads as there are.
  Result writeParts(const PageImage& image, const std::vector<PixelRect>& parts,
                    const std::vector<ClickArea>& areas);
  Result writeObjects();

  struct NewPicture {
    raster::ImagePtr image;
    std::string bytes;
    PictureChoice choice;
    std::string name;
  };
  /// Its address in the page.
  Outcome<std::string> keep(NewPicture picture);
  Outcome<std::string> keepPicture(const raster::ImagePtr& image);
  Result keepFile(const std::string& name, std::string_view bytes);
  NewPicture namedPicture(raster::ImagePtr image);

  Outcome<std::string> bitmapMarkup(const ApartObject& object);
  /// Draws the page with all rollovers in each of their states.
  void renderStates();
  Outcome<std::string> activeMarkup(const ApartObject& object);
  Outcome<std::string> rolloverMarkup(const ApartObject& object);
  std::string linkAround(const document::Node& node, const std::string& markup);

  std::string head() const;
  std::string anchors() const;
  std::string body();
  std::string styledBody();

  const Publication& publication_;
  const WHTMLExportSettings& settings_;
  const PageLinks& links_;
  const PageToPublish& page_;
  const document::Node& node_;
  OutputFolder& folder_;
  Rect area_;
  PixelSize size_;
  Matrix toPixels_;
  std::optional<colour::Rgb> background_;
  std::string pictureFolder_;
  int pictureNumber_ = 0;
  PageObjects objects_;
  /// By the states of rollovers; empty when the page has none.
  std::vector<PageImage> states_;
  PageReport report_;

  /// What stands on the page, the hindmost first.
  struct Block {
    PixelRect place;
    std::string markup;
  };
  std::vector<Block> blocks_;
  std::string maps_;
  std::string styles_;
};

}  // namespace web
