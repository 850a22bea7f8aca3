// Writes a macro that does again what was done. It knows what the macro has named, selected and
// activated so far, and finds an expression for every object that a statement is about.
//
// Objects are read from the version of the drawing in which the macro meets them: See() tells it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "com/Dispatch.h"
#include "document/Version.h"
#include "document/WNodeHandle.h"
#include "module/recording/MacroLines.h"
#include "module/recording/PrintLines.h"
#include "module/recording/ValueTexts.h"
#include "windows/Message.h"

using Objects = std::vector<document::NodeId>;
/// What the user has selected by saying "all".
using EveryObject = std::shared_ptr<const std::unordered_set<WNodeHandle>>;

/// Macros take the bodies, contours and shadows of objects along with these themselves.
Objects withoutOwned(const document::Version& version, Objects objects);

/// In what a macro writes lengths and places of a drawing.
struct Measure : com::Units {
  /// Its number in macros.
  std::int32_t unit = 0;
};

/// What macros set for a drawing, and leave so for others.
struct MacroSettings {
  std::int32_t unit = 0;
  int referencePoint = 0;
};

/// Thrown, before anything is written, where a macro cannot say what is meant.
struct Unrecordable {};

class VBARecord : public MacroLines {
 public:
  explicit VBARecord(const macros::Surroundings& names) : names_(names) {}

  /// The drawing that is spoken of, as it is when the macro comes to the next statement.
  void See(const document::DocumentKey& drawing, const document::Version& version,
           const Measure& measure);
  void See(const document::Version& version) { version_ = &version; }
  /// A statement moves the point from which places are counted.
  void MoveOrigin(Point way);
  /// Statements count in its measure from here on.
  void TellUnit();
  const document::Version& version() const { return *version_; }
  const document::Node& node(document::NodeId id) const { return *version_->find(id); }

  // ---- Values

  const com::Units& units() const { return measure_; }
  std::string X(double place) const {
    return number((place - measure_.origin[0]) / measure_.factor[0]);
  }
  std::string Y(double place) const {
    return number((place - measure_.origin[1]) / measure_.factor[1]);
  }
  std::string Width(double length) const { return number(length / measure_.factor[0]); }
  std::string Height(double length) const { return number(length / measure_.factor[1]); }
  /// One that the user has typed: in a drawing of another scale the rulers show the same.
  std::string Typed(double length, int axis = 0) const;
  std::string Colour(const colour::Colour& colour) const { return colourText(colour, names_); }
  std::string ColourAssign(const colour::Colour& colour) const {
    return colourAssignment(colour, names_);
  }
  std::string Constant(std::string_view enumeration, std::int32_t value) const {
    return constantText(names_, enumeration, value);
  }

  // ---- Names

  /// False when the macro has no such object, or can't tell it from others.
  bool CanName(document::NodeId id) const;
  /// Throws then.
  void Need(const Objects& objects) const;
  /// The same when it has not given the objects all their bends, has left their pictures in files
  /// or their outlines in another kind, or lacks an effect that has a group.
  void NeedContent(const Objects& objects) const;
  void NeedEffect(document::NodeId group) const;
  /// The same when the text has other words in the macro, or stands in another kind of frame.
  void NeedWords(document::NodeId text) const;
  std::string GetShapePath(document::NodeId shape) const;
  /// With `full` they don't rely on what is active.
  std::string GetLayerPath(document::NodeId layer, bool full = false) const;
  std::string GetPagePath(document::NodeId page, bool full = false) const;
  std::string GetDocumentPath() const;
  /// How the drawing is printed as far as the macro has told it; at first as it is `now`.
  KnownPrinting& KnownPrintSettings(const KnownPrinting& now) {
    return printSettings_.try_emplace(drawing_, now).first->second;
  }

