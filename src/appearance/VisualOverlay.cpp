#include "appearance/VisualOverlay.h"
#include "engine/graphics/SkinnedMeshRenderer.h"
#include "engine/math/Math.h"
#include "engine/scene/Template.h"
#include "quests/NPC.h"

FIELDS(VisualOverlay)

static constexpr float HumanHeight = 1.75f;     // of the figures for which the models are made
static constexpr float LeastHeight = 0.1f;      // of a figure whose size counts
static constexpr float LegsOfWhoStands = 0.85f; // how far thighs point down, as a cosine
static constexpr float ItemGap = 0.003f;        // between an item and the palm

// ---- Which model

// Clothes that have a model of their own, some only together with a certain hat. The first that fits counts.
static constexpr struct {
    std::string_view outfit, key, hat;
} OutfitModels[] = {
    {"Shopkeeper", "Kiosk_NPC", {}},
    {"MilitaryClothes", "Military_NPC_2", {}},
    {"SummerClothes", "Seagull_NPC", {}},
    {"SailorClothes", "Sailor", {}},
    {"Sailor", "Sailor", {}},
    {"CasinoClothes", "Slots_NPC", "CasinoHair1"},
    {"CasinoClothes", "Roulette_NPC", {}},
    {"Grillmaster", "Grillmaster_NPC", {}},
    {"OldVest", "Swamp_NPC", {}},
    {"HunterClothes", "WeaponSeller_NPC", {}},
    {"LifeVest", "Pufferfish_NPC", {}},
    {"FishingClothes1", "Fisherman", "Beanie"},
    {"FishingClothes1", "PlayerHolder", {}},
    {"Bikini", "Bikini", {}},
    {"LighthouseKeeper", "Lighthouse_NPC", {}},
    {"BadClothes", "Badman", {}},
    {"ScientistClothes", "Whale_NPC", {}},
    {"StoreClercClothes", "StoreClerc_NPC", {}},
    {"Suspenders", "SwampDaughter_NPC", {}},
};

static std::string_view MeshName(const MeshRenderer& renderer) {
    return renderer.GetMesh() ? renderer.GetMesh()->Name() : std::string_view();
}

static std::string_view Choose(const Object& figure, std::string_view outfit, std::string_view fallback) {
    auto isWorn = [&figure](std::string_view hat) {
        return std::ranges::any_of(figure.AllInChildren<SkinnedMeshRenderer>(),
                                   [hat](auto* part) { return MeshName(*part) == hat; });
    };
    for (const auto& model : OutfitModels)
        if (model.outfit == outfit && (model.hat.empty() || isWorn(model.hat))) return model.key;
    return fallback;
}

std::string VisualOverlay::Normalize(std::string name) {
    static constexpr std::string_view Copy = "(Clone)", Blank = " ";
    for (size_t at; (at = name.find(Copy)) != std::string::npos;) name.erase(at, Copy.size());
    name.erase(0, name.find_first_not_of(Blank));
    name.erase(name.find_last_not_of(Blank) + 1);
    if (name == "Swamp Daughter NPC") return "SwampDaughter_NPC";
    std::ranges::replace(name, ' ', '_');
    return name;
}

// ---- Laying a model over a figure

static std::vector<Ref<MeshRenderer>> Renderers(const Object& root) {
    auto found = root.AllInChildren<MeshRenderer>();
    return {found.begin(), found.end()};
}

VisualOverlay* VisualOverlay::Attach(Object& figure, MeshRenderer& outfit, std::string_view name,
                                     bool followOutfit) {
    std::string key = Normalize(std::string(name));
    if (followOutfit) key = Choose(figure, MeshName(outfit), key);
    auto* overlay = figure.Get<VisualOverlay>();
    if (overlay && overlay->_current == key) return overlay;
    const auto* own = Assets::Load<Template>("CharacterRedesignV2/Visuals/" + key);
    const auto* visual = own ? own : Assets::Load<Template>("Zavid3O/Visuals/" + key);
    if (!visual) return overlay;

    if (!overlay) {
        overlay = figure.Add<VisualOverlay>();
        overlay->_outfit = &outfit;
        overlay->_originals = Renderers(figure);
    }
    overlay->_current = key;
    overlay->_relaxStandingNpc = own && figure.GetInParents<NPC>();
    overlay->Rebuild(*visual);
    return overlay;
}

