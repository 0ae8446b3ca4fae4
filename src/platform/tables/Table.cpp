#include "platform/tables/Table.h"
#include "platform/tables/Folder.h"
