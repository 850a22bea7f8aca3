// Bitmaps: made of other objects, and given other pixels and colours.
#include <cstdlib>

#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/PictureLinks.h"
#include "document/Reach.h"
#include "document/operations/BitmapEffects.h"
#include "document/operations/BitmapMaking.h"
#include "document/operations/BitmapPixels.h"
#include "document/operations/PictureLinks.h"
#include "document/operations/Properties.h"
#include "module/recording/Statements.h"

using document::NodeId;

namespace {

/// Those of the objects that are bitmaps of this kind, as macros say "Bitmap" of them.
std::vector<std::pair<NodeId, std::string>> bitmapsOf(const VBARecord& macro, const Done& done,
                                                      bool (*isMeant)(const document::Node&)) {
  // The objects are looked up in the document as it was before the operation, because that is the
  // state in which the recorded line will find them.
  macro.NeedContent(done.objects);
  std::vector<std::pair<NodeId, std::string>> paths;
  for (const NodeId id : objectsMeant(done.before, done.objects, document::toChange)) {
    if (isMeant(*done.before.find(id))) paths.emplace_back(id, macro.GetShapePath(id) + ".Bitmap");
  }
  return paths;
}

/// One statement on each bitmap that operations on pixels change: pictures that stay in their files
/// are none of them.
void callOnEach(VBARecord& macro, const Done& done, const std::string& call) {
  // The list is complete before the first line is written, so an operation that meets no such
  // bitmap is given up without leaving a statement behind.
  const auto bitmaps = bitmapsOf(macro, done, &document::hasOwnPixels);
  if (bitmaps.empty()) throw Unrecordable();
  for (const auto& [id, bitmap] : bitmaps) macro.WriteLine(bitmap, ".", call);
}

/// Macros count the ways to make up colours in another order.
int numberOf(raster::Dither dither) {
  using enum raster::Dither;
  // The numbers serve both kvtRenderType and kvtDitherType. 5 has no row because blackAndWhiteText
  // uses it for halftones. The result of the search is read without a check, so a new way of
  // dithering needs its row here before it can arrive.
  constexpr std::pair<raster::Dither, int> numbers[] = {
      {none, 0}, {ordered, 1}, {jarvis, 2}, {stucki, 3}, {floydSteinberg, 4}, {scattered, 6}};
  return std::ranges::find(numbers, dither, &std::pair<raster::Dither, int>::first)->second;
}

// Chooses one of three forms of the same call: a halftone with its dot, angle and distance, a
// plain threshold, or dithering with its strength. A halftone goes first, and the reduction is
// then not looked at.
std::string blackAndWhiteText(const VBARecord& macro, const raster::BlackAndWhite& mode) {
  constexpr int asDots = 5;
  const auto way = [&](int number) { return macro.Constant("kvtRenderType", number); };
  if (mode.halftone) {
    // The empty places keep the second and third arguments unset, so that the kind of dot arrives
    // as the fourth.
    return joined("ConvertToBW ", way(asDots), ", , , ",
                  macro.Constant("kvtHalftoneType", int(mode.halftone->dot)), ", ",
                  std::to_string(mode.halftone->angle), ", ",
                  std::to_string(mode.halftone->distance));
  }
  const raster::Reduction& reduction = mode.reduction;
  if (reduction.dither == raster::Dither::none)
    return joined("ConvertToBW ", way(0), ", Threshold:=", std::to_string(reduction.threshold));
  // Here the strength takes the second place, while the threshold above is passed by name: a
  // threshold of 128 ends in "Threshold:=128".
  return joined("ConvertToBW ", way(numberOf(reduction.dither)), ", ",
                std::to_string(reduction.strength));
}

/// Leaves the settings in the variable "pal".
void writePalette(VBARecord& macro, const raster::Paletted& mode) {
  using enum raster::Paletted::Colours;
  // As in numberOf, the search has to succeed: the colours of the mode must have a row here.
  constexpr std::pair<raster::Paletted::Colours, int> palettes[] = {
      {uniform, 0}, {standard, 1}, {optimised, 3}, {grey, 5}};
  const int palette =
      std::ranges::find(palettes, mode.colours, &std::pair<raster::Paletted::Colours, int>::first)
          ->second;
  macro.DeclareVariable("pal", "StructPaletteOptions");
  macro.WriteLine("Set pal = New StructPaletteOptions");
  macro.BeginWith("pal");
  macro.WriteLine(".PaletteType = ", macro.Constant("kvtImagePaletteType", palette));
  // The count matters only for optimised colours, and the intensity below only where there is
  // dithering. Otherwise their lines are left out.
  if (mode.colours == optimised) macro.WriteLine(".NumColors = ", std::to_string(mode.count));
  macro.WriteLine(".DitherType = ", macro.Constant("kvtDitherType", numberOf(mode.dither)));
  if (mode.dither != raster::Dither::none)
    macro.WriteLine(".DitherIntensity = ", std::to_string(mode.strength));
  macro.EndWith();
}

/// The members for effects that change the colours of all objects; empty for others. What the text
/// of an effect leaves out has its usual value.
std::string colourEffect(std::string_view name, std::string_view parameters) {
  // The text is a list such as "BCIBrightness=10,BCIContrast=5". The key is compared without
  // blanks around it, and the first match counts. A missing key and an empty value both come back
  // as empty text, so valueOf gives the usual value for either.
  const auto textOf = [&](std::string_view key) {
    for (const std::string& each : split(parameters, ',')) {
      const std::size_t sign = each.find('=');
      if (sign != each.npos && trimmed(each.substr(0, sign)) == key) return each.substr(sign + 1);
    }
    return std::string();
  };
  const auto valueOf = [&](std::string_view key, int usual) {
    const std::string text = textOf(key);
    return text.empty() ? usual : std::atoi(text.c_str());
  };
  const auto number = [&](std::string_view key) { return std::to_string(valueOf(key, 0)); };
  // A list has "|" between its numbers. Zeros at the end are dropped as long as one number is
  // left: "10|0|0" becomes the single number 10, "0|5|0" becomes an array of 0 and 5, and nothing
  // but zeros becomes 0. Zeros in front stay, since they hold the places of those behind them.
  const auto list = [&](std::string_view key) {
    std::vector<int> values;
    for (const std::string& each : split(textOf(key), '|'))
      values.push_back(std::atoi(each.c_str()));
    while (values.size() > 1 && values.back() == 0) values.pop_back();
    return values.size() == 1 ? std::to_string(values.front()) : arrayText(values);
  };
  if (name == "InvertEffect") return "ApplyEffectInvert";
  // The effect counts in hundredths and the macro in units, so a level of 150 is passed on as 1.5
  // and a missing one as 1.
  if (name == "GammaEffect")
    return "ApplyEffectGamma " + numberText(valueOf("Gamma_Level", 100) / 100.0);
  if (name == "BCIEffect")
    return joined("ApplyEffectBCI ", number("BCIBrightness"), ", ", number("BCIContrast"), ", ",
                  number("BCIIntensity"));
  if (name == "PosterizeEffect")
    return "ApplyEffectPosterize " + std::to_string(valueOf("PosterizLevel", 2));
  if (name == "ColorBalanceEffect") {
    std::string call =
        joined("ApplyEffectColorBalance ", number("ClrBalanceCyanRed"), ", ",
               number("ClrBalanceMagentaGreen"), ", ", number("ClrBalanceYellowBlue"));
    // A flag that the text does not mention counts as set, unlike the three amounts before it,
    // which are 0 then.
    for (const char* const flag :
         {"ClrBalanceShadows", "ClrBalanceMidtones", "ClrBalanceHighlights", "ClrBalanceLuminance"})
      call += ", " + boolText(valueOf(flag, 1) != 0);
    return call;
  }
  if (name == "HueSaturationLightnessEffect")
    return joined("ApplyEffectHSL ", list("HSLHue"), ", ", list("HSLSaturation"), ", ",
                  list("HSLLightness"));
  return {};
}

/// Leaves the inks in the variable "duo".
void writeInks(VBARecord& macro, const raster::Duotone& inks) {
  // Where the colours of overprints stand that so many inks have.
  constexpr std::size_t ofThree[] = {0, 1, 3, 6};
  // The number of overprints for each count of inks. Four inks make 6 pairs, 4 triples and 1 of
  // all four, which is 11; three make 3 pairs and 1 triple, which is 4. The table is read with the
  // count itself, so no more than four inks may arrive. For three inks ofThree skips the places of
  // combinations with a fourth: pairs 12, 13 and 23 stand at 0, 1 and 3, and 123 at 6.
  constexpr int counts[] = {0, 0, 1, 4, 11};
  macro.DeclareVariable("duo", "Duotone");
  macro.WriteLine("Set duo = CreateDuotone()");
  macro.BeginWith("duo");
  // The constants for the type start at 0 for one ink, whereas the inks and overprints below are
  // numbered from 1.
  macro.WriteLine(".Type = ", macro.Constant("kvtDuotoneType", inks.inkCount - 1));
  for (int i = 0; i < inks.inkCount; ++i) {
    const raster::Duotone::Ink& ink = inks.inks[std::size_t(i)];
    std::string handles;
    // Each point of the curve is packed into one number, the darkness above the lower 16 bits and
    // the amount within them: 128 and 64 give 128 * 65536 + 64 = 8388672. The amount must
    // therefore stay below 65536.
    for (const auto& [darkness, amount] : ink.curve)
      handles += (handles.empty() ? "" : ", ") + std::to_string(darkness << 16 | amount);
    macro.BeginWith(joined(".Inks(", std::to_string(i + 1), ")"));
    macro.WriteLine(".Color", macro.ColourAssign(ink.colour));
    macro.WriteLine(".PutHandles Array(", handles, ")");
    macro.EndWith();
  }
  macro.WriteLine(".UseOverprints = ", boolText(inks.usesOverprints));
  for (int i = 0; inks.usesOverprints && i < counts[inks.inkCount]; ++i) {
    const auto& parts = inks.overprints[inks.inkCount == 3 ? ofThree[i] : std::size_t(i)];
    macro.WriteLine(".Overprints(", std::to_string(i + 1), ").SetValues ", std::to_string(parts[0]),
                    ", ", std::to_string(parts[1]), ", ", std::to_string(parts[2]), ", ",
                    std::to_string(parts[3]));
  }
  macro.EndWith();
}

}  // namespace

