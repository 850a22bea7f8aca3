<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The program's own names: plain, with its version, and in titles -->
  <message id="49508"><extra-name>programName</extra-name><translation>Pelitrex</translation></message>
  <message id="49507"><extra-name>programWithVersion</extra-name><translation>Pelitrex 12</translation></message>
  <message id="49504"><extra-name>productName</extra-name><translation>Pelitrex</translation></message>
  <message id="start.unknown-switch"><translation>Unknown option "%1" was ignored. "--help" lists those that there are.</translation></message>
  <message id="start.wrong-switch"><translation>pelitrex: There is no option "%1". "--help" lists those that there are.</translation></message>
  <message id="start.damaged-settings"><translation>Your settings could not be read, so the program begins with the usual ones. The damaged file was kept as "%1".</translation></message>
  <message id="start.out-of-memory"><translation>There is not enough memory for this. Save your drawings and close what you do not need.</translation></message>
  <message id="start.failure"><translation>This could not be finished: %1.</translation></message>
  <message id="start.usage"><translation>Usage: pelitrex [SWITCH]... [DRAWING]...

  -dde       hand the drawings to the program that already runs
  -print     print the drawings
  -min       begin with the window minimised
  -factory   begin with the menus and bars as they came
  -novba     begin without macros
  -h         begin with the manual
  --help     show this list
  --version  show which version this is
  --         all that follows is a file</translation></message>
</context>
<context>
  <name/><!-- While the program starts -->
  <message id="28826"><extra-name>readingSettings</extra-name><translation>Reading the settings…</translation></message>
  <message id="28827"><extra-name>preparingWorkspace</extra-name><translation>Preparing the workspace…</translation></message>
  <message id="28828"><extra-name>makingMainWindow</extra-name><translation>Making the main window…</translation></message>
  <message id="28829"><extra-name>gettingToolsReady</extra-name><translation>Getting the tools ready…</translation></message>
  <message id="28830"><extra-name>preparingColours</extra-name><translation>Preparing colours…</translation></message>
  <message id="28831"><extra-name>coloursAreReady</extra-name><translation>Colours are ready</translation></message>
  <message id="28833"><extra-name>preparingFontsStylesAndEffects</extra-name><translation>Preparing fonts, styles and effects…</translation></message>
  <message id="31207"><extra-name>noForeignObjects</extra-name><translation>Objects of other programs cannot be used, because their support could not be started.</translation></message>
  <message id="28696"><extra-name>settingsNotWritable</extra-name><translation>%1 cannot write its settings file. What you change in the settings will be lost when you close the program.</translation></message>
  <message id="30432"><extra-name>littleMemory</extra-name><translation>Only %1 MB of memory are left, and at least %2 MB are needed. Save your drawings and close what you do not need.</translation></message>
  <message id="30642"><extra-name>savingMemoryByScreenImage</extra-name><translation>Switching off the off-screen image in the options saves memory too.</translation></message>
</context>
<context>
  <name/><!-- Opening drawings. %1 is the path. -->
  <message id="28750"><extra-name>openAgainAndDiscard</extra-name><translation>"%1" is open and has changes that are not saved. Discard them and open the saved drawing again?</translation></message>
  <message id="28763"><extra-name>welcomeToProgram</extra-name><translation>Welcome to Pelitrex</translation></message>
  <message id="61700"><extra-name>noNewDrawing</extra-name><translation>A new drawing could not be made.</translation></message>
</context>
<context>
  <name/><!-- What cannot be done -->
  <message id="30688"><extra-name>cannotBeChanged</extra-name><translation>This cannot be changed.</translation></message>
  <message id="30690"><extra-name>textCommandNotUsable</extra-name><translation>The text command cannot be used on what is selected.</translation></message>
  <message id="30696"><extra-name>scanNotWritten</extra-name><translation>The scanned picture could not be written to the disk.</translation></message>
  <message id="30800"><extra-name>noMacros</extra-name><translation>Macros cannot be used, because their support could not be started.</translation></message>
  <message id="31876"><extra-name>noHelpOnThis</extra-name><translation>There is no help on this.</translation></message>
  <message id="31980"><extra-name>noTutorial</extra-name><translation>The tutorial is not installed.</translation></message>
</context>
<context>
  <name/><!-- Events that can have a sound -->
  <message id="30872"><extra-name>soundPointerOverNode</extra-name><translation>Pointer over a node</translation></message>
  <message id="30873"><extra-name>soundWarning</extra-name><translation>Warning</translation></message>
  <message id="29023"><extra-name>soundSnapToGuideline</extra-name><translation>Snap to a guideline</translation></message>
  <message id="30874"><extra-name>soundDelete</extra-name><translation>Delete</translation></message>
  <message id="30875"><extra-name>soundRedo</extra-name><translation>Redo</translation></message>
  <message id="30876"><extra-name>soundUndo</extra-name><translation>Undo</translation></message>
  <message id="29618"><extra-name>soundZoom</extra-name><translation>Zoom</translation></message>
  <message id="30877"><extra-name>soundPrint</extra-name><translation>Print</translation></message>
  <message id="30878"><extra-name>soundFillFromPalette</extra-name><translation>Fill from the palette</translation></message>
  <message id="30879"><extra-name>soundOutlineFromPalette</extra-name><translation>Outline from the palette</translation></message>
  <message id="30880"><extra-name>soundColourPickedUp</extra-name><translation>Colour picked up</translation></message>
  <message id="30881"><extra-name>soundColourApplied</extra-name><translation>Colour applied</translation></message>
</context>
<context>
  <name/><!-- Other names: menu of web links, page without a name (its number follows), wizards, the folder of scripts -->
  <message id="30677"><extra-name>webLinks</extra-name><translation>Web links</translation></message>
  <message id="29591"><extra-name>pageWord</extra-name><translation>Page </translation></message>
  <message id="29800"><extra-name>find</extra-name><translation>Find</translation></message>
  <message id="29801"><extra-name>replace</extra-name><translation>Replace</translation></message>
  <message id="30422"><extra-name>scriptsFolder</extra-name><translation>scripts</translation></message>
</context>
<context>
  <name/><!-- Status bar: the text tool, the chart tool -->
  <message id="30844"><extra-name>clickForLineDragForParagraph</extra-name><translation>Click for a line of text, or drag a frame for a paragraph</translation></message>
  <message id="31230"><extra-name>dragForChart</extra-name><translation>Drag a rectangle for the chart</translation></message>
</context>
<context>
  <name/><!-- Files that a later start hands to the running program -->
  <message id="start.request-too-long"><translation>The request is too long for the running program.</translation></message>
  <message id="start.no-answer"><translation>The running program does not answer.</translation></message>
  <message id="start.unknown-request"><translation>The running program cannot do that.</translation></message>
  <message id="start.not-opened"><translation>The file could not be opened.</translation></message>
</context>
</TS>
