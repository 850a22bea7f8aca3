#include "module/arrange/WFilletScallopChamferDockWnd.h"

#include "base/Settings.h"
#include "document/operations/shapes/Curves.h"
#include "document/operations/shapes/PagePaths.h"
#include "geometry/Corners.h"
#include "geometry/Nodes.h"
#include "module/app/WVGApp.h"
#include "module/arrange/WFilletScallopChamferOp.h"
#include "module/docview/WVGDoc.h"
#include "module/technical/MeasureFields.h"
#include "names/dialogs/Corners.h"
#include "tools/base/Creation.h"

using Kind = IDrawFilletScallopChamferData::Kind;
namespace ui = dialogs::Corners;

namespace {

/// What the user has set, also the last time.
struct CornerSettings {
  static constexpr double longest = 457'200'000;

  double radius = 0;
  double distanceA = 0;
  double distanceB = 0;
  Kind mode = Kind::fillet;
  bool isLocked = true;

  CornerSettings() {
    JnxPref::GenericPrefs kept = preferences();
    kept.read(store());
    radius = lengthFrom(kept, "Radius");
    distanceA = lengthFrom(kept, "DistanceA");
    distanceB = lengthFrom(kept, "DistanceB");
    mode = Kind(kept.get<std::int64_t>("Mode"));
    isLocked = kept.get<bool>("Locked");
  }

  void save() const {
    JnxPref::GenericPrefs kept = preferences();
    kept.set("Radius", radius);
    kept.set("DistanceA", distanceA);
    kept.set("DistanceB", distanceB);
    kept.set("Mode", std::int64_t(mode));
    kept.set("Locked", isLocked);
    JnxPref::IniIoPolicy to = store();
    (void)kept.write(to);
  }

 private:
  static JnxPref::IniIoPolicy store() {
    return JnxPref::IniIoPolicy(g_pVGApp->settingsFile(), "FilletScallopChamfer");
  }

  static JnxPref::GenericPrefs preferences() {
    JnxPref::GenericPrefs all;
    for (const char* each : {"Radius", "DistanceA", "DistanceB"}) {
      all.add(each, 0.0, JnxPref::within(0, longest));
    }
    all.add("Mode", std::int64_t(0), JnxPref::within(0, 2));
    all.add("Locked", true);
    return all;
  }

  static double lengthFrom(const JnxPref::GenericPrefs& kept, const char* name) {
    const double length = kept.get<double>(name);
    return length > 0 ? length : usual();
  }
  static double usual() {
    const Unit unit = g_pVGApp->GetDefaultDocPrefs().GetXRulerUnits();
    const bool isMetric = unit == Unit::millimetre || unit == Unit::centimetre;
    return isMetric ? unitsPerMillimetre : unitsPerInch / 2;
  }
};

CornerSettings& settings() {
  static CornerSettings settings;
  return settings;
}

/// Distance A lies on the side from which the outline comes to the corner. Rectangles run
/// clockwise, and so does what is not known yet.
bool runsClockwise(const WVGDoc* document) {
  const document::Node* const object =
      document ? document->version().find(document->selection().first()) : nullptr;
  if (!object || !object->path) return true;
  const geometry::Path path = document::pathOnPage(document->version(), *object);
  double area = 0;
  for (std::size_t i = 1;
       i < path.points.size() && path.types[i].kind() != geometry::PointKind::start; ++i) {
    const RealPoint from(path.points[i - 1]), to(path.points[i]), origin(path.points.front());
    area += cross(from - origin, to - origin);
  }
  return area < 0;
}

/// How far a chamfer reaches on the right and on the upper side of the picture.
struct Sides {
  double right;
  double top;
};
Sides sidesOf(const CornerSettings& now, bool isClockwise) {
  constexpr double most = 60, least = 15;
  const double longer = std::max(now.distanceA, now.distanceB);
  const auto shown = [&](double distance) { return std::max(most * distance / longer, least); };
  const double a = shown(now.distanceA), b = shown(now.distanceB);
  return isClockwise ? Sides{b, a} : Sides{a, b};
}

/// A square with its upper right corner cut.
geometry::Path plate(Kind kind, const Sides& sides) {
  geometry::Path path;
  path.moveTo({0, 0});
  path.lineTo({100, 0});
  path.lineTo({100, 100});
  path.lineTo({0, 100});
  path.close();
  constexpr std::size_t corner = 2;
  constexpr double size = 45;
  geometry::setEnabled(path, corner);
  switch (kind) {
    case Kind::fillet:
      geometry::fillet(path, size);
      break;
    case Kind::scallop:
      geometry::scallop(path, size);
      break;
    case Kind::chamfer:
      geometry::chamfer(path, sides.right, sides.top);
      break;
  }
  return path;
}

constexpr std::pair<int, Kind> modes[] = {
    {ui::fillet, Kind::fillet}, {ui::scallop, Kind::scallop}, {ui::chamfer, Kind::chamfer}};

}  // namespace