// The text is put behind the path of each bitmap as it stands, so it has to contain the arguments
// of the call too.
void callOnBitmaps(VBARecord& macro, const Done& done, const char* member) {
  callOnEach(macro, done, member);
}

void writePictureLink(VBARecord& macro, const Done& done, const char*) {
  const auto& link = done.as<IDrawBitmapResolveLinkData>().link;
  // No macro takes a picture out of its file.
  if (!link) throw Unrecordable();
  // Asks for the link as it was before the operation, which tells a picture that is only read
  // again from one that gets another file. It may be called only for linked pictures, as the link
  // is used without a check.
  const auto isSame = [&](NodeId id) {
    return document::fileLinkOf(*done.before.find(id))->file == link->file;
  };
  const auto bitmaps = bitmapsOf(macro, done, &document::isLinkedPicture);
  // Of another file it takes the first picture.
  if (link->image != 0 &&
      !std::ranges::all_of(bitmaps, [&](const auto& each) { return isSame(each.first); }))
    throw Unrecordable();
  const std::string file = " = " + textLiteral(link->file);
  // If pictures of a.png and b.png are both linked to a.png, the first gets ".ResolveLink" and the
  // second ".LinkFileName" with the new name.
  for (const auto& [id, bitmap] : bitmaps)
    macro.WriteLine(bitmap, isSame(id) ? ".ResolveLink" : ".LinkFileName", isSame(id) ? "" : file);
}

