#include "items/AttachmentInfo.h"
#include "engine/recipes/Mesh.h"

FIELDS(AttachmentInfo, _nameLocalized, _descriptionLocalized, _mesh)
