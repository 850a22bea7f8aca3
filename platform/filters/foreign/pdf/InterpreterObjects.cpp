// What pages draw as a whole: layers, groups and pictures.
#include <algorithm>

#include "base/Strings.h"
#include "filters/foreign/KnockOut.h"
#include "filters/foreign/Mapping.h"
#include "filters/foreign/pdf/Inflate.h"
#include "filters/foreign/pdf/Interpreter.h"
#include "filters/foreign/pdf/PictureReader.h"
#include "filters/foreign/pdf/Remarks.h"
#include "names/texts/drawing.h"

namespace foreign::pdf {

Layer Interpreter::layerOf(Object group) const {
  // A rule about several layers counts as the first of them.
  if (Object layers = member(group, "/OCGs"); layers.isArray() && layers.getArrayNItems() > 0) {
    // The replacement comes before the look at hiddenLayers_ below, because that is asked by
    // object id and needs the id of the layer, not of the rule around it.
    group = layers.getArrayItem(0);
  } else if (layers.isDictionary()) {
    group = layers;
  }
  Layer layer;
  if (Object name = member(group, "/Name"); name.isString()) layer.name = name.getUTF8Value();
  layer.isVisible = !hiddenLayers_.contains(group.getObjGen());
  Object print = member(member(member(group, "/Usage"), "/Print"), "/PrintState");
  // Only the name /OFF keeps a layer from print. Where the state is missing or no name, the layer
  // counts as printed.
  layer.isPrinted = !print.isName() || print.getName() != "/OFF";
  return layer;
}

// Each call adds one entry to marked_, also for content that opens nothing. The entry is true just
// where the composer was given something that must be ended later, so that nested content stays in
// step.
void Interpreter::beginContent(Object& resources) {
  const bool isLayer = word(0) == "OC" && count_ > 1;
  const bool isGroup = word(0) == "Group";
  if (isLayer) {
    composer_->beginLayer(layerOf(member(member(resources, "/Properties"), '/' + word(1))));
  } else if (isGroup) {
    Group group;
    // The words are made a string object first because getUTF8Value then turns the encoding of PDF
    // texts into UTF-8.
    if (count_ > 2 && word(1) == "Name") group.name = Object::newString(word(2)).getUTF8Value();
    composer_->beginGroup(group);
  }
  marked_.push_back(isLayer || isGroup);
  isPaper_ = word(0) == "Paper";
}

// Beginning and end hang on the same test, so the composer's layers stay balanced whatever draw
// does. Without a dictionary the drawing lands on the layer that is already open.
void Interpreter::drawOn(Object layer, const std::function<void()>& draw) {
  if (layer.isDictionary()) composer_->beginLayer(layerOf(layer));
  draw();
  if (layer.isDictionary()) composer_->end();
}

void Interpreter::drawObject(Object object, Object& resources) {
  if (!object.isStream()) return;
  Object kind = object.getDict().getKey("/Subtype");
  const std::string name = kind.isName() ? kind.getName() : "";
  drawOn(object.getDict().getKey("/OC"), [&] {
    if (name == "/Image") drawPicture(object, resources);
    if (name == "/Form") drawForm(object, resources);
  });
}

// Goes through the content without drawing and returns the opacity that its painting operators
// have in common. There is none if two of them differ, if a picture stands within the content, or
// if nothing is painted. Fills under a /ca of 0.5 give 0.5; one S with a line opacity of 1 among
// them gives nothing.
std::optional<double> Interpreter::sharedOpacity(std::string_view content, Object resources) {
  struct Opacities {
    double fill = 1, line = 1;
  };
  // The first state is never taken away, for a surplus Q is ignored below. So back() has something
  // to return.
  std::vector<Opacities> states(1);
  std::optional<double> shared;
  std::string look;
  Lexer lexer(content);
  for (Token token; lexer.next(token);) {
    // Operands stand before their operator, so the last name seen is the one that gs means.
    if (token.kind == Token::Kind::name) look = token.text;
    if (token.kind != Token::Kind::operation) continue;
    const std::string& name = token.text;
    Opacities& now = states.back();
    // After this or the pop below, now may refer to a place that is gone. That does no harm only
    // because q and Q reach no later use of it.
    if (name == "q") states.push_back(Opacities(now));
    if (name == "Q" && states.size() > 1) states.pop_back();
    if (name == "gs") {
      Object given = member(member(resources, "/ExtGState"), '/' + look);
      if (Object fill = member(given, "/ca"); fill.isNumber()) now.fill = fill.getNumericValue();
      if (Object line = member(given, "/CA"); line.isNumber()) now.line = line.getNumericValue();
    }
    // Behind it stand the bytes of a picture.
    if (name == "BI") return std::nullopt;
    const auto isAnyOf = [&](std::initializer_list<std::string_view> names) {
      return std::ranges::count(names, name) > 0;
    };
    const bool draws = isAnyOf({"S", "s", "B", "B*", "b", "b*"});
    if (!draws && !isAnyOf({"f", "F", "f*", "sh", "Do", "Tj", "TJ", "'", "\""})) continue;
    // The operators with a B fill and draw lines, so they start from the fill opacity and the next
    // line compares the other one. With 0.5 for fills and 1 for lines, B ends the search at once,
    // while S alone would give 1.
    const double opacity = draws && name[0] != 'B' && name[0] != 'b' ? now.line : now.fill;
    if ((shared && *shared != opacity) || (draws && now.line != opacity)) return std::nullopt;
    shared = opacity;
  }
  return shared;
}

void Interpreter::drawForm(Object form, Object& resources) {
  // A form that is still being drawn is not entered again, which ends forms that draw themselves.
  // The entry is erased at the end, so the same form can be drawn again afterwards.
  if (!openForms_.insert(form.getObjGen()).second) return;
  Object dictionary = form.getDict();
  State inside = state_;
  Group group;
  if (dictionary.getKey("/Group").isDictionary()) {
    // Effect and opacity move from the parts to the group as a whole. If they stayed in the state
    // too, they would count twice: 0.5 on the group and 0.5 on a part would leave 0.25.
    group = groupOf(std::exchange(inside.effect, {}));
    group.opacity *= inside.fill.opacity;
    inside.fill.opacity = inside.line.opacity = 1;
    inside.isOpaque = false;
  }
  Object own = dictionary.getKey("/Resources");
  if (!own.isDictionary()) own = resources;
  const std::string content = contentOf(form);
  // No part shines through those in front of it.
  Object sign = member(dictionary.getKey("/Group"), "/K");
  bool knocksOut = sign.isBool() && sign.getBoolValue();
  // With one opacity for all parts, the group can carry it and the parts can cover each other as
  // opaque ones, so nothing has to be recorded. A group at 0.8 whose parts share 0.5 is drawn at
  // 0.4.
  if (const auto opacity = knocksOut ? sharedOpacity(content, own) : std::nullopt) {
    group.opacity *= *opacity;
    inside.isOpaque = true;
    knocksOut = false;
  }
  // The form's own matrix works first, then that of the place where it is drawn. The copy in
  // toPage is needed because inside is moved away in the calls below.
  const Matrix toPage = inside.toPage = then(matrixOf(dictionary.getKey("/Matrix")), state_.toPage);
  if (const std::vector<double> box = numbersOf(dictionary.getKey("/BBox")); box.size() == 4) {
    inside.clip.cut(pathOf({box[0], box[1], box[2], box[3]}, toPage), geometry::FillRule::nonZero);
  }
  composer_->beginGroup(group);
  if (knocksOut) {
    KnockOut parts;
    Composer composer(parts, LetterOrder::fromLeftToRight);
    // While the parts are recorded, whatever is drawn goes to the inner composer. The former one
    // must be back before the losses and the result are handed on, or they would end up in the
    // recording. The function given to made refers to parts, which lives only to the end of this
    // block.
    Composer* const before = std::exchange(composer_, &composer);
    runInside(content, own, std::move(inside), toPage);
    composer.finish();
    composer_ = before;
    for (const Loss loss : parts.losses) composer_->lost(loss);
    composer_->made(parts.area(), [&parts](Port& port) { parts.play(port); });
  } else {
    runInside(content, own, std::move(inside), toPage);
  }
  composer_->end();
  openForms_.erase(form.getObjGen());
}

void Interpreter::readLinks(Object annotations) {
  // Cleared before the test, so that a page without annotations does not keep the links of the one
  // before. The rooms are mapped with base_ and are later compared with the middle of shown texts.
  links_.clear();
  if (!annotations.isArray()) return;
  constexpr std::size_t most = 1000;
  for (Object annotation : annotations.getArrayAsVector()) {
    Object address = member(member(annotation, "/A"), "/URI");
    const std::vector<double> place = numbersOf(member(annotation, "/Rect"));
    if (address.isString() && place.size() == 4 && links_.size() < most)
      links_.push_back(
          {mapped({place[0], place[1], place[2], place[3]}, base_), address.getUTF8Value()});
  }
}

/// Remarks have a layer of their own, which goes when they are done.
void Interpreter::drawAnnotations(Object annotations) {
  // Either bit is enough: flags of 36 hold the 32 and are passed over, flags of 4 are drawn.
  constexpr int hidden = 2 | 32;
  if (!annotations.isArray()) return;
  // Remarks are put aside until the other annotations are drawn, so they share one layer and lie
  // in front of the rest.
  std::vector<Object> remarks;
  for (Object annotation : annotations.getArrayAsVector()) {
    Object flags = member(annotation, "/F");
    if (flags.isInteger() && (flags.getIntValue() & hidden) != 0) continue;
    if (isForSearches(annotation)) continue;
    if (isRemark(annotation))
      remarks.push_back(annotation);
    else
      drawLook(annotation);
  }
  if (remarks.empty()) return;
  composer_->beginLayer({.name = loadString(texts::remarksLayer)});
  for (const Object& remark : remarks) drawRemark(remark);
  composer_->end();
}

/// What it says has no place on the page, and becomes the name of its mark.
void Interpreter::drawRemark(Object remark) {
  const Group mark{.name = wordsOfRemark(remark), .isOneObject = true};
  if (mark.name.empty()) return drawLook(remark);
  composer_->lost(Loss::remarks);
  composer_->beginGroup(mark);
  drawLook(remark);
  composer_->end();
}

/// Stamps, marks and filled fields look as a group that is fitted into their box.
void Interpreter::drawLook(Object annotation) {
  Object look = member(member(annotation, "/AP"), "/N");
  // A look can have several states, as a box to tick has, and /AS names the one to show.
  if (Object state = member(annotation, "/AS"); look.isDictionary() && state.isName()) {
    look = look.getKey(state.getName());
  }
  if (!look.isStream()) {
    // Without a ready look, content is made up for the remark. It is drawn with the page's own
    // matrix, not fitted into a box.
    const std::string content = lookOfRemark(annotation);
    state_.toPage = base_;
    if (!content.empty()) runInside(content, resourcesOfRemark(annotation), state_, base_);
    return;
  }
  const std::vector<double> place = numbersOf(annotation.getKey("/Rect"));
  const std::vector<double> own = numbersOf(look.getDict().getKey("/BBox"));
  if (place.size() != 4 || own.size() != 4) return;
  const Matrix from =
      onto(mapped({own[0], own[1], own[2], own[3]}, matrixOf(look.getDict().getKey("/Matrix"))));
  // The inverse takes the look's box back to a common square, which is then laid onto the
  // annotation's rectangle: with a box from 0 to 10 and a rectangle from 100 to 120, 5 lands on
  // 110 before base_ is applied. The look's /Matrix enters only through its box here, since
  // drawForm applies it again itself.
  state_.toPage =
      then(then(from.inverted(), onto({place[0], place[1], place[2], place[3]})), base_);
  Object layer = annotation.getKey("/OC");
  // The annotation's own layer goes before that of its look. drawForm does not look at /OC, so it
  // has to be done here.
  drawOn(layer.isDictionary() ? layer : look.getDict().getKey("/OC"),
         [&] { drawForm(look, pageResources_); });
}

void Interpreter::drawPicture(Object stream, Object& resources) {
  Object stencil = stream.getDict().getKey("/ImageMask");
  const bool isStencil = stencil.isBool() && stencil.getBoolValue();
  raster::ImagePtr image;
  const QPDFObjGen id = stream.getObjGen();
  // A stencil is read with the current fill colour, so its result cannot be kept for the next use.
  // Other pictures are read once and found again by their id.
  if (!isStencil && pictures_.contains(id)) {
    image = pictures_[id];
  } else {
    const auto read = readPicture(stream, resources, state_.fill.colour);
    if (!read) return composer_->lost(Loss::damagedPicture);
    image = *read;
    // Direct objects have no id of their own and would be taken for each other.
    if (!isStencil && stream.isIndirect()) pictures_[id] = image;
  }
  Object smooth = stream.getDict().getKey("/Interpolate");
  const bool isSmooth = smooth.isBool() && smooth.getBoolValue();
  // This takes clip() and not state_.clip, so that letters waiting to cut are part of the clip
  // before the picture is drawn.
  showPicture({image, state_.toPage, isSmooth}, clip(), state_.fill.opacity);
}

// The composer takes no opacity with a picture, so a group around it carries the opacity. The
// effect stays with the picture itself.
void Interpreter::showPicture(const Picture& picture, const Clip& clip, double opacity) {
  if (opacity < 1) {
    Group group;
    group.opacity = opacity;
    composer_->beginGroup(group);
  }
  composer_->picture(picture, clip, state_.effect);
  if (opacity < 1) composer_->end();
}

void Interpreter::drawInline(Object& resources, Lexer& lexer) {
  // The dictionary ends with the operator before the bytes.
  const std::string_view all = lexer.rest();
  Token token;
  while (lexer.next(token) && !(token.kind == Token::Kind::operation && token.text == "ID")) {
  }
  // Both rests reach to the same end, so the difference is the length of the header with its ID.
  // For "/W 8 ID" that is 7, and the 2 taken off below leave "/W 8 ".
  const std::size_t header = all.size() - lexer.rest().size();
  // The one blank after ID belongs to the operator. The bytes of the picture begin behind it.
  lexer.skip(1);
  const std::string_view bytes = lexer.rest();
  std::size_t end = 0;
  // The letters EI can occur among the bytes, so they count only with a blank or > before them and
  // a blank or the end behind. Otherwise the search goes on one byte further.
  for (;; ++end) {
    end = bytes.find("EI", end);
    if (end == std::string_view::npos) {
      lexer.skip(bytes.size());
      return;
    }
    // Bytes that are written as text have an end of their own.
    const bool isBefore = end == 0 || Lexer::isBlank(bytes[end - 1]) || bytes[end - 1] == '>';
    if (isBefore && (end + 2 == bytes.size() || Lexer::isBlank(bytes[end + 2]))) break;
  }
  // Skipped before the dictionary is looked at, so the page goes on behind the picture even when
  // that cannot be drawn.
  lexer.skip(end + 2);
  Object dictionary =
      Object::parse("<<" + std::string(all.substr(0, header >= 2 ? header - 2 : 0)) + ">>");
  if (!dictionary.isDictionary()) return;
  // The library decodes only what has the full names.
  constexpr std::pair<const char*, const char*> names[] = {
      {"/F", "/Filter"}, {"/DP", "/DecodeParms"}, {"/IM", "/ImageMask"}, {"/I", "/Interpolate"}};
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
    // The items are changed in the array that the dictionary holds, so it need not be put back,
    // unlike a single name. Names that are not in the list stay as they are.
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
