// What a component that keeps numbers of objects, and measures as drawings do inside, asks of the
// program: what they are for macros, and back. The object of the program answers for it:
//
//   const auto services = ComPtr<IDispatch>(&application).as<IDcaAppServices>();
//   services->GetShape(drawing, number, &shape);
//
// Drawings, pages, layers, shapes and colours are the objects that macros see. Inside, lengths and
// places are whole tenths of a micrometre, and places are counted from the middle of the first
// page. E_POINTER is answered for what is no drawing, or not there.
#pragma once

#include <string>

#include "com/Dispatch.h"
#include "com/plugins/ComponentPath.h"

class IDcaAppServices : public IUnknown {
 public:
  static constexpr IID iid = "{6a2f7e10-93c5-4d0e-b1a7-2c5e8f40d913}"_guid;

  /// Stays the same as long as the drawing is open: StaticID for macros.
  using Node = std::int32_t;
  /// As macros write it with ScriptAssign.
  struct Colour {
    std::int32_t model = 0;
    std::int32_t palette = 0;
    std::int32_t parts[6] = {};
  };

  /// Of a page, a layer or a shape. What is not wanted may be null.
  virtual HRESULT GetNode(IDispatch* object, Node* node, ComPtr<IDispatch>* drawing) = 0;
  virtual HRESULT GetPage(IDispatch* drawing, Node node, ComPtr<IDispatch>* page) = 0;
  virtual HRESULT GetLayer(IDispatch* drawing, Node node, ComPtr<IDispatch>* layer) = 0;
  virtual HRESULT GetShape(IDispatch* drawing, Node node, ComPtr<IDispatch>* shape) = 0;
  /// A new one with this shape; with 0 it is empty.
  virtual HRESULT CreateShapeRange(IDispatch* drawing, Node shape, ComPtr<IDispatch>* range) = 0;

  /// An effect that a shape has or shows, by its number for macros (kvtEffectType): 7 is a
  /// distortion, 10 one that a component has made.
  virtual HRESULT GetEffect(IDispatch* drawing, Node shape, std::int32_t type,
                            ComPtr<IDispatch>* effect) = 0;

  /// The component that has made a shape, by its name for macros; empty for any other shape.
  virtual HRESULT GetMaker(IDispatch* shape, std::string* component) = 0;

  virtual HRESULT GetColour(IDispatch* colour, Colour* record) = 0;
  virtual HRESULT CreateColour(const Colour& record, ComPtr<IDispatch>* colour) = 0;

  // In the unit of the drawing, and from its origin.

  virtual HRESULT LengthToInternal(IDispatch* drawing, double length, std::int32_t* internal) = 0;
  virtual HRESULT LengthFromInternal(IDispatch* drawing, std::int32_t internal, double* length) = 0;
  virtual HRESULT PointToInternal(IDispatch* drawing, double x, double y, std::int32_t* internalX,
                                  std::int32_t* internalY) = 0;
  virtual HRESULT PointFromInternal(IDispatch* drawing, std::int32_t internalX,
                                    std::int32_t internalY, double* x, double* y) = 0;
  /// Whether a drawing can hold it.
  virtual HRESULT IsLengthValid(IDispatch* drawing, double length, bool* isValid) = 0;

  /// What is selected now is selected again when the last reference to the answer goes.
  virtual HRESULT KeepSelection(IDispatch* drawing, ComPtr<IUnknown>* kept) = 0;

  /// The window that shows it; E_NOINTERFACE when it has none.
  virtual HRESULT GetFirstView(IDispatch* drawing, ComPtr<IDispatch>* window) = 0;

  /// The points of a curve object. E_POINTER for what is none.
  virtual HRESULT GetCurvePoints(IDispatch* curve, ComponentPath* points) = 0;
  /// A curve object, which layer.CreateCurve makes a shape of.
  virtual HRESULT CreateCurve(IDispatch* drawing, const ComponentPath& points,
                              ComPtr<IDispatch>* curve) = 0;

 protected:
  ~IDcaAppServices() = default;
};
