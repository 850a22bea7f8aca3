/*
 * Keeps controls of web forms as objects of the drawing and writes them out as HTML. A FormField
 * is spread over the properties of a node by keep and gathered again by formFieldOf, which relies
 * on the same attribute names and the same order of options. Placing and changing both end in
 * keep, which also draws the picture anew at a given scale; for a change, that scale is found from
 * the height of the object. The attributes that markupOf writes come from the same list that is
 * saved.
 */
#include "module/web/FormField.h"

#include <algorithm>
#include <cmath>

#include "base/Strings.h"
#include "document/NumberedProperties.h"
#include "document/OneStep.h"
#include "document/Step.h"
#include "document/WHTMLAttrList.h"
#include "module/docview/WVGDoc.h"
#include "module/web/Markup.h"
#include "module/web/WebLayer.h"
#include "names/texts/web.h"

namespace web {

using document::WHTMLAttrList;

namespace {

constexpr double unitsPerPixel = unitsPerInch / 96.0;
/// Of the letters, in pixels.
constexpr double letterSize = 13;

const char* typeOf(FormKind kind) {
  // The place in the table is the number of the kind. FormKind names no 6, yet its place is filled
  // so that RESET stands at 7.
  constexpr const char* types[] = {"checkbox", "radio",  "text",   "PASSWORD",
                                   "BUTTON",   "submit", "BUTTON", "RESET"};
  return int(kind) < int(std::size(types)) ? types[int(kind)] : "";
}

// Both the saved properties and the HTML come from this list, so a name changed here must change
// in formFieldOf too. The text of a text area is absent, because contentOf carries it.
WHTMLAttrList attributesOf(const FormField& field) {
  WHTMLAttrList list;
  if (!field.isChoice() && field.kind != FormKind::textArea) list.Add("TYPE", typeOf(field.kind));
  list.Add("NAME", field.name);
  if (field.isChoice()) {
    list.AddFlag("MULTIPLE", field.isMultiple);
    list.Add("SIZE", std::to_string(field.size));
  } else if (field.kind == FormKind::textArea) {
    list.Add("COLS", std::to_string(field.columns));
    list.Add("ROWS", std::to_string(field.rows));
  } else {
    list.Add("VALUE", field.value);
  }
  if (field.isTick()) list.AddFlag("CHECKED", field.isChecked);
  if (field.isText()) {
    list.Add("SIZE", std::to_string(field.size));
    list.Add("MAXLENGTH", std::to_string(field.maxLength));
  }
  return list;
}

WHTMLAttrList contentOf(const FormField& field) {
  WHTMLAttrList list;
  if (field.kind == FormKind::textArea && !field.value.empty()) list.Add("", field.value);
  for (const FormField::Option& option : field.options) {
    // Three pairs for each option, in this order: formFieldOf finds them by position, not by name.
    list.Add("VALUE", option.value);
    list.Add("LABEL", option.label);
    list.AddFlag("SELECTED", option.isSelected);
  }
  return list;
}

/// Its properties and its look, so many times as large as a browser shows it by itself. The upper
/// left corner stays.
void keep(document::Draft& draft, document::NodeId id, const FormField& field, double scale) {
  const PixelSize size = sizeOf(field);
  // At scale 1 a check box, 15 pixels wide, becomes 15/96 of an inch.
  const std::int32_t width = toUnit(size.width * unitsPerPixel * scale);
  const std::int32_t height = toUnit(size.height * unitsPerPixel * scale);
  draft.change(id, [&](document::Node& node) {
    // The changes go into a copy of the details, which then takes their place; whoever else holds
    // the old ones sees none of it.
    auto details = std::make_shared<document::Details>(*node.details);
    details->properties[document::formKindProperty] = std::int64_t(field.kind);
    attributesOf(field).SaveToNode(*details, document::webAttributesProperty);
    contentOf(field).SaveToNode(*details, document::webContentProperty);
    WHTMLAttrList others;
    for (const auto& [name, value] : field.others) others.Add(name, value);
    others.SaveToNode(*details, document::addedAttributesProperty);
    node.details = std::move(details);
    setPicture(node, pictureOf(field), width, height);
  });
}

}  // namespace

FormField newFormField(FormKind kind) {
  FormField field{.kind = kind};
  const auto named = [&field](TextId name) { field.name = field.value = loadString(name); };
  switch (kind) {
    case FormKind::checkBox:
      named(texts::htmlNewCheckBox);
      field.isChecked = true;
      break;
    case FormKind::radioButton:
      named(texts::htmlNewRadioButton);
      field.isChecked = true;
      break;
    case FormKind::button:
      named(texts::htmlNewButton);
      break;
    case FormKind::submitButton:
      named(texts::htmlNewSubmitButton);
      break;
    case FormKind::resetButton:
      named(texts::htmlNewResetButton);
      break;
    case FormKind::optionList:
    case FormKind::optionMenu:
      field.name = loadString(texts::htmlNewOptions);
      field.isMultiple = kind == FormKind::optionList;
      field.size = kind == FormKind::optionList ? 4 : 1;
      break;
    default:
      // Text fields, passwords and text areas get only a name and start out empty.
      field.name = loadString(texts::htmlNewField);
  }
  return field;
}

std::optional<FormField> formFieldOf(const document::Node& node) {
  const auto* const kind = document::findProperty<std::int64_t>(node, document::formKindProperty);
  if (node.pathType != document::PathType::formObject || !kind) return {};
  if (*kind < 0 || *kind > int(FormKind::textArea)) return {};
  FormField field{.kind = FormKind(*kind)};
  const WHTMLAttrList list = WHTMLAttrList::LoadFromNode(node, document::webAttributesProperty);
  const WHTMLAttrList content = WHTMLAttrList::LoadFromNode(node, document::webContentProperty);
  field.name = list.GetAttr("NAME");
  field.value = list.GetAttr("VALUE");
  field.isChecked = list.GetFlagAttr("CHECKED");
  field.isMultiple = list.GetFlagAttr("MULTIPLE");
  // Without a SIZE a choice counts as one line, while other fields fall back on the 31 of
  // FormField.
  field.size = list.GetIntAttr("SIZE", field.isChoice() ? 1 : field.size);
  field.maxLength = list.GetIntAttr("MAXLENGTH", field.maxLength);
  field.columns = list.GetIntAttr("COLS", field.columns);
  field.rows = list.GetIntAttr("ROWS", field.rows);
  if (field.kind == FormKind::textArea && !content.pairs.empty())
    field.value = content.pairs.front().value.value_or("");
  constexpr std::size_t perOption = 3;
  // A group cut short at the end is dropped: 7 pairs give options at 0 and 3, and the next group
  // would need 9.
  for (std::size_t i = 0; field.isChoice() && i + perOption <= content.pairs.size();
       i += perOption) {
    field.options.push_back({.label = content.pairs[i + 1].value.value_or(""),
                             .value = content.pairs[i].value.value_or(""),
                             .isSelected = content.pairs[i + 2].value == "<"});
  }
  for (const auto& [name, value] :
       WHTMLAttrList::LoadFromNode(node, document::addedAttributesProperty).pairs)
    field.others.emplace_back(name.value_or(""), value.value_or(""));
  return field;
}

Result placeFormField(WVGDoc& document, const FormField& field, Point corner) {
  // The scale is worked out while the arguments are made, before anything is placed.
  return placeOnWebLayer(
      document, document::PathType::formObject, corner,
      [&, scale = sizeOnPage(document)](document::Draft& draft, document::NodeId id) {
        keep(draft, id, field, scale);
      });
}

Result changeFormField(WVGDoc& document, const WNodeHandle& object, const FormField& field) {
  const document::Node* const node = document.version().find(object.GetStaticID());
  const auto before = node ? formFieldOf(*node) : std::nullopt;
  // An object that is no form field, or a field that stays the same, counts as done and nothing is
  // changed.
  if (!before || before == field) return {};
  // It was placed as large as its page wants it.
  const double height = double(std::abs(node->details->imageBox.height()));
  // The old field gives the measure, since the new one may have another usual height. A list of 4
  // lines is usually 78 pixels high; at 117 its scale is 1.5, and with 6 lines, usually 114, it
  // becomes 171. The width has no say in this.
  const double scale = height > 0 ? height / (sizeOf(*before).height * unitsPerPixel) : 1;
  return changeOnWebLayer(document, object, [&](document::Draft& draft, document::NodeId id) {
    keep(draft, id, field, scale);
  });
}

std::string markupOf(const FormField& field, PixelSize size) {
  const char* const element = field.isChoice()                   ? "SELECT"
                              : field.kind == FormKind::textArea ? "TEXTAREA"
                                                                 : "INPUT";
  std::string tag = std::string("<") + element;
  for (const auto& [name, value] : attributesOf(field).pairs) {
    const bool isSwitch = name == "CHECKED" || name == "MULTIPLE";
    if (isSwitch) {
      // A switch is written as a bare name, and only when "<" marks it as on, because in HTML its
      // mere presence turns it on.
      if (value == "<") tag += ' ' + *name;
    } else {
      tag += attribute(*name, *value);
    }
  }
  for (const auto& [name, value] : field.others) {
    // A name with other signs would end the attribute.
    const bool isName = !name.empty() && name.find_first_of(" \t\r\n\"'<>/=") == std::string::npos;
    if (isName) tag += attribute(name, value);
  }
  // With border-box the border and padding count into the width and height, so that the control
  // takes up just the given size.
  tag += " STYLE=\"margin: 0; box-sizing: border-box; width: " + std::to_string(size.width) +
         "px; height: " + std::to_string(size.height) + "px";
  // The letters of a control that was made larger or smaller are so in the drawing. One that is
  // only narrower or lower keeps them.
  const PixelSize usual = sizeOf(field);
  // The braces make minmax return copies; with two plain arguments it would return references to
  // values already gone.
  const auto [least, most] =
      std::minmax({double(size.width) / usual.width, double(size.height) / usual.height});
  // Picks the scale nearest to 1 that lies between both ratios. A control 1.5 times as wide and
  // twice as high gets 1.5, thus letters of 20 pixels; one half as wide at its usual height gets 1
  // and keeps them.
  const double scale = std::clamp(1.0, least, most);
  constexpr double seen = 0.1;
  if (std::abs(scale - 1) > seen)
    tag += "; font-size: " + std::to_string(int(std::lround(scale * letterSize))) + "px";
  tag += "\">";
  // Browsers pass over the first break.
  if (field.kind == FormKind::textArea) return tag + "\r\n" + escaped(field.value) + "</TEXTAREA>";
  if (!field.isChoice()) return tag;
  for (const FormField::Option& option : field.options) {
    tag += "\r\n\t<OPTION";
    if (option.isSelected) tag += " SELECTED";
    // For an option without VALUE the browser sends its label.
    if (!option.value.empty()) tag += attribute("VALUE", option.value);
    tag += '>' + escaped(option.label) + "</OPTION>";
  }
  return tag + "\r\n</SELECT>";
}

FormTarget formTargetOf(const document::Node& page) {
  const WHTMLAttrList list = WHTMLAttrList::LoadFromNode(page, document::formTargetProperty);
  FormTarget target;
  // A page without a saved target gets the defaults of FormTarget, thus POST.
  if (list.pairs.empty()) return target;
  return {list.GetAttr("Action"), list.GetAttr("Method"), list.GetAttr("Target")};
}

Result setFormTarget(WVGDoc& document, const WNodeHandle& page, const FormTarget& target) {
  // The page must exist in the current version, as the lookup is used at once. An equal target
  // makes no step, and that includes the defaults on a page that has none saved.
  if (formTargetOf(*document.version().find(page.GetStaticID())) == target) return {};
  WHTMLAttrList list;
  list.Add("Action", target.action);
  list.Add("Method", target.method);
  list.Add("Target", target.frame);
  return document::allOrNothing(document, [&] {
    document.GetTransactionMgr()->NameStep(loadString(texts::htmlFormStep));
    return changeDrawing(document, document::Operation::replaceObject, [&](document::Draft& draft) {
      draft.changeDetails(page.GetStaticID(), [&list](document::Details& details) {
        list.SaveToNode(details, document::formTargetProperty);
      });
      return Result();
    });
  });
}

}  // namespace web
