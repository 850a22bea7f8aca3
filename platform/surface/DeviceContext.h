// Device contexts: what controls, rulers, previews and the feedback of tools draw through.
//
//   void paint(CDC& dc) {
//     const auto selected = dc.select(CPen{PS_DOT, 0, blue}, NULL_BRUSH, R2_NOTXORPEN);
//     dc.Rectangle(box);
//   }  // here pen, brush and operation are again what they were
//
// Coordinates. Drawing takes logical coordinates over the whole range of 32 bits: pixels of the
// window to begin with, and document units (y up) once the window and viewport origins and extents
// are set. Points are passed as what they are, PixelPoint or Point. What lies far outside is cut
// off, never wrapped. Widths of pens and sizes of fonts are pixels of the desktop always.
#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "base/Geometry.h"
#include "surface/Bitmap.h"
#include "surface/Brush.h"
#include "surface/Font.h"
#include "surface/Icons.h"
#include "surface/Palette.h"
#include "surface/Pen.h"
#include "surface/RasterOperation.h"
#include "surface/Region.h"
#include "surface/Surface.h"

enum MapMode { MM_TEXT = 1, MM_HIENGLISH = 5, MM_ISOTROPIC = 7, MM_ANISOTROPIC = 8 };
enum BackgroundMode { TRANSPARENT = 1, OPAQUE };
enum PointType : std::uint8_t { PT_CLOSEFIGURE = 1, PT_LINETO = 2, PT_BEZIERTO = 4, PT_MOVETO = 6 };

/// Where text stands from the point it is given: one of each row, joined by |.
enum TextAlign {
  TA_LEFT = 0,
  TA_RIGHT = 2,
  TA_CENTER = 6,
  TA_TOP = 0,
  TA_BOTTOM = 8,
  TA_BASELINE = 24
};

/// How text is set into a rectangle. Lines break at line feeds, and with DT_WORDBREAK at its right
/// edge. "&" underlines the letter after it unless DT_NOPREFIX is there.
enum TextFormat {
  DT_LEFT = 0,
  DT_CENTER = 0x01,
  DT_RIGHT = 0x02,
  DT_VCENTER = 0x04,
  DT_BOTTOM = 0x08,
  DT_WORDBREAK = 0x10,
  DT_SINGLELINE = 0x20,
  DT_EXPANDTABS = 0x40,
  DT_NOCLIP = 0x100,
  DT_NOPREFIX = 0x800,
  DT_END_ELLIPSIS = 0x8000,
};
constexpr TextFormat operator|(TextFormat a, TextFormat b) {
  return TextFormat(int(a) | int(b));
}
constexpr TextAlign operator|(TextAlign a, TextAlign b) {
  return TextAlign(int(a) | int(b));
}

struct TextMetrics {
  int height = 0;  ///< From the top of a line to its bottom
  int ascent = 0;  ///< From the top to the base line
  int averageWidth = 0;
};

namespace surface {

class Context;
struct State;

/// Gives a context back what was selected, clipped and mapped when this began.
class [[nodiscard]] Selection {
 public:
  explicit Selection(std::shared_ptr<Context> context);
  Selection(Selection&&) noexcept;
  ~Selection();

 private:
  std::shared_ptr<Context> context_;
  std::unique_ptr<State> before_;
};

}  // namespace surface

/// A handle to a context: copies draw with the same pen in the same place, and may be kept as long
/// as you like. Each CDC that is constructed is a context of its own.
class CDC {
 public:
  /// None: what is drawn goes nowhere.
  CDC();
  /// A window. `area` is its place on the picture in pixels of the screen; nothing is drawn
  /// outside.
  CDC(surface::Surface& surface, const PixelRect& area);
  /// A memory context, which draws on a bitmap.
  explicit CDC(const CBitmap& bitmap);
  virtual ~CDC() = default;
  CDC(const CDC&) = default;
  CDC& operator=(const CDC&) = default;

  explicit operator bool() const;
  /// A bitmap with as many pixels to the desktop's as this context has.
  CBitmap CreateCompatibleBitmap(PixelSize size) const;

  // What to draw with. Each answers what was there before.
  CPen SelectObject(const CPen& pen);
  CBrush SelectObject(const CBrush& brush);
  CFont SelectObject(const CFont& font);
  RasterOp SetROP2(RasterOp operation);
  COLORREF SetTextColor(COLORREF colour);
  BackgroundMode SetBkMode(BackgroundMode mode);
  TextAlign SetTextAlign(TextAlign align);

  /// Selects any number of pens, brushes, fonts and operations until the answer ends. Also all that
  /// is selected, clipped or mapped later returns then to what it was; without arguments it is the
  /// way to save a context.
  template <class... Things>
  surface::Selection select(const Things&... things) {
    surface::Selection selection(context_);
    (use(things), ...);
    return selection;
  }

