<TS version="2.1" language="en">
<context>
  <message id="29136"><extra-name>severalLayers</extra-name><translation>Several layers</translation></message>
</context>
</TS>
