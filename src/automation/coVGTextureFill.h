// A fill whose picture is worked out from a few numbers and colours, and those.
#pragma once

#include "fills/TextureCatalogue.h"
#include "module/automation/TiledFill.h"

class coVGTextureFillProperties;

class coVGTextureFill : public TiledFill {
 public:
  explicit coVGTextureFill(FillSourcePtr source) : TiledFill(type(), std::move(source)) {}
  static const com::Class& type();

  int resolution() const { return texture().resolution; }
  void setResolution(int dots);
  int greatestTileWidth() const { return texture().greatestTileWidth; }
  void setGreatestTileWidth(int dots);
  std::string libraryName() const;
  std::string textureName() const;
  std::string styleName() const { return texture().style; }
  void select(const std::string& texture, const std::string& library);
  /// In their order.
  /// One after the other, or in an array.
  void setProperties(const com::Rest& list);
  ComPtr<coVGTextureFillProperties> properties() const;

 private:
  fills::Texture texture() const { return as<fills::Texture>(); }
};

class coVGTextureFillProperty : public FillPart {
 public:
  /// Counted from 0.
  coVGTextureFillProperty(FillSourcePtr source, std::size_t place)
      : FillPart(type(), std::move(source)), place_(place) {}
  static const com::Class& type();

  std::string name() const;
  /// 0 for a number; colours are made of red, green and blue, of hues, or of inks.
  kvtTexturePropertyType kind() const;
  VARIANT value() const;
  void setValue(const VARIANT& value);

 private:
  std::size_t place_;
};

class coVGTextureFillProperties : public FillPart {
 public:
  explicit coVGTextureFillProperties(FillSourcePtr source) : FillPart(type(), std::move(source)) {}
  static const com::Class& type();

  /// By place, counted from 1, or by name.
  ComPtr<coVGTextureFillProperty> item(const VARIANT& index) const;
  ComPtr<com::Items> each() const;
  int count() const;
};

/// Names as the user reads them, or the fixed ones of files. Without a library any will do. False,
/// and no change, when there is none.
bool selectTexture(fills::Texture& texture, const std::string& name, const std::string& library);
