#pragma once

#include "common/card/init_datas.h"
#include "common/card/variables.h"
#include "common/text/translated_texts.h"

// What the host says when a session begins, read into its parts.
struct InitDocument
{
    TInitDatas datas;
    TNamedStringList texts;
    bool hasTexts = false;
    tMirvalVariables variables;

    static InitDocument read(const XmlNode &root);
};

// Texts beside the program, for hosts that send none.
void readLanguageFile(TNamedStringList &texts);
