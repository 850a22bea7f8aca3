// What is set for controls of web forms, and where the forms of a page go.

#include <algorithm>

#include "base/Strings.h"
#include "base/Text.h"
#include "document/DocumentData.h"
#include "document/operations/WebObjects.h"
#include "framework/WSectionPanel.h"
#include "module/controls/GridRows.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/PropertyFields.h"
#include "module/frame/PropertyPages.h"
#include "module/web/AttributeGrid.h"
#include "module/web/FormField.h"
#include "module/web/LinkProperties.h"
#include "module/web/Web.h"
#include "names/commands.h"
#include "names/dialogs/FormField.h"
#include "names/texts/web.h"
#include "tools/base/Creation.h"
#include "tools/base/Pointing.h"
#include "windows/Keys.h"
#include "windows/controls/CEdit.h"
#include "windows/controls/WCtrlContainerList.h"
#include "windows/controls/WNumbox.h"

namespace web {

namespace {

// Without a web layer the answer is false. Once a form object is met, hasAny stays true for the
// rest of the walk.
bool hasFieldsOn(const document::Version& version, const document::Node& page) {
  const document::Node* const layer = document::webLayerOf(version, page);
  bool hasAny = false;
  if (layer) {
    version.forEachChild(*layer, [&hasAny](const document::Node& node) {
      hasAny = hasAny || node.pathType == document::PathType::formObject;
    });
  }
  return hasAny;
}

/// The only object that is selected, if it is one.
std::optional<FormField> selectedField() {
  // Empty without a document, without a single selected object, or when formFieldOf() finds no
  // form field in that object. The callers below ask again each time they need the field, so they
  // work on what is selected at that moment.
  const WVGDoc* const document = GetActiveVGDoc();
  const document::Node* const node = document ? tools::onlySelected(*document) : nullptr;
  return node ? formFieldOf(*node) : std::nullopt;
}

// Writes to the first selected object, so it asks once more whether that one is a form field. When
// no document is given as idle, the change is dropped and nothing is reported.
void change(const FormField& field) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (document && selectedField())
    tools::report(changeFormField(*document, document->TreeMgr()->FirstSelected(), field));
}

// The member is a template argument, so the lambdas capture nothing and one function serves both
// the name and the value.
template <std::string FormField::*member>
framework::TextField fieldFor(TextId label) {
  return {.label = {loadString(label), ""},
          .width = 120,
          .text =
              [] {
                const auto field = selectedField();
                return field ? (*field).*member : std::string();
              },
          .change =
              [](const std::string& text) {
                // The field is read anew before one member is replaced, so the others go back as
                // the drawing has them now and not as they were when the text was shown.
                auto field = selectedField();
                if (!field) return;
                (*field).*member = text;
                change(*field);
              }};
}

// Values go round in a circle. Refresh() copies the selected field into the controls, their
// notifications end in change(), that calls waiting_, which leads to apply(), and apply() reads
// the controls back, writes the field and calls Refresh() again. shown_ and object_ remember what
// the controls were last filled from.
class FormFieldPage : public WDrawDockPPage {
 public:
  FormFieldPage() : WDrawDockPPage(dialogs::formField) {}

 protected:
  using enum dialogs::FormField::Control;

  const MessageMap& GetMessageMap() const override {
    using Page = FormFieldPage;
    // Built once, by the first page that asks, and shared by later pages. Handlers must therefore
    // use the page they are given and never keep this.
    static const auto map = [this] {
      MessageMapOf<Page> all(WDrawDockPPage::GetMessageMap());
      // Texts are taken over when the control loses the focus, not at every key.
      for (const int control : {int(name), int(value), int(text)})
        all.control(EN_KILLFOCUS, UINT(control), &Page::change);
      for (const int control : {int(checked), int(password), int(dropDown), int(multiple)})
        all.command(UINT(control), &Page::change);
      for (const auto& [control, most] : numbers)
        all.control(NBN_CHANGE, UINT(control), &Page::change);
      for (const int grid : {int(options), int(others)}) {
        all.notify(GRN_CELLCHANGED, UINT(grid), &Page::change);
        // changeRows() looks at the key first. If it changed rows, the new rows are taken over,
        // and its answer is also the result of the notification. The grid's number is copied into
        // the lambda, which outlives the loop.
        all.notify(GRN_KEYDOWN, UINT(grid), [grid](Page& page, NMGRID& pressed) -> LRESULT {
          const bool isOfRows = changeRows(page.grid(grid), pressed);
          if (isOfRows) page.change();
          return isOfRows;
        });
      }
      return all;
    }();
    return map;
  }