void VisualOverlay::Rebuild(const Template& visual) {
    if (_visual) {
        _visual->SetActive(false);
        Destroy(_visual);
    }
    RestPose rest = FindRestPose(); // first of all, because it may create the figure's bones
    _visual = Instantiate(&visual, &object);
    _visual->SetName(_current);
    _replacements = Renderers(*_visual);
    for (const Ref<MeshRenderer>& part : _originals) part->SetHidden(true);
    Fit();
    _links.clear();
    LinkBones(*_visual, rest, IsMirrored(rest));
    auto limb = [this](const char* upper, const char* lower, const char* end) {
        return Limb{_visual->FindBelow(upper), _visual->FindBelow(lower), _visual->FindBelow(end)};
    };
    _arms = {limb("ArmUpper_L", "ArmLower_L", "Hand_L"), limb("ArmUpper_R", "ArmLower_R", "Hand_R")};
    _legs = {limb("LegUpper_L", "LegLower_L", "LegLower_L"), limb("LegUpper_R", "LegLower_R", "LegLower_R")};
}

// Makes the model as large as the figure.
void VisualOverlay::Fit() {
    Bounds bounds;
    Mat4 toFigure = object.Matrix().Inverse();
    for (const Ref<MeshRenderer>& part : _originals)
        if (const Mesh* mesh = part->GetMesh())
            bounds.Add(mesh->GetBounds().Transformed(toFigure * part->object.Matrix()));
    float height = bounds.max.y - bounds.min.y;
    if (bounds.IsEmpty() || height <= LeastHeight) return;
    _visual->SetLocalPosition({bounds.Center().x, bounds.min.y, bounds.Center().z});
    _visual->SetLocalScale(Vec3::One * (height / HumanHeight));
}

// The figure's bones as its mesh has them, whatever the figure does at the moment.
VisualOverlay::RestPose VisualOverlay::FindRestPose() const {
    RestPose rest;
    auto* body = object.GetInChildren<SkinnedMeshRenderer>(); // all clothes use the body's bones
    const std::vector<MeshData::Bone>& bones = body->GetMesh()->Data().bones;
    for (size_t i = 0; i < bones.size(); i++) {
        const MeshData::Bone& bone = bones[i];
        RestBone parent = bone.parent < 0 ? RestBone() : rest[bones[static_cast<size_t>(bone.parent)].name];
        rest[bone.name] = {body->Bones()[i], parent.position + parent.rotation * bone.position,
                           parent.rotation * bone.rotation};
    }
    return rest;
}

// Whether the model has its left arm where the figure has the right one.
bool VisualOverlay::IsMirrored(const RestPose& rest) const {
    const Object *left = _visual->FindBelow("ArmUpper_L"), *right = _visual->FindBelow("ArmUpper_R");
    auto ownLeft = rest.find("ArmUpper_L"), ownRight = rest.find("ArmUpper_R");
    if (!left || !right || ownLeft == rest.end() || ownRight == rest.end()) return false;
    Vec3 across = object.ToLocal(left->Position()) - object.ToLocal(right->Position());
    return Dot(across, ownLeft->second.position - ownRight->second.position) < 0;
}

void VisualOverlay::LinkBones(Object& target, const RestPose& rest, bool isMirrored) {
    std::string name = target.Name();
    bool isLeft = name.ends_with("_L"), isRight = name.ends_with("_R");
    if (isMirrored && (isLeft || isRight)) name.back() = isLeft ? 'R' : 'L';
    if (auto source = rest.find(name); source != rest.end()) {
        Quat atRest = object.Rotation().Inverse() * target.Rotation();
        _links.push_back({.source = source->second.object,
                          .target = &target,
                          .turn = source->second.rotation.Inverse() * atRest,
                          .isBody = name == "Body"});
    }
    for (Object* child : target.Children()) LinkBones(*child, rest, isMirrored);
}

void VisualOverlay::OnDestroy() {
    for (const Ref<MeshRenderer>& part : _originals)
        if (part) part->SetHidden(false);
    Destroy(_visual);
}

// ---- Each frame

