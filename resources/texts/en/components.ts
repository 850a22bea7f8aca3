<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Components. %1 is the name of one, %2 what it says, which may be nothing -->
  <message id="component.failed"><translation>"%1" could not do this. %2</translation></message>
  <message id="component.unusable"><translation>"%1" is left out: it is damaged, lies in another folder than the program's plug-ins, or is no component.</translation></message>
  <message id="component.not-started"><translation>"%1" is left out: it could not start.</translation></message>
  <message id="component.fatal"><translation>"%1" has ended the program by starting, and is left out until the file changes.</translation></message>
  <message id="component.list"><translation>What the panel lists</translation></message>
</context>
</TS>
