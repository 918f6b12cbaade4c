#pragma once

#include <QString>

// Tables too large to keep as files: "DEMO_09.RIG", a ledger of 100,000 rows, and "DEMO_09.COL", a plan of 200 columns.
// Empty for any other name.
QString generatedTable(const QString &name);
