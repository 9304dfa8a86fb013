#include "items/AttachmentInfo.h"

FIELDS(AttachmentInfo, _nameLocalized, _descriptionLocalized)
