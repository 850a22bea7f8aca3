/*
 * Lets macros read and change the colour palettes whose bars the main window shows. A palette is
 * known by its file: objectOf turns the file into the one coVGPalette listed in known(), which
 * holds an ID from the palette manager and passes reads and changes on to it. Colours are handed
 * out as Entry objects that keep only a place in the palette, so insertColor and removeColor must
 * move those places along with the manager's list. Once its colour is removed or the palette is
 * closed, an Entry copies the last value and lives on alone.
 */
#include "module/automation/coVGPalettes.h"

#include "colour/WAppColorInfo.h"
#include "module/app/WVGApp.h"
#include "module/automation/Bound.h"
#include "module/automation/coVGPeer.h"
#include "module/docview/WVGDoc.h"
#include "module/frame/CMainFrame.h"
#include "module/frame/Palettes.h"
#include "names/texts/macros.h"
#include "panels/Palettes.h"
#include "panels/WCuiOspManager.h"

using colour::Colour;
using colour::PaletteEntry;

namespace {

WClrPaletteMgr& palettes() {
  return WClrPaletteMgr::Instance();
}
// The bars belong to the main window, so this fails while there is none, and with it whatever asks
// if a palette is shown.
WCuiOspManager& shown() {
  if (!g_pVGApp->mainFrame()) com::fail(E_FAIL, texts::automationNoDrawing);
  return g_pVGApp->mainFrame()->GetOspManager();
}
// Turns places counted from 0 into those of macros: 0 becomes 1, and not found becomes 0.
int placeOf(int found) {
  return found == WClrPaletteMgr::kInvalidColorIndex ? 0 : found + 1;
}

/// One object for each palette, as long as a macro holds it.
std::map<std::filesystem::path, coVGPalette*>& known() {
  // Macros may hold some until the program ends.
  static auto& objects = *new std::map<std::filesystem::path, coVGPalette*>;
  return objects;
}
// The map holds bare pointers and keeps nothing alive. A palette enters itself in its constructor
// and leaves in release, so what is found here still exists.
ComPtr<coVGPalette> objectOf(const std::filesystem::path& file) {
  const auto found = known().find(file);
  return found == known().end() ? makeCom<coVGPalette>(file) : ComPtr<coVGPalette>(found->second);
}

// A macro may pass no object, or a colour that is none. Both are refused here, before a palette is
// touched.
PaletteEntry entryOf(const ComPtr<coVGColor>& colour) {
  if (!colour || colour->colour().isNone()) com::fail(E_INVALIDARG, texts::automationNoColour);
  return {colour->colour(), colour->name(false)};
}

}  // namespace

// ---- A colour in a palette

class coVGPalette::Entry final : public coVGColor {
 public:
  /// Counted from 0.
  Entry(ComPtr<coVGPalette> palette, int index) : index(index), palette_(std::move(palette)) {
    // A bare pointer, by which color finds this object again; the destructor takes it out.
    palette_->entries_.push_back(this);
  }
  ~Entry() override { leave(); }

  // Null once the colour stands alone.
  ComPtr<IDispatch> parent() const override {
    stayOnlyWhileOpen();
    return palette_;
  }
  // Asked from the palette each time, so a change made by setEntry shows here without this object
  // being told.
  Colour colour() const override {
    stayOnlyWhileOpen();
    return palette_ ? palette_->entry(index).colour : coVGColor::colour();
  }
  // setEntry replaces colour and name together, so the present name goes along. It counts from 1,
  // hence the added one.
  void set(const Colour& colour) override {
    stayOnlyWhileOpen();
    if (palette_) return palette_->setEntry(index + 1, {colour, givenName()});
    coVGColor::set(colour);
  }
  std::string givenName() const override {
    stayOnlyWhileOpen();
    return palette_ ? palette_->entry(index).name : coVGColor::givenName();
  }
  void setName(const std::string& name) override {
    stayOnlyWhileOpen();
    if (palette_) return palette_->setEntry(index + 1, {colour(), name});
    coVGColor::setName(name);
  }

