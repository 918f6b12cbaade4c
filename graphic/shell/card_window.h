#pragma once

#include "card_window_state.h"
#include "common/card/component_callbacks.h"
#include "common/card/variables.h"
#include "common/paint/display_styles.h"
#include "graphic/card/pending_requests.h"
#include "graphic/card/section_state.h"

#include <QTimer>
#include <QWidget>
#include <memory>

class CardControls;
class RequestCounters;
class tSchedaComponentConstructor;
class tSchedaLoadingPanel;
class tSchedaPageControl;
class tSchedaScrollbox;

// The card window. Its operations stand in files by subject, in graphic/shell (the window) and graphic/card (sections,
// functions, building); each group below names its file.
class TFrmScheda : public QWidget, public CardIdentity, public CardDisplay, public CardWork
{
    Q_OBJECT

public:
    TFrmScheda();
    ~TFrmScheda() override;

    int handle() const; // in requests and window messages

    // shell/card_window.cpp: creation, showing, activation, closing
    void ConditionalShow();
    void FormActivate(); // the user came to this window
    void SetBusy(bool busy);
    tSchedaTabSheet *GetLastFocusedSheet() const;
    void SetLastFocusedSheet(tSchedaTabSheet *page);
    const QList<QPointer<tSchedaTabSheet>> &sheets() const { return m_sheets; }
    void addSheet(tSchedaTabSheet *page);
    void removeSheet(tSchedaTabSheet *page);
    CardControls &controls() { return *m_controls; }
    RequestCounters &counters() { return *m_counters; }
    PendingRequests &requests() { return m_requests; }
    CardCallbacks callbacks(); // what components get of this window

    // shell/card_document_reader.cpp
    bool CaricaXml(const QString &text, const tSchedaDomDocument &document, TKorModulo kind);
    void ShowCaption(); // again, when the session's data have changed

    // shell/card_return.cpp: back to the caller, refresh, screenshots
    bool UndoForm(const QString &callerData, tSchedaTabSheet *page);
    virtual void RefreshForm(const QString &function);
    void btnRitornaClick();
    void btnChiudiClick();
    void btnRefreshClick();
    QString CreateScreenShotFile();
    void UI_ScreenShot();
    void ShowScreenShot(const QString &file); // of the card or one of its sections

    // card/layout_panels.cpp, card/section_processing.cpp
    void CreaPannelli(QWidget *parent, const XmlNode &node, bool isBottom);
    void ShowDebugLabel(QWidget *parent, const tSchedaScrollbox &panel);
    void ElaboraSezioni(QWidget *parent, const QList<XmlNode> &sections, tSchedaTabSheet *subCard);

    // card/section_item_loading.cpp
    void ElaboraItem(tSchedaTabSheet *page, const XmlNode &item, const CardItemOptions &options);
    QString GetResolvedItemName(const QString &tag, const XmlNode &data, tSchedaTabSheet *page);

    // card/section_answers.cpp
    void XmlReceived(const QString &message);
    void XmlRefresh(const QString &document);
    void FormClear();
    void RemoveFromMessageList(const QString &idPart);

    // card/component_building.cpp
    void CostruisciItem(tSchedaTabSheet *page, const QString &xml, const QString &itemName, const QString &requestId);
    tSchedaComponentConstructor &constructor() { return *m_constructor; }

    // card/section_reload.cpp
    void ReloadItem(tSchedaTabSheet *page, const QString &xml, const QString &itemName, const QString &requestId);
    void RiCostruisciItem(tSchedaTabSheet *page, const QString &xml, const QString &itemName, const QString &requestId);
    QWidget *CostruisciItemDynamically(tSchedaTabSheet *page, const tSchedaDomDocument &xml);

    // card/synchronous_requests.cpp
    QString GetSynchronousXml(const CardRequest &request);
    void GetSynchronousXmlResponse(
        tSchedaTabSheet *page, const QString &xml, const QString &itemName, const QString &requestId);

    // card/function_execution.cpp
    QString ExecuteFunction(const QString &function, const QString &cargo, tSchedaTabSheet *page,
        const ObjectKey &object, const EventTargets &targets);
    void ExecuteDefaultDblClick(const ObjectKey &object, tSchedaTabSheet *page);

    // card/virtual_functions.cpp: functions that never reach the host
    bool ExecuteVirtualFunction(const QString &type, const QString &exec, tSchedaTabSheet *page);
    void CostruisciItemVirtual(tSchedaTabSheet *page, const tSchedaDomDocument &xml);
    void DoPopUp(const ObjectKey &object, tSchedaTabSheet *page, const QString &alternativeFunction);

    // card/formula.cpp, card/card_variables.cpp, card/section_attributes.cpp
    QString SolveFormula(const QString &formula, tSchedaTabSheet *page, tTextType type);
    QString GetVariable(const QString &name, tSchedaTabSheet *page);
    void SetVariable(const QString &name, const QString &value, tSchedaTabSheet *page);
    QString GetVariablesString() const;
    QString GetSheetAttr(tSchedaTabSheet *page, const QString &attribute);

    // card/default_variables.cpp, card/index_tree_cards.cpp
    void ImpostaVariabiliDefault(const XmlNode &node, tSchedaTabSheet *page);
    void ImpostaParametriDefault(const QString &function);
    bool ReformXml(tSchedaDomDocument &document, const QString &text);
    // The same for a card inside a section; its pages become entries below that of the section.
    bool AddXml(tSchedaDomDocument &document, const QString &text, XmlDocument &entries);

    // card/global_setups.cpp, card/section_service_requests.cpp
    void AddGlobalSetupNodes(tUiSetupDocument &setups);
    void ActionItem(tSchedaTabSheet *page, const QString &action, const QString &itemName, const QString &requestId);

    tMirvalVariables fVariables;
    tDisplayAttributes fDisplayAttributes;
    QPointer<tSchedaScrollbox> MainPanel;

protected:
    void changeEvent(QEvent *event) override;
    void customEvent(QEvent *event) override; // the messages of window_numbers.h
    void closeEvent(QCloseEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;

private:
    void loadDocument(const tSchedaDomDocument &document);
    void readHeader(const XmlNode &root);
    void placeWindow(const XmlNode &root);
    QString caption() const;
    void readVariables(const XmlNode &root);
    void readStyles(const XmlNode &root);
    void buildLayout(const XmlNode &layout);
    void buildSections(const QList<XmlNode> &sections);
    void hideCaller();
    void startUndoTimer();
    QString refreshFunction() const;
    void showOverlay();
    void overlayTick();
    void endOverlayWhenComplete();
    void endOverlay();
    QString callHost(const CardRequest &request);
    QString waitForAnswer(CardRequest request);
    void pressFunctionKey(int key);
    void buildComponent(const QPointer<tSchedaTabSheet> &page, const QString &itemName);
    void finishSection(const QPointer<tSchedaTabSheet> &page);

    std::unique_ptr<CardControls> m_controls;
    std::unique_ptr<RequestCounters> m_counters;
    std::unique_ptr<tSchedaComponentConstructor> m_constructor;
    PendingRequests m_requests;
    QList<QPointer<tSchedaTabSheet>> m_sheets;
    QPointer<tSchedaTabSheet> m_lastFocused;
    tSchedaLoadingPanel *m_overlay; // over all sections, while a card is loaded
    QTimer m_overlayTimer;
    int m_overlayTicks = 0;
    QTimer m_undoTimer; // some cards go back by themselves
};
