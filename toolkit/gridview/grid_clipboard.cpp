// The selection on its way to other programs, and their cells on the way back.
#include "grid_view.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

namespace toolkit {
namespace {

// Line breaks and tabs would begin new cells where it is pasted.
QString oneLine(QString text)
{
    return text.replace(QLatin1String("\r\n"), QLatin1String(" "))
        .replace(QLatin1Char('\n'), QLatin1Char(' '))
        .replace(QLatin1Char('\t'), QLatin1Char(' '));
}

struct CopiedCells
{
    QStringList lines;
    QString html;

    void add(const QStringList &cells, const QString &tag)
    {
        lines.append(cells.join(QLatin1Char('\t')));
        html += QStringLiteral("<tr>");
        for (const QString &cell : cells)
            html += QStringLiteral("<%1>%2</%1>").arg(tag, cell.toHtmlEscaped());
        html += QStringLiteral("</tr>\n");
    }
};

} // namespace

void GridView::copySelection(bool withCaptions)
{
    const CellRange range = m_range.isEmpty()
        ? CellRange{0, focusedRow(), int(columns().visible().size()) - 1, focusedRow()}
        : m_range.normalized();
    const QList<int> shown = columns().visible().mid(range.left, range.right - range.left + 1);

    CopiedCells copied;
    QStringList cells;
    if (withCaptions) {
        for (int column : shown)
            cells.append(oneLine(columns()[column].caption));
        copied.add(cells, QStringLiteral("th"));
    }
    for (int row = range.top; row <= range.bottom && row < m_data.rowCount(); ++row) {
        if (row < 0 || m_data.row(row).isGroup)
            continue;
        cells.clear();
        for (int column : shown)
            cells.append(oneLine(m_rowSource.text(row, column)));
        copied.add(cells, QStringLiteral("td"));
    }
    if (copied.lines.isEmpty())
        return;
    auto *data = new QMimeData;
    data->setText(copied.lines.join(QLatin1Char('\n')));
    data->setHtml(QStringLiteral("<table>\n%1</table>").arg(copied.html));
    QGuiApplication::clipboard()->setMimeData(data);
}

void GridView::paste(const QString &text)
{
    QStringList lines = QString(text).remove(QLatin1Char('\r')).split(QLatin1Char('\n'));
    if (lines.last().isEmpty())
        lines.removeLast();
    const QList<int> visible = columns().visible();
    const int left = m_range.isEmpty() ? int(visible.indexOf(focusedColumn())) : m_range.normalized().left;
    int row = m_range.isEmpty() ? focusedRow() : m_range.normalized().top;
    if (left < 0)
        return;

    for (const QString &line : std::as_const(lines)) {
        while (m_data.row(row).isGroup)
            ++row;
        focusCell(row, -1);
        if (focusedRow() != row || m_data.row(row).record < 0)
            return;
        const QStringList cells = line.split(QLatin1Char('\t'));
        for (int i = 0; i < cells.size() && left + i < visible.size(); ++i)
            m_editing.write(visible.at(left + i), cells.at(i));
        ++row;
    }
}

} // namespace toolkit
