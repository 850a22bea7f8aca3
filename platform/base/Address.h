// Parts of addresses.
#pragma once

#include <string>
#include <string_view>

/// Blanks, letters with accents and signs with a meaning are written as numbers; "/" stays.
std::string encodedPath(std::string_view path);

/// The "anna:secret@" of "http://anna:secret@example.com/"; where there is none, the empty place
/// at which it would stand.
std::string_view loginIn(std::string_view address);

/// As an address may be shown and stored.
std::string withoutLogin(std::string_view address);
