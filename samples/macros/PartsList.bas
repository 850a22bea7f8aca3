Option Explicit

Private Type Part
  Number As String
  Name As String
  Quantity As Double
  Words As String
  Material As String
End Type

' By the name of each symbol: the place that says what part it is
Private ofSymbols As Collection
' The callouts that read like rows of the list, but point at no part
Private strayCallouts As String
' Those that are locked with another number
Private keptCallouts As String

' Parts list: lists the parts of a drawing from their object data, and numbers the callouts to match
Sub ListParts()
  Dim parts() As Part, count As Long, i As Long, cells(1 To 5) As String, lists As Collection, s As Shape
  Dim here As Page, hasRoom As Boolean, isWhole As Boolean
  ActiveDocument.Unit = kvtMillimeter
  Set ofSymbols = New Collection
  ActiveDocument.StartTransactionGroup "Parts list"
  FinishEditing
  count = FindParts(parts)
  If count = 0 Then
    If Not ActiveDocument.DataFields.IsPresent("Part number") Then _
      ActiveDocument.DataFields.Add "Part number", OptionFlag2:=True
    ActiveDocument.EndTransactionGroup
    MsgBox "No object has a part number. Write it in the panel Object data.", , "Parts list"
    Exit Sub
  End If
  ' A column each
  cells(1) = "No."
  cells(2) = "Part number"
  cells(3) = "Name"
  cells(4) = "Quantity"
  cells(5) = "Material"
  For i = 1 To count
    cells(1) = cells(1) & vbCr & i
    cells(2) = cells(2) & vbCr & InOneLine(parts(i).Number)
    cells(3) = cells(3) & vbCr & InOneLine(parts(i).Name)
    cells(4) = cells(4) & vbCr & InOneLine(QuantityIn(parts(i)))
    cells(5) = cells(5) & vbCr & InOneLine(parts(i).Material)
  Next
  Set here = ActivePage
  NumberCallouts parts, count
  here.Activate
  Set lists = FindLists
  hasRoom = True
  isWhole = True
  If lists.Count = 0 Then hasRoom = WriteList(cells, Nothing)
  For Each s In lists
    If Not WriteList(cells, s) Then isWhole = False
  Next
  ActiveDocument.EndTransactionGroup
  here.Activate
  If Not hasRoom Then MsgBox "This page has no room for the list. It stands beside the page.", , "Parts list"
  If Not isWhole Then MsgBox "The list has no room for all parts. Move it, or make its letters smaller.", , "Parts list"
  If strayCallouts <> "" Then MsgBox "These callouts point at no part:" & strayCallouts, , "Parts list"
  If keptCallouts <> "" Then MsgBox "These callouts are locked and keep their old number:" & keptCallouts, , "Parts list"
End Sub

' A symbol or a container that is being edited would hold the list.
Private Sub FinishEditing()
  On Error Resume Next  ' Nothing is left to finish.
  Do While Err.Number = 0
    If ActiveDocument.ActiveInsetra Is Nothing Then
      ActiveDocument.SymbolLibrary.SymbolDefinitions(1).RunDocumentCommand
    Else
      ActiveDocument.ActiveInsetra.LeaveEditMode
    End If
  Loop
End Sub

' Empty where the drawing has no such field, too
Private Function DataOf(ByVal s As Shape, ByVal field As String) As Variant
  If ActiveDocument.DataFields.IsPresent(field) Then DataOf = s.ObjectData(field).Value
End Function

Private Function InOneLine(ByVal text As String) As String
  InOneLine = Replace(Replace(Replace(text, vbCr, " "), vbLf, " "), vbTab, " ")
End Function

' All pages, and what they share
Private Function AllPages() As Collection
  Dim p As Page
  Set AllPages = New Collection
  For Each p In ActiveDocument.Pages
    AllPages.Add p
  Next
  AllPages.Add ActiveDocument.MasterPage
End Function

