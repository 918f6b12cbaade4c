/*
 * Shows a column's values in a popup with tick boxes and reports which of them to filter by. The
 * model keeps all values with their ticks and, in m_found, the places of those that match the
 * search; rows of the view are rows of m_found, while the signals carry places in the whole list.
 * Keys and clicks reach the FilterList through its event filter and end in choose, which takes one
 * value and closes, or in toggle, which changes one tick and leaves the list open.
 */
#include "filter_list.h"

#include "toolkit/core/call_handler.h"

#include <QApplication>
#include <QHBoxLayout>
#include <QKeyEvent>
#include <QLineEdit>
#include <QListView>
#include <QMouseEvent>
#include <QPainter>
#include <QPushButton>
#include <QScreen>
#include <algorithm>

namespace toolkit {
namespace {

constexpr int Width = 240;
constexpr int RowsShown = 14;
constexpr int BoxWidth = 22;

// Used for the model's size hint and for the height of the view, which have to agree if whole rows
// are to show.
int rowHeight()
{
    return QFontMetrics(QApplication::font()).height() + 5;
}

} // namespace

// --- Model ---

void FilterListModel::setValues(const QStringList &texts, const QList<bool> &checked)
{
    // Both lists run in parallel and need the same length: a place in one is the same value in the
    // other.
    m_texts = texts;
    m_checked = checked;
    search({});
}

void FilterListModel::search(const QString &text)
{
    beginResetModel();
    // Only m_found changes, so hidden values keep their ticks. With "Red", "Green", "Grey" and the
    // search "gr" it becomes {1, 2}: row 0 is then place 1.
    m_found.clear();
    for (int place = 0; place < m_texts.size(); ++place) {
        if (text.isEmpty() || m_texts.at(place).contains(text, Qt::CaseInsensitive))
            m_found.append(place);
    }
    endResetModel();
}

int FilterListModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? 0 : int(m_found.size());
}

QVariant FilterListModel::data(const QModelIndex &index, int role) const
{
    const int place = m_found.at(index.row());
    if (role == Qt::DisplayRole)
        return m_texts.at(place);
    if (role == Qt::SizeHintRole)
        return QSize(1, rowHeight());
    if (role == Qt::CheckStateRole)
        return m_checked.at(place) ? Qt::Checked : Qt::Unchecked;
    return {};
}

Qt::ItemFlags FilterListModel::flags(const QModelIndex &) const
{
    return Qt::ItemIsEnabled | Qt::ItemIsSelectable | Qt::ItemIsUserCheckable;
}

void FilterListModel::toggle(int row)
{
    bool &checked = m_checked[m_found.at(row)];
    checked = !checked;
    emit dataChanged(index(row), index(row));
}

void FilterListModel::checkOnly(int row)
{
    // The ticks of values that the search hides go as well.
    std::fill(m_checked.begin(), m_checked.end(), false);
    m_checked[m_found.at(row)] = true;
    emit dataChanged(index(0), index(rowCount() - 1));
}

QList<int> FilterListModel::checked() const
{
    QList<int> places;
    for (int place = 0; place < m_checked.size(); ++place) {
        if (m_checked.at(place))
            places.append(place);
    }
    return places;
}

// --- List ---

FilterList::FilterList(QWidget *parent)
    : QFrame(parent, Qt::Popup)
    , m_search(new QLineEdit)
    , m_view(new QListView)
    , m_all(new QPushButton(tr("Show all")))
    , m_condition(new QPushButton(tr("Condition…")))
{
    setFrameStyle(QFrame::Box | QFrame::Plain);
    m_search->setPlaceholderText(tr("Search"));
    m_search->setClearButtonEnabled(true);
    m_view->setModel(&m_model);
    m_view->setUniformItemSizes(true);
    m_view->setFocusPolicy(Qt::NoFocus);
    m_view->setFrameStyle(QFrame::NoFrame);
    m_view->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins(6, 6, 6, 6);
    layout->setSpacing(6);
    layout->addWidget(m_search);
    layout->addWidget(m_view);
    auto *buttons = new QHBoxLayout;
    buttons->addWidget(m_all);
    buttons->addWidget(m_condition);
    layout->addLayout(buttons);

    connect(m_search, &QLineEdit::textChanged, this, [this](const QString &text) { m_model.search(text); });
    connect(m_all, &QPushButton::clicked, this, [this] {
        hide();
        callHandler([this] { emit allChosen(); });
    });
    connect(m_condition, &QPushButton::clicked, this, [this] {
        // The popup closes first, so that it is out of the way of whatever a handler opens.
        hide();
        callHandler([this] { emit conditionWanted(); });
    });
    m_search->installEventFilter(this);
    // The mouse events of a scroll area arrive at its viewport, not at the view.
    m_view->viewport()->installEventFilter(this);
}

