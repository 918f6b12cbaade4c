#include "section_scrollbox.h"

#include "common/text/translated_texts.h"
#include "common/widgets/loading_panel.h"
#include "section_page_control.h"

tSchedaScrollbox::tSchedaScrollbox(QWidget *parent)
    : QWidget(parent)
    , fLoadingPanel(new tSchedaLoadingPanel(this))
{
    fLoadingPanel->Testo =
        translatedTexts().GetStringByNameDef(QStringLiteral("DLP.0337"), QStringLiteral("Caricamento in corso ..."));
}

bool tSchedaScrollbox::IsBottom() const
{
    const tSchedaScrollbox *outer = FindParentScrollbox(parentWidget());
    return m_isBottom || (outer && outer->IsBottom());
}

tSchedaPageControl *tSchedaScrollbox::pageControl() const
{
    return findChild<tSchedaPageControl *>(QString(), Qt::FindDirectChildrenOnly);
}

tSchedaScrollbox *FindParentScrollbox(QWidget *widget)
{
    while (widget && !qobject_cast<tSchedaScrollbox *>(widget))
        widget = widget->parentWidget();
    return static_cast<tSchedaScrollbox *>(widget);
}