' Those in groups and containers, too: an imported model is a group. What changes in an animation has a shape for
' each key frame, and is listed once, as it begins.
Private Function ObjectsOn(ByVal p As Page, Optional ByVal kind As Long = 0) As ShapeRange
  Dim s As Shape, later As ShapeRange
  Set ObjectsOn = p.FindShapes("", kind)
  For Each s In p.FindShapes("", kvtBlendGroupShape)
    With s.GroupEffect.Blend
      If AreOneObject(.StartShape, .EndShape) Then
        Set later = .EndShape.Shapes.FindShapes
        later.Add .EndShape
        ObjectsOn.RemoveRange later
      End If
    End With
  Next
End Function

' Key frames of one object share its name: with that of the first changes that of the last.
Private Function AreOneObject(ByVal first As Shape, ByVal last As Shape) As Boolean
  Dim firstName As String, lastName As String
  firstName = first.Name
  lastName = last.Name
  first.Name = lastName & "+"
  AreOneObject = last.Name <> lastName
  first.Name = firstName
End Function

' A symbol that is no part itself stands for the parts in it.
Private Function PartsAmong(ByVal shapes As ShapeRange) As Collection
  Dim s As Shape, inner As Shape
  Set PartsAmong = New Collection
  For Each s In shapes
    If Not PartOf(s) Is Nothing Then
      PartsAmong.Add s
    ElseIf s.Type = kvtSymbolShape Then
      For Each inner In PartsAmong(s.Shapes.FindShapes)
        PartsAmong.Add inner
      Next
    End If
  Next
End Function

' Symbols that stand for the parts in them, and those in these
Private Function AssembliesOn(ByVal p As Page) As Collection
  Set AssembliesOn = AssembliesAmong(ObjectsOn(p, kvtSymbolShape))
End Function
Private Function AssembliesAmong(ByVal shapes As ShapeRange) As Collection
  Dim s As Shape, inner As Shape
  Set AssembliesAmong = New Collection
  For Each s In shapes
    If PartOf(s) Is Nothing Then
      AssembliesAmong.Add s
      For Each inner In AssembliesAmong(s.Shapes.FindShapes("", kvtSymbolShape))
        AssembliesAmong.Add inner
      Next
    End If
  Next
End Function

' Four feet have four times the parts of one that is drawn. What is drawn again, as in a detail, has the quantity 0,
' and so have the parts in it. `times` has the other ones by their numbers.
Private Sub CountAssemblies(ByVal shapes As ShapeRange, ByVal times As Collection)
  Dim s As Shape, part As Variant, number As Variant, before As Double
  For Each s In shapes
    If s.Type = kvtGroupShape Or s.Type = kvtSymbolShape Or Not s.Insetra Is Nothing Then
      number = OwnQuantity(s)
      If Not IsEmpty(number) And IsNumeric(number) Then
        For Each part In PartsAmong(s.Shapes.FindShapes)
          before = TimesOf(part, times)
          If before <> 1 Then times.Remove CStr(part.StaticID)
          If before * number <> 1 Then times.Add before * number, CStr(part.StaticID)
        Next
      End If
      If s.Type = kvtSymbolShape Then
        If PartOf(s) Is Nothing Then CountAssemblies s.Shapes.FindShapes, times
      End If
    End If
  Next
End Sub

Private Function TimesOf(ByVal s As Shape, ByVal times As Collection) As Double
  TimesOf = 1
  If times.Count = 0 Then Exit Function
  On Error Resume Next  ' Most are not there.
  TimesOf = times(CStr(s.StaticID))
End Function

' Who says what part a shape is: itself, or another place of the same symbol. Nothing for no part. The body of a part
' is none beside it, though a macro that went through all shapes may have given it a number.
Private Function PartOf(ByVal s As Shape) As Shape
  Select Case s.Type
    Case kvtExtrudeGroupShape, kvtBevelGroupShape, kvtContourGroupShape, kvtDropShadowGroupShape
      Exit Function
  End Select
  If DataOf(s, "Part number") <> "" Then
    Set PartOf = s
  ElseIf s.Type = kvtSymbolShape Then
    On Error Resume Next  ' Most say nothing.
    Set PartOf = ofSymbols(s.Symbol.Definition.Name)
  End If
