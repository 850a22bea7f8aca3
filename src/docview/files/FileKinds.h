// Asks for a file of a kind that parts of the program share, each with its own title, endings and
// options. What the user has set there is offered to him again.
#pragma once

#include <string>

class CWnd;

/// The numbers stand in macros.
enum class FileKind {
  drawing = 0,
  savedDrawing = 1,
  text = 2,
  mergedText = 3,
  exportedText = 4,
  otherText = 5,
  printFile = 6,
  pattern = 7,
  bitmap = 8,
  savedPattern = 9,
  styles = 10,
  savedTemplate = 11,
  templateWithContents = 12,
  presets = 13,
  symbols = 14
};

enum class FileChoice { cancelled = 0, newFile = 1, existingFile = 2 };

/// `path` says where the dialog begins, and which name it offers; and becomes what was chosen.
FileChoice RunFileDialogByKind(FileKind kind, CWnd* owner, std::string& path, bool isOpen);

/// Whether templates are saved, or else loaded, with what they contain beside the styles.
void SetSaveDialogCheckState(bool isForLoading, bool state);
bool GetSaveDialogCheckState(bool isForLoading);

/// How large a thumbnail the user wants in files of a kind: see thumbnailPixels().
int GetRememberedHeaderSize(FileKind kind);