  // The value is copied into the base class before the palette is let go. The calls name coVGColor
  // outright, because set and setName of this class would write to the palette as long as it is
  // held.
  void standAlone(const PaletteEntry& last) {
    coVGColor::set(last.colour);
    coVGColor::setName(last.name);
    leave();
  }

  // One less than the number a macro uses. The palette shifts it when colours come or go before
  // it.
  int index;

 private:
  // palette_ is emptied first, so a second call, as from the destructor after standAlone, does
  // nothing. The local pointer keeps the palette alive until its list is cleaned, even if this was
  // the last hold on it.
  void leave() {
    if (const ComPtr<coVGPalette> palette = std::exchange(palette_, nullptr))
      std::erase(palette->entries_, this);
  }
  // The bar may be gone without close having been called, so each access looks first. Reading
  // needs this too, which is why it is const and casts that away to change over to the object's
  // own value.
  void stayOnlyWhileOpen() const {
    if (palette_ && !palette_->isOpen())
      const_cast<Entry*>(this)->standAlone(palette_->entry(index));
  }

  // Null once the colour stands alone. Until then it keeps the palette alive, and with it the list
  // this object is entered in.
  ComPtr<coVGPalette> palette_;
};

// ---- One palette

coVGPalette::coVGPalette(const std::filesystem::path& file)
    : Object(type()), file_(file), palette_(palettes().GetPaletteID(file.string())) {
  known()[file_] = this;
}
coVGPalette::~coVGPalette() {
  release();
}
// Runs in close and again in the destructor. In between, objectOf may have entered a new object
// for the same file, so the entry is erased only when it points to this one. The ID becomes 0 as
// it is given back, so that it is not given back twice.
void coVGPalette::release() {
  if (const auto own = known().find(file_); own != known().end() && own->second == this)
    known().erase(own);
  palettes().ReleasePaletteID(std::exchange(palette_, 0));
}
PaletteEntry coVGPalette::entry(int place) const {
  return {palettes().GetPaletteColor(palette_, place), palettes().GetColorName(palette_, place)};
}
// Both must hold: the manager still knows the ID, and the main window has a bar for the file.
bool coVGPalette::isOpen() const {
  return palettes().IsValidPalette(palette_) && shown().barOf(file_);
}
void coVGPalette::checkAlive() const {
  if (!isOpen()) failAsGone();
}
ComPtr<coVGPeer> coVGPalette::application() const {
  return coVGPeer::instance();
}
ComPtr<coVGPalettes> coVGPalette::parent() const {
  return makeCom<coVGPalettes>();
}

std::string coVGPalette::name() const {
  return palettes().GetPaletteName(palette_);
}
void coVGPalette::setName(const std::string& name) {
  needEditable();
  change(palettes().SetPaletteName(palette_, name));
}
// One sign is enough to make a palette fixed, be it its type or its file.
int coVGPalette::isEditable() const {
  return palettes().IsFixedPalette(palettes().GetPaletteType(palette_)) ||
                 palettes().IsFixedPalette(file_)
             ? 0
             : 1;
}
void coVGPalette::needEditable() const {
  if (!isEditable()) com::fail(E_FAIL, texts::automationBuiltIn, {name()});
}
kvtPaletteID coVGPalette::kind() const {
  return kvtPaletteID(palettes().GetPaletteType(palette_));
}
void coVGPalette::save() {
  needEditable();
  need(palettes().WritePalette(palette_));
}
// An empty name means the present one, while an empty file is refused. There is no needEditable
// here, so a palette that save refuses can still be written to another file.
void coVGPalette::saveAs(const std::string& file, const std::string& name, int version) {
  if (file.empty()) throw com::Error(E_INVALIDARG);
  need(palettes().WritePaletteAs(palette_, file, name.empty() ? this->name() : name, version != 0));
  panels::palettesChanged().tell();
  shown().RefreshOnScreenPalettes();
}
// Colours that macros hold are detached first, while the ID still serves to read their last
// values. standAlone takes each out of entries_, which is what ends the loop.
void coVGPalette::close() {
  while (!entries_.empty()) entries_.back()->standAlone(entry(entries_.back()->index));
  shown().CloseOspBar(file_);
  // What was not saved goes with it: whoever opens the file again gets what stands there.
  release();
}

