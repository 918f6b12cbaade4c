/*
 * Keeps the session's start data and the global styles node, each created at first use and shared
 * by reference.
 */
#include "init_datas.h"

TInitDatas &initDatas()
{
    static TInitDatas datas;
    return datas;
}

XmlNode &globalStylesNode()
{
    static XmlNode node;
    return node;
}
