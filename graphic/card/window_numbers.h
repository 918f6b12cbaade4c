#pragma once

// Numbers of the messages between the windows of the graphic module. Some travel to the host and come back in its
// answers, so they never change.
enum GraphicMessage {
    RefreshIfAllowed = 1229, // to a card: reload unless a section has changes that the user wants to keep
    ShowPopupAnswer = 2147,
    ReloadXml = 2153, // to a card with its new document; to a section with source handle and load mode
    TakeScreenshot = 2154,
    AnswerForSection = 2157, // the host's answer to a section request, with its text
    ExportToSheet = 2158,
    FocusInputField = 2164,
    ExportFinished = 2166,
    TreeShown = 2168,
    SelectFirstNode = 2169,
    LeaveCard = 2171,
    RestartModule = 2172,
    RefreshCard = 2173,
    HideAndRelease = 2174,
    RequestHostRestart = 2175,
    RunDispatcher = 2535,
};