  bool OnInitDialog() override {
    using Kind = GridColumn::Kind;
    // The order of the columns is a contract: showGrids() fills the cells as state, label, value,
    // and takeOptions() reads them as columns 0, 1 and 2.
    grid(options).AddColumns({{loadString(texts::htmlOptionSelected), Kind::checkBox, 70},
                              {loadString(texts::htmlOptionLabel), Kind::editedText, 80},
                              {loadString(texts::htmlOptionValue), Kind::editedText}});
    addAttributeColumns(grid(others));
    for (const auto& [control, most] : numbers)
      GetDlgItem<WNumbox>(control)->Initialize({.range = {1, double(most)}, .unit = Unit::integer},
                                               1);
    // Must be set before change() can run, for an empty std::function throws when it is called.
    waiting_ = WSectionPanel::letWait(*this, [this] { apply(); });
    return WDrawDockPPage::OnInitDialog();
  }

  // The handler of the base class is not called, so confirming takes over the values and does
  // nothing else.
  void OnOK() override { change(); }

  void Refresh() override {
    const auto now = selectedField();
    // Two objects can have equal fields, so the handle is compared as well. Otherwise text half
    // typed for one object would stay and be taken over for the next.
    const WNodeHandle object = now ? GetActiveVGDoc()->TreeMgr()->FirstSelected() : WNodeHandle();
    // What is being typed stays.
    if (!now || (now == shown_ && object == object_)) return;
    shown_ = now;
    object_ = object;
    const FormField& field = *now;
    SetDlgItemText(name, field.name);
    // There are two edit controls for one member: the text area has its own, other kinds share the
    // other. apply() makes the same choice when it reads back.
    SetDlgItemText(field.kind == FormKind::textArea ? int(text) : int(value), field.value);
    CheckDlgButton(checked, field.isChecked);
    CheckDlgButton(password, field.kind == FormKind::password);
    CheckDlgButton(dropDown, field.kind == FormKind::optionMenu);
    CheckDlgButton(multiple, field.isMultiple);
    // All numbers are set, whatever the kind. The size goes into two boxes, here and under lines,
    // but apply() reads back just the one that suits the kind.
    setNumber(size, field.size);
    setNumber(maxLength, field.maxLength);
    setNumber(columns, field.columns);
    setNumber(rows, field.rows);
    setNumber(lines, field.size);
    showGrids(field);
    showWhatItHas(field);
  }

 private:
  /// With the largest that can be entered.
  static constexpr std::pair<int, int> numbers[] = {
      {size, 50}, {maxLength, 50}, {columns, 255}, {rows, 255}, {lines, 25}};

  WCtrlContainerList& grid(int id) { return *GetDlgItem<WCtrlContainerList>(id); }
  // The id has to be one of those in numbers, since the entry found is used without a test.
  void setNumber(int id, int number) {
    WNumbox& box = *GetDlgItem<WNumbox>(id);
    // A drawing may come with a larger one.
    const int most = std::ranges::find(numbers, id, &std::pair<int, int>::first)->second;
    // With a most of 255, a drawing that has 300 columns gets the range 1 to 300, and one that has
    // 20 keeps 1 to 255. The range comes first, so that the value already fits when it is set.
    box.SetRange({1, double(std::max(most, number))});
    box.SetValue(number);
  }
  int number(int id) const { return int(GetDlgItem<WNumbox>(id)->GetValue()); }

  // Pairs a condition with the controls that depend on it, and sets them visible or hidden in one
  // pass, so nothing is left over from the kind shown before. An option list shows the options,
  // the lines and the multiple choice; a drop-down menu lacks the last two. The name and the grid
  // of other attributes are not in the table and stay as they are.
  void showWhatItHas(const FormField& field) {
    const bool isArea = field.kind == FormKind::textArea;
    const bool isList = field.kind == FormKind::optionList;
    const std::pair<bool, std::vector<int>> parts[] = {
        {!isArea && !field.isChoice(), {value, valueLabel}},
        {field.isTick(), {checked}},
        {field.isText(), {size, sizeLabel, maxLength, maxLengthLabel, password}},
        {isArea, {columns, columnsLabel, rows, rowsLabel, text, textLabel}},
        {field.isChoice(), {dropDown, options, optionsLabel}},
        {isList, {multiple, lines, linesLabel}}};
    for (const auto& [isThere, controls] : parts) {
      for (const int control : controls) showItem(control, isThere);
    }
  }