  // Mapping: device = (logical - window origin) * viewport extent / window extent + viewport
  // origin. Extents count with MM_ISOTROPIC, which makes the greater scale equal to the smaller,
  // and MM_ANISOTROPIC.
  MapMode SetMapMode(MapMode mode);
  PixelPoint GetWindowOrg() const;
  void SetWindowOrg(int x, int y);
  void SetWindowExt(int width, int height);
  void SetViewportOrg(int x, int y);
  void SetViewportExt(int width, int height);
  void OffsetWindowOrg(int dx, int dy);

  PixelPoint LPtoDP(Point point) const;
  PixelRect LPtoDP(const Rect& rect) const;
  Point DPtoLP(PixelPoint point) const;
  Rect DPtoLP(const PixelRect& rect) const;
  /// So many pixels in logical units; the height is negative where y grows upwards.
  int GetWidthLP(int pixels) const;
  int GetHeightLP(int pixels) const;

  // Clipping. Regions and the box are in pixels of the window.
  void SelectClipRgn(const CRgn& region);
  /// Lifts what SelectClipRgn and its relatives set.
  void SelectClipRgn();
  void IntersectClipRgn(const CRgn& region);
  void IntersectClipRect(const PixelRect& rect);
  void IntersectClipRect(const Rect& rect);
  PixelRect GetClipBox() const;
  bool RectVisible(const PixelRect& rect) const;
  bool RectVisible(const Rect& rect) const;

  // Lines. A line leaves its last point out, so that the next one can begin there.
  void MoveTo(int x, int y);
  void MoveTo(Point point) { MoveTo(point.x, point.y); }
  void MoveTo(PixelPoint point) { MoveTo(point.x, point.y); }
  void LineTo(int x, int y);
  void LineTo(Point point) { LineTo(point.x, point.y); }
  void LineTo(PixelPoint point) { LineTo(point.x, point.y); }
  void Polyline(std::span<const Point> points);
  void Polyline(std::span<const PixelPoint> points);
  /// A start, and three points for each curve.
  void PolyBezier(std::span<const Point> points);
  void PolyBezier(std::span<const PixelPoint> points);
  /// Lines and curves by the type of each point. Filled, overlaps are holes.
  void PolyDraw(std::span<const Point> points, std::span<const PointType> types,
                bool filled = false);
  void PolyDraw(std::span<const PixelPoint> points, std::span<const PointType> types,
                bool filled = false);

  // Areas: filled with the brush, outlined with the pen. The outline lies on a Rect's edges and
  // inside a PixelRect.
  void Rectangle(const PixelRect& rect);
  void Rectangle(const Rect& rect);
  void RoundRect(const PixelRect& rect, int radius);
  void Ellipse(const PixelRect& rect);
  void Ellipse(const Rect& rect);
  void Polygon(std::span<const Point> points);
  void Polygon(std::span<const PixelPoint> points);

  // Areas without an outline, whatever is selected.
  void FillRect(const PixelRect& rect, const CBrush& brush);
  void FillSolidRect(const PixelRect& rect, COLORREF colour);
  void FrameRect(const PixelRect& rect, COLORREF colour);

  // Text, in the selected font and the text colour. Its sizes are pixels of the desktop.
  PixelSize GetTextExtent(std::string_view text) const;
  TextMetrics GetTextMetrics() const;
  /// How many bytes of a text, whole characters, fit into a width.
  std::size_t GetTextExtentExPoint(std::string_view text, int width) const;
  void TextOut(int x, int y, std::string_view text);
  void TextOut(Point point, std::string_view text) { TextOut(point.x, point.y, text); }
  void TextOut(PixelPoint point, std::string_view text) { TextOut(point.x, point.y, text); }
  /// Answers the height of the text.
  int DrawText(std::string_view text, const PixelRect& rect, TextFormat format);
  /// The room that DrawText needs, from the same corner; lines break at the right edge of `rect`.
  PixelRect MeasureText(std::string_view text, const PixelRect& rect, TextFormat format) const;

  // Pictures.
  void PatBlt(const PixelRect& rect, BlitOp operation);
  void PatBlt(const Rect& rect, BlitOp operation);
  void BitBlt(const PixelRect& to, const CDC& source, PixelPoint from, BlitOp operation = SRCCOPY);
  void BitBlt(const Rect& to, const CDC& source, Point from, BlitOp operation = SRCCOPY);
  void StretchBlt(const PixelRect& to, const CDC& source, const PixelRect& from,
                  BlitOp operation = SRCCOPY);
  /// A bitmap in its own size with its top left corner at a point.
  void DrawBitmap(Point at, const CBitmap& bitmap, BlitOp operation = SRCCOPY);
  void DrawBitmap(PixelPoint at, const CBitmap& bitmap, BlitOp operation = SRCCOPY);
  /// Lays a picture with transparent parts over what is there.
  void DrawTransparent(const PixelRect& to, const CBitmap& bitmap);
  /// An icon of 16 pixels in the middle of an area.
  void DrawIcon(const PixelRect& area, std::string_view name,
                surface::IconLook look = surface::IconLook::normal);

 private:
  template <class Object>
  void use(const Object& object) {
    SelectObject(object);
  }
  void use(RasterOp operation) { SetROP2(operation); }

  std::shared_ptr<surface::Context> context_;
};

using HDC = CDC;
using tagCGIDC = CDC;
