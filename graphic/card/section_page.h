#pragma once

#include "common/card/component_callbacks.h"
#include "common/card/variables.h"
#include "event_targets.h"
#include "section_state.h"

#include <QPointer>
#include <QWidget>
#include <optional>

class QLabel;
class QTimer;
class SectionTitleLabel;
class TFrmScheda;
class iSchedaComponent;
class tSchedaPageControl;
class tSchedaScrollbox;

// One section of a card: everything the card knows of it, and the one component that shows its data. Stands in a page
// control, or for a moment in the window's main panel while it is expanded.
class tSchedaTabSheet : public QWidget,
                        public SectionIdentity,
                        public SectionData,
                        public SectionRequest,
                        public SectionSetups,
                        public SectionPlacement
{
    Q_OBJECT

public:
    enum State { tsCreating = 1, tsLoading = 2, tsDestroying = 4 };
    Q_DECLARE_FLAGS(States, State)

    // Without a page control the page is hidden and only receives an answer.
    tSchedaTabSheet(tSchedaPageControl *owner, TFrmScheda *card);
    ~tSchedaTabSheet() override;

    TFrmScheda *card() const;
    int handle() const; // in requests and window messages
    States state = {};

    // section_page.cpp
    tSchedaPageControl *PageControl() const;
    tSchedaPageControl *OriginalPageControl() const;
    void SetXmlLoaded(bool loaded);
    void SetTabVisible(bool visible);
    void SetCaption(const QString &caption);
    QString Caption() const;
    void LoadIcon();
    void SetCover(const XmlNode &cover); // a summary that the data bring along
    QWidget *Componente() const { return m_component; }
    void SetComponente(QWidget *component);
    tSheetType SheetType() const { return m_sheetType; }
    void SetSheetType(tSheetType type);
    QString FinalItemName() const { return m_finalItemName; }
    void SetFinalItemName(const QString &tag);
    tCacheType Cache() const { return m_cache; }
    void SetCache(tCacheType cache) { m_cache = cache; }
    QString GetComponentDefaultAction() const;
    // Empties the page before it is built again. Without freeAll a browser survives a refresh.
    void DestroyControls(bool freeAll);
    void DisableAllControls();
    void EnableAllControls();
    void SetFocusRect(bool active);
    void StartTimer();

    // section_loader.cpp
    void LoadTabSheet(int sourceHandle, int mode);
    void LoadTabSheet(bool fromRefresh, int sourceHandle, int mode);
    bool CheckSectionCompatibility(const QString &function) const;

    // section_expansion.cpp
    void ExpandTabSheet();
    void RestoreTabSheet();

    // section_setups.cpp
    void NormalizeSetupNodes(const QList<XmlNode> &nodes);
    XmlNode GetSetupNode(const QString &name, const QString &type, bool forceType) const;
    XmlNode GetSpecificSetupNode(const QString &name) const;
    bool IsLeafSetup(const QString &name) const;
    QList<XmlNode> NoGlobalSetupNodes(const QString &type) const;
    XmlNode GetUserSetupFromList(const QString &name, const QString &type) const;
    XmlNode GetCurrentSetupNode() const;
    void SetSetupAttribute(
        XmlNode setup, const QString &name, const QString &current, const QString &defaultValue, bool sameSetup);
    bool SelectedFromSetup() const;
    QString GetAttributeWithFormula(const XmlNode &node, const QString &name);
    QString CallExpressionSolver(const QString &formula);

    QString UserSetupName() const; // under which the user's setups of this section are kept

    // setup_application.cpp
    void ApplySetup(const XmlNode &setup, bool isUserSetup);

    // section_data_cache.cpp
    std::optional<QString> ReadFromDataCache(const QString &function) const;
    void WriteToDataCache(const QString &function, const QString &xml) const;

    // section_focus.cpp
    void ShowTabSheet(); // the first time
    void TabOnShow(); // each time
    void EnterTabSheet();
    void ExitTabSheet();
    bool IsSectionVisible() const;

    // section_title_label.cpp: the title above a section that stands alone, in place of its tab
    void BuildTitleLabel();

    // section_services.cpp
    QString Fnz(); // the function with its variables resolved
    QString IdScheda();
    QString IdComponente();
    int LastFreeId();
    bool IsEventEnabled(tSchedaEventType event) const;
    QStringList GetDraggedVariables(QObject *source);
    QString GetDroppedString(QObject *source);
    void SetSectionVariables(const QStringList &variables);
    QString GetVariablesString() const;
    void SetSectionCount(int count);
    // The beginning of all ids that this page asks the host with.
    QString RequestMark() const { return IdentString.chopped(1); } // without the closing brace
    // To be called for each question to the host: puts its id into fRequestId.
    void NewRequestId();
    QString GeneraSScreenshot(); // the file with a picture of the section
    SectionCallbacks callbacks(); // what components get of this page

    // section_banners.cpp: strips above the component that tell of further pages or a filter
    void SetPaginazione(bool paging);
    void SetFiltro(bool filtered);
    bool fPaginazione = false;
    bool fFiltro = false;
    QString fFiltroCodice;

    tMirvalVariables Variables;
    EventTargets TargetsOnEvent;
    QTimer *fTimer = nullptr; // reloads the section
    tSheetInstant PerfInstant;

protected:
    void customEvent(QEvent *event) override; // ReloadXml, TakeScreenshot
    void paintEvent(QPaintEvent *event) override;

private:
    void askForChangedData();
    void showUnderSetup();
    void loadItems(const CardItemOptions &options);
    bool mayLoad(bool internal);
    void commitInput();
    void arrangeBanners();

    QPointer<TFrmScheda> m_card;
    QPointer<tSchedaPageControl> m_originalControl;
    QPointer<tSchedaPageControl> m_home; // while the page is expanded
    int m_homeIndex = 0;
    QPointer<QWidget> m_component;
    tSheetType m_sheetType = SchNone;
    QString m_finalItemName;
    tCacheType m_cache = tcNo;
    QString m_idScheda = QStringLiteral("-1");
    QString m_idComponente = QStringLiteral("-1");
    int m_lastFreeId = 0;
    QPointer<SectionTitleLabel> m_titleLabel;
    QPointer<QLabel> m_pagingBanner;
    QPointer<QLabel> m_filterBanner;
};

Q_DECLARE_OPERATORS_FOR_FLAGS(tSchedaTabSheet::States)