WFilletScallopChamferDockWnd::WFilletScallopChamferDockWnd() : FieldPanel(dialogs::corners) {}

WFilletScallopChamferDockWnd::~WFilletScallopChamferDockWnd() {
  if (g_pVGApp) settings().save();
}

bool WFilletScallopChamferDockWnd::OnInitDialog() {
  preview_.SubclassDlgItem(ui::picture, *this);
  for (const auto& [control, mode] : modes) {
    fields_.bind(control, panels::SwitchField{[mode] { return settings().mode == mode; },
                                              [mode](bool) { settings().mode = mode; }});
  }
  bindDistance(ui::radius, settings().radius);
  bindDistance(ui::distanceA, settings().distanceA);
  bindDistance(ui::distanceB, settings().distanceB);
  fields_.bind(ui::locked, technical::switchField(settings().isLocked));
  return FieldPanel::OnInitDialog();
}

void WFilletScallopChamferDockWnd::bindDistance(int control, double& distance) {
  static constexpr double shortest = 10;  // the field asks for it later
  fields_.bind(control, technical::lengthField([&] { return distance; },
                                               [&](double typed) {
                                                 distance = std::clamp(typed, shortest,
                                                                       CornerSettings::longest);
                                               },
                                               shortest));
}

void WFilletScallopChamferDockWnd::Refresh() {
  CornerSettings& now = settings();
  if (now.isLocked) now.distanceB = now.distanceA;
  const bool isChamfer = now.mode == Kind::chamfer;
  for (const int each : {ui::radiusLabel, ui::radius}) showItem(each, !isChamfer);
  for (const int each :
       {ui::beforeLabel, ui::distanceA, ui::behindLabel, ui::distanceB, ui::locked}) {
    showItem(each, isChamfer);
  }
  for (const int each : {ui::behindLabel, ui::distanceB}) enableItem(each, !now.isLocked);
  enableItem(ui::apply, WFilletScallopChamferOp(GetActiveVGDocIfIdle()).CanApply());
  const bool isClockwise = runsClockwise(GetActiveVGDocIfIdle());
  const Sides sides = sidesOf(now, isClockwise);
  std::vector<PathPreview::Mark> marks;
  if (isChamfer) {
    constexpr int beside = 10;
    marks = {{isClockwise ? "B" : "A", rounded({100, 100 - sides.right / 2}), {beside, 0}},
             {isClockwise ? "A" : "B", rounded({100 - sides.top / 2, 100}), {0, -beside}}};
  }
  preview_.show(plate(now.mode, sides), std::move(marks));
  FieldPanel::Refresh();
}

void WFilletScallopChamferDockWnd::onButton(UINT control) {
  if (control == ui::apply) apply();
}

void WFilletScallopChamferDockWnd::apply() {
  const WFilletScallopChamferOp operation(GetActiveVGDocIfIdle());
  if (!operation.CanApply()) return;
  const CornerSettings& now = settings();
  switch (now.mode) {
    case Kind::fillet:
      return tools::report(operation.ApplyFillet(int(now.radius)));
    case Kind::scallop:
      return tools::report(operation.ApplyScallop(int(now.radius)));
    case Kind::chamfer:
      return tools::report(operation.ApplyChamfer(int(now.distanceA), int(now.distanceB)));
  }
}
