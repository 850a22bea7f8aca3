' Parts list: lists the parts of a drawing from their object data, and numbers the callouts to match
Option Explicit

Private Type Part
  Number As String
  Name As String
  Quantity As Double
  Material As String
  Callout As Shape
End Type

Sub ListParts()
  ActiveDocument.StartTransactionGroup "Parts list"
  ActiveDocument.Unit = kvtMillimeter
  PartsList 10, ActivePage.SizeHeight - 10
  ActiveDocument.EndTransactionGroup
End Sub

' Into a frame whose upper left corner is told. One row for each part number, in their order.
Function PartsList(ByVal x As Double, ByVal y As Double) As Shape
  Dim parts() As Part, count As Long, i As Long, rows As String, story As TextRange
  count = FindParts(parts)
  If count = 0 Then Exit Function
  rows = "No." & vbTab & "Part number" & vbTab & "Name" & vbTab & "Quantity" & vbTab & "Material"
  For i = 1 To count
    rows = rows & vbCr & i & vbTab & parts(i).Number & vbTab & parts(i).Name & vbTab & _
           parts(i).Quantity & vbTab & parts(i).Material
    If Not parts(i).Callout Is Nothing Then
      parts(i).Callout.Dimension.TextShape.Text.Contents = CStr(i)
      parts(i).Callout.Name = "Callout " & i
    End If
  Next
  Set PartsList = ActiveLayer.CreateParagraphText(x, y, x + 120, y - 6 * (count + 1), rows)
  PartsList.Name = "Parts list"
  Set story = PartsList.Text.Story
  story.Size = 9
  story.Paragraphs(1).Bold = True
  With story.TabStops
    .Add 10
    .Add 42
    .Add 82, kvtRightTab
    .Add 88
  End With
End Function

' Screws and the like are one part, however many there are.
Private Function FindParts(parts() As Part) As Long
  Dim s As Shape, number As String, i As Long, j As Long, same As Boolean
  ReDim parts(1 To 1)
  For Each s In ActivePage.Shapes.FindShapes
    number = s.ObjectData("Part number")
    If number <> "" Then
      i = 1
      Do While i <= FindParts
        If parts(i).Number >= number Then Exit Do
        i = i + 1
      Loop
      same = False
      If i <= FindParts Then same = parts(i).Number = number
      If Not same Then
        FindParts = FindParts + 1
        ReDim Preserve parts(1 To FindParts)
        For j = FindParts To i + 1 Step -1
          parts(j) = parts(j - 1)
        Next
        parts(i).Number = number
        parts(i).Name = s.Name
        parts(i).Quantity = 0
        parts(i).Material = s.ObjectData("Material")
        Set parts(i).Callout = ActivePage.Shapes.FindShape("Callout " & s.ObjectData("Callout"))
      End If
      parts(i).Quantity = parts(i).Quantity + s.ObjectData("Quantity")
    End If
  Next
  For Each s In ActivePage.Shapes.FindShapes
    For i = 1 To FindParts
      If s.ObjectData("Part number") = parts(i).Number Then s.ObjectData("Callout") = i
    Next
  Next
End Function
