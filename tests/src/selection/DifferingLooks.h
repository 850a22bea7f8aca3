// Two objects that differ in whatever fields and macros can change, and hands that change it.
#pragma once

#include <gtest/gtest.h>

#include <cmath>

#include "document/operations/Meshes.h"
#include "document/operations/Objects.h"
#include "document/operations/Properties.h"
#include "document/operations/Transforms.h"
#include "effects/blend/Blend.h"
#include "effects/contour/Contour.h"
#include "effects/distortion/Distortion.h"
#include "effects/envelope/Envelope.h"
#include "effects/extrusion/Extrusion.h"
#include "effects/lens/Lens.h"
#include "effects/shadow/Shadow.h"
#include "framework/Fields.h"
#include "panels/OutlineSamples.h"
#include "windows/controls/CButton.h"
#include "windows/controls/CComboBox.h"
#include "windows/controls/WNumbox.h"

namespace differing {

inline fills::Fill gradient(const colour::Colour& from, const colour::Colour& to, double degrees) {
  fills::Fountain fountain;
  fountain.stops = {{from, 0}, {to, 100}};
  fountain.angle = toAngle(degrees);
  fills::Fill fill;
  fill.content = fountain;
  return fill;
}

/// `what` names what they have besides a fill and an outline.
inline void makeDiffer(ZAdadTransDoc& document, const std::string& what, WNodeHandle a,
                       WNodeHandle b) {
  using colour::Colour;
  const Colour red = Colour::rgb(255, 0, 0), green = Colour::rgb(0, 128, 0),
               blue = Colour::rgb(0, 0, 255), yellow = Colour::rgb(255, 255, 0);
  const document::Subject one(document, {a}), other(document, {b});
  const bool areTurned = what == "turned gradients",
             areGradients = areTurned || what == "gradients";
  fills::Outline dashed(5000, red);
  dashed.kind = fills::OutlineKind::dashed;
  dashed.dashes = {3, 1};
  EXPECT_TRUE(LogLook(one, fills::alike(areGradients ? gradient(red, blue, 0) : fills::Fill(red))));
  EXPECT_TRUE(LogLook(one, fills::alike(dashed)));
  EXPECT_TRUE(LogLook(
      other, fills::alike(areGradients ? gradient(green, yellow, 45) : fills::Fill(green))));
  EXPECT_TRUE(LogLook(other, fills::alike(fills::Outline(20'000, blue))));
  if (areTurned) {
    EXPECT_TRUE(LogDistortRotate(other, 30 * angleUnitsPerDegree, {}));
  } else if (what == "shadows") {
    EXPECT_TRUE(LogDropShadowSet(one, Each<effects::Shadow>::alike({.opacity = 90})));
    EXPECT_TRUE(LogDropShadowSet(other, Each<effects::Shadow>::alike({.colour = blue})));
  } else if (what == "contours") {
    EXPECT_TRUE(LogContour(one, Each<effects::Contour>::alike({.steps = 2, .fillColour = red})));
    EXPECT_TRUE(LogContour(other, Each<effects::Contour>::alike({.offset = 20'000})));
  } else if (what == "blends") {
    const auto blend = [&](const document::Subject& object, const effects::Blend& record) {
      const auto end = LogObjectDuplicate(object, {0, -60 * unitsPerMillimetre});
      EXPECT_TRUE(LogBlend({document, {}}, {.each = Each<effects::Blend>::alike(record),
                                            .start = object.nodes().front(),
                                            .end = end->front()}));
    };
    blend(one, {.steps = 3, .isLoop = true});
    blend(other, {.steps = 5, .angle = 20 * angleUnitsPerDegree});
  } else if (what == "bodies") {
    EXPECT_TRUE(LogExtrude(
        one, Each<effects::Extrusion>::alike({.depth = 10, .point = {100'000, 100'000}})));
    EXPECT_TRUE(LogExtrude(
        other, Each<effects::Extrusion>::alike({.depth = 40, .point = {-300'000, 100'000}})));
  } else if (what == "parallel bodies") {
    using enum effects::Extrusion::Type;
    EXPECT_TRUE(LogExtrude(
        one, Each<effects::Extrusion>::alike({.type = parallelBack, .point = {100'000, 100'000}})));
    EXPECT_TRUE(LogExtrude(
        other, Each<effects::Extrusion>::alike({.type = parallelFront, .point = {0, 300'000}})));
  } else if (what == "distortions") {
    EXPECT_TRUE(LogDistortionAdd(one, {.amplitude = 30, .frequency = 20}));
    EXPECT_TRUE(LogDistortionAdd(other, {.amplitude = 60, .isSmooth = true}));
  } else if (what == "envelopes") {
    EXPECT_TRUE(LogEnvelopeAdd(one, {}, 2));
    EXPECT_TRUE(LogEnvelopeAdd(other, {}, 4));
  } else if (what == "lenses") {
    using Looks = Each<fills::Lens>;
    constexpr auto kind = fills::LensKind::addColour;
    EXPECT_TRUE(LogLens(one, Looks::alike({.kind = kind, .rate = 20, .first = red})));
    EXPECT_TRUE(LogLens(other, Looks::alike({.kind = kind, .first = blue, .changesPage = false})));
  } else if (what == "wireframes") {
    using Looks = Each<fills::Lens>;
    constexpr auto kind = fills::LensKind::wireframe;
    EXPECT_TRUE(LogLens(one, Looks::alike({.kind = kind, .first = red, .second = yellow})));
    EXPECT_TRUE(LogLens(other, Looks::alike({.kind = kind, .first = blue, .second = green})));
  } else if (what == "lines") {
    fills::Outline strands(2000, red), thick(50'000, blue);
    outline_samples::styles().back().applyTo(strands);
    strands.startArrow = fills::Library::ofProgram().arrowhead(1);
    thick.endArrow = fills::Library::ofProgram().arrowhead(2);
    EXPECT_TRUE(LogLook(one, fills::alike(strands)));
    EXPECT_TRUE(LogLook(other, fills::alike(thick)));
  } else if (what == "hatches" || what == "patterns" || what == "textures") {
    const auto kind = what == "hatches"    ? fills::FillKind::hatch
                      : what == "patterns" ? fills::FillKind::dotPattern
                                           : fills::FillKind::texture;
    for (const auto& [object, colour] : {std::pair(one, red), std::pair(other, blue)}) {
      fills::Fill fill = fills::defaultFill(kind);
      if (colour::Colour* const first = fill.colour(0)) *first = colour;
      EXPECT_TRUE(LogLook(object, fills::alike(fill)));
    }
  } else if (what == "meshes") {
    EXPECT_TRUE(LogMeshFill(one, Each<fills::Mesh>::alike(fills::Mesh(4, 4, red))));
    EXPECT_TRUE(LogMeshFill(other, Each<fills::Mesh>::alike(fills::Mesh(10, 6, green))));
  } else if (what == "clear gradients") {
    const auto clear = [](const Colour& from, const Colour& to, double degrees) {
      return Each<fills::Transparency>::alike(
          {.levels = std::make_shared<const fills::Fill>(gradient(from, to, degrees))});
    };
    EXPECT_TRUE(LogTransparency(one, clear(Colour::white(), Colour::black(), 0)));
    EXPECT_TRUE(LogTransparency(other, clear(Colour::rgb(200, 200, 200), Colour::white(), 45)));
  } else if (what == "clear") {
    using fills::Transparency;
    EXPECT_TRUE(LogTransparency(one, Each<fills::Transparency>::alike(
                                         {.start = 30, .mergeMode = fills::MergeMode::multiply})));
    EXPECT_TRUE(LogTransparency(
        other, Each<fills::Transparency>::alike({.start = 60, .part = Transparency::Part::fill})));
  }
}

/// Another value than the usual one; `how` tells one of two.
inline void set(const framework::Field& field, int how) {
  if (const auto* const number = std::get_if<framework::NumberField>(&field)) {
    constexpr double farthest = 500'000;
    const NumberFormat format = number->format();
    const double least = std::max(format.range.lowest, -farthest);
    const double most = std::min(format.range.highest, farthest);
    number->change(std::round(least + (most - least) * (how ? 0.62 : 0.31)));
  } else if (const auto* const choice = std::get_if<framework::ChoiceField>(&field)) {
    const std::size_t count = choice->choices().size();
    if (count < 2) return;
    choice->choose(how ? count - 1 : count / 2);
    if (choice->settle) choice->settle(true);
  } else if (const auto* const text = std::get_if<framework::TextField>(&field)) {
    text->change("word");
  }
}

/// The same in a dialog or a panel, where each control has a number.
inline void set(CWnd& window, int id, int how) {
  CWnd* const control = window.GetDlgItem(id);
  if (!control || !control->IsWindowEnabled()) return;
  if (auto* const number = dynamic_cast<WNumbox*>(control)) {
    constexpr double farthest = 500'000;
    const auto& range = number->format().range;
    const double least = std::max(range.lowest, -farthest);
    const double most = std::min(range.highest, farthest);
    number->SetValue(std::round(least + (most - least) * (how ? 0.62 : 0.54)));
    window.SendMessage(WM_COMMAND, {id, NBN_CHANGE});
  } else if (auto* const list = dynamic_cast<CComboBox*>(control)) {
    list->SetCurSel(how ? list->GetCount() - 1 : list->GetCount() / 2);
    window.SendMessage(WM_COMMAND, {id, CBN_SELENDOK});
  } else if (auto* const button = dynamic_cast<CButton*>(control)) {
    if (button->GetCheck() == how) return;
    button->SetCheck(how);
    // Others open something.
    if (button->GetCheck() == how) window.SendMessage(WM_COMMAND, {id, BN_CLICKED});
  }
}

}  // namespace differing
