<TS version="2.1" language="en">
<context>
  <message id="several-layers"><translation>Some layers</translation></message>
</context>
</TS>
