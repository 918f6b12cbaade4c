#pragma once

#include "toolkit/treelist/tree_list_view.h"

// A tree of nodes written as "a(b(c) d) e"; a node named "?" is a placeholder.
class SampleTree : public toolkit::TreeListView
{
public:
    explicit SampleTree(const char *nodesText)
    {
        resize(300, 260);
        add(nullptr, QString::fromLatin1(nodesText));
    }

    void add(toolkit::TreeNode *parent, const QString &nodesText)
    {
        QString name;
        for (QChar c : QString(nodesText + QLatin1Char(' '))) {
            if (c != QLatin1Char('(') && c != QLatin1Char(')') && c != QLatin1Char(' ')) {
                name += c;
                continue;
            }
            toolkit::TreeNode *last = name.isEmpty() ? nullptr : nodes().append(parent);
            if (last) {
                last->setPlaceholder(name == QLatin1Char('?'));
                last->setValue(0, std::exchange(name, {}));
            }
            if (c == QLatin1Char('('))
                parent = last;
            if (c == QLatin1Char(')'))
                parent = parent->parent();
        }
    }
};
