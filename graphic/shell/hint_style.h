#pragma once

#include <QProxyStyle>

// Cards are full of things that have hints: they wait until the mouse really rests.
class HintStyle : public QProxyStyle
{
public:
    int styleHint(
        StyleHint hint, const QStyleOption *option, const QWidget *widget, QStyleHintReturn *returned) const override
    {
        constexpr int PauseMilliseconds = 1000;
        return hint == SH_ToolTip_WakeUpDelay ? PauseMilliseconds
                                              : QProxyStyle::styleHint(hint, option, widget, returned);
    }
};