void writeToBitmap(VBARecord& macro, const Done& done, const char*) {
  // The order is part of the result: the values 0 to 5 are written as kvtImageType and agree with
  // the numbers in writeBitmapMode.
  enum Type { blackAndWhite, sixteenColours, grey, palette, rgb, cmyk };
  const auto& data = done.as<IDrawConvertToBitmapData>();
  const auto& made = done.operation.result();
  // The statement sets one variable to one shape, so any other number of results cannot be
  // written.
  if (!made || made->size() != 1) throw Unrecordable();
  // A depth of 8 bits needs isGrey to tell grey from a palette. Depths that are not named here, 24
  // among them, count as RGB.
  const Type type = data.bitsPerPixel == 1    ? blackAndWhite
                    : data.bitsPerPixel == 4  ? sixteenColours
                    : data.bitsPerPixel == 8  ? (data.isGrey ? grey : palette)
                    : data.bitsPerPixel == 32 ? cmyk
                                              : rgb;
  const std::string objects = macro.RecordSelectionChange(done.objects, VBARecord::noRange).text;
  const std::string name = macro.DeclareShapeVariable(made->front());
  macro.WriteLine("Set ", name, " = ", objects, ".ConvertToBitmapEx(",
                  macro.Constant("kvtImageType", type), ", ", boolText(data.dithers), ", ",
                  boolText(data.isTransparent), ", ", std::to_string(data.dotsPerInch), ", ",
                  macro.Constant("kvtAntiAliasingType", data.antialiased), ", ",
                  boolText(data.hasProfile), ")");
  // The record goes on with nothing selected, so later statements must not rely on the objects
  // that were converted.
  macro.SetCurrentSelection({});
}