End Function

' Looks for the places that say what part their symbol is. They may lie in other symbols, `known` among them.
Private Sub FindPartsOfSymbols(ByVal places As ShapeRange, ByVal known As Collection)
  Dim s As Shape, symbolName As String
  For Each s In places
    symbolName = s.Symbol.Definition.Name
    If Not IsIn(ofSymbols, symbolName) Then
      If DataOf(s, "Part number") <> "" Then ofSymbols.Add s, symbolName
    End If
    If Not IsIn(known, symbolName) Then
      known.Add s, symbolName
      FindPartsOfSymbols s.Shapes.FindShapes("", kvtSymbolShape), known
    End If
  Next
End Sub

Private Function IsIn(ByVal shapes As Collection, ByVal symbolName As String) As Boolean
  Dim s As Shape
  On Error Resume Next
  Set s = shapes(symbolName)
  IsIn = Err.Number = 0
End Function

' One for each part number, in their order: screws and the like are one part, however many there are.
Private Function FindParts(parts() As Part) As Long
  Dim p As Page, s As Shape, told As Shape, number As String, i As Long, shapes As ShapeRange, times As Collection
  Dim known As Collection
  ReDim parts(1 To 1)
  Set known = New Collection
  For Each p In AllPages
    FindPartsOfSymbols p.FindShapes("", kvtSymbolShape), known
  Next
  For Each p In AllPages
    Set shapes = ObjectsOn(p)
    Set times = New Collection
    CountAssemblies shapes, times
    For Each s In PartsAmong(shapes)
      Set told = PartOf(s)
      number = DataOf(told, "Part number")
      i = NumberIn(parts, FindParts, number)
      If i = 0 Then
        FindParts = FindParts + 1
        ReDim Preserve parts(1 To FindParts)
        For i = FindParts To 2 Step -1
          If SortKey(parts(i - 1).Number) <= SortKey(number) Then Exit For
          parts(i) = parts(i - 1)
        Next
        parts(i).Number = number
        parts(i).Name = NameOf(told)
        parts(i).Quantity = 0
        parts(i).Words = ""
        parts(i).Material = DataOf(told, "Material")
      End If
      AddQuantity parts(i), s, TimesOf(s, times)
    Next
  Next
End Function

' Each place of a symbol is called as that, unless it has a name of its own.
Private Function NameOf(ByVal s As Shape) As String
  NameOf = s.Name
  If NameOf = "" And s.Type = kvtSymbolShape Then NameOf = s.Symbol.Definition.Name
End Function

' One where nothing is said. What is no number, such as "5 pcs", is listed as it was written.
Private Sub AddQuantity(part As Part, ByVal s As Shape, ByVal times As Double)
  Dim told As Variant
  told = OwnQuantity(s)
  If IsEmpty(told) Then
    part.Quantity = part.Quantity + times
  ElseIf IsNumeric(told) Then
    part.Quantity = part.Quantity + told * times
  ElseIf Trim(told) = "" Then
    part.Quantity = part.Quantity + times
  ElseIf times <> 0 Then
    If part.Words <> "" Then part.Words = part.Words & " + "
    If times <> 1 Then part.Words = part.Words & times & " x "
    part.Words = part.Words & told
  End If
End Sub

' What a shape says itself, and not the sum of those in it
Private Function OwnQuantity(ByVal s As Shape) As Variant
  OwnQuantity = DataOf(s, "Quantity")
  If IsEmpty(OwnQuantity) Or s.Shapes.Count = 0 Then Exit Function
  If Not ActiveDocument.DataFields("Quantity").OptionFlag3 Then Exit Function
  ' Its data alone, without members
  With ActiveLayer.CreateRectangle(0, 1, 1, 0)
    .ObjectData.CopyFrom s
    OwnQuantity = .ObjectData("Quantity").Value
    .Delete
  End With
End Function

Private Function QuantityIn(part As Part) As String
  If part.Words = "" Then
    QuantityIn = AsWritten(part.Quantity)
  ElseIf part.Quantity = 0 Then
    QuantityIn = part.Words
  Else
    QuantityIn = AsWritten(part.Quantity) & " + " & part.Words
  End If
