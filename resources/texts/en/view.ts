<?xml version="1.0" encoding="utf-8"?>
<!DOCTYPE TS>
<TS version="2.1" language="en">
<context>
  <name/><!-- Captions of commands that name what they do. %1 is the name of an operation. -->
  <message id="pages.to-first"><translation>First page</translation></message>
  <message id="pages.previous"><translation>Previous page</translation></message>
  <message id="pages.choose"><translation>Go to page…</translation></message>
  <message id="pages.next"><translation>Next page</translation></message>
  <message id="pages.to-last"><translation>Last page</translation></message>
  <message id="pages.add-at-start"><translation>Add a page at the beginning</translation></message>
  <message id="pages.add-at-end"><translation>Add a page at the end</translation></message>
  <message id="pages.navigator"><translation>Navigator: hold the button down and move over the page</translation></message>
  <message id="28892"><extra-name>finishEditingContents</extra-name><translation>Finish editing contents</translation></message>
</context>
</TS>