  /// The last row is for a new one.
  void showGrids(const FormField& field) {
    std::vector<std::vector<GridCell>> choices;
    for (const FormField::Option& option : field.options)
      choices.push_back({{.text = "", .state = option.isSelected}, {option.label}, {option.value}});
    // Adds a row of three empty cells: two options give three rows. takeOptions() passes over it
    // until a label or a value is typed.
    choices.emplace_back(3);
    showRows(grid(options), choices);
    showAttributes(grid(others), field.others);
  }

  void change() { waiting_(); }

  void apply() {
    // Starts from the field as the drawing has it, so members without a control here keep their
    // values. The selection may have changed since change() was called; without a form field there
    // is nothing to write.
    auto field = selectedField();
    if (!field) return;
    field->name = GetDlgItemText(name);
    if (field->kind == FormKind::textArea) {
      field->value = GetDlgItemText(text);
      field->columns = number(columns);
      field->rows = number(rows);
    } else if (!field->isChoice()) {
      // A choice gets here neither way and keeps its value, as its control is hidden.
      field->value = GetDlgItemText(value);
    }
    // Kinds that can't be ticked get false, whatever the hidden box holds.
    field->isChecked = field->isTick() && IsDlgButtonChecked(checked);
    if (field->isText()) {
      // A password is a text field of another kind, so the box switches between the two kinds.
      field->kind = IsDlgButtonChecked(password) ? FormKind::password : FormKind::textField;
      field->size = number(size);
      field->maxLength = number(maxLength);
    }
    if (field->isChoice()) takeOptions(*field);
    field->others = attributesIn(grid(others));
    // The member change() hides the function of the namespace, so the name is qualified. The
    // member would merely ask for another apply().
    web::change(*field);
    // Fills the controls from what was written. When the drop-down box has turned a list into a
    // menu, this also hides the lines and the multiple choice.
    Refresh();
  }

  void takeOptions(FormField& field) {
    // The box decides the kind, and the kind decides the rest. A list of 5 lines that becomes a
    // menu gets size 1 and no multiple choice, even if the other box is still checked.
    const bool isMenu = IsDlgButtonChecked(dropDown);
    field.kind = isMenu ? FormKind::optionMenu : FormKind::optionList;
    field.isMultiple = !isMenu && IsDlgButtonChecked(multiple);
    field.size = isMenu ? 1 : number(lines);
    field.options.clear();
    for (int row = 0; row < grid(options).GetRowCount(); ++row) {
      FormField::Option option{.label = grid(options).GetCell(1, row).text,
                               .value = grid(options).GetCell(2, row).text,
                               .isSelected = grid(options).GetCell(0, row).state > 0};
      // A row with just a label or just a value is kept. One with neither is dropped, even if it
      // is ticked, and so is the empty last row.
      if (!option.label.empty() || !option.value.empty())
        field.options.push_back(std::move(option));
    }
  }

