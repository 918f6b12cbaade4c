/*
 * Counts a grid's own changes for the length of a scope; scopes may nest, and the grid may go
 * first.
 */
#pragma once

#include "db_grid.h"

class tSchedaDbGrid::OwnChange
{
public:
    explicit OwnChange(tSchedaDbGrid &grid)
        : m_grid(&grid)
    {
        ++grid.m_ownChanges;
    }
    ~OwnChange()
    {
        if (m_grid)
            --m_grid->m_ownChanges;
    }
    OwnChange(const OwnChange &) = delete;
    OwnChange &operator=(const OwnChange &) = delete;

private:
    QPointer<tSchedaDbGrid> m_grid;
};
