#pragma once

#include "banded_columns.h"

#include <QLabel>
#include <QPixmap>
#include <QPointer>

namespace toolkit {

class BandedView;

// What the left button does on column headers: a click, sizing at an edge, moving to another place, and hiding
// by pulling the header out of its strip.
class HeaderMouse
{
public:
    explicit HeaderMouse(BandedView &view)
        : m_view(view)
    {
    }
    ~HeaderMouse() { delete m_ghost; }
    HeaderMouse(const HeaderMouse &) = delete;
    HeaderMouse &operator=(const HeaderMouse &) = delete;

    void press(int column, const QPoint &point);
    void move(const QPoint &point);
    // Handlers that run here may destroy the view, and this with it.
    void release(const QPoint &point);
    // Leaves everything as it was at the press.
    void cancel();

    bool isHeld() const { return m_action != Action::None; }
    bool isDragging() const { return m_action == Action::Sizing || m_action == Action::Moving; }
    int pressedColumn() const { return m_action == Action::Pressed ? m_column : -1; }
    int movingColumn() const { return m_action == Action::Moving ? m_column : -1; }
    // Where the moved column would stand: an x of the viewport, -1 for nowhere.
    int dropMark() const { return m_dropMark; }

private:
    enum class Action { None, Pressed, Sizing, Moving };
    enum class Drop { Nowhere, Move, Hide, Elsewhere };

    void startMoving();
    void findDrop(const QPoint &point);
    void findPlace(int x);
    bool canHide() const;

    BandedView &m_view;
    Action m_action = Action::None;
    int m_column = -1;
    QPoint m_start;
    int m_startWidth = 0;
    bool m_growsLeft = false;
    QPointer<QLabel> m_ghost; // the header that goes with the mouse
    QPixmap m_movingPicture;
    QPixmap m_hidingPicture;
    Drop m_drop = Drop::Nowhere;
    Band m_dropBand = Band::Scrolling;
    int m_dropPlace = 0;
    int m_dropMark = -1;
};

} // namespace toolkit
