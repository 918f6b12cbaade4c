#pragma once

#include <QString>
#include <functional>

class QWidget;

// Calls the function for all controls of that class inside another one, outer ones first, until it sets "stop". The
// name ignores case; components have names of their own (see NamedComponent). Answers what the last call answered, true
// without any.
using ControlVisitor = std::function<bool(QWidget *control, bool &stop)>;
bool WalkControlsByClassName(QWidget *control, const QString &className, const ControlVisitor &visit);

// Moves the focus to the next or previous control beside this one that takes it by Tab, around the end.
void FocusNextTabSibling(QWidget *control, bool backwards);