  // Empty until a form field has been shown, so the first one is always filled in.
  std::optional<FormField> shown_;
  WNodeHandle object_;
  std::function<void()> waiting_;
};

// Of the page.

const document::Node* activePage() {
  // Null without a document, and also when the version has no node with the number of the active
  // page.
  const WVGDoc* const document = GetActiveVGDoc();
  return document ? document->version().find(document->version().data().activePage) : nullptr;
}

template <std::string FormTarget::*member>
std::string targetText() {
  const document::Node* const page = activePage();
  return page ? formTargetOf(*page).*member : std::string();
}

template <std::string FormTarget::*member>
Result setTargetText(const std::string& text) {
  WVGDoc* const document = GetActiveVGDocIfIdle();
  if (!document) return {};
  // Copies the whole target and replaces one member, so an edited action leaves method and frame
  // alone. It counts on an open document having an active page.
  FormTarget target = formTargetOf(*activePage());
  target.*member = std::string(trimmed(text));
  return setFormTarget(*document, document->handle(activePage()->id), target);
}

std::vector<framework::Field> actionField() {
  return {framework::TextField{.label = {"", ""},
                               .width = 120,
                               .text = &targetText<&FormTarget::action>,
                               .change = [](const std::string& text) {
                                 tools::report(setTargetText<&FormTarget::action>(text));
                               }}};
}

std::vector<framework::Field> frameField() {
  // Serves typed frames and, by way of choose, those picked from the list, so both pass through
  // frameFrom().
  const auto set = [](const std::string& typed) {
    return setTargetText<&FormTarget::frame>(frameFrom(typed));
  };
  const auto choices = [] {
    std::vector<framework::Choice> all;
    for (const std::string& frame : targetFrames()) all.push_back({captionOfFrame(frame), ""});
    return all;
  };
  const auto shown = [] {
    return framework::Choice{captionOfFrame(targetText<&FormTarget::frame>()), ""};
  };
  // The place is an index into targetFrames(), which choices lists in the same order. The frame
  // itself is set, not its caption.
  const auto choose = [set](std::size_t place) { tools::report(set(targetFrames()[place])); };
  return {framework::ChoiceField{
      .width = 120, .choices = choices, .shown = shown, .choose = choose, .type = set}};
}

std::vector<framework::Field> methodField() {
  // The place in this list is what choose receives, and the text is stored as it stands: place 1
  // sets POST.
  static constexpr const char* methods[] = {"GET", "POST"};
  const auto choices = [] {
    std::vector<framework::Choice> all;
    for (const char* const method : methods) all.push_back({method, ""});
    return all;
  };
  const auto shown = [] {
    const document::Node* const page = activePage();
    // A method kept in small letters is shown in capitals, so that it looks like the entries of
    // the list. Without a page the field is blank.
    return framework::Choice{page ? toUpper(formTargetOf(*page).method) : "", ""};
  };
  const auto choose = [](std::size_t place) {
    WVGDoc* const document = GetActiveVGDocIfIdle();
    if (!document) return;
    FormTarget target = formTargetOf(*activePage());
    target.method = methods[place];
    tools::report(setFormTarget(*document, document->handle(activePage()->id), target));
  };
  // No function for typed text is given, unlike for the frame, so the method comes from the list.
  return {framework::ChoiceField{{}, 92, choices, shown, choose}};
}

}  // namespace

// These fields write through change() themselves, which is why registerFormSections() adds updates
// for the two commands but no handlers.
void registerFormFields(WCmnUI_FrameWrkMgr& frame) {
  frame.registerFields(cmd::formFieldName, {fieldFor<&FormField::name>(texts::htmlFieldName)});
  frame.registerFields(cmd::formFieldValue, {fieldFor<&FormField::value>(texts::htmlFieldValue)});
}

void registerFormSections() {
  constexpr int afterShapes = propertiesOf::shape + 15;
  registerPropertyPage({.number = afterShapes,
                        .caption = texts::htmlFieldSection,
                        .suits = [](const WSelectionInfo&) { return selectedField().has_value(); },
                        .make = [] { return std::make_unique<FormFieldPage>(); }});
  registerPropertyPage(
      {.number = propertiesOf::webPage + 1,
       .caption = texts::htmlFormSection,
       .suits =
           [](const WSelectionInfo& info) {
             // With something selected the page is left null, and the section appears just for a
             // form field. With nothing selected it appears when the active page has form objects.
             // A page that was found implies a document, so the version can be read without
             // another test.
             const document::Node* const page = info.facts().count == 0 ? activePage() : nullptr;
             return selectedField() || (page && hasFieldsOn(GetActiveVGDoc()->version(), *page));
           },
       .rows = {{.label = texts::htmlFormAction, .fields = &actionField},
                {.label = texts::htmlFormMethod, .fields = &methodField},
                {.label = texts::htmlFormFrame, .fields = &frameField}}});
  addCommands<WVGDoc>([](DocumentCommands& map) {
    map.update(cmd::formFieldName,
               [](WVGDoc&, CCmdUI& ui) { ui.Enable(selectedField().has_value()); })
        .update(cmd::formFieldValue, [](WVGDoc&, CCmdUI& ui) {
          const auto field = selectedField();
          // A choice has its options in place of a single value.
          ui.Enable(field && !field->isChoice());
        });
  });
}

}  // namespace web
