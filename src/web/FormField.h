// A control of a web form as an object of the drawing: what it is called, what it holds, and how it
// looks.
#pragma once

#include <string>
#include <vector>

#include "base/Result.h"
#include "document/WNodeHandle.h"
#include "raster/Image.h"

class WVGDoc;

namespace web {

/// The numbers stand in drawings.
enum class FormKind {
  checkBox = 0,
  radioButton = 1,
  textField = 2,
  password = 3,
  button = 4,
  submitButton = 5,
  resetButton = 7,
  optionList = 9,
  optionMenu = 10,
  textArea = 11
};

struct FormField {
  FormKind kind = FormKind::textField;
  /// Under which the browser sends it.
  std::string name;
  /// What is sent, shown in a field, or stands on a button.
  std::string value;
  bool isChecked = false;
  /// In letters; of a list in lines.
  int size = 31;
  int maxLength = 31;
  int columns = 31;
  int rows = 10;
  bool isMultiple = false;

  struct Option {
    std::string label;
    std::string value;
    bool isSelected = false;

    friend bool operator==(const Option&, const Option&) = default;
  };
  std::vector<Option> options;
  /// Attributes that the user adds by himself.
  std::vector<std::pair<std::string, std::string>> others;

  friend bool operator==(const FormField&, const FormField&) = default;

  bool isButton() const {
    return kind == FormKind::button || kind == FormKind::submitButton ||
           kind == FormKind::resetButton;
  }
  bool isText() const { return kind == FormKind::textField || kind == FormKind::password; }
  bool isChoice() const { return kind == FormKind::optionList || kind == FormKind::optionMenu; }
  bool isTick() const { return kind == FormKind::checkBox || kind == FormKind::radioButton; }
};

/// As it is when it is placed.
FormField newFormField(FormKind kind);

/// Nothing for other objects.
std::optional<FormField> formFieldOf(const document::Node& node);

/// Puts one onto the web layer of the active page, which is made when there is none. It is
/// selected, and all of it one step.
Result placeFormField(WVGDoc& document, const FormField& field, Point corner);
Result changeFormField(WVGDoc& document, const WNodeHandle& object, const FormField& field);

/// In pixels of a browser.
PixelSize sizeOf(const FormField& field);
/// As a browser shows it, in finer pixels.
raster::ImagePtr pictureOf(const FormField& field);

/// An element of the given size.
std::string markupOf(const FormField& field, PixelSize size);

/// Where the fields of a page go.
struct FormTarget {
  std::string action;
  std::string method = "POST";
  std::string frame;

  friend bool operator==(const FormTarget&, const FormTarget&) = default;
};
FormTarget formTargetOf(const document::Node& page);
Result setFormTarget(WVGDoc& document, const WNodeHandle& page, const FormTarget& target);

}  // namespace web
