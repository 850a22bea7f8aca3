<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Components. %1 is the name of one, %2 what it says, which may be nothing -->
  <message id="component.failed"><translation>"%1" could not do this. %2</translation></message>
</context>
</TS>
