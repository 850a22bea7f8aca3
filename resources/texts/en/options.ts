<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The options. The groups of their tree come first, then the pages. -->
  <message id="options.title"><translation>Options</translation></message>
  <message id="29493"><extra-name>optionsOfProgram</extra-name><translation>Program</translation></message>
  <message id="29494"><extra-name>optionsOfDrawing</extra-name><translation>Drawing</translation></message>
  <message id="29495"><extra-name>optionsOfAllPrograms</extra-name><translation>All programs</translation></message>
  <message id="29504"><extra-name>menusAndBarsPage</extra-name><translation>Menus and bars</translation></message>
  <message id="29503"><extra-name>toolboxPage</extra-name><translation>Toolbox</translation></message>
  <message id="toolbox.flyouts"><translation>&amp;Tools that are alike share a button</translation></message>
  <message id="31327"><extra-name>keysPage</extra-name><translation>Keys</translation></message>
</context>
</TS>
