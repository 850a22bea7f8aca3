// What pages draw as a whole: layers, groups and pictures.
#include <algorithm>
#include <qpdf/Buffer.hh>

#include "filters/foreign/pdf/Interpreter.h"
#include "filters/foreign/pdf/PictureReader.h"

namespace foreign::pdf {

using geometry::Path;

Layer Interpreter::layerOf(Object group) const {
  // A rule about several layers counts as the first of them.
  if (Object layers = member(group, "/OCGs"); layers.isArray() && layers.getArrayNItems() > 0) {
    group = layers.getArrayItem(0);
  } else if (layers.isDictionary()) {
    group = layers;
  }
  Layer layer;
  if (Object name = member(group, "/Name"); name.isString()) layer.name = name.getUTF8Value();
  layer.isVisible = !hiddenLayers_.contains(group.getObjGen());
  Object print = member(member(member(group, "/Usage"), "/Print"), "/PrintState");
  layer.isPrinted = !print.isName() || print.getName() != "/OFF";
  return layer;
}

void Interpreter::beginContent(Object& resources) {
  const bool isLayer = word(0) == "OC" && count_ > 1;
  const bool isGroup = word(0) == "Group";
  if (isLayer) {
    composer_->beginLayer(layerOf(member(member(resources, "/Properties"), '/' + word(1))));
  } else if (isGroup) {
    Group group;
    if (count_ > 2 && word(1) == "Name") group.name = Object::newString(word(2)).getUTF8Value();
    composer_->beginGroup(group);
  }
  marked_.push_back(isLayer || isGroup);
  isPaper_ = word(0) == "Paper";
}

void Interpreter::drawObject(Object object, Object& resources) {
  if (!object.isStream()) return;
  Object kind = object.getDict().getKey("/Subtype");
  const std::string name = kind.isName() ? kind.getName() : "";
  if (name == "/Image") drawPicture(object, resources);
  if (name == "/Form" && depth_ < deepest) drawForm(object, resources);
}

void Interpreter::drawForm(Object form, Object& resources) {
  Object dictionary = form.getDict();
  Object layer = dictionary.getKey("/OC");
  const State before = state_;
  const Matrix base = base_;
  const std::vector<State> states = std::exchange(states_, {});
  const std::vector<bool> marked = std::exchange(marked_, {});

  Group group;
  const bool isWhole = dictionary.getKey("/Group").isDictionary();
  if (isWhole) {
    group.opacity = state_.fill.opacity;
    group.fading = state_.effect.fading;
    group.mergeMode = state_.effect.mergeMode;
    state_.fill.opacity = state_.line.opacity = 1;
    state_.effect = {};
  }
  if (layer.isDictionary()) composer_->beginLayer(layerOf(layer));
  composer_->beginGroup(group);
  ++depth_;
  state_.toPage = base_ = then(matrixOf(dictionary.getKey("/Matrix")), state_.toPage);
  const std::vector<double> box = numbersOf(dictionary.getKey("/BBox"));
  if (box.size() == 4) {
    Path path;
    for (const int corner : {0, 1, 2, 3}) {
      const RealPoint p{box[corner == 0 || corner == 3 ? 0 : 2], box[corner < 2 ? 1 : 3]};
      const Point mapped = rounded(state_.toPage.map(p));
      if (corner == 0) {
        path.moveTo(mapped);
      } else {
        path.lineTo(mapped);
      }
    }
    path.close();
    state_.clip.cut(path, geometry::FillRule::nonZero);
  }
  const auto bytes = form.getStreamData(qpdf_dl_all);
  Object own = dictionary.getKey("/Resources");
  run({reinterpret_cast<const char*>(bytes->getBuffer()), bytes->getSize()},
      own.isDictionary() ? own : resources);
  --depth_;
  for (const bool isGroup : marked_) {
    if (isGroup) composer_->end();
  }
  composer_->end();
  if (layer.isDictionary()) composer_->end();
  marked_ = marked;
  states_ = states;
  base_ = base;
  state_ = before;
}

void Interpreter::drawPicture(Object stream, Object& resources) {
  Object stencil = stream.getDict().getKey("/ImageMask");
  const bool isStencil = stencil.isBool() && stencil.getBoolValue();
  raster::ImagePtr image;
  const QPDFObjGen id = stream.getObjGen();
  if (!isStencil && pictures_.contains(id)) {
    image = pictures_[id];
  } else {
    const auto read = readPicture(stream, resources, state_.fill.colour);
    if (!read) return composer_->lost(Loss::damagedPicture);
    image = *read;
    if (!isStencil && stream.isIndirect()) pictures_[id] = image;
  }
  const double opacity = state_.fill.opacity;
  if (opacity < 1) {
    Group group;
    group.opacity = opacity;
    composer_->beginGroup(group);
  }
  composer_->picture({image, state_.toPage}, state_.clip, state_.effect);
  if (opacity < 1) composer_->end();
}

void Interpreter::drawInline(Object& resources, Lexer& lexer) {
  // The dictionary ends with the operator before the bytes.
  const std::string_view all = lexer.rest();
  Token token;
  while (lexer.next(token) && !(token.kind == Token::Kind::operation && token.text == "ID")) {
  }
  const std::size_t header = all.size() - lexer.rest().size();
  lexer.skip(1);
  const std::string_view bytes = lexer.rest();
  std::size_t end = 0;
  for (;; ++end) {
    end = bytes.find("EI", end);
    if (end == std::string_view::npos) {
      lexer.skip(bytes.size());
      return;
    }
    const bool isBefore = end == 0 || Lexer::isBlank(bytes[end - 1]);
    if (isBefore && (end + 2 == bytes.size() || Lexer::isBlank(bytes[end + 2]))) break;
  }
  lexer.skip(end + 2);
  Object dictionary =
      Object::parse("<<" + std::string(all.substr(0, header >= 2 ? header - 2 : 0)) + ">>");
  if (!dictionary.isDictionary()) return;
  // The library decodes only what has the full names.
  constexpr std::pair<const char*, const char*> names[] = {
      {"/F", "/Filter"}, {"/DP", "/DecodeParms"}, {"/IM", "/ImageMask"}};
  for (const auto& [name, full] : names) {
    if (dictionary.hasKey(name)) dictionary.replaceKey(full, dictionary.getKey(name));
    dictionary.removeKey(name);
  }
  constexpr std::pair<std::string_view, const char*> filters[] = {
      {"/AHx", "/ASCIIHexDecode"}, {"/A85", "/ASCII85Decode"},  {"/LZW", "/LZWDecode"},
      {"/Fl", "/FlateDecode"},     {"/RL", "/RunLengthDecode"}, {"/CCF", "/CCITTFaxDecode"},
      {"/DCT", "/DCTDecode"}};
  const auto full = [&](Object filter) {
    for (const auto& [name, full] : filters) {
      if (filter.isName() && filter.getName() == name) return Object::newName(full);
    }
    return filter;
  };
  Object filter = dictionary.getKey("/Filter");
  if (filter.isArray()) {
    for (int i = 0; i < filter.getArrayNItems(); ++i)
      filter.setArrayItem(i, full(filter.getArrayItem(i)));
  } else if (filter.isName()) {
    dictionary.replaceKey("/Filter", full(filter));
  }
  Object stream = Object::newStream(&file_, std::string(bytes.substr(0, end)));
  for (const std::string& key : dictionary.getKeys()) {
    stream.getDict().replaceKey(key, dictionary.getKey(key));
  }
  drawPicture(stream, resources);
}

}  // namespace foreign::pdf