// The common end of changes, given the manager's answer. A refusal leaves by an exception, so what
// follows a call to this runs only when the change was made.
void coVGPalette::change(bool isDone) {
  if (!isDone) com::fail(E_FAIL, texts::automationPaletteKept);
  shown().RefreshOnScreenPalettes();
}

ComPtr<coVGColors> coVGPalette::colors() {
  return makeCom<coVGColors>(ComPtr<coVGPalette>(this));
}
int coVGPalette::colorCount() const {
  return palettes().GetPaletteSize(palette_);
}
// Looks through the objects already handed out before making one, which keeps it at one Entry for
// a place. A new Entry adds itself to entries_.
ComPtr<coVGColor> coVGPalette::color(int index) {
  needWithin("Index", index, 1, colorCount());
  const auto held = std::ranges::find(entries_, index - 1, &Entry::index);
  if (held != entries_.end()) return ComPtr<coVGColor>(*held);
  return makeCom<Entry>(ComPtr<coVGPalette>(this), index - 1);
}
void coVGPalette::setColor(int index, ComPtr<coVGColor> colour) {
  setEntry(index, entryOf(colour));
}
// The colour is replaced where it stands, so no Entry has to move.
void coVGPalette::setEntry(int index, const PaletteEntry& entry) {
  needEditable();
  needWithin("Index", index, 1, colorCount());
  change(palettes().ChangeColor(palette_, index - 1, entry));
}
void coVGPalette::addColor(ComPtr<coVGColor> colour) {
  insertColor(colorCount() + 1, std::move(colour));
}
// Colour and index are checked before anything changes. With five colours, index 3 inserts at the
// manager's place 2, and index 6 appends.
void coVGPalette::insertColor(int index, ComPtr<coVGColor> colour) {
  const PaletteEntry entry = entryOf(colour);
  needEditable();
  needWithin("Index", index, 1, colorCount() + 1);
  const bool isLast = index == colorCount() + 1;
  change(isLast ? palettes().AddColor(palette_, entry)
                : palettes().InsertColor(palette_, index - 1, entry));
  // Objects at the new place or behind it move up: after inserting at 3, index 2 becomes 3 and
  // index 1 stays. This has to follow change, which throws when nothing was inserted.
  for (Entry* const each : entries_)
    if (each->index >= index - 1) ++each->index;
}
void coVGPalette::removeColor(int index) {
  needEditable();
  needWithin("Index", index, 1, colorCount());
  // Read now, because after the removal this place holds the next colour.
  const PaletteEntry removed = entry(index - 1);
  change(palettes().RemoveColor(palette_, index - 1));
  const auto held = std::ranges::find(entries_, index - 1, &Entry::index);
  if (held != entries_.end()) (*held)->standAlone(removed);
  // The object of the removed colour has left the list by now. After removing number 3, index 3
  // becomes 2, while 0 and 1 stay.
  for (Entry* const each : entries_)
    if (each->index >= index) --each->index;
}
bool coVGPalette::hasDifferentColors() const {
  // A colour found at its own place i has no equal before it, so it differs from the first. This
  // relies on GetColorIndex giving the first match: with A, A, B the search for the last gives 2,
  // hence true, and with A, A, A it gives 0. Fewer than two colours give false.
  for (int i = colorCount() - 1; i > 0; --i) {
    if (palettes().GetColorIndex(palette_, palettes().GetPaletteColor(palette_, i)) == i)
      return true;
  }
  return false;
}
int coVGPalette::findColor(ComPtr<coVGColor> colour) const {
  return placeOf(palettes().GetColorIndex(palette_, entryOf(colour).colour));
}
int coVGPalette::findColorByName(const std::string& name) const {
  return placeOf(palettes().GetColorIndex(palette_, name));
}
// Takes the nearest colour where findColor wants an equal one, using the colour conversion of the
// program.
int coVGPalette::matchColor(ComPtr<coVGColor> colour) const {
  return placeOf(palettes().FindClosestColor(palette_, entryOf(colour).colour,
                                             *g_pVGApp->GetAppColorInfo().conversion()));
}