void FilterList::open(const QRect &globalButton, const QStringList &values, const QList<bool> &checked)
{
    m_model.setValues(values, checked);
    m_search->clear();
    const qsizetype firstChecked = std::max<qsizetype>(0, checked.indexOf(true));
    // Has to follow setValues and clear: both can reset the model, which drops the current row.
    // Without any tick indexOf gives -1, and the first row is taken.
    m_view->setCurrentIndex(m_model.index(int(firstChecked)));

    // 2 values still get the height of 3 rows, 40 values that of 14 and a scroll bar.
    const int rows = std::clamp(int(values.size()), 3, RowsShown);
    m_view->setFixedHeight(rows * rowHeight());
    setFixedWidth(Width);
    // The size has to be settled here, as width() and height() place the popup below.
    adjustSize();

    const QRect screen = parentWidget()->screen()->availableGeometry();
    // Right edges line up: a button ending at 499 puts the list, 240 wide, at 260 to 499.
    QPoint place(globalButton.right() + 1 - width(), globalButton.bottom() + 1);
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp does
    // not allow, when the screen is narrower than the list.
    place.setX(std::clamp(place.x(), screen.left(), std::max(screen.left(), screen.right() + 1 - width())));
    // Without room below, the list goes above the button, but not beyond the top of the screen.
    if (place.y() + height() > screen.bottom())
        place.setY(std::max(screen.top(), globalButton.top() - height()));
    move(place);
    show();
    m_search->setFocus(Qt::PopupFocusReason);
}

// The search line keeps the keyboard: the keys that move in the list come from there.
bool FilterList::eventFilter(QObject *watched, QEvent *event)
{
    if (watched == m_search && event->type() == QEvent::KeyPress)
        return handleKey(static_cast<QKeyEvent *>(event)->key());
    if (watched == m_view->viewport() && event->type() == QEvent::MouseButtonRelease) {
        chooseAt(static_cast<QMouseEvent *>(event)->position().toPoint());
        return true;
    }
    // Presses and double clicks are swallowed, so that the view does not act on them itself; the
    // release alone chooses.
    return watched == m_view->viewport()
        && (event->type() == QEvent::MouseButtonPress || event->type() == QEvent::MouseButtonDblClick);
}

void FilterList::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().mid());
    painter.fillRect(rect().adjusted(1, 1, -1, -1), palette().window());
}

bool FilterList::handleKey(int key)
{
    // -1 after a search, as the reset drops the current row: Down then goes to row 0, and Enter
    // takes the first value found.
    const int row = m_view->currentIndex().row();
    const int last = m_model.rowCount() - 1;
    const auto goTo = [&](int to) { m_view->setCurrentIndex(m_model.index(std::clamp(to, 0, std::max(0, last)))); };
    switch (key) {
    case Qt::Key_Down:
        goTo(row + 1);
        return true;
    case Qt::Key_Up:
        goTo(row - 1);
        return true;
    case Qt::Key_PageDown:
        goTo(row + RowsShown);
        return true;
    case Qt::Key_PageUp:
        goTo(row - RowsShown);
        return true;
    case Qt::Key_Space:
        // Once something is searched for, a blank belongs to its text.
        if (!m_search->text().isEmpty() || row < 0)
            return false;
        toggle(row);
        return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
        // With several ticks Enter only closes, as toggle has already reported each change.
        // Otherwise the current row is chosen alone, even if another one is ticked; with nothing
        // found the list stays open.
        if (m_model.checked().size() > 1)
            hide();
        else if (last >= 0)
            choose(std::max(row, 0));
        return true;
    default:
        return false;
    }
}

void FilterList::chooseAt(const QPoint &point)
{
    const QModelIndex index = m_view->indexAt(point);
    if (!index.isValid())
        return;
    m_view->setCurrentIndex(index);
    // The box is not a widget of its own: a click in the leftmost 22 pixels counts as one on it.
    if (point.x() < BoxWidth)
        toggle(index.row());
    else
        choose(index.row());
}

void FilterList::choose(int row)
{
    m_model.checkOnly(row);
    hide();
    // checked() now holds the one chosen place, counted in the whole list and not among the rows
    // found.
    callHandler([this] { emit valuesChosen(m_model.checked()); });
}

void FilterList::toggle(int row)
{
    m_model.toggle(row);
    callHandler([this] {
        // Taking away the last tick means all rows, not none. Otherwise the complete set is sent,
        // hidden values included: unticking one of three reports the other two.
        if (m_model.checked().isEmpty())
            emit allChosen();
        else
            emit valuesChosen(m_model.checked());
    });
}

} // namespace toolkit
