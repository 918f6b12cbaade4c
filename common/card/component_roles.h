#pragma once

#include "component_interface.h"

#include <QSize>
#include <QStringList>

// What cards know of the components in their sections: small roles that a component takes on where they fit. Found by
// dynamic_cast on the section's Componente.

// Shows new data in place, without being built again.
class ReloadableComponent
{
public:
    virtual ~ReloadableComponent() = default;
    virtual void ReloadProcedure(const tSchedaDomDocument &Xml, const XmlNode &SetupNode) = 0;
    // Forget the present setup at the next reload.
    virtual void ClearKeepSetup() = 0;
};

// Shows data that can change here without the host: under another setup they are asked for again.
class ChangingDataComponent
{
public:
    virtual ~ChangingDataComponent() = default;
    virtual bool IsDatasetChanged() const = 0; // false when nothing can be changed
    virtual void ForgetDatasetChange() = 0;
};

// Saves what the user changed in its look as a setup.
class UserSetupComponent
{
public:
    virtual ~UserSetupComponent() = default;
    virtual void SaveUserSetup(XmlNode setup, const QString &name) = 0;
    virtual void PrepareUserSetup(XmlNode setup) = 0;
};

// Can be dragged to other components.
class DragSource
{
public:
    virtual ~DragSource() = default;
    virtual QString GetDropInfo() const = 0;
    virtual QStringList GetDragList() const = 0;
};

// Knows variables of the item that the user is on.
class CurrentItem
{
public:
    virtual ~CurrentItem() = default;
    virtual QStringList GetCurrentItemVariables() const = 0;
};

// Wishes a size for its card.
class SizedComponent
{
public:
    virtual ~SizedComponent() = default;
    virtual QSize CalcAutoFit() const = 0;
};

// Under which name sections and functions look for a component ("TSCHEDADBGRID", any case).
class NamedComponent
{
public:
    virtual ~NamedComponent() = default;
    virtual QString componentClassName() const = 0;
};

// Is too costly to make again for a mere refresh: a page that is emptied for one leaves it alone.
class SurvivesRefresh
{
public:
    virtual ~SurvivesRefresh() = default;
};

// Holds input that can be sent to the host on demand.
class CommittingComponent
{
public:
    virtual ~CommittingComponent() = default;
    virtual void Commit() = 0;
};

// Sends what was typed when the user leaves it.
class CommitsOnExit
{
public:
    virtual ~CommitsOnExit() = default;
    virtual void CommitOnExit() = 0;
};

// Knows how to print itself better than as a picture.
class PrintingComponent
{
public:
    virtual ~PrintingComponent() = default;
    virtual QString GeneratePrintInfo() = 0;
};