const com::Class& coVGPalette::type() {
  using P = coVGPalette;
  using com::method;
  using com::property;
  static const com::Class type(
      "Palette", {
                     property("Application", &P::application),
                     property("Parent", &P::parent),
                     property("Name", &P::name, &P::setName, "", com::isDefault | com::lasts),
                     method("Close", &P::close),
                     property("Editable", &P::isEditable),
                     property("Colors", &P::colors),
                     property("Color", &P::color, &P::setColor, "Index"),
                     method("AddColor", &P::addColor, "Color"),
                     method("InsertColor", &P::insertColor, "Index, Color"),
                     method("RemoveColor", &P::removeColor, "Index"),
                     method("FindColor", &P::findColor, "Color"),
                     property("ColorIndexCheck", &P::hasDifferentColors),
                     property("ColorCount", &P::colorCount),
                     method("Save", &P::save),
                     property("Type", &P::kind),
                     property("FileName", &P::fileName, "", com::unchecked),
                     method("MatchColor", &P::matchColor, "Color"),
                     method("FindColorByName", &P::findColorByName, "Name"),
                     method("SaveAs", &P::saveAs, "FileName, Name=\"\", Version=1"),
                 });
  return type;
}

ComPtr<coVGPeer> coVGColors::application() const {
  return coVGPeer::instance();
}
ComPtr<com::Items> coVGColors::each() const {
  return com::itemsOf(*this);
}
const com::Class& coVGColors::type() {
  using C = coVGColors;
  using com::property;
  static const com::Class type("Colors", {
                                             property("Application", &C::application),
                                             property("Parent", &C::parent),
                                             property("Item", &C::item, "Index", com::isDefault),
                                             property("_NewEnum", &C::each),
                                             property("Count", &C::count),
                                         });
  return type;
}

// ---- All that are shown

ComPtr<coVGPalette> paletteForNewColours() {
  // The default palette may have no bar, and then there is no object for it.
  const auto file = palettes().GetPaletteFileName(palettes().GetDefaultPalette());
  return shown().barOf(file) ? objectOf(file) : nullptr;
}

ComPtr<coVGPeer> coVGPalettes::application() const {
  return coVGPeer::instance();
}
int coVGPalettes::count() const {
  return int(shown().files().size());
}
// A text is taken as a name; anything else has to convert to a number. Of several palettes with
// the same name the first in files() is taken. Objects made just to compare names go away again at
// once.
ComPtr<coVGPalette> coVGPalettes::item(const VARIANT& index) const {
  const auto files = shown().files();
  if (index.type() == VT_BSTR) {
    const std::string name = index.toText();
    for (const auto& file : files)
      if (const auto palette = objectOf(file); palette->name() == name) return palette;
    com::fail(E_INVALIDARG, texts::automationNoPalette, {name});
  }
  const auto place = index.to(VT_I4).as<std::int32_t>();
  needWithin("Index", place, 1, int(files.size()));
  return objectOf(files[std::size_t(place - 1)]);
}
ComPtr<com::Items> coVGPalettes::each() const {
  return com::itemsOf(shown().files(), [&](const auto& file) { return objectOf(file); });
}
// The ID taken here serves only to find the file and show its bar, and is given back before a
// failure is reported. The object returned has an ID of its own. A bar that is already there is
// used again.
ComPtr<coVGPalette> coVGPalettes::open(const std::string& fileOrName) {
  const PaletteID palette = palettes().GetPaletteID(fileOrName);
  const std::filesystem::path file = palettes().GetPaletteFileName(palette);
  const bool isShown = palette != 0 && (shown().barOf(file) || shown().CreateNewOspBar(file));
  palettes().ReleasePaletteID(palette);
  if (!isShown) com::fail(E_INVALIDARG, texts::automationNoPalette, {fileOrName});
  return objectOf(file);
}
ComPtr<coVGPalette> coVGPalettes::openFixed(int number) {
  const auto file = palettes().GetFixedPaletteFileName(number);
  if (file.empty()) throw com::Error(E_INVALIDARG);
  return open(file.string());
}