End Function

' With the decimal sign of the user's country, as in the panel
Private Function AsWritten(ByVal number As Double) As String
  AsWritten = number
  If number = Int(number) Then Exit Function
  With ActiveLayer.CreateRectangle(0, 1, 1, 0)
    .ObjectData("Part number") = number
    AsWritten = .ObjectData("Part number").FormattedValue
    .Delete
  End With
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
Private Sub NumberCallouts(parts() As Part, ByVal count As Long)
  Dim p As Page, s As Shape, kept As String, ignored As String, assemblies As Collection, symbolName As Variant
  strayCallouts = ""
  keptCallouts = ""
  For Each p In AllPages
    If p.Index > 0 Then p.Activate
    kept = NumberCalloutsOn(p, parts, count, strayCallouts)
    ' Those in a symbol can only be changed while that is edited.
    Set assemblies = New Collection
    On Error Resume Next  ' Each once
    For Each s In AssembliesOn(p)
      assemblies.Add s.Symbol.Definition.Name, s.Symbol.Definition.Name
    Next
    On Error GoTo 0
    For Each symbolName In assemblies
      If kept = "" Then Exit For
      On Error Resume Next  ' One that is locked
      ActiveDocument.SymbolLibrary.SymbolDefinitions(symbolName).RunDefinitionCommand
      If Err.Number = 0 Then
        On Error GoTo 0
        NumberCalloutsOn p, parts, count, ignored
        ActiveDocument.SymbolLibrary.SymbolDefinitions(symbolName).RunDocumentCommand
      End If
      On Error GoTo 0
      kept = NumberCalloutsOn(p, parts, count, ignored)
    Next
    keptCallouts = keptCallouts & kept
    If ActiveDocument.DataFields.IsPresent("Callout") Then
      On Error Resume Next  ' A locked part is numbered, too, but keeps its data.
      For Each s In PartsShownOn(p)
        s.ObjectData("Callout") = NumberIn(parts, count, PartOf(s).ObjectData("Part number"))
      Next
      On Error GoTo 0
    End If
  Next
End Sub

' A callout may begin with a later key frame, or point at what all pages share: that is measured on the active one.
Private Function PartsShownOn(ByVal p As Page) As Collection
  Dim shown As ShapeRange
  Set shown = ObjectsOn(p)
  shown.AddRange p.FindShapes
  shown.AddRange ActiveDocument.MasterPage.FindShapes
  Set PartsShownOn = PartsAmong(shown)
End Function

' Those in a symbol, too, if that stands for the parts in it
Private Function CalloutsOn(ByVal p As Page) As Collection
  Dim s As Shape, all As ShapeRange
  Set all = ObjectsOn(p, kvtDimensionShape)
  For Each s In AssembliesOn(p)
    all.AddRange s.Shapes.FindShapes("", kvtDimensionShape)
  Next
  Set CalloutsOn = New Collection
  For Each s In all
    If s.Dimension.Type = kvtCallout And Not s.Dimension.TextShape Is Nothing Then CalloutsOn.Add s
  Next
End Function

' Tells which keep another number than their part has. Those that point at none are added to `stray`.
Private Function NumberCalloutsOn(ByVal p As Page, parts() As Part, ByVal count As Long, stray As String) As String
  Dim shapes As Collection, c As Shape, s As Shape, before As String, number As Long
  Set shapes = PartsShownOn(p)
  For Each c In CalloutsOn(p)
    before = c.Dimension.TextShape.Text.Contents
    Set s = Nothing
    If IsNumeric(before) Then Set s = PartAtTip(c, shapes)
    If Not s Is Nothing Then
      number = NumberIn(parts, count, PartOf(s).ObjectData("Part number"))
      If before = CStr(number) Then
      ElseIf Not IsRenumbered(c, number) Then
        NumberCalloutsOn = NumberCalloutsOn & " " & before
      ElseIf c.Name = "Callout " & before Then
        c.Name = "Callout " & number
      End If
    ElseIf IsNumeric(before) Then
      If Val(before) >= 1 And Val(before) <= count Then stray = stray & " " & before
    End If
  Next