void VisualOverlay::OnLateFrame() {
    int layer = _outfit->object.Layer(); // changes while somebody looks at the figure
    for (const Ref<MeshRenderer>& part : _replacements) {
        part->SetEnabled(_outfit->IsRunning());
        if (part->object.Layer() != layer) part->object.SetLayer(layer);
    }
    if (!_outfit->IsRunning()) return;
    Follow();
    if (_relaxStandingNpc) RelaxArms();
    TellSize();
    if (_offeredItem && _offeredItem->IsActive()) HoldOfferedItem();
}

void VisualOverlay::Follow() {
    for (const Link& link : _links) {
        if (!link.source || !link.target) continue;
        link.target->SetRotation(link.source->Rotation() * link.turn);
        link.target->SetLocalScale(link.source->LocalScale()); // moves eyelids and lips
        if (link.isBody) link.target->SetPosition(link.source->Position());
    }
}

// The shader lights the whole model as one round shape.
void VisualOverlay::TellSize() {
    static const ShaderProperty Center("_ToonCenter"), Extents("_ToonExtents");
    Bounds bounds;
    for (const Ref<MeshRenderer>& part : _replacements) bounds.Add(part->WorldBounds());
    for (const Ref<MeshRenderer>& part : _replacements) {
        part->Values().Set(Center, bounds.Center());
        part->Values().Set(Extents, bounds.Extents());
    }
}

// ---- Arms

Vec3 VisualOverlay::Limb::Upper() const { return (lower->Position() - upper->Position()).Normalized(); }
Vec3 VisualOverlay::Limb::Lower() const { return (end->Position() - lower->Position()).Normalized(); }

static void Lean(Object& bone, Vec3 from, Vec3 to, float weight) {
    bone.SetRotation(Slerp(Quat::Identity, Quat::FromTo(from, to), weight) * bone.Rotation());
}

// Arms that hang down keep a little away from the body, with bent elbows. Who sits keeps the arms as they are.
void VisualOverlay::RelaxArms() {
    Vec3 down = -object.Up();
    for (const Limb& leg : _legs)
        if (!leg.IsWhole() || Dot(leg.Upper(), down) < LegsOfWhoStands) return;
    for (const Limb& arm : _arms) {
        if (!arm.IsWhole()) continue;
        float weight = SmoothStep((Dot(arm.Upper(), down) - 0.8f) / 0.17f) *
                       SmoothStep((Dot(arm.Lower(), down) - 0.75f) / 0.21f);
        if (weight <= 0) continue;
        Vec3 right = object.Right();
        Vec3 outward = Dot(arm.upper->Position() - _visual->Position(), right) < 0 ? -right : right;
        Lean(*arm.upper, arm.Upper(), arm.Upper() + outward * 0.14f, weight);
        Lean(*arm.lower, arm.Lower(), arm.Lower() + object.Forward() * 0.2f, weight);
    }
}

// ---- What the hand offers

void VisualOverlay::BindOfferedItem(Object& item, const Object& hand) {
    auto link = std::ranges::find(_links, &hand, [](const Link& link) { return link.source.Get(); });
    if (link == _links.end()) return;
    _offeredItem = &item;
    _offeredMesh = item.GetInChildren<MeshRenderer>();
    _offerHand = link->target;
    std::string side = _offerHand->Name().substr(std::string_view("Hand_").size());
    _offerTip = _offerHand->FindBelow("HandEnd_" + side);
    _offerSocket = _offerHand->FindBelow("PalmSocket_" + side);
}

void VisualOverlay::HoldOfferedItem() {
    Vec3 palm = _offerHand->Position();
    if (_offerSocket)
        palm = _offerSocket->Position();
    else if (_offerTip)
        palm = Lerp(palm, _offerTip->Position(), 0.65f);
    _offeredItem->SetPosition(palm);
    const Mesh* mesh = _offerSocket && _offeredMesh ? _offeredMesh->GetMesh() : nullptr;
    if (!mesh) return;
    Bounds box = mesh->GetBounds().Transformed(_offeredMesh->object.Matrix());
    _offeredItem->SetPosition(palm * 2 - box.Center() + Vec3::Up * (box.Extents().y + ItemGap));
}
