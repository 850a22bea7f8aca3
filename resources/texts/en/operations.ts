<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Why an operation changed nothing -->
  <message id="operation.out-of-range"><translation>Objects can't be placed outside the drawing's range.</translation></message>
  <message id="operation.linked-text"><translation>Texts that run through several frames or along an object have to be separated first.</translation></message>
  <message id="operation.no-text"><translation>There is no text that could be changed.</translation></message>
</context>
</TS>
