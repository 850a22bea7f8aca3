// The sections that live effects have among the properties of an object.

#include "module/effects/EffectRecords.h"
#include "module/effects/Effects.h"
#include "module/frame/PropertyPages.h"
#include "names/commands.h"
#include "names/texts/dockers.h"
#include "names/texts/status.h"
#include "names/texts/tools.h"

namespace {

template <class Record>
void add(int place, TextId caption, std::vector<PropertyRow> rows) {
  registerPropertyPage({.number = propertiesOf::effect + place,
                        .caption = caption,
                        .suits = [](const WSelectionInfo&) { return isEffectSelected<Record>(); },
                        .rows = std::move(rows)});
}

}  // namespace

void registerEffectSections() {
  registerPropertyPage(
      {.number = propertiesOf::transparency,
       .caption = texts::barTransparency,
       .suits = [](const WSelectionInfo& info) { return info.IsValidForTransparency(); },
       .rows = {{cmd::kindOfTransparency, texts::kindOfValue}, {cmd::transparencyAmount}}});
  int place = 0;
  add<effects::Blend>(place++, texts::barBlend,
                      {{cmd::blendSteps}, {cmd::blendSettings, texts::moreSettings}});
  add<effects::Contour>(place++, texts::barContour,
                        {{cmd::contourStepsAndDistance},
                         {cmd::contourDirection},
                         {cmd::contourSettings, texts::moreSettings}});
  add<effects::Extrusion>(place++, texts::barExtrusion,
                          {{cmd::extrusionDepth},
                           {cmd::vanishingPoint},
                           {cmd::extrusionSettings, texts::moreSettings}});
  add<effects::Shadow>(place++, texts::barShadow, {{cmd::shadowOffsetOpacityAndSoftness}});
  add<effects::Envelope>(place++, texts::barEnvelope,
                         {{cmd::envelopeFit}, {cmd::keepLinesStraight, texts::linesOfEnvelope}});
  add<effects::Distortion>(place++, texts::barDistortion,
                           {{cmd::kindOfDistortion}, {cmd::distortionStrength}});
}
