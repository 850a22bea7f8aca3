' Bolt circle: draws holes on a circle, with their centre lines, as one step
Option Explicit

Const pi = 3.14159265358979

Sub BoltCircle()
  Dim holes As Long, i As Long, x As Double, y As Double, size As Double
  holes = Val(InputBox("Number of holes:", "Bolt circle", "6"))
  If holes < 1 Then Exit Sub
  With ActiveDocument
    .Unit = kvtMillimeter
    size = 1 / .WorldScale
    .StartTransactionGroup "Bolt circle"
    For i = 0 To holes - 1
      x = 50 * size * Cos(2 * pi * i / holes)
      y = 50 * size * Sin(2 * pi * i / holes)
      .ActiveLayer.CreateEllipse2(x, y, 4 * size).Name = "Hole " & i + 1
      .ActiveLayer.CreateLineSegment x * 0.88, y * 0.88, x * 1.12, y * 1.12
    Next
    .EndTransactionGroup
  End With
End Sub
