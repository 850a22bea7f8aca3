<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- The tree of the drawing -->
  <message id="objects.master-page"><translation>On every page</translation></message>
</context>
</TS>
