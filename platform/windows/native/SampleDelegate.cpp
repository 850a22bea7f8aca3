/*
 * Puts a sample picture beside each name in the drop-down list of a combo box. The delegate lets
 * the style draw the shortened name on the left, asks the given function for a picture, and draws
 * that to the right in the palette's text colour.
 */
#include "windows/native/SampleDelegate.h"

#include <QComboBox>
#include <QListView>
#include <QPainter>
#include <QStyledItemDelegate>

#include "windows/native/ThemeIcon.h"

namespace native {

namespace {

constexpr int nameWidth = 240;
constexpr PixelSize sampleSize{240, 26};
constexpr int gap = 8;

class SampleDelegate : public QStyledItemDelegate {
 public:
  SampleDelegate(QObject* parent, ListSample sample)
      : QStyledItemDelegate(parent), sample_(std::move(sample)) {}

  QSize sizeHint(const QStyleOptionViewItem&, const QModelIndex&) const override {
    // Every entry measures 240 + 8 + 240 = 488 by 26, whatever its text, and showSamples relies on
    // that when it promises the list uniform sizes.
    return {nameWidth + gap + sampleSize.width, sampleSize.height};
  }

  void paint(QPainter* painter, const QStyleOptionViewItem& given,
             const QModelIndex& index) const override {
    QStyleOptionViewItem option = given;
    initStyleOption(&option, index);
    // Taken before the text is elided below, so that the sample is looked up by the whole name.
    const std::string entry = option.text.toStdString();
    // The names stand below each other, with an icon or without.
    option.features |= QStyleOptionViewItem::HasDecoration;
    option.text = option.fontMetrics.elidedText(option.text, Qt::ElideMiddle,
                                                nameWidth - option.decorationSize.width() - gap);
    option.widget->style()->drawControl(QStyle::CE_ItemViewItem, &option, painter, option.widget);

    QPixmap picture = toPixmap(sample_(entry, sampleSize, option.widget->devicePixelRatio()));
    if (picture.isNull()) return;
    QPainter tint(&picture);
    // SourceIn keeps the picture's alpha and replaces its colours, so just its shape counts.
    tint.setCompositionMode(QPainter::CompositionMode_SourceIn);
    tint.fillRect(picture.rect(), option.palette.color(QPalette::Text));
    tint.end();
    painter->drawPixmap(option.rect.topLeft() + QPoint(nameWidth + gap, 0), picture);
  }

 private:
  ListSample sample_;
};

}  // namespace

void showSamples(QComboBox& box, ListSample sample) {
  box.setItemDelegate(new SampleDelegate(&box, std::move(sample)));
  if (auto* list = qobject_cast<QListView*>(box.view())) list->setUniformItemSizes(true);
}

}  // namespace native