void writeBitmapSize(VBARecord& macro, const Done& done, const char*) {
  // Two operations share this method. The pointer is null unless the bitmap was resampled, and
  // then the operation has to be an inflation.
  const auto* const resampled = done.operation.data<IDrawBitmapResampleData>();
  const PixelSize size = resampled ? resampled->size : done.as<IDrawBitmapInflateData>().size;
  const std::string pixels = joined(std::to_string(size.width), ", ", std::to_string(size.height));
  callOnEach(macro, done,
             resampled ? joined("Resample ", pixels, ", ",
                                boolText(resampled->scaling == raster::Scaling::smooth))
                       : "Inflate " + pixels);
}

void writeBitmapEffect(VBARecord& macro, const Done& done, const char*) {
  const std::string& effect = done.as<IDrawBitmapEffectData>().effect;
  // The name ends at the first blank and the rest is parameters. Without a blank, find gives npos,
  // which min cuts down to the length, so the whole text is the name and the parameters are empty.
  const std::size_t end = std::min(effect.find(' '), effect.size());
  const std::string name = effect.substr(0, end);
  const std::string parameters = end < effect.size() ? effect.substr(end + 1) : "";
  // Colour effects are called on the selection as a whole, so they can be recorded for objects
  // that are no bitmaps. The others go to each bitmap by itself.
  if (const std::string call = colourEffect(name, parameters); !call.empty()) {
    macro.RecordSelectionCall(done.objects, call);
    return;
  }
  callOnEach(macro, done,
             joined("ApplyBitmapEffect ", textLiteral(name), ", ", textLiteral(parameters)));
}

// Makes the text of the call first, since that shows whether the mode can be recorded at all. Only
// then are the variables "pal" or "duo" filled, and the calls that name them come last.
void writeBitmapMode(VBARecord& macro, const Done& done, const char*) {
  const raster::ColourMode& mode = done.as<IDrawBmpConvFxData>().mode;
  std::string call;
  if (const auto* const kind = std::get_if<raster::Kind>(&mode)) {
    using enum raster::Kind;
    constexpr std::pair<raster::Kind, int> types[] = {{grey, 2}, {rgb, 4}, {cmyk, 5}, {lab, 7}};
    const auto type = std::ranges::find(types, *kind, &std::pair<raster::Kind, int>::first);
    // Kinds without a row, such as black and white, cannot be told by their number alone.
    if (type == std::end(types)) throw Unrecordable();
    call = "ConvertTo " + macro.Constant("kvtImageType", type->second);
  } else if (const auto* const blackAndWhite = std::get_if<raster::BlackAndWhite>(&mode)) {
    call = blackAndWhiteText(macro, *blackAndWhite);
  } else if (const auto* const paletted = std::get_if<raster::Paletted>(&mode);
             paletted && !paletted->palette && paletted->dither != raster::Dither::scattered) {
    // A mode with a palette of its own or with scattered dithering does not get here and ends in
    // the last branch.
    call = "ConvertToPaletted2 pal";
  } else if (std::holds_alternative<raster::Duotone>(mode)) {
    call = "ConvertToDuotone duo";
  } else {
    throw Unrecordable();
  }
  // Before anything is written.
  (void)bitmapsOf(macro, done, &document::hasOwnPixels);
  // The settings are written once, ahead of the calls, because the calls on all the bitmaps use
  // the same variable.
  if (const auto* const paletted = std::get_if<raster::Paletted>(&mode))
    writePalette(macro, *paletted);
  if (const auto* const inks = std::get_if<raster::Duotone>(&mode)) writeInks(macro, *inks);
  callOnEach(macro, done, call);
}
