#include "list_view.h"
#include "tests/support/pictures.h"

#include <QTest>
#include <gtest/gtest.h>

using namespace toolkit;

namespace {

TEST(BandedView, Picture)
{
    ListView view;
    view.resize(520, 320);
    view.changeOptions().footer = true;
    view.columns().change(0).band = Band::Left;
    view.columns().change(1).caption = QStringLiteral("Two\nlines");
    view.columns().change(1).sort = SortOrder::Ascending;
    view.columns().change(2).filterable = view.columns().change(2).filtered = true;
    view.columns().change(4).band = Band::Right;
    view.show();
    view.setFocus();
    QTest::keyClick(&view, Qt::Key_Down);
    QTest::keyClick(&view, Qt::Key_Down);
    QTest::keyClick(&view, Qt::Key_Down);
    QTest::mouseMove(view.viewport(), view.cellRect(6, 2).center());
    for (qreal scale : {1.0, 1.5, 2.0})
        savePictureOf(view, QStringLiteral("banded_%1").arg(qRound(scale * 100)), scale);
}

} // namespace