End Function

' No for one that is locked, or that a symbol shows.
Private Function IsRenumbered(ByVal callout As Shape, ByVal number As Long) As Boolean
  On Error Resume Next
  callout.Dimension.TextShape.Text.Contents = CStr(number)
  IsRenumbered = callout.Dimension.TextShape.Text.Contents = CStr(number)
End Function

' The frontmost part to which a callout points, or else the nearest one: rather one that is shown, or hidden, as the
' callout is, and rather a part of an assembly than that.
Private Function PartAtTip(ByVal callout As Shape, ByVal shapes As Collection) As Shape
  Dim tip As SnapPoint, reach As Variant, isVisible As Variant, s As Shape
  Set tip = callout.SnapPoints(-11)  ' the last node
  For Each reach In Array(0.1, 1, 5)
    For Each isVisible In Array(callout.Layer.Visible, Not callout.Layer.Visible)
      For Each s In shapes
        If s.Layer.Visible = isVisible Then
          If IsSeenAt(s, tip.PositionX, tip.PositionY, reach) Then
            If s.Type <> kvtSymbolShape Then Set PartAtTip = PartAtTip(callout, PartsAmong(s.Shapes.FindShapes))
            If PartAtTip Is Nothing Then Set PartAtTip = s
            Exit Function
          End If
        End If
      Next
    Next
  Next
End Function

' An extruded part also by the sides and the end of its body
Private Function IsSeenAt(ByVal s As Shape, ByVal x As Double, ByVal y As Double, ByVal reach As Double) As Boolean
  Dim e As Effect
  IsSeenAt = s.HitTestPoint(x, y, reach) > 0
  For Each e In s.Effects
    If e.Type = kvtExtrude Then IsSeenAt = IsSeenAt Or e.Extrude.ExtrudeGroup.HitTestPoint(x, y, reach) > 0
  Next
End Function

' Those that are in the drawing already, and the empty table of the template "Spare parts"
Private Function FindLists() As Collection
  Dim p As Page, s As Shape
  Set FindLists = New Collection
  For Each p In AllPages
    For Each s In p.FindShapes("Parts list", kvtTextShape)
      FindLists.Add s
    Next
    For Each s In p.FindShapes("Table for parts", kvtGroupShape)
      FindLists.Add s
    Next
  Next
End Function

' Into a list that is there already, which keeps its look, in place of an empty table, or else where the page has room.
' False where it has none.
Private Function WriteList(cells() As String, ByVal before As Shape) As Boolean
  Const gap = 4, lineHeight = 6
  Dim list As Shape, target As Layer, font As String, size As Double, ends(1 To 5) As Double, rows As String
  Dim x As Double, y As Double, width As Double, height As Double, filled As Double, i As Long, j As Long
  Dim angle As Double, left As Double, bottom As Double
  size = 9
  If Not before Is Nothing Then
    before.GetBoundingBox x, y, width, height
    y = y + height
    If before.Type = kvtTextShape Then
      Set list = before
      With list.Text.Story.Paragraphs(list.Text.Story.Paragraphs.Count)
        font = .Font
        size = .Size
      End With
    End If
  End If
  width = 0
  For i = 1 To 5
    ends(i) = width + WidthOf(cells(i), font, size, filled)
    width = ends(i) + gap
  Next
  height = lineHeight * size / 9 * (UBound(Split(cells(1), vbCr)) + 1)
  For j = 0 To UBound(Split(cells(1), vbCr))
    If j > 0 Then rows = rows & vbCr
    For i = 1 To 5
      If i > 1 Then rows = rows & vbTab
      rows = rows & Split(cells(i), vbCr)(j)
    Next
  Next
  If list Is Nothing Then
    Set target = ActiveLayer
    If before Is Nothing Then
      WriteList = FindRoom(width, height, x, y)
    Else
      Set target = before.Layer
      before.Delete
    End If
    Set list = target.CreateParagraphText(x, y, x + width, y - height, rows)
    list.Name = "Parts list"
  Else
    list.Text.Story.Text = rows
    list.Text.Story.Bold = False
    list.Text.Story.TabStops.Clear
    If HasOneColumn(list.Text) Then
      angle = list.RotationAngle
      list.RotationAngle = 0
      list.SetBoundingBox x, y - height, width, height
      list.RotationAngle = angle
    End If
  End If
  list.Text.Story.Size = size
  list.Text.Story.Paragraphs(1).Bold = True
  With list.Text.Story.TabStops
    .Add ends(1) + gap
    .Add ends(2) + gap
    .Add ends(4), kvtRightTab
    .Add ends(4) + gap
  End With
  If Not before Is Nothing Then
    list.GetBoundingBox left, bottom, width, height
    list.Move x - left, y - bottom - height
    ' Our frame is longer than its lines.
    If HasOneColumn(list.Text) And list.RotationAngle = 0 Then height = filled
    With list.TreeNode.Page
      WriteList = y - height >= .OriginY - .SizeHeight / 2 And Not list.Text.StatisticFlag
    End With
  End If
