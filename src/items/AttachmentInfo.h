#pragma once
#include "engine/data/Asset.h"
#include "texts/LocalizedString.h"

class Mesh;

// A gun part that can be bought and fitted, the same for every gun: data/Attachments/RedDot.attachment.json
class AttachmentInfo : public Asset {
    RECORD_ASSET(AttachmentInfo, ".attachment.json")
public:
    const std::string& NameLocalized() const { return _nameLocalized.Text(); }
    const std::string& DescriptionLocalized() const { return _descriptionLocalized.Text(); }

    ::Mesh* Mesh() const { return _mesh; } // how it looks in shops

private:
    LocalizedString _nameLocalized, _descriptionLocalized;
    ::Mesh* _mesh = nullptr;
};
