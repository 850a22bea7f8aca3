Attribute VB_Name = "LogBook"
' Keeps a book of what is done to the drawing. Class Watcher hears the events
Dim w As Watcher
Dim key

Sub LogBook()
    Set w = New Watcher
    w.File = ActiveDocument.FilePath & "log.txt"
    key = ActiveDocument.AdviseEvents(w)
    Set s = ActiveLayer.CreateRectangle(1, 2, 3, 1)
    s.Name = "Cover"
    s.Move 1, 1
    s.Fill.UniformColor.RGBAssign 255, 0, 0
    ActivePage.CreateLayer "Notes"
    s.Delete
    ActiveDocument.UnadviseEvents key
    ActiveLayer.CreateEllipse2 3, 3, 1       ' this one isn't in the book any more
    w.Finish
    MsgBox w.Lines & " lines in the book" & vbNewLine & w
End Sub
