// Makes objects of what is on the clipboard, or is dropped. They come onto the active layer in one
// step, and are selected.
//
// Objects of a drawing stay at their place and are laid onto the active drawing plane; when they
// are dropped, their upper left corner comes to the pointer. All else is centred on the pointer, or
// on the page.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Geometry.h"
#include "base/Result.h"
#include "module/docview/transfer/ClipboardFormats.h"

class WVGDoc;

/// Files that are no drawings but do something, such as scripts: each that is dropped or pasted is
/// shown to the feature which knows them. It answers whether it has seen to it.
using FileAction = std::function<bool(WVGDoc&, const std::string& path, std::optional<Point> drop)>;
void addFileAction(FileAction action);
/// Puts files into a drawing as they are: those that no filter reads, or that the user wants so.
/// `kind` is one of the last three.
using EmbedAction = std::function<void(WVGDoc&, const std::vector<std::string>& paths,
                                       PasteFormat::Kind kind, std::optional<Point> drop)>;
void embedFilesBy(EmbedAction action);

/// Takes the best of the formats that are really delivered.
Result pasteData(WVGDoc& document, const COleDataObject& data, std::optional<Point> drop = {});
Result PasteDataObjectFormat(WVGDoc& document, const PasteFormat& format,
                             const COleDataObject& data, std::optional<Point> drop = {});

/// Files of any format that can be read. One that cannot keeps none of the others out; the answer
/// tells of it. No file is ever run or deleted.
Result PlaceFilesInDocument(WVGDoc& document, const std::vector<std::string>& paths,
                            std::optional<Point> drop = {});
/// The same for a user who may go on with other drawings while large files are read. He is told of
/// what fails then.
Result PlaceFilesBesideWork(WVGDoc& document, const std::vector<std::string>& paths,
                            std::optional<Point> drop);
