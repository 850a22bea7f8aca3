<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- After a change with nothing selected -->
  <message id="defaults.objects"><translation>New objects will look like this</translation></message>
  <message id="defaults.texts"><translation>New text will look like this</translation></message>
</context>
<context>
  <name/><!-- New arrowheads -->
  <message id="29075"><extra-name>arrowheadQuestion</extra-name><translation>Add the selected shape to the list of arrowheads?</translation></message>
  <message id="arrowhead.added"><translation>The shape now stands last in the lists of arrowheads</translation></message>
  <message id="arrowhead.no-area"><translation>An arrowhead needs a shape that encloses an area.</translation></message>
  <message id="arrowhead.full"><translation>The list of arrowheads is full.</translation></message>
</context>
<context>
  <name/><!-- Styles in menus. %1 is the name of one. -->
  <message id="29694"><extra-name>drawingLacksStyle</extra-name><translation>This drawing has no such style.</translation></message>
  <message id="29695"><extra-name>giveStyleToSelection</extra-name><translation>Give the style "%1" to what is selected</translation></message>
  <message id="NubixDefaultID_10910"><extra-name>styleDefaultFreeText</extra-name><translation>Default free text</translation></message>
  <message id="NubixDefaultID_10911"><extra-name>styleDefaultFramedText</extra-name><translation>Default framed text</translation></message>
  <message id="NubixDefaultID_10912"><extra-name>styleDefaultGraphic</extra-name><translation>Default graphic</translation></message>
</context>
<context>
  <name/><!-- Dialogs of the main window. %1 is the number of the version. -->
  <message id="fill.other"><translation>Other fill…</translation></message>
  <message id="about.title"><translation>About Pelitrex</translation></message>
  <message id="about.version"><translation>Version %1</translation></message>
  <message id="about.purpose"><translation>A drawing program for technical illustration: machines, parts and instructions in true projection, with dimensions, text and data.</translation></message>
  <message id="about.libraries"><translation>It uses Qt and the Breeze icons under the GNU Lesser General Public License.</translation></message>
</context>
<context>
  <name/><!-- After the settings of a drawing were saved as the defaults -->
  <message id="defaults.drawings"><translation>New drawings will begin with these settings</translation></message>
</context>
<context>
  <name/><!-- In front of the fields of the property bar -->
  <message id="bar.x"><translation>X</translation></message>
  <message id="bar.y"><translation>Y</translation></message>
  <message id="bar.width"><translation>W</translation></message>
  <message id="bar.height"><translation>H</translation></message>
</context>
<context>
  <name/><!-- In menus. %1 is what is selected. -->
  <message id="31213"><extra-name>breakApartKind</extra-name><translation>Break apart: %1</translation></message>
</context>
<context>
  <name/><!-- Numeric boxes. %1 is the name of one, %2 what is wrong. -->
  <message id="numbers.named"><translation>%1: %2</translation></message>
  <message id="numbers.refused"><translation>This value cannot be used here.</translation></message>
</context>
<context>
  <name/><!-- At the end of a bar that is too long -->
  <message id="bar.more"><translation>Show what has no room</translation></message>
</context>
<context>
  <name/><!-- The property bar while no drawing is open -->
  <message id="bar.new-drawings"><translation>New drawings</translation></message>
</context>
<context>
  <name/><!-- In the status bar while the window waits -->
  <message id="29546"><extra-name>dialogIsOpen</extra-name><translation>Close the open dialog to go on</translation></message>
</context>
</TS>
