' Gear: draws an involute gear with a bore and a keyway, as one step
Option Explicit

Const pi = 3.14159265358979
Const pressureAngle = 0.349065850398866  ' 20 degrees

Sub DrawGear()
  Dim pitch As Double, teeth As Long, bore As Double
  pitch = Measure("Module in millimetres:", "2")
  teeth = Val(InputBox("Number of teeth:", "Gear", "24"))
  bore = Measure("Diameter of the bore in millimetres:", "20")
  If pitch <= 0 Or teeth < 5 Then Exit Sub
  ActiveDocument.StartTransactionGroup "Gear"
  Gear pitch, teeth, bore
  ActiveDocument.EndTransactionGroup
End Sub

' Some write it with a comma.
Private Function Measure(ByVal question As String, ByVal usual As String) As Double
  Measure = Val(Replace(InputBox(question, "Gear", usual), ",", "."))
End Function

' Around the origin of the drawing, in millimetres at its scale. `pitch` is the module.
Function Gear(ByVal pitch As Double, ByVal teeth As Long, ByVal bore As Double) As Shape
  ActiveDocument.Unit = kvtMillimeter
  Set Gear = ActiveLayer.CreateCurve(Toothing(pitch, teeth))
  If bore > 0 Then Set Gear = Bored(Gear, bore)
  Gear.StretchEx 0, 0, 1 / ActiveDocument.WorldScale
  Gear.Name = "Gear " & teeth & " x " & pitch
End Function

Private Function Toothing(ByVal pitch As Double, ByVal teeth As Long) As Curve
  Dim base As Double, tip As Double, root As Double, halfTooth As Double
  Dim first As Double, last As Double, middle As Double, i As Long, s As SubPath
  base = pitch * teeth / 2 * Cos(pressureAngle)
  tip = pitch * (teeth + 2) / 2
  root = pitch * (teeth - 2.5) / 2
  ' Half of the angle that a tooth takes where its flanks begin, on the base circle.
  halfTooth = pi / 2 / teeth + Tan(pressureAngle) - pressureAngle
  ' A flank is told by how far the thread is unrolled: from the root, or the base circle, to the tip.
  If root > base Then first = Sqr((root / base) ^ 2 - 1)
  last = Sqr((tip / base) ^ 2 - 1)

  Set Toothing = ActiveDocument.CreateCurve
  For i = 0 To teeth - 1
    middle = 2 * pi * i / teeth
    If i = 0 Then
      Set s = Toothing.CreateSubPath(root * Cos(-halfTooth + Roll(first)), _
                                     root * Sin(-halfTooth + Roll(first)))
    Else
      AppendArc s, root, middle - 2 * pi / teeth + halfTooth - Roll(first), middle - halfTooth + Roll(first)
    End If
    If root < base Then s.AppendLineSegment base * Cos(middle - halfTooth), base * Sin(middle - halfTooth)
    AppendFlank s, base, middle - halfTooth, first, last, 1
    AppendArc s, tip, middle - halfTooth + Roll(last), middle + halfTooth - Roll(last)
    AppendFlank s, base, middle + halfTooth, last, first, -1
    If root < base Then s.AppendLineSegment root * Cos(middle + halfTooth), root * Sin(middle + halfTooth)
  Next
  AppendArc s, root, middle + halfTooth - Roll(first), 2 * pi - halfTooth + Roll(first)
  s.Closed = True
End Function

' By how much an involute has turned away from where it began.
Private Function Roll(ByVal unrolled As Double) As Double
  Roll = unrolled - Atn(unrolled)
End Function

' An involute that begins at an angle on the base circle and runs left (1) or right (-1) of it.
Private Sub AppendFlank(s As SubPath, ByVal base As Double, ByVal start As Double, _
                        ByVal first As Double, ByVal last As Double, ByVal side As Long)
  Const parts = 2
  Dim i As Long, a As Double, b As Double, x(3) As Double, y(3) As Double
  For i = 1 To parts
    a = first + (last - first) * (i - 1) / parts
    b = first + (last - first) * i / parts
    ' The ends, and control points in the directions in which the thread is held there.
    x(0) = Cos(a) + a * Sin(a): y(0) = Sin(a) - a * Cos(a)
    x(3) = Cos(b) + b * Sin(b): y(3) = Sin(b) - b * Cos(b)
    x(1) = x(0) + a * Cos(a) * (b - a) / 3: y(1) = y(0) + a * Sin(a) * (b - a) / 3
    x(2) = x(3) - b * Cos(b) * (b - a) / 3: y(2) = y(3) - b * Sin(b) * (b - a) / 3
    s.AppendCurveSegment2 TurnedX(x(3), side * y(3), start) * base, TurnedY(x(3), side * y(3), start) * base, _
                          TurnedX(x(1), side * y(1), start) * base, TurnedY(x(1), side * y(1), start) * base, _
                          TurnedX(x(2), side * y(2), start) * base, TurnedY(x(2), side * y(2), start) * base
  Next
End Sub

Private Function TurnedX(ByVal x As Double, ByVal y As Double, ByVal angle As Double) As Double
  TurnedX = x * Cos(angle) - y * Sin(angle)
End Function
Private Function TurnedY(ByVal x As Double, ByVal y As Double, ByVal angle As Double) As Double
  TurnedY = x * Sin(angle) + y * Cos(angle)
End Function

' An arc around the origin, counter-clockwise.
Private Sub AppendArc(s As SubPath, ByVal radius As Double, ByVal first As Double, ByVal last As Double)
  Dim reach As Double
  reach = 4 / 3 * Tan((last - first) / 4) * radius
  s.AppendCurveSegment radius * Cos(last), radius * Sin(last), _
                       reach, first * 180 / pi + 90, reach, last * 180 / pi - 90
End Sub

' Trims a hole with a keyway out of a wheel.
Private Function Bored(wheel As Shape, ByVal bore As Double) As Shape
  Dim hole As Shape, keyway As Shape, wide As Double, deep As Double
  ' Parallel keys and their grooves in hubs.
  Select Case bore
    Case Is <= 8: wide = 2: deep = 1
    Case Is <= 10: wide = 3: deep = 1.4
    Case Is <= 12: wide = 4: deep = 1.8
    Case Is <= 17: wide = 5: deep = 2.3
    Case Is <= 22: wide = 6: deep = 2.8
    Case Is <= 30: wide = 8: deep = 3.3
    Case Is <= 38: wide = 10: deep = 3.3
    Case Is <= 44: wide = 12: deep = 3.3
    Case Else: wide = 14: deep = 3.8
  End Select
  Set hole = ActiveLayer.CreateEllipse2(0, 0, bore / 2)
  Set wheel = hole.Trim(wheel, False)
  Set keyway = ActiveLayer.CreateRectangle(-wide / 2, bore / 2 + deep, wide / 2, 0)
  Set Bored = keyway.Trim(wheel, False)
End Function