  /// Gives an object a variable; the statement that sets it is written by the caller.
  std::string DeclareShapeVariable(document::NodeId shape) { return declare(shape, "s", "Shape"); }
  std::string DeclareLayerVariable(document::NodeId layer) { return declare(layer, "lr", "Layer"); }
  std::string DeclarePageVariable(document::NodeId page) { return declare(page, "p", "Page"); }
  /// "x1" for a length that the macro reads itself.
  std::string DeclareNumber(const std::string& base);
  /// Of a live effect, which is known by its group.
  std::string DeclareEffectVariable(document::NodeId group);
  /// One that needs none, since the object that has it is known.
  void FindEffect(const document::Node& group, document::NodeId control);
  static std::string EffectOf(const std::string& shape, const document::Node& group);
  /// "eff1", or by the object that has it: "s1.Effects.ContourEffect".
  std::string GetEffectPath(document::NodeId group, document::NodeId control) const;
  /// A symbol that the macro makes gets another name where there is one of that name already.
  std::string DeclareSymbolVariable(document::NodeId definition) {
    return declare(definition, "sym", "SymbolDefinition");
  }
  std::string DeclareDocumentVariable();
  /// The drawing is there only because the macro has made or opened it.
  void TakeAsOwn() { own_.insert(drawing_); }
  bool isOwn() const { return own_.contains(drawing_); }
  /// Before another drawing comes to the front: its place among the open ones is another each time.
  void NameActiveDrawing();
  bool HasVariable(document::NodeId object) const { return variables_.contains(handle(object)); }
  const std::string& VariableOf(document::NodeId object) const {
    return variables_.at(handle(object));
  }
  /// The same for a range, which lists objects in the order that the macro finds them in. Its name
  /// gets a number.
  std::string DeclareRange(std::string_view base, Objects objects);
  void DeclareNamedRange(const std::string& name, Objects objects);
  /// The same before a statement that leaves the groups of effects as objects like any other: they
  /// can't be had by their effects any more.
  void NameFormerEffects(const document::Version& after);
  /// Where a statement begins, and which page is the active one there.
  struct Beginning {
    std::size_t line;
    document::NodeId page;
  };
  Beginning BeginStatement() const { return {lines().size(), page_}; }
  /// Gives a name to what the statement that begins there has made without one. By their places a
  /// later run would not find these objects, since others may lie there.
  void NameNewShapes(const document::Version& before, const Beginning& begun);

  // ---- What is selected and active

  struct Named {
    enum Kind { selection, shape, range };
    std::string text;
    Kind kind = selection;
    /// As the macro sees them.
    Objects order = {};

    bool isSelection() const { return kind == selection; }
  };
  enum How : unsigned {
    anyhow = 0,
    /// The members that follow exist for shapes and the selection alone.
    noRange = 1,
    /// The first one has another part than the others.
    ordered = 2,
  };
  /// Selects the objects where they have no expression of their own.
  Named RecordSelectionChange(const Objects& objects, unsigned how = anyhow);
  /// One statement on them: "Move 1, 0". Ranges may know it under another name.
  Named RecordSelectionCall(const Objects& objects, std::string_view member,
                            std::string_view memberOfRange = {}, unsigned how = anyhow);
  /// For members that no range has. What `write` tells of all texts or all rectangles in one alike
  /// is a loop: a later run may find more of them there.
  void RecordOnEach(const Objects& objects, const std::function<void(document::NodeId)>& write);
  /// Of what is selected some may be meant: how the macro asks that of each, if it has to.
  struct Kind {
    std::function<bool(const document::Node&)> holds;
    std::function<std::string(const std::string& shape)> condition = {};
  };
  /// The same, but false, and nothing written, where these need lines of their own.
  bool RecordAlike(const Objects& objects, const Kind& kind,
                   const std::function<void(document::NodeId)>& write);
  /// For what works on the selection and nothing else.
  void RecordSelection(const Objects& objects);
  /// What the macro has selected at this point; nothing when that can't be known.
  void SetCurrentSelection(std::optional<Objects> objects) { selection_ = std::move(objects); }
  /// A later run takes all that there is then for these, but no others for those that he has chosen
  /// one by one.
  void SetEverything(EveryObject objects) { everything_ = std::move(objects); }

  /// Before the macro does what the user has done in a drawing, it comes to where he was then, and
  /// to his zero point. It knows no frames, and says so.
  void GoTo(const document::Version& there);
  void RecordZeroPoint(const document::Version& there);
  void RecordActivatePage(document::NodeId page);
  /// The page that is active now is the one on which the user starts the macro.
  void BeginHere();
  void RecordActivateLayer(document::NodeId layer);
  /// Nodes that are active without a statement; none when that can't be known.
  void SetCurrentPlace(document::NodeId page, document::NodeId layer);
  /// There the layer stays the same.
  void SetCurrentPage(const document::Version& version, document::NodeId page);
  void SetActiveDrawing(const document::DocumentKey* drawing) { active_ = drawing; }
  bool isActive(const document::DocumentKey& drawing) const { return active_ == &drawing; }
  bool hasActiveDrawing() const { return active_ != nullptr; }
  /// Of the box around objects, from which they are held.
  void RecordReferencePoint(int point);
  /// It finds and leaves these settings.
  void RecordMacroCall(std::string_view call, const MacroSettings& found,
                       const MacroSettings& left);
  /// The next window that comes to the front is a new one of the same drawing.
  void ExpectWindowBeside(HWND window) { windowBefore_ = window; }
  /// Other windows than those that the macro has opened may not be there when it runs.
  void RecordActivateWindow(HWND window);
  void RecordCloseWindow(HWND window);

  /// The drawing holds others now, with the same numbers.
  void ForgetObjects();
  /// After each statement: what is gone is no longer selected, nor known as an effect.
  void Tidy();