// Writes the file and then opens it like any other. Without a file, one is named after the palette
// in the manager's own folder: Red/Blue becomes Red_Blue.npl. Only the file name is cleaned; the
// palette keeps its name as given.
ComPtr<coVGPalette> coVGPalettes::create(const std::string& name, const std::string& file,
                                         bool overwrites, std::vector<PaletteEntry> colours) {
  std::filesystem::path path = file;
  if (file.empty()) {
    std::string cleaned = name;
    for (char& letter : cleaned)
      if (std::string_view(":/\\\"<>|?*").find(letter) != std::string_view::npos) letter = '_';
    if (cleaned.empty()) com::fail(E_INVALIDARG, texts::automationNoPalette, {name});
    path = palettes().ownFolder() / (cleaned + ".npl");
  }
  // Checked before saving, as the file would otherwise be replaced.
  if (!overwrites && std::filesystem::exists(path))
    com::fail(E_FAIL, texts::automationExists, {path.string()});
  need(panels::savePalette(path, {name, std::move(colours)}));
  return open(path.string());
}
ComPtr<coVGPalette> coVGPalettes::create(const std::string& name, const std::string& file,
                                         bool overwrites) {
  return create(name, file, overwrites, {});
}

namespace {

// Sorts its own copy and returns it, so a fresh list can be passed straight on to create.
std::vector<PaletteEntry> sorted(std::vector<PaletteEntry> colours) {
  sort(colours);
  return colours;
}

}  // namespace

ComPtr<coVGPalette> coVGPalettes::createFromDocument(const std::string& name,
                                                     const std::string& file, bool overwrites) {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) com::fail(E_FAIL, texts::automationNoDrawing);
  const document::Version& version = document->version();
  // The master page goes in first, so that its colours are gathered together with those of the
  // pages.
  std::vector<document::NodeId> pages{version.masterPage().id};
  for (const document::Node* const page : version.pages()) pages.push_back(page->id);
  return create(name, file, overwrites, sorted(coloursBelow(version, pages)));
}
// Gathers from the selected nodes and what is below them, where createFromDocument starts from
// pages.
ComPtr<coVGPalette> coVGPalettes::createFromSelection(const std::string& name,
                                                      const std::string& file, bool overwrites) {
  const WVGDoc* const document = GetActiveVGDoc();
  if (!document) com::fail(E_FAIL, texts::automationNoDrawing);
  const auto& selected = document->selection().ids();
  return create(name, file, overwrites,
                sorted(coloursBelow(document->version(), {selected.begin(), selected.end()})));
}

const com::Class& coVGPalettes::type() {
  using P = coVGPalettes;
  using com::method;
  using com::property;
  constexpr auto parameters = "Name, FileName=\"\", Overwrite=False";
  using Create = ComPtr<coVGPalette> (P::*)(const std::string&, const std::string&, bool);
  // Parent is the application here, just like Application. The cast on Create picks the overload
  // with three arguments, which starts a palette without colours.
  static const com::Class type(
      "Palettes", {
                      property("Application", &P::application),
                      property("Parent", &P::application),
                      property("Item", &P::item, "Index", com::isDefault),
                      property("_NewEnum", &P::each),
                      property("Count", &P::count),
                      method("Open", &P::open, "FileName"),
                      method("OpenFixed", &P::openFixed, "PaletteID"),
                      method("CreateFromDocument", &P::createFromDocument, parameters),
                      method("CreateFromSelection", &P::createFromSelection, parameters),
                      method("Create", static_cast<Create>(&P::create), parameters),
                  });
  return type;
}
