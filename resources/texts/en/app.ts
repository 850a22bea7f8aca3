<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/>
  <message id="drawing.new"><translation>Drawing</translation></message>
</context>
</TS>
