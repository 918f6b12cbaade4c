/*
 * Parses XML for a test; a refused text fails it with the reason.
 */
#pragma once

#include "common/xml/xml_document.h"

#include <gtest/gtest.h>

inline XmlDocument loaded(const QString &text)
{
    XmlDocument document;
    EXPECT_TRUE(document.load(text)) << document.error().reason.toStdString();
    return document;
}
