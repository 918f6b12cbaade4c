#pragma once

#include "authorisations.h"
#include "scheda_dom_document.h"

// What the host says about the session when it starts.
struct TInitDatas
{
    QString Sys; // the system that the host client is connected to
    QString User;
    QString Env;
    QString SesID;
    QString SystemImg; // pictures of the three, for the status area of cards
    QString EnvironmentImg;
    QString UserImg;
    QString MenuXml; // the application menu
    QString UsrLvl;
    tSchedaDomDocument MenuTab; // the menu of sections
    tSchedaDomDocument StandardButtons;
    TAuthList Auth;
    QString KorvoVersion;
    QString KorvoRelease;
};

// Main thread.
TInitDatas &initDatas();

// The element "Styles" of the global setup. Components load it behind the built-in styles.
XmlNode &globalStylesNode();
