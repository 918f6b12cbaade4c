#pragma once

#include "common/xml/xml_attributes.h"
#include "toolkit/core/callback.h"

#include <QHash>
#include <functional>
#include <optional>
#include <vector>

// Fills the settings of a component from a "Setup" node by one table. The defaults are those of a new struct: each read
// starts from them, except for the fields that are kept. An attribute that is missing changes nothing; an empty one is
// read like any other text.
//
//   const SetupReader<TreeSettings> reader = SetupReader<TreeSettings>()
//       .flag("Recursive", &TreeSettings::recursive)
//       .number("MaxDepth", &TreeSettings::maxDepth, 1)
//       .text("DftSort", &TreeSettings::defaultSort).kept();
//   reader.read(settings, setupNode, callbacks.section.GetAttributeWithFormula);
template<typename Settings>
class SetupReader
{
public:
    // Gives the attribute's text with its formulas solved.
    using AttributeReader = toolkit::Callback<QString(const XmlNode &node, const QString &name)>;

    template<typename Value>
    using Convert = std::function<std::optional<Value>(const QString &text)>; // nothing: the text says nothing

    template<typename Value>
    SetupReader &value(const char *name, Value Settings::*field, const Convert<Value> &convert)
    {
        m_attributes.push_back({QString::fromLatin1(name),
            [field, convert](Settings &settings, const QString &text) {
                if (const std::optional<Value> value = convert(text))
                    settings.*field = *value;
            },
            [field](Settings &settings, const Settings &former) { settings.*field = former.*field; }});
        return *this;
    }

    SetupReader &text(const char *name, QString Settings::*field)
    {
        return value<QString>(name, field, [](const QString &text) { return text; });
    }

    SetupReader &upperCaseText(const char *name, QString Settings::*field)
    {
        return value<QString>(name, field, [](const QString &text) { return text.toUpper(); });
    }

    // "Yes" and "No"; other texts change nothing.
    SetupReader &flag(const char *name, bool Settings::*field, Qt::CaseSensitivity letters = Qt::CaseSensitive)
    {
        return choice<bool>(name, field, {{QStringLiteral("Yes"), true}, {QStringLiteral("No"), false}}, letters);
    }

    // Off for everything but "Yes".
    SetupReader &yesOnly(const char *name, bool Settings::*field)
    {
        return value<bool>(name, field, [](const QString &text) { return text == QLatin1String("Yes"); });
    }

    // The fallback stands for a text that is no number.
    SetupReader &number(const char *name, int Settings::*field, int fallback = 0)
    {
        return value<int>(name, field, [fallback](const QString &text) {
            bool isNumber = false;
            const int number = text.toInt(&isNumber);
            return isNumber ? number : fallback;
        });
    }

    // One of several words; others change nothing.
    template<typename Value>
    SetupReader &choice(const char *name, Value Settings::*field, const QHash<QString, Value> &words,
        Qt::CaseSensitivity letters = Qt::CaseInsensitive)
    {
        return value<Value>(name, field, [words, letters](const QString &text) -> std::optional<Value> {
            for (auto word = words.begin(); word != words.end(); ++word) {
                if (text.compare(word.key(), letters) == 0)
                    return word.value();
            }
            return std::nullopt;
        });
    }

    // Of the attribute before: its former value stays when a node does not name it.
    SetupReader &kept()
    {
        m_attributes.back().isKept = true;
        return *this;
    }

    // Of the attribute before: its text is taken as it stands, without solving formulas.
    SetupReader &plain()
    {
        m_attributes.back().isPlain = true;
        return *this;
    }

    void read(Settings &settings, const XmlNode &node, const AttributeReader &withFormulas = {}) const
    {
        Settings result;
        for (const Attribute &attribute : m_attributes) {
            if (attribute.isKept)
                attribute.keep(result, settings);
            if (!node.hasAttribute(attribute.name))
                continue;
            const bool solves = withFormulas && !attribute.isPlain;
            attribute.set(
                result, solves ? withFormulas(node, attribute.name) : GetAttributeString(node, attribute.name));
        }
        settings = std::move(result);
    }

private:
    struct Attribute
    {
        QString name;
        std::function<void(Settings &settings, const QString &text)> set;
        std::function<void(Settings &settings, const Settings &former)> keep;
        bool isKept = false;
        bool isPlain = false;
    };
    std::vector<Attribute> m_attributes;
};
