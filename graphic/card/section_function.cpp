/*
 * Builds and examines the text of the functions by which a section gets its data. gatherFunctions
 * takes the function of each data element, has withTypedKeys move typed values to their places,
 * and joins the results with functionSeparator. sectionGroup makes the group that is added before
 * sending, and asksForInput tests a function for an open question.
 */
#include "section_function.h"

#include "common/functions/function_groups.h"
#include "common/text/encoding_info.h"
#include "common/text/fields.h"
#include "common/xml/xml_attributes.h"
#include "section_page.h"

QString functionSeparator()
{
    const QChar dollar = encodingInfo().Dollaro;
    return QString(dollar) + QLatin1Char('_') + dollar;
}

QString withTypedKeys(const QString &function)
{
    const QString typed = GetFunctionKeyValue(function, QStringLiteral("INPUT"));
    if (typed.isEmpty())
        return function;
    QString result = function;
    QString rest = typed;
    // Key and object go by the same number: K1 can fill object 1 only. With INPUT "K1(7)", an
    // object 1 of "A;B;[K1]" becomes "A;B;7" and K1(7) leaves the group.
    for (int n = 1; n <= 6; ++n) {
        const QString key = QStringLiteral("K%1").arg(n);
        const QString value = GetFunctionKeyValue(rest, key);
        const QString object = GetFunctionKeyValue(result, QString::number(n));
        if (value.isEmpty() || UI_ExtractString(object, 3, QLatin1Char(';')) != QStringLiteral("[%1]").arg(key))
            continue;
        // The object is put together again from two fields and the value, so anything behind the
        // third field is not carried over.
        const QString filled = UI_ExtractString(object, 1, QLatin1Char(';')) + QLatin1Char(';')
            + UI_ExtractString(object, 2, QLatin1Char(';')) + QLatin1Char(';') + value;
        result = SetFunctionKeyValue(result, QString::number(n), filled);
        rest.remove(key + QLatin1Char('(') + value + QLatin1Char(')'));
    }
    // If no key found its place, rest is unchanged and the INPUT group stays as it was.
    return rest == typed ? result : SetFunctionKeyValue(result, QStringLiteral("INPUT"), rest);
}

QString gatherFunctions(const QList<XmlNode> &data)
{
    QStringList functions;
    for (const XmlNode &node : data) {
        const QString function = GetAttributeString(node, QStringLiteral("Funzione"));
        if (!function.isEmpty())
            functions << withTypedKeys(function);
    }
    return functions.join(functionSeparator());
}

QString sectionGroup(tSchedaTabSheet &page, const QString &function)
{
    // All values go into one arg() call, which replaces in a single pass; a "%1" inside a value is
    // therefore left alone.
    return QStringLiteral(" SS(Context(%1) CGr(%2) ID(%3) %4)")
        .arg(page.UserSetupName(), UI_SheetTypeToLogStr(page.SheetType()), page.IdentString,
            GetFunctionKeyValue(function, QStringLiteral("SS")));
}

bool asksForInput(const QString &function)
{
    // Only the first "#" is looked at: "A(#)" asks for input, "A#B(#)" does not.
    const qsizetype at = function.indexOf(QLatin1Char('#'));
    return at == 0 || (at > 0 && QStringLiteral("(;").contains(function.at(at - 1)));
}
