#pragma once

#include "card_host.h"
#include "common/card/scheda_dom_document.h"
#include "common/card/variables.h"

#include <memory>

// What the host's start-up data switch on and off.
struct GraphicModes
{
    bool newUserSetups = false; // user setups travel inside the data of a section
    bool sharedVariables = false; // the host keeps the client's variables
    bool autoRestart = false;
    bool screenshotsToServer = false;
    bool favouritesHidden = false;
    bool alternativeMenuBar = false;
    int timeOutFactor = 1;
};

// What the local settings say of new cards; a document may say otherwise.
struct DisplaySettings
{
    bool treeIndex = false;
    QString positionX = {};
    QString positionY = {};
    bool showHeader = true;
    bool showButtons = true;
    bool showMenu = true;
    bool modal = false;
    bool dialog = false;
    bool reloadInPlace = false; // a card that calls itself is reloaded, not opened again
    bool performanceLog = false;
    bool arrowsMoveFocus = false; // up and down on section tabs act like Tab
};

// What all cards of the program share. Main thread.
struct GraphicSession
{
    static GraphicSession &current();
    // Back to the state before the start, for tests.
    static void reset();

    CardHost *host = nullptr;
    GraphicModes modes;
    DisplaySettings display;
    QString language; // of the client: "IT", "CI" …

    tSchedaDomDocument globalSetup; // standard setups and styles of the host

    tMirvalVariables clientVariables;
    tMirvalVariables componentVariables; // scope "Com.Var"

    // Handles of windows, 0 for none.
    int popupAnswerTarget = 0;
    int lastActionSender = 0;
    int windowToRefresh = 0;
};

// A variable of the client; the host is asked where it keeps them for all its programs.
QString clientVariable(const QString &name);
