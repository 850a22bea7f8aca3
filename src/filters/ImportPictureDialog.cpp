#include "module/filters/ImportPictureDialog.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "base/Text.h"
#include "base/UserText.h"
#include "names/dialogs/ImportPicture.h"
#include "names/texts/exchange.h"
#include "raster/Builder.h"
#include "windows/controls/WNumbox.h"

namespace {

using enum dialogs::ImportPicture::Control;

std::string lengthText(int pixels, Resolution resolution) {
  return units::format(pixels / resolution.perInch() * unitsPerInch, Unit::millimetre,
                       {.decimals = 1});
}

}  // namespace

ImportPictureDialog::ImportPictureDialog(std::string name, raster::ImagePtr image)
    : CDialog(dialogs::importPicture),
      name_(std::move(name)),
      image_(std::move(image)),
      frame_(*image_) {}

const MessageMap& ImportPictureDialog::GetMessageMap() const {
  using Dialog = ImportPictureDialog;
  static const auto map = MessageMapOf<Dialog>(CDialog::GetMessageMap())
                              .control(NBN_CHANGE, leftBox, &Dialog::OnArea)
                              .control(NBN_CHANGE, topBox, &Dialog::OnArea)
                              .control(NBN_CHANGE, partWidthBox, &Dialog::OnArea)
                              .control(NBN_CHANGE, partHeightBox, &Dialog::OnArea)
                              .control(NBN_CHANGE, resolutionBox, &Dialog::OnResolution)
                              .control(NBN_CHANGE, widthBox, &Dialog::OnWidth)
                              .control(NBN_CHANGE, heightBox, &Dialog::OnHeight);
  return map;
}

bool ImportPictureDialog::OnInitDialog() {
  SetWindowText(filled(loadString(texts::importPictureTitle), {name_}));
  frame_.SubclassDlgItem(frameControl, *this);
  frame_.onChange = [this] { show(); };
  for (int box = leftBox; box <= heightBox; ++box) {
    const double least = box == leftBox || box == topBox ? 0 : 1;
    GetDlgItem<WNumbox>(box)->Initialize(
        {.range = {least, raster::longestSide}, .unit = Unit::integer}, least);
  }
  show();
  return CDialog::OnInitDialog();
}

int ImportPictureDialog::numberIn(int box) {
  return int(std::lround(GetDlgItem<WNumbox>(box)->GetValue()));
}

void ImportPictureDialog::OnArea() {
  const int left = numberIn(leftBox), top = numberIn(topBox);
  frame_.setArea({left, top, left + numberIn(partWidthBox), top + numberIn(partHeightBox)});
  show();
}

void ImportPictureDialog::OnResolution() {
  scale_ = numberIn(resolutionBox) / image_->properties().horizontal.perInch();
  show();
}

void ImportPictureDialog::OnWidth() {
  scale_ = numberIn(widthBox) / double(area.width());
  show();
}

void ImportPictureDialog::OnHeight() {
  scale_ = numberIn(heightBox) / double(area.height());
  show();
}

void ImportPictureDialog::show() {
  area = frame_.area();
  scale_ = std::min(scale_, double(raster::longestSide) / std::max(area.width(), area.height()));
  const auto scaled = [this](double pixels) { return std::max(1, toUnit(pixels * scale_)); };
  size = {scaled(area.width()), scaled(area.height())};
  const raster::Properties& properties = image_->properties();
  const std::pair<int, int> numbers[] = {{leftBox, area.left},
                                         {topBox, area.top},
                                         {partWidthBox, area.width()},
                                         {partHeightBox, area.height()},
                                         {resolutionBox, scaled(properties.horizontal.perInch())},
                                         {widthBox, size.width},
                                         {heightBox, size.height}};
  for (const auto& [box, number] : numbers) GetDlgItem<WNumbox>(box)->SetValue(number);
  const std::uint64_t bytes =
      raster::rowBytes(image_->kind(), size.width, image_->planes()) * std::uint64_t(size.height);
  SetDlgItemText(aboutLabel,
                 filled(loadString(texts::importPictureSize),
                        {lengthText(area.width(), properties.horizontal),
                         lengthText(area.height(), properties.vertical), fileSizeText(bytes)}));
}

void ImportPictureDialog::OnOK() {
  // Asked for its number, a box tells what was typed last.
  for (int box = leftBox; box <= heightBox; ++box) numberIn(box);
  CDialog::OnOK();
}
