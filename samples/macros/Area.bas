' Area: measures what the selected objects cover, without their holes; in projection as it is seen
Option Explicit

Sub ShowArea()
  Dim s As Shape, sum As Double
  ActiveDocument.Unit = kvtMillimeter
  For Each s In ActiveSelectionRange
    sum = sum + AreaOf(s.DisplayCurve)
  Next
  MsgBox Format(sum, "0.00") & " square millimetres", , "Area"
End Sub

' In square units of the drawing, at its scale. What lies inside a subpath is a hole, what lies in a
' hole is not.
Function AreaOf(ByVal c As Curve) As Double
  Dim s As SubPath, other As SubPath, depth As Long
  For Each s In c.SubPaths
    depth = 0
    For Each other In c.SubPaths
      If other.Index <> s.Index Then
        If other.IsOnSubPath(s.StartNode.PositionX, s.StartNode.PositionY, 0) = 2 Then depth = depth + 1
      End If
    Next
    If depth Mod 2 = 0 Then AreaOf = AreaOf + Enclosed(s) Else AreaOf = AreaOf - Enclosed(s)
  Next
  AreaOf = AreaOf * ActiveDocument.WorldScale ^ 2
End Function

' Each segment adds what lies between it and the origin: exactly, also where it is curved.
Private Function Enclosed(ByVal s As SubPath) As Double
  Dim g As Segment, sum As Double
  Dim x0 As Double, y0 As Double, x1 As Double, y1 As Double
  Dim x2 As Double, y2 As Double, x3 As Double, y3 As Double
  If Not s.Closed Then Exit Function
  For Each g In s.Segments
    x0 = g.StartNode.PositionX: y0 = g.StartNode.PositionY
    x3 = g.EndNode.PositionX: y3 = g.EndNode.PositionY
    If g.Type = kvtLineSegment Then
      sum = sum + (x0 * y3 - x3 * y0) / 2
    Else
      g.GetStartingControlPointPosition x1, y1
      g.GetEndingControlPointPosition x2, y2
      sum = sum + 0.15 * ((y3 - y0) * (x1 + x2) - (x3 - x0) * (y1 + y2) + y1 * (x0 - x2) - x1 * (y0 - y2) _
                          + y3 * (x2 + x0 / 3) - x3 * (y2 + y0 / 3))
    End If
  Next
  Enclosed = Abs(sum)
End Function
