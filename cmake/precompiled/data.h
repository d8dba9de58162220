// Precompiled for the server and all above it. A change of one of these headers builds nearly
// everything anew, so only what most files include belongs here, and nothing of a single feature.
#pragma once
#include "kite/config/table_check.h"
#include "kite/config/table_index.h"
#include "kite/core/item_count.h"
#include "kite/data/serialize.h"
#include "kite/data/wire.h"
#include "kite/message/records.h"
#include "standard.h"