End Function

' False for free text, and for columns and linked frames, which the user has made for the list
Private Function HasOneColumn(ByVal t As Text) As Boolean
  Const framed = 1
  If t.Type <> framed Then Exit Function
  If t.Frames.Count = 1 Then HasOneColumn = t.Frame.ColumnCount = 1
End Function

' Of the widest line of a column, as its title is set. `height` becomes that of the longest column.
Private Function WidthOf(ByVal column As String, ByVal font As String, ByVal size As Double, height As Double) As Double
  With ActiveLayer.CreateArtisticText(0, 0, column)
    If font <> "" Then .Text.Story.Font = font
    .Text.Story.Size = size
    .Text.Story.Bold = True
    WidthOf = .SizeWidth
    If .SizeHeight > height Then height = .SizeHeight
    .Delete
  End With
End Function

' The highest place on the page where nothing lies, or else beside the page
Private Function FindRoom(ByVal width As Double, ByVal height As Double, x As Double, y As Double) As Boolean
  Const margin = 10, gap = 3
  Dim taken As Collection, box As Variant, p As Variant, s As Shape, lowest As Double, nextY As Double
  Dim left As Double, right As Double, bottom As Double, a As Double, b As Double, w As Double, h As Double
  left = ActivePage.OriginX - ActivePage.SizeWidth / 2
  right = left + ActivePage.SizeWidth
  bottom = ActivePage.OriginY - ActivePage.SizeHeight / 2
  y = bottom + ActivePage.SizeHeight
  Set taken = New Collection
  For Each p In Array(ActivePage, ActiveDocument.MasterPage)
    For Each s In p.FindShapes("", 0, False)
      s.GetBoundingBox a, b, w, h
      If w > ActivePage.SizeWidth / 2 And h > ActivePage.SizeHeight / 2 And s.Type <> kvtGroupShape Then
        ' A frame around all else
        If a > left Then left = a
        If a + w < right Then right = a + w
        If b > bottom Then bottom = b
        If b + h < y Then y = b + h
      Else
        taken.Add Array(a - gap, b - gap, a + w + gap, b + h + gap)
      End If
    Next
  Next
  left = left + margin
  right = right - margin
  lowest = bottom + margin + height
  y = y - margin
  Do While y >= lowest
    x = left
    nextY = bottom
    Do While x + width <= right
      FindRoom = True
      For Each box In taken
        If x < box(2) And x + width > box(0) And y > box(1) And y - height < box(3) Then
          ' On to the right of it, and later below
          x = box(2)
          If box(1) > nextY Then nextY = box(1)
          FindRoom = False
          Exit For
        End If
      Next
      If FindRoom Then Exit Function
    Loop
    If nextY <= bottom Then Exit Do
    y = nextY
  Loop
  x = ActivePage.OriginX + ActivePage.SizeWidth / 2 + margin
  y = ActivePage.OriginY + ActivePage.SizeHeight / 2
End Function
