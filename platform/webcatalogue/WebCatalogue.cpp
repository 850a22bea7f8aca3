/*
 * Shows a catalogue on a web server as folders. An address holds the root and, behind the '#', the
 * title and the keys on the way down; the constructor turns them into base_, from which list and
 * the fetches build their requests. rootOf has keepLogin take a login out of the address, and
 * withLogin puts it back just before a request. list also makes room in the shared preview cache,
 * which fetchPreview then fills.
 */
#include "webcatalogue/WebCatalogue.h"

#include <algorithm>
#include <charconv>
#include <map>
#include <mutex>

#include "base/Address.h"
#include "base/Digest.h"
#include "base/Folders.h"
#include "base/Strings.h"
#include "base/Text.h"
#include "names/texts/media-library.h"
#include "transfer/Download.h"
#include "transfer/WebPage.h"
#include "webcatalogue/FolderFile.h"
#include "webcatalogue/ThumbnailCache.h"

namespace fs = std::filesystem;

namespace webcatalogue {

namespace {

// "webcat:http://example.com/pictures/#Pictures/TREES|Old trees": the address of the whole, its
// title, and the folders on the way, each with what the user calls it.
constexpr std::string_view kind = "webcat:";

constexpr std::size_t largestText = 4 << 20;
// The cast comes before the shift, because 4 << 30 does not fit into an int of 32 bits.
constexpr std::uint64_t largestPreview = 4 << 20, largestMedia = std::uint64_t(4) << 30;

ThumbnailCache& previews() {
  static ThumbnailCache cache(::folders::cache() / "WebCat");
  return cache;
}

/// A title that can stand in an address.
std::string part(std::string title) {
  // These three divide the parts of an address. "Trees/Old" becomes "Trees Old"; otherwise keyOf
  // and parent would cut in the middle of the title.
  std::ranges::replace_if(
      title, [](char c) { return c == '/' || c == '#' || c == '|'; }, ' ');
  return title;
}

/// The logins that were typed, by their servers' addresses. They are kept for as long as the
/// program runs, and stand in no address that is shown or stored.
struct Logins {
  // Held by keepLogin and withLogin while they use the map, as requests and typed addresses may
  // come from different threads.
  std::mutex mutex;
  std::map<std::string, std::string> all;
};

Logins& logins() {
  static Logins logins;
  return logins;
}

/// With the beginning: a login for a safe connection must not go over one that all can read.
std::string serverOf(std::string_view address) {
  const std::size_t host = loginIn(address).end() - address.begin();
  return withoutLogin(address.substr(0, address.find('/', host)));
}

std::string keepLogin(std::string_view address) {
  if (const std::string_view login = loginIn(address); !login.empty()) {
    const std::lock_guard lock(logins().mutex);
    // A newer login for the same server replaces the older one. An address without a login leaves
    // the stored one alone.
    logins().all[serverOf(address)] = login;
  }
  return withoutLogin(address);
}

std::string withLogin(std::string address) {
  const std::lock_guard lock(logins().mutex);
  const auto login = logins().all.find(serverOf(address));
  if (login == logins().all.end()) return address;
  // Even an empty login must be a view at the place where a login belongs, since that is where the
  // stored one goes in.
  return address.insert(loginIn(address).data() - address.data(), login->second);
}

std::string rootOf(std::string_view title, std::string_view server) {
  std::string address = keepLogin(trimmed(server));
  // A '#' would be taken for the start of the title, and behind a '?' no keys could be appended.
  // Callers get an empty string, which open refuses.
  if (address.empty() || address.find_first_of("#?") != std::string::npos) return {};
  // open looks for "/#", and base_ needs the slash before the first key.
  if (!address.ends_with('/')) address += '/';
  return std::string(kind) + address + '#' + part(std::string(trimmed(title)));
}

Outcome<std::string> textFrom(const std::string& address, const Progress& progress) {
  auto page = transfer::fetch(withLogin(address), largestText, progress);
  if (!page) return page.result();
  if (page->status == 200) return std::move(page->content);
  // The message names the address as it was passed in, not the one with the stored login.
  return Result::failure(filled(loadString(texts::catalogueNoFolder), {address}));
}

std::string keyOf(const folders::Item& item) {
  const std::string key = item.address.substr(item.address.rfind('/') + 1);
  return key.substr(0, key.find('|'));
}

/// As it stands in the address of a page.
std::string encoded(std::string_view name) {
  std::string all;
  for (const char c : name) {
    // Bytes from 0x80 on fail one of the two tests whether char is signed or not, so "ü" in UTF-8
    // becomes "%C3%BC". A '%', '?' or '#' would pass unchanged; isPlainName has to refuse them
    // first.
    if (c > ' ' && c < '\x7f') {
      all += c;
    } else {
      constexpr std::string_view digits = "0123456789ABCDEF";
      const auto byte = static_cast<unsigned char>(c);
      all.append({'%', digits[byte >> 4], digits[byte & 15]});
    }
  }
  return all;
}

}  // namespace

void addToFolders() {
  // Registered without the colon, as "webcat".
  folders::addKind(std::string(kind.substr(0, kind.size() - 1)), &WebCatalogue::open);
  // Until it has a title, its address without the beginning stands for one.
  const auto typed = [](const std::string& whole) {
    const std::string address = keepLogin(whole);
    const std::size_t host = std::min(address.find("//"), address.size() - 1) + 2;
    return host < address.size() ? WebCatalogue::open(rootOf(address.substr(host), address))
                                 : nullptr;
  };
  for (const char* const word : {"http", "https"}) folders::addKind(word, typed);
}

std::string MakeWebCatalogRoot(const IniFile& profile, std::string_view key) {
  const std::string value = profile.value("Web", key, "");
  // Without a comma the whole is title and address.
  const std::size_t comma = value.find(',');
  return rootOf(value.substr(0, comma),
                comma == std::string::npos ? value : value.substr(comma + 1));
}

bool KeepWebCatalogRoot(IniFile& profile, std::string_view key, const std::string& address) {
  const std::size_t title = address.find('#');
  if (!address.starts_with(kind) || title == std::string::npos) return false;
  // Only the title of the whole is kept, not the folders below it: "#Pictures/TREES|Old trees"
  // gives "Pictures". Without a slash the count is far too large, and substr stops at the end.
  const std::string name = address.substr(title + 1, address.find('/', title) - title - 1);
  const std::string server = address.substr(kind.size(), title - kind.size());
  // MakeWebCatalogRoot splits at the first comma, so the title is cut there: "Trees, old" is
  // stored as "Trees". Otherwise " old" would be read as part of the address.
  profile.set("Web", key, name.substr(0, name.find(',')) + ',' + server);
  return true;
}

std::string rootFrom(const fs::path& catalogueFile) {
  const auto text = readFile(catalogueFile, largestText);
  const auto lines = text ? split(*text, '\n') : std::vector<std::string>();
  // A file that can't be read has no lines and ends here too. Lines after the second are ignored.
  return lines.size() < 2 ? std::string() : rootOf(lines[0], lines[1]);
}

folders::FolderPtr WebCatalogue::open(const std::string& address) {
  // The minimum keeps substr from throwing when the address is shorter than the prefix.
  const std::string_view server =
      std::string_view(address).substr(std::min(kind.size(), address.size()));
  const bool isOnWeb = server.starts_with("http://") || server.starts_with("https://");
  // The constructor relies on this test: it looks for the '#' without checking that there is one.
  if (!isOnWeb || address.find("/#") == std::string::npos) return nullptr;
  return folders::FolderPtr(new WebCatalogue(address));
}

WebCatalogue::WebCatalogue(std::string address) : address_(std::move(address)) {
  const std::size_t title = address_.find('#');
  base_ = address_.substr(kind.size(), title - kind.size());
  const auto parts = split(std::string_view(address_).substr(title), '/');
  for (std::size_t i = 1; i < parts.size(); ++i) {
    const std::string key = parts[i].substr(0, parts[i].find('|'));
    if (isPlainName(key)) base_ += encoded(key) + '/';
  }
}

std::string WebCatalogue::name() const {
  // In the address of the root the last slash stands before the '#', so the larger position is the
  // right start. Without a '|', npos + 1 is 0 and the whole part is the name.
  const std::string last = address_.substr(std::max(address_.rfind('/'), address_.find('#')) + 1);
  return last.substr(last.find('|') + 1);
}

std::string WebCatalogue::parent() const {
  const std::size_t last = address_.rfind('/');
  // The root has no slash behind its '#' and therefore no parent.
  return last > address_.find('#') ? address_.substr(0, last) : std::string();
}

Result WebCatalogue::list(const Take& take, Progress& progress) const {
  const auto size = textFrom(base_ + "THNLSIZE.TXT", progress);
  if (!size) return size.result();
  const auto text = textFrom(base_ + "FOLDER.CFG", progress);
  if (!text) return text.result();
  const auto file = readFolderFile(*text);
  if (!file) return Result::failure(filled(loadString(texts::catalogueNoFolder), {base_}));

  std::uint32_t kilobytes = 0;
  const std::string_view number = trimmed(*size);
  std::from_chars(number.data(), number.data() + number.size(), kilobytes);
  // Text that is no number counts as 0, which still empties a cache that is already over its
  // limit. Widening first keeps the product from overflowing 32 bits, as it would from 4,194,304
  // kilobytes on.
  previews().ReserveCacheSpace(std::uint64_t(kilobytes) * 1024);

  // Frames are of no use in a drawing.
  if (file->contents == Contents::frames) return {};
  std::vector<folders::Item> items;
  for (const Entry& entry : file->entries) {
    const std::string name = entry.description.empty() ? entry.key : entry.description;
    // The address gets the title without separators, while the name keeps it as the server wrote
    // it.
    folders::Item item{.address = address_ + '/' + entry.key + '|' + part(name),
                       .name = name,
                       .isFolder = entry.isFolder(),
                       .fileName = entry.key};
    if (!item.isFolder) item.size = std::uint64_t(entry.kilobytes) * 1024;
    items.push_back(std::move(item));
  }
  take(std::move(items));
  return {};
}

Result WebCatalogue::fetchTo(const folders::Item& item, const fs::path& path,
                             Progress& progress) const {
  const std::string key = keyOf(item);
  // Checked again, because nothing here ties the item to one that list has made.
  if (!isPlainName(key)) return Result::failure(filled(loadString(texts::catalogueNoFile), {key}));
  return transfer::download(withLogin(base_ + encoded(key)), path, largestMedia, progress);
}

Outcome<folders::LocalFile> WebCatalogue::fetch(const folders::Item& item,
                                                Progress& progress) const {
  const auto folder = TemporaryFile::createFolder();
  if (!folder) return folder.result();
  // The path is made before fetchTo tests the key; filename() keeps it inside the temporary
  // folder.
  const fs::path path = folder->path() / fs::path(keyOf(item)).filename();
  const Result fetched = fetchTo(item, path, progress);
  if (!fetched) return fetched;
  return folders::LocalFile{path, *folder};
}

Outcome<folders::LocalFile> WebCatalogue::fetchPreview(const folders::Item& item,
                                                       Progress& progress) const {
  const std::string key = keyOf(item);
  if (!isPlainName(key)) return Result::failure(filled(loadString(texts::catalogueNoFile), {key}));
  // "OAK.JPG" has its preview in "OAKX128.JPG". A key without a full stop is kept whole, as rfind
  // then gives npos.
  const std::string name = key.substr(0, key.rfind('.')) + "X128.JPG";
  // The digest of the folder's address keeps equal names from different folders apart.
  const fs::path path = previews().GetCacheFolder(sha256(base_)) / name;
  std::error_code none;
  // A preview that is there is used without asking the server, so a changed picture shows its old
  // preview until the cache is emptied.
  if (fs::is_regular_file(path, none)) return folders::LocalFile{path};
  const Result fetched =
      transfer::download(withLogin(base_ + encoded(name)), path, largestPreview, progress);
  if (!fetched) return fetched;
  return folders::LocalFile{path};
}

}  // namespace webcatalogue
