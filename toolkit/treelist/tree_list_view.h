#pragma once

#include "toolkit/banded/banded_view.h"
#include "toolkit/banded/column_total.h"
#include "toolkit/editors/cell_editor.h"
#include "tree_nodes.h"

#include <QPixmap>

namespace toolkit {

// What the program around a tree takes part in. Like BandedHandlers each may be empty, throw or retire the view,
// and they may change the tree.
struct TreeHandlers
{
    std::function<void(TreeNode *, bool &allow)> expanding; // may fetch the children
    std::function<void(TreeNode *)> expanded;
    std::function<void(TreeNode *, bool &allow)> collapsing;
    std::function<void(TreeNode *)> collapsed;

    // May refuse, and may have moved the focus elsewhere.
    std::function<void(TreeNode *, bool &allow)> canFocus;
    // Either may be none.
    std::function<void(TreeNode *before, TreeNode *now)> focusedNodeChanged;

    // Answers below, above or zero, as the sorting wants it. Without it the view compares the columns' values.
    std::function<int(const TreeNode &, const TreeNode &)> compareNodes;
    std::function<int(const TreeNode &)> nodeHeight; // negative for the usual one
    std::function<void(int column, const TreeNode &, QString &text)> displayText;
};

struct ColumnSort
{
    int column = -1;
    SortOrder order = SortOrder::Ascending;
};

// A tree with columns. Column 0, there from the start, is the tree column: it shows the nodes with their indents,
// buttons and pictures.
class TreeListView : public BandedView, private RowSource
{
    Q_OBJECT

public:
    explicit TreeListView(QWidget *parent = nullptr);
    ~TreeListView() override;

    TreeHandlers nodeHandlers;

    TreeNodes &nodes() { return m_nodes; }
    const TreeNodes &nodes() const { return m_nodes; }
    TreeNode *nodeAt(int row) const { return m_nodes.visibleAt(row); }

    // What changes in between is sorted and shown at the end of the outermost. releaseUpdates() ends all.
    void beginUpdate();
    void endUpdate();
    void releaseUpdates();

    // Nothing happens to nodes without children.
    void expand(TreeNode *node);
    void collapse(TreeNode *node);
    // With everything below; none stands for the whole tree.
    void expandAll(TreeNode *top = nullptr);
    void collapseAll(TreeNode *top = nullptr);

    TreeNode *focusedNode() const { return m_focused; }
    int focusedColumn() const override { return m_focusedColumn; }
    // None takes the focus away. False when it was refused or did not last.
    bool focusNode(TreeNode *node);
    void focusColumn(int column);
    // The focused node is selected until the selection is removed.
    TreeNode *selectedNode() const { return m_selected ? m_focused.get() : nullptr; }
    void removeSelection();
    // Expands what hides the node and scrolls to it.
    void showNode(TreeNode *node);

    // By several columns, the first one first; an empty list brings back the order of appending.
    const QList<ColumnSort> &sorting() const { return m_sorting; }
    void setSorting(const QList<ColumnSort> &sorting);
    // By a click on a header: with Shift behind the other columns, with Ctrl no longer. On at start.
    void setHeaderSorting(bool sorts) { m_headerSorts = sorts; }

    // Over all nodes but placeholders, shown in the footer; numbers by the mask, see formatNumber().
    void setTotal(int column, TotalKind kind, const QString &mask = QString());
    TotalKind totalKind(int column) const { return totalOf(column).kind; }
    QVariant totalValue(int column) const;
    QString totalText(int column) const;

    // Paints the column's cells; without one they are lines of text.
    void setCellEditor(int column, std::unique_ptr<CellEditor> editor);

    // White becomes transparent. Answers the number by which nodes name the picture.
    int addImage(const QPixmap &image);
    void clearImages();

    void setTreeLines(bool lines);
    // Buttons and lines for the top nodes too.
    void setRootLines(bool lines);
    // From the column's edge to the node's picture or text.
    int indentOf(const TreeNode &node) const;
    static constexpr int IndentWidth = 18;

protected:
    void prepareRows() override;
    int focusedRow() const override { return m_nodes.visibleIndexOf(m_focused); }
    void moveFocus(int row, int column) override;
    bool isSelected(int row, int) const override { return m_selected && row == focusedRow(); }
    int searchColumn() const override;
    int startOfKeys() const override;
    bool useKey(QKeyEvent &event) override;
    void pressRows(const BandedHit &hit, QMouseEvent &event) override;
    void doubleClickRows(const BandedHit &hit) override;
    void clickHeader(int column, Qt::KeyboardModifiers modifiers) override;
    void columnRemoved(int column) override;
    HitPart partOfCell(const BandedHit &hit) const override;
    void paintContent(const CellPaint &cell) const override;
    int contentWidth(int row, int column) const override;

private:
    struct Total
    {
        TotalKind kind = TotalKind::None;
        QString mask;
        QVariant value;
        QString text;
    };

    int rowCount() const override { return m_nodes.visibleCount(); }
    int rowHeight(int row) const override;
    QString text(int row, int column) const override;
    QVariant value(int row, int column) const override { return nodeAt(row)->value(column); }
    QString footerText(int column) const override { return totalText(column); }

    void nodeRemoved(const TreeNode &node);
    void toggle(TreeNode *node);
    void sortNodes();
    int compare(const TreeNode &one, const TreeNode &other) const;
    const Total &totalOf(int column) const;
    void calculateTotals() const;
    void paintTreeParts(const CellPaint &cell, const TreeNode &node) const;
    void paintTreeLines(const CellPaint &cell, const TreeNode &node) const;
    int imageOf(const TreeNode &node) const;
    int textStart(const TreeNode &node) const;
    QRect buttonRect(const QRect &cell, const TreeNode &node) const;

    TreeNodes m_nodes;
    TreeNodeRef m_focused;
    int m_focusedColumn = 0;
    bool m_selected = false;
    int m_updates = 0;
    QList<ColumnSort> m_sorting;
    bool m_sortingChanged = false; // in an update, which ends with it
    bool m_headerSorts = true;
    mutable QList<Total> m_totals;
    mutable std::optional<unsigned> m_totalsRevision; // of the nodes that they were worked out from
    std::vector<std::unique_ptr<CellEditor>> m_editors; // by column
    QList<QPixmap> m_images;
    bool m_treeLines = true;
    bool m_rootLines = true;
};

} // namespace toolkit
