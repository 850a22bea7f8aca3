// Remarks of those who have read a file: notes, marked words, lines, frames.
#pragma once

#include <qpdf/QPDFObjectHandle.hh>
#include <string>

namespace foreign::pdf {

/// Neither a link nor a field of a form.
bool isRemark(QPDFObjectHandle annotation);
/// CAD programs lay what words say over letters that they draw as lines, so that they are found.
bool isForSearches(QPDFObjectHandle annotation);
/// What draws a remark whose program has left that to others; empty where that is nobody's task.
std::string lookOfRemark(QPDFObjectHandle remark);
/// Which `lookOfRemark` uses.
QPDFObjectHandle resourcesOfRemark(QPDFObjectHandle remark);
/// What a remark says beside its mark, where readers see it after a click.
std::string wordsOfRemark(QPDFObjectHandle remark);

}  // namespace foreign::pdf
