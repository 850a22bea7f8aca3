Option Explicit

Private Type Part
  Number As String
  Name As String
  Quantity As Double
  Material As String
End Type

' Parts list: lists the parts of a drawing from their object data, and numbers the callouts to match
Sub ListParts()
  Dim shapes As New Collection, parts() As Part, count As Long, i As Long, rows As String
  ActiveDocument.Unit = kvtMillimeter
  count = FindParts(shapes, parts)
  If count = 0 Then
    MsgBox "No object on this page has a part number. Write it in the panel Object data.", , "Parts list"
    Exit Sub
  End If
  rows = "No." & vbTab & "Part number" & vbTab & "Name" & vbTab & "Quantity" & vbTab & "Material"
  For i = 1 To count
    rows = rows & vbCr & i & vbTab & parts(i).Number & vbTab & parts(i).Name & vbTab & _
           parts(i).Quantity & vbTab & parts(i).Material
  Next
  ActiveDocument.StartTransactionGroup "Parts list"
  NumberCallouts shapes, parts, count
  WriteList rows, count + 1
  ActiveDocument.EndTransactionGroup
End Sub

' One for each part number, in their order: screws and the like are one part, however many there are.
Private Function FindParts(ByVal shapes As Collection, parts() As Part) As Long
  Dim s As Shape, number As String, i As Long, j As Long
  ReDim parts(1 To 1)
  ' Those in groups and containers, too: an imported model is a group.
  For Each s In ActivePage.FindShapes
    If s.ObjectData("Part number") <> "" Then shapes.Add s
  Next
  For Each s In shapes
    number = s.ObjectData("Part number")
    i = NumberIn(parts, FindParts, number)
    If i = 0 Then
      FindParts = FindParts + 1
      ReDim Preserve parts(1 To FindParts)
      For i = FindParts To 2 Step -1
        If SortKey(parts(i - 1).Number) <= SortKey(number) Then Exit For
        parts(i) = parts(i - 1)
      Next
      parts(i).Number = number
      parts(i).Name = s.Name
      parts(i).Quantity = 0
      parts(i).Material = s.ObjectData("Material")
    End If
    parts(i).Quantity = parts(i).Quantity + QuantityOf(s)
  Next
End Function

Private Function QuantityOf(ByVal s As Shape) As Double
  Dim told As Variant
  told = s.ObjectData("Quantity").Value
  If IsNumeric(told) And Not IsEmpty(told) Then QuantityOf = told Else QuantityOf = 1
End Function

' 0 when it is not there
Private Function NumberIn(parts() As Part, ByVal count As Long, ByVal number As String) As Long
  Dim i As Long
  For i = 1 To count
    If parts(i).Number = number Then NumberIn = i
  Next
End Function

' Puts 9 before 10, and A-9 before A-10
Private Function SortKey(ByVal number As String) As String
  Dim i As Long, letter As String, figures As String
  For i = 1 To Len(number) + 1
    letter = Mid(number, i, 1)
    If letter Like "#" Then
      figures = figures & letter
    Else
      If figures <> "" Then SortKey = SortKey & Right(String(20, "0") & figures, 20)
      SortKey = SortKey & letter
      figures = ""
    End If
  Next
End Function

' Callouts with words stay as they are.
Private Sub NumberCallouts(ByVal shapes As Collection, parts() As Part, ByVal count As Long)
  Dim c As Shape, s As Shape, before As String, number As Long
  For Each c In ActivePage.FindShapes("", kvtDimensionShape)
    If c.Dimension.Type = kvtCallout And Not c.Dimension.TextShape Is Nothing Then
      before = c.Dimension.TextShape.Text.Contents
      Set s = Nothing
      If IsNumeric(before) Then Set s = PartAtTip(c, shapes)
      If Not s Is Nothing Then
        number = NumberIn(parts, count, s.ObjectData("Part number"))
        If before <> CStr(number) Then c.Dimension.TextShape.Text.Contents = CStr(number)
        If c.Name = "Callout " & before Then c.Name = "Callout " & number
      End If
    End If
  Next
  If ActiveDocument.DataFields.IsPresent("Callout") Then
    For Each s In shapes
      s.ObjectData("Callout") = NumberIn(parts, count, s.ObjectData("Part number"))
    Next
  End If
End Sub

' The frontmost part to which a callout points, or else the nearest one
Private Function PartAtTip(ByVal callout As Shape, ByVal shapes As Collection) As Shape
  Dim p As SnapPoint, s As Shape, reach As Variant, farthest As Double, distance As Double
  Dim x As Double, y As Double, width As Double, height As Double, tipX As Double, tipY As Double
  ' Of all its points the tip lies farthest from its number.
  callout.Dimension.TextShape.GetBoundingBox x, y, width, height
  For Each p In callout.SnapPoints
    distance = (p.PositionX - x - width / 2) ^ 2 + (p.PositionY - y - height / 2) ^ 2
    If distance > farthest Then
      farthest = distance
      tipX = p.PositionX
      tipY = p.PositionY
    End If
  Next
  For Each reach In Array(0.1, 1, 5)
    For Each s In shapes
      If s.HitTestPoint(tipX, tipY, reach) > 0 Then
        Set PartAtTip = s
        Exit Function
      End If
    Next
  Next
End Function

' In place of the list that is there already, or else in the upper left corner of the sheet
Private Sub WriteList(ByVal rows As String, ByVal count As Long)
  Dim before As Shape, target As Layer, story As TextRange
  Dim x As Double, y As Double, width As Double, height As Double
  Set before = ActivePage.FindShape("Parts list", kvtTextShape)
  If before Is Nothing Then
    Set target = ActiveLayer
    FindCorner x, y
  Else
    Set target = before.Layer
    before.GetBoundingBox x, y, width, height
    y = y + height
    before.Delete
  End If
  With target.CreateParagraphText(x, y, x + 120, y - 6 * count, rows)
    .Name = "Parts list"
    Set story = .Text.Story
  End With
  story.Size = 9
  story.Paragraphs(1).Bold = True
  With story.TabStops
    .Add 10
    .Add 42
    .Add 82, kvtRightTab
    .Add 88
  End With
End Sub

' Within the frame that a template has put around all pages
Private Sub FindCorner(x As Double, y As Double)
  Dim s As Shape, left As Double, bottom As Double, width As Double, height As Double, least As Double
  Const margin = 10
  least = ActivePage.SizeWidth
  x = ActivePage.OriginX - ActivePage.SizeWidth / 2 + margin
  y = ActivePage.OriginY + ActivePage.SizeHeight / 2 - margin
  For Each s In ActiveDocument.MasterPage.FindShapes
    s.GetBoundingBox left, bottom, width, height
    If width < least And width > ActivePage.SizeWidth / 2 And height > ActivePage.SizeHeight / 2 Then
      least = width
      x = left + margin
      y = bottom + height - margin
    End If
  Next
End Sub
