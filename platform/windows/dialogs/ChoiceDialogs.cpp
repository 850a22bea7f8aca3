/*
 * Shows Qt's dialogs for a colour and a font over the main window. When DialogTurn::hasUser
 * answers false, both return nothing before a DialogTurn begins, so the main window hears nothing.
 */
#include "windows/dialogs/ChoiceDialogs.h"

#include <QColorDialog>
#include <QFontDialog>

#include "windows/CWinApp.h"
#include "windows/dialogs/DialogTurn.h"
#include "windows/native/Window.h"

std::optional<std::array<int, 3>> chooseColour(std::array<int, 3> preset) {
  if (!DialogTurn::hasUser()) return {};
  const DialogTurn turn;
  const QColor chosen = QColorDialog::getColor(QColor(preset[0], preset[1], preset[2]),
                                               native::widgetOf(AfxGetMainWnd()));
  if (!chosen.isValid()) return {};
  return std::array{chosen.red(), chosen.green(), chosen.blue()};
}

std::optional<ChosenFont> chooseFont(const ChosenFont& preset) {
  if (!DialogTurn::hasUser()) return {};
  const DialogTurn turn;
  // For a size of 0 or less QFont would take the system's default, so such a preset opens at 1
  // point.
  QFont font(native::toQt(preset.face), std::max(preset.points, 1));
  font.setWeight(QFont::Weight(std::clamp(preset.weight, 1, 1000)));
  font.setItalic(preset.italic);
  font.setUnderline(preset.underline);
  font.setStrikeOut(preset.strikeOut);
  bool isChosen = false;
  font = QFontDialog::getFont(&isChosen, font, native::widgetOf(AfxGetMainWnd()));
  // After a cancel Qt returns the font it was given, so only the flag tells the two apart.
  if (!isChosen) return {};
  return ChosenFont{font.family().toStdString(),
                    font.pointSize(),
                    font.weight(),
                    font.italic(),
                    font.underline(),
                    font.strikeOut()};
}
