#include "engine/scene/Template.h"
#include "engine/scene/ObjectBuilder.h"
#include "engine/scene/SceneState.h"

const AssetKind Template::Kind{".object.json", [](const AssetFile& file) -> std::unique_ptr<Asset> {
                                   auto plan = std::make_unique<Template>();
                                   plan->_file = file.name;
                                   return file.Parse(plan->_source) ? std::move(plan) : nullptr;
                               }};

Object* Template::Original() const {
    auto [entry, isNew] = SceneState::Get().originals.try_emplace(this, nullptr);
    if (isNew) {
        ObjectBuilder builder(_file);
        Object* original = builder.Shape(_source);
        if (!_source["name"].Exists()) original->SetName(std::string(Name()));
        original->_plan = this;
        entry->second = original; // before its fields are filled in, since templates may refer to each other
        builder.Fill();
    }
    if (!entry->second) throw std::logic_error(_file + " is based on itself");
    return entry->second;
}

Object* Instantiate(const Object* original, Object* parent, const Configure& configure) {
    if (!original) throw std::logic_error("there is nothing to instantiate");
    Object* copy = ObjectBuilder::Copy(*original, nullptr);
    copy->SetName(original->Name() + "(Clone)");
    if (parent)
        copy->SetParent(parent, false);
    else
        SceneState::Get().Adopt(copy, Scenes::Active());
    if (configure) configure(*copy);
    ObjectBuilder::Wake(*copy);
    return copy;
}

Object* Instantiate(const Object* original, Vec3 position, Quat rotation, Object* parent,
                    const Configure& configure) {
    return Instantiate(original, parent, [&](Object& copy) {
        copy.SetPose(position, rotation);
        if (configure) configure(copy);
    });
}