  /// What has changed from one version to the other is not done by the macro: it has no statement.
  /// What can't be found without it is not spoken of any more.
  void Lose(const document::Version& before, const document::Version& after);
  /// Copies lack what their originals lack in the macro.
  void LoseInCopies(const document::Version& before, const Objects& originals,
                    const document::Version& after, const Objects& copies);
  /// The macro does not make this object.
  void Miss(document::NodeId object) { missing_.insert(handle(object)); }
  /// What the user has copied is not what the macro finds on the clipboard.
  void SetOwnClipboard(bool isOwn) {
    isOwnClipboard_ = isOwn;
    copiedFrom_ = isOwn ? drawing_ : nullptr;
  }
  /// Whether the macro itself has copied from this drawing what is pasted next.
  bool HasCopiedHere() const { return copiedFrom_ == drawing_; }
  void NeedClipboard() const {
    if (!isOwnClipboard_) throw Unrecordable();
  }
  /// Whether the user is inside a container or symbol that the macro has not opened.
  bool IsLeftOutside() const;
  void FollowInto(document::NodeId container) { unopened_.erase(handle(container)); }
  /// Whatever the user has made in there.
  void RecordLeaving(document::NodeId container);

 private:
  struct Range {
    std::string name;
    Objects members;
    const document::DocumentKey* drawing;
  };
  struct Item;

  std::string number(double value) const { return numberText(value); }
  WNodeHandle handle(document::NodeId id) const { return {drawing_, id}; }
  std::string declare(document::NodeId object, const char* base, const char* type);
  /// `others` is the variable for what lay on the page before.
  void nameNewShapesOn(document::NodeId page, const document::Version& before,
                       const Beginning& begun, const char* others);
  bool canName(const document::Node& shape) const;
  std::string placeAmongSiblings(const document::Node& shape) const;
  /// "ActivePage.FindShape(StaticID:=17)" for what lay in the drawing before the macro: it keeps
  /// its number, whatever comes to lie beside it. Empty for others.
  std::string searchFor(const document::Node& shape) const;
  /// That an effect is made from, if the macro knows it by a name; else none.
  document::NodeId namedControlOf(const document::Node& shape) const;
  /// If these are what "Select all" has selected, the macro selects what the user could in the
  /// drawing in which it runs: neither guidelines nor what is hidden or locked there.
  void nameEverything(const Objects& objects);
  std::vector<Item> compressed(const Objects& objects, bool isOrdered) const;
  std::string textOf(const Item& item) const;
  /// All that was selected, if these are what it has of their kind.
  Objects chosenWith(const Objects& objects, const Kind& kind) const;
  /// Answers the lines for one after the other where no loop says the same.
  std::vector<std::string> writeLoop(const Objects& objects, const Kind& kind,
                                     const std::function<void(document::NodeId)>& write);
  void select(const Objects& objects, const std::vector<Item>& items, bool isOrdered);
  /// Of the layers of a page, or of one layer; empty when the macro sees others.
  Objects shapesOn(const document::Node& pageOrLayer) const;

  const macros::Surroundings& names_;
  const document::DocumentKey* drawing_ = nullptr;
  const document::Version* version_ = nullptr;
  Measure measure_;
  /// What the macro has told each drawing, and from where its places are counted.
  std::unordered_map<const document::DocumentKey*, std::int32_t> units_, referencePoints_;
  std::unordered_map<const document::DocumentKey*, Point> origins_;
  std::unordered_map<const document::DocumentKey*, document::Version> found_;
  /// In which it works, as far as it knows.
  std::unordered_map<const document::DocumentKey*, int> frames_;

  std::unordered_map<WNodeHandle, std::string> variables_;
  std::unordered_map<WNodeHandle, std::string> effects_;
  std::unordered_map<std::string, int> numbers_;
  std::vector<Range> ranges_;
  /// The newest range that holds an object, and the place in it.
  std::unordered_map<WNodeHandle, std::pair<std::size_t, int>> places_;

  const document::DocumentKey* active_ = nullptr;
  std::unordered_set<const document::DocumentKey*> own_;
  std::optional<Objects> selection_;
  EveryObject everything_;
  /// For which the macro has a range. Single objects are never found in it.
  EveryObject named_;
  /// Where the user has started it.
  struct Start {
    WNodeHandle page, layer;
    std::size_t line = 0;
  };
  Start begun_;
  document::NodeId page_ = document::noNode;
  document::NodeId layer_ = document::noNode;
  bool isOwnClipboard_ = true;
  const document::DocumentKey* copiedFrom_ = nullptr;

  /// Objects that the macro does not make, and parents whose children lie in another order there.
  std::unordered_set<WNodeHandle> missing_;
  std::unordered_set<WNodeHandle> unsure_;
  /// Objects that have other bends there, or no pictures of their own, or are no curves yet.
  std::unordered_set<WNodeHandle> differing_;
  /// Texts that the macro has left as they were, in other words or another frame.
  std::unordered_set<WNodeHandle> rewritten_;
  std::unordered_set<WNodeHandle> unopened_;

  std::unordered_map<const document::DocumentKey*, KnownPrinting> printSettings_;
  std::unordered_map<HWND, std::string> windows_;
  HWND windowBefore_ = {};
};
