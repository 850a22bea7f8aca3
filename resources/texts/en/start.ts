<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The program's own names: plain, with its version, and in titles -->
  <message id="49508"><translation>Pelitrex</translation></message>
  <message id="49507"><translation>Pelitrex 12</translation></message>
  <message id="49504"><translation>Pelitrex</translation></message>
  <message id="start.unknown-switch"><translation>There is no switch "%1", so it was left out. "-h" lists those that there are.</translation></message>
  <message id="start.damaged-settings"><translation>Your settings could not be read, so the program begins with the usual ones. The damaged file was kept as "%1".</translation></message>
  <message id="start.out-of-memory"><translation>There is not enough memory for this. Save your drawings and close what you do not need.</translation></message>
  <message id="start.failure"><translation>This could not be finished because of a fault in the program (%1). Save your drawings under new names.</translation></message>
  <message id="start.no-drawing"><translation>No drawing is open.</translation></message>
  <message id="start.usage"><translation>Usage: pelitrex [SWITCH]... [DRAWING]...

  -dde      hand the drawings to the program that already runs
  -print    print the drawings
  -min      begin with the window minimised
  -factory  begin with the menus and bars as they came
  -h        show this list
  --        all that follows is a file</translation></message>
</context>
<context>
  <name/><!-- While the program starts -->
  <message id="28826"><translation>Reading the settings…</translation></message>
  <message id="28827"><translation>Preparing the workspace…</translation></message>
  <message id="28828"><translation>Making the main window…</translation></message>
  <message id="28829"><translation>Getting the tools ready…</translation></message>
  <message id="28830"><translation>Preparing colours…</translation></message>
  <message id="28831"><translation>Colours are ready</translation></message>
  <message id="28833"><translation>Preparing fonts, styles and effects…</translation></message>
  <message id="31207"><translation>Objects of other programs cannot be used, because their support could not be started.</translation></message>
  <message id="28696"><translation>%1 cannot write its settings file. What you change in the settings will be lost when you close the program.</translation></message>
  <message id="30432"><translation>Only %1 MB of memory are left, and at least %2 MB are needed. Save your drawings and close what you do not need.</translation></message>
  <message id="30642"><translation>Switching off the off-screen image in the options saves memory too.</translation></message>
</context>
<context>
  <name/><!-- Opening drawings. %1 is the path. -->
  <message id="28750"><translation>"%1" is open and has changes that are not saved. Discard them and open the saved drawing again?</translation></message>
  <message id="28763"><translation>Welcome to Pelitrex</translation></message>
  <message id="30726"><translation>"%1" is not there any more. It will be taken off the list.</translation></message>
  <message id="31979"><translation>No recent drawings</translation></message>
  <message id="61700"><translation>A new drawing could not be made.</translation></message>
</context>
<context>
  <name/><!-- What cannot be done -->
  <message id="30688"><translation>This cannot be changed.</translation></message>
  <message id="30690"><translation>The text command cannot be used on what is selected.</translation></message>
  <message id="30696"><translation>The scanned picture could not be written to the disk.</translation></message>
  <message id="30800"><translation>Macros cannot be used, because their support could not be started.</translation></message>
  <message id="31876"><translation>There is no help on this.</translation></message>
  <message id="31980"><translation>The tutorial is not installed.</translation></message>
</context>
<context>
  <name/><!-- Events that can have a sound -->
  <message id="30872"><translation>Pointer over a node</translation></message>
  <message id="30873"><translation>Warning</translation></message>
  <message id="29023"><translation>Snap to a guideline</translation></message>
  <message id="30874"><translation>Delete</translation></message>
  <message id="30875"><translation>Redo</translation></message>
  <message id="30876"><translation>Undo</translation></message>
  <message id="29618"><translation>Zoom</translation></message>
  <message id="30877"><translation>Print</translation></message>
  <message id="30878"><translation>Fill from the palette</translation></message>
  <message id="30879"><translation>Outline from the palette</translation></message>
  <message id="30880"><translation>Colour picked up</translation></message>
  <message id="30881"><translation>Colour applied</translation></message>
</context>
<context>
  <name/><!-- Other names: menu of web links, page without a name (its number follows), wizards, the folder of scripts -->
  <message id="30677"><translation>Web links</translation></message>
  <message id="29591"><translation>Page </translation></message>
  <message id="29800"><translation>Find</translation></message>
  <message id="29801"><translation>Replace</translation></message>
  <message id="30422"><translation>scripts</translation></message>
</context>
<context>
  <name/><!-- Status bar: the text tool, the chart tool -->
  <message id="30844"><translation>Click for a line of text, or drag a frame for a paragraph</translation></message>
  <message id="31230"><translation>Drag a rectangle for the chart</translation></message>
</context>
<context>
  <name/><!-- Files that a later start hands to the running program -->
  <message id="start.request-too-long"><translation>The request is too long for the running program.</translation></message>
  <message id="start.no-answer"><translation>The running program does not answer.</translation></message>
  <message id="start.unknown-request"><translation>The running program cannot do that.</translation></message>
  <message id="start.not-opened"><translation>The file could not be opened.</translation></message>
</context>
</TS>
